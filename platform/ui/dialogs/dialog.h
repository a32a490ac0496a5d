// Dialogs: windows of class "#32770", whose messages go to a dialog procedure first.
#pragma once

#include "ui/window/control.h"
#include "ui/window/loop.h"

namespace platform {

inline constexpr char16_t dialogClassName[] = u"#32770";

class Dialog : public ControlOf<QWidget> {
public:
    Dialog(Window& owner, QWidget* parent);

    // Null for windows of other classes.
    static Dialog* of(Window& window);

    // Shows the dialog and lets nothing else of its owner work until it ends.
    INT_PTR runModal();
    // A dialog that isn't modal only disappears.
    void end(INT_PTR result);

    // The procedure may draw, too.
    bool paintsByMessage() const override { return record.dialogProcedure != nullptr; }
    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override;
    void showText(const std::u16string& text) override;
    void useArea(const QRect& area) override;

    // Where the keyboard comes back to when the dialog is used again.
    void rememberFocus(Window& focused);
    // The button with the keyboard is the default one; without it the dialog's own.
    void markDefaultButton(Window* focused);
    Window* defaultButton();

    // Keys that are the dialog's own, whatever control has the keyboard.
    virtual bool takeShortcut(int /*virtualKey*/, bool /*withShift*/) { return false; }

protected:
    bool event(QEvent* event) override;
    // When the dialog procedure didn't answer.
    virtual LRESULT answerByDefault(UINT message, WPARAM wParam, LPARAM lParam);

private:
    void focusFirst();
    void reportPlace();

    UINT_PTR defaultId_ = IDOK;
    HWND markedDefault_ = nullptr;
    HWND lastFocus_ = nullptr;
    ModalLoop* loop_ = nullptr;
    bool hasEnded_ = false;
    INT_PTR result_ = -1;
    int procedureCalls_ = 0;
};

// What a dialog of these units measures in pixels, in the font of the dialog.
QSize dialogUnits(const QFont& font);

}  // namespace platform
