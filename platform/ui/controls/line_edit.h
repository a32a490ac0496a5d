/*
 * Declares the edit control of one line, which is a widget and an answerer of edit messages at
 * once. The protected overrides are the shared code's way to the widget: it asks for selection and
 * length, and hands down new text, limits and modes.
 */
#pragma once

#include <QLineEdit>

#include "ui/controls/edit.h"

namespace platform {

// An edit control of one line.
class LineEdit : public ControlOf<QLineEdit>, public EditMessages {
public:
    LineEdit(Window& owner, QWidget* parent);

    std::u16string shownText() const override;
    void showText(const std::u16string& text) override;
    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override;

protected:
    bool takesCharacters() const override { return true; }
    void paintEvent(QPaintEvent* event) override;

    Selection selection() const override;
    void select(Selection selection) override;
    int length() const override { return static_cast<int>(QLineEdit::text().size()); }
    void replaceSelection(const QString& text) override;
    void limitChanged() override;
    void useReadOnly(bool isReadOnly) override;
    void usePasswordCharacter(WCHAR character) override;
};

}  // namespace platform
