/*
 * Lets a Qt text widget answer the messages of an edit control with several lines. Each message
 * goes to answerEdit first, then to the keys handled here, then to the base class. The overrides
 * for selection and length translate between the widget's positions and the units of messages
 * through toUnits and fromUnits. A person's changes arrive in typed, which enforces the limit,
 * while showText and replaceSelection block the signal and so bypass it.
 */
#pragma once

#include <QSignalBlocker>
#include <QTextBlock>
#include <QTextCursor>
#include <QTextDocument>

#include "ui/controls/edit.h"
#include "ui/controls/text.h"
#include "ui/dialogs/keyboard.h"

namespace platform {

// An edit control of several lines, over either of the toolkit's text widgets. Messages count a
// line end as two units, the widgets as one.
template <class Widget>
class TextEdit : public ScrollingControlOf<Widget>, public EditMessages {
public:
    TextEdit(Window& owner, QWidget* parent) : ScrollingControlOf<Widget>(owner, parent) {
        this->setTabChangesFocus(true);
        this->setReadOnly(owner.style & ES_READONLY);
        this->setFrameShape(owner.extendedStyle & WS_EX_CLIENTEDGE || owner.style & WS_BORDER
                                ? QFrame::StyledPanel
                                : QFrame::NoFrame);
        this->document()->setDocumentMargin(1);
        // Lines wrap at the widget's width only if the style asks for no horizontal scrolling.
        this->setLineWrapMode(owner.style & (WS_HSCROLL | ES_AUTOHSCROLL) ? Widget::NoWrap
                                                                          : Widget::WidgetWidth);
        const auto policy = [&](DWORD style) {
            return owner.style & style ? Qt::ScrollBarAsNeeded : Qt::ScrollBarAlwaysOff;
        };
        this->setHorizontalScrollBarPolicy(policy(WS_HSCROLL));
        this->setVerticalScrollBarPolicy(policy(WS_VSCROLL));
        this->setPlainText(toQt(owner.text));
        // Connected after the first text is set, so that creating the control notifies nobody.
        QObject::connect(this, &Widget::textChanged, this, [this] { typed(); });
    }

    std::u16string shownText() const override {
        return this->toPlainText().replace(u'\n', QStringLiteral("\r\n")).toStdU16String();
    }
    // Several lines from code notify nobody.
    void showText(const std::u16string& text) override {
        const QSignalBlocker blocker(this);
        this->setPlainText(toQt(text).remove(u'\r'));
    }

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        LRESULT result;
        if (answerEdit(this->record, message, wParam, lParam, result))
            return result;
        const bool takesReturn = this->record.style & ES_WANTRETURN;
        switch (message) {
            case WM_GETDLGCODE:
                // Since the control asks for all keys, a dialog leaves Return and Escape to it,
                // and the cases below do the dialog's work.
                return DLGC_WANTCHARS | DLGC_HASSETSEL | DLGC_WANTARROWS | DLGC_WANTALLKEYS;
            case WM_KEYDOWN:
                if (wParam == VK_RETURN && !takesReturn)
                    pressDefaultButton(this->record.topLevel());
                else if (wParam == VK_ESCAPE)
                    cancelDialog(this->record.topLevel());
                else
                    break;
                return 0;
            case WM_CHAR:
                // The character that follows a key handled above is dropped, or it would still
                // reach the widget.
                if (wParam == VK_ESCAPE || (wParam == u'\r' && !takesReturn))
                    return 0;
                break;
        }
        return ScrollingControlOf<Widget>::answer(message, wParam, lParam);
    }

protected:
    bool takesCharacters() const override { return true; }
    void paintEvent(QPaintEvent* event) override {
        useEditColours(*this);
        Widget::paintEvent(event);
    }

    Selection selection() const override {
        const QTextCursor cursor = this->textCursor();
        return {toUnits(cursor.selectionStart()), toUnits(cursor.selectionEnd())};
    }
    void select(Selection wanted) override {
        QTextCursor cursor = this->textCursor();
        cursor.setPosition(fromUnits(wanted.start));
        cursor.setPosition(fromUnits(wanted.end), QTextCursor::KeepAnchor);
        this->setTextCursor(cursor);
    }
    // The document counts one closing character that is not part of the text. For "a" and "b" on
    // two lines characterCount() is 4, position 3 lies in block 1, and the length is 4, as in
    // "a\r\nb".
    int length() const override { return toUnits(this->document()->characterCount() - 1); }
    void replaceSelection(const QString& text) override {
        const QSignalBlocker blocker(this);
        // Replaces the selection, or inserts at the cursor if there is none. The "\r" goes,
        // because a line end is one character in the widget.
        this->textCursor().insertText(QString(text).remove(u'\r'));
    }
    void useReadOnly(bool isReadOnly) override { this->setReadOnly(isReadOnly); }

private:
    // Each line end before the position adds one unit. In "ab" and "cd" on two lines, "c" is at
    // position 3 in block 1, which makes 4 units.
    int toUnits(int position) const {
        return position + this->document()->findBlock(position).blockNumber();
    }
    // Looks for the last block that starts at or before the unit, then stays within it. In the
    // same text unit 4 gives position 3. Unit 3, between "\r" and "\n", gives position 2, the end
    // of the first line, and a unit past the end gives the end of the text.
    int fromUnits(int units) const {
        QTextBlock block = this->document()->firstBlock();
        while (block.next().isValid() && toUnits(block.next().position()) <= units)
            block = block.next();
        const int inBlock = units - toUnits(block.position());
        return block.position() + std::min(inBlock, block.length() - 1);
    }

    void typed() {
        if (length() > limit_) {
            // undo() changes the text again; with the signal blocked it does not lead back here,
            // and the parent hears EN_MAXTEXT in place of a change.
            const QSignalBlocker blocker(this);
            this->document()->undo();
            this->record.notifyParent(EN_MAXTEXT);
            return;
        }
        notifyChange(this->record);
    }
};

}  // namespace platform
