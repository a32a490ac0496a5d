#pragma once

#include "foundation/system/basic_types.h"
#include "foundation/text/char_type.h"
#include "window/gui_component.h"

// A text field. It takes only the characters it is told to, keeps to a length, and tells its
// coordinator of every change.
class EditBoxComponent : public GuiComponent {
public:
    // A password is shown as asterisks. A read-only field looks like plain text unless framed.
    static std::shared_ptr<EditBoxComponent> create(const std::u16string& name,
                                                    const ComponentPlacement& placement,
                                                    HWND parentWindow,
                                                    const std::shared_ptr<Coordinator>& coordinator,
                                                    const std::shared_ptr<ControlIdPool>& idPool,
                                                    MetaDataIF* settings, bool password,
                                                    bool readOnly, bool framedWhenReadOnly);
    using GuiComponent::GuiComponent;

    void realize() override;
    void refreshText() override;
    void setText(const std::u16string& text) override;
    void onCommand(WORD notification) override;
    EntryVerdict validate() override;
    std::u16string getClassName() const override { return u"EditBoxComponent"; }

    // What stands in the window now.
    std::u16string getValue() const;
    // Typed text is cut to as many bytes of the user's code page; a text counts by its characters
    // when it is validated.
    virtual void setLengthRange(DWORD minimum, DWORD maximum);
    // As CharType reads it; any other text lets every character in.
    virtual void setCharType(const std::u16string& description);
    // Whether an empty text must keep to the length, too.
    virtual void setCheckEmpty(bool check) { checkEmpty_ = check; }
    void setForbiddenValues(WideStrings values) { forbiddenValues_ = std::move(values); }
    bool checkEmpty() const { return checkEmpty_; }
    DWORD minLength() const { return minLength_; }
    DWORD maxLength() const { return maxLength_; }
    void selectAll();

protected:
    HWND createWindow() override;
    // Removes what may not be typed. True when the rest is a whole entry.
    virtual bool filterText(std::u16string& text);
    // The caret steps back over a character that was taken away.
    void rejectCharacter();
    bool isForbiddenValue(const std::u16string& text) const;
    void setPassword(bool password) { password_ = password; }

private:
    void takeTypedText();
    LONG caretPosition() const;
    void setCaretPosition(LONG position);

    bool password_ = false;
    bool readOnly_ = false;
    bool framedWhenReadOnly_ = false;
    CharType charType_;
    DWORD minLength_ = 0;
    DWORD maxLength_ = 0;
    bool checkEmpty_ = true;
    WideStrings forbiddenValues_;
    // The component itself is changing the text.
    bool updating_ = false;
};
