#pragma once

#include "model/option_element.h"

// An option that gets its meaning from the user: a custom media type or a custom paper size.
class CustomOptionElement : public OptionElement {
public:
    explicit CustomOptionElement(OptionData data) : OptionElement(std::move(data)) {}
    explicit CustomOptionElement(RecordContext& record);

    // The option of the same item that this one is based on, or null. One that is based on this
    // option itself counts as none.
    void setCustomMediaType(OptionElement* option);
    // "1" marks a media type that is offered only while it is registered.
    void setCustomKind(std::u16string kind) { customKind_ = std::move(kind); }
    void setRegistered(bool registered) { registered_ = registered; }
    void setSizeLimit(DWORD limit) { sizeLimit_ = limit; }

    const std::u16string& matchName() const override;
    bool isConstrained() override;
    bool isWithinLimit() const override;
    std::optional<OptionDetail> detail() const override;
    void serialize(ByteStream& stream) const override;

private:
    bool isUnregistered() const;

    std::u16string customKind_ = u"1";
    bool registered_ = false;
    DWORD sizeLimit_ = 10;
    OptionElement* customMediaType_ = nullptr;
};
