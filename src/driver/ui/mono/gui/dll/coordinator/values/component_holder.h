/*
 * Gives callers one interface to a control's text and input rules, whatever kind of control is
 * behind it. EditBoxHolder forwards everything to an edit box, while StaticTextHolder forwards
 * only the setting of the text and answers the rest with fixed values, so callers needn't tell the
 * two apart.
 */
#pragma once

#include <windef.h>

#include <memory>

#include "foundation/system/basic_types.h"

class EditBoxComponent;
class GuiComponent;

// The text of a control, and the rules for what may be typed into it.
class ComponentHolder {
public:
    // Virtual, so that a holder can be deleted through this base.
    virtual ~ComponentHolder() = default;

    virtual std::u16string getValue() const = 0;
    virtual void setValue(const std::u16string& text) = 0;
    // In characters.
    virtual void setLengthLimits(DWORD minimum, DWORD maximum) = 0;
    virtual void setCharType(const std::u16string& type) = 0;
    virtual void setRequired(bool required) = 0;
    // Replaces the texts that the control refuses.
    virtual void setProhibitedTexts(const WideStrings& texts) = 0;
    virtual bool isRequired() const = 0;
    virtual DWORD getMaxLength() const = 0;
    virtual DWORD getMinLength() const = 0;
};

class EditBoxHolder : public ComponentHolder {
public:
    // The control may be null; the methods check for it at each call.
    explicit EditBoxHolder(std::shared_ptr<EditBoxComponent> component)
        : component_(std::move(component)) {}

    std::u16string getValue() const override;
    void setValue(const std::u16string& text) override;
    void setLengthLimits(DWORD minimum, DWORD maximum) override;
    void setCharType(const std::u16string& type) override;
    void setRequired(bool required) override;
    void setProhibitedTexts(const WideStrings& texts) override;
    bool isRequired() const override;
    DWORD getMaxLength() const override;
    DWORD getMinLength() const override;

private:
    // Shared ownership keeps the control alive as long as its holder.
    std::shared_ptr<EditBoxComponent> component_;
};

// For a text that nobody can change.
class StaticTextHolder : public ComponentHolder {
public:
    explicit StaticTextHolder(std::shared_ptr<GuiComponent> component)
        : component_(std::move(component)) {}

    // Empty even after setValue, so the shown text can't be read back here.
    std::u16string getValue() const override { return {}; }
    void setValue(const std::u16string& text) override;
    // Rules for typing have no meaning here and are dropped, which is why the getters below report
    // no requirement and zero lengths.
    void setLengthLimits(DWORD, DWORD) override {}
    void setCharType(const std::u16string&) override {}
    void setRequired(bool) override {}
    void setProhibitedTexts(const WideStrings&) override {}
    bool isRequired() const override { return false; }
    DWORD getMaxLength() const override { return 0; }
    DWORD getMinLength() const override { return 0; }

private:
    std::shared_ptr<GuiComponent> component_;
};
