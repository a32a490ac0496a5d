// What edit controls of all kinds have in common: their messages and notifications.
#pragma once

#include <winuser.h>

#include <limits>

#include "ui/window/control.h"

namespace platform {

class EditMessages {
public:
    virtual ~EditMessages() = default;

    // False for messages that are not an edit control's own.
    bool answerEdit(Window& window, UINT message, WPARAM wParam, LPARAM lParam, LRESULT& result);

protected:
    struct Selection {
        int start;
        int end;
    };
    // Counted in 16-bit units, line ends as two.
    virtual Selection selection() const = 0;
    virtual void select(Selection selection) = 0;
    virtual int length() const = 0;
    virtual void replaceSelection(const QString& text) = 0;
    virtual void limitChanged() {}
    virtual void useReadOnly(bool isReadOnly) = 0;
    virtual void usePasswordCharacter(WCHAR) {}

    // Tells that the text changed, before and after it is shown.
    void notifyChange(Window& window);

    int limit_ = std::numeric_limits<int>::max();

private:
    WCHAR passwordCharacter_ = 0;
};

// Read-only and disabled texts stand on the background of labels. Colours that the parent answers
// go before both.
void useEditColours(Control& control);

}  // namespace platform
