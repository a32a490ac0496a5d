/*
 * Runs a one-line edit control on a QLineEdit. Messages go first to the code that all edit
 * controls share, which reads and changes the widget through the overrides here, and then to the
 * general control. Changes from code are made with the widget's signals blocked, so that its
 * textChanged doesn't tell the parent of them.
 */
#include "ui/controls/line_edit.h"

#include <QRegularExpressionValidator>
#include <QSignalBlocker>
#include <algorithm>

#include "ui/controls/text.h"

namespace platform {
namespace {

// What a control of one line takes without a limit.
constexpr int largestLength = 0x7FFF;

}  // namespace

LineEdit::LineEdit(Window& owner, QWidget* parent) : ControlOf(owner, parent) {
    setFrame(record.extendedStyle & WS_EX_CLIENTEDGE || record.style & WS_BORDER);
    setReadOnly(record.style & ES_READONLY);
    // ES_CENTER goes before ES_RIGHT when both are set.
    if (record.style & ES_CENTER)
        setAlignment(Qt::AlignHCenter | Qt::AlignVCenter);
    else if (record.style & ES_RIGHT)
        setAlignment(Qt::AlignRight | Qt::AlignVCenter);
    if (record.style & ES_PASSWORD)
        setEchoMode(QLineEdit::Password);
    if (record.style & ES_NUMBER) {
        static const QRegularExpression digits(QStringLiteral("[0-9]*"));
        setValidator(new QRegularExpressionValidator(digits, this));
    }
    // The first text is set before the connections, so the parent isn't told of it.
    setText(toQt(record.text));
    connect(this, &QLineEdit::textChanged, this, [this] { notifyChange(record); });
    connect(this, &QLineEdit::inputRejected, this, [this] {
        // The validator rejects input, too: a letter in a field for digits that still has room
        // sends nothing.
        if (length() >= limit_)
            record.notifyParent(EN_MAXTEXT);
    });
}

std::u16string LineEdit::shownText() const {
    return QLineEdit::text().toStdU16String();
}

// The limit is for typing: a text from code may be longer. It notifies even when it was the same.
void LineEdit::showText(const std::u16string& text) {
    {
        const QSignalBlocker blocker(this);
        // The length must grow before the text is set, or the text would be cut. With a limit of
        // 10 a text of 25 makes it 25; without a limit it is 32767.
        setMaxLength(std::min(std::max(limit_, static_cast<int>(text.size())), largestLength));
        setText(toQt(text));
    }
    notifyChange(record);
}

LRESULT LineEdit::answer(UINT message, WPARAM wParam, LPARAM lParam) {
    // Read only after answerEdit has taken the message and filled it.
    LRESULT result;
    if (answerEdit(record, message, wParam, lParam, result))
        return result;
    if (message == WM_GETDLGCODE)
        return DLGC_WANTCHARS | DLGC_HASSETSEL | DLGC_WANTARROWS;
    // What a longer text left above the limit goes with it.
    if (message == WM_CHAR)
        limitChanged();
    return ControlOf::answer(message, wParam, lParam);
}

void LineEdit::paintEvent(QPaintEvent* event) {
    useEditColours(*this);
    ControlOf::paintEvent(event);
}

EditMessages::Selection LineEdit::selection() const {
    // Without a selection selectionStart() is -1, so the caret stands for both ends.
    if (!hasSelectedText())
        return {cursorPosition(), cursorPosition()};
    return {selectionStart(), selectionEnd()};
}

void LineEdit::select(Selection wanted) {
    if (wanted.start == wanted.end)
        setCursorPosition(wanted.start);
    else
        setSelection(wanted.start, wanted.end - wanted.start);
}

void LineEdit::replaceSelection(const QString& text) {
    const QSignalBlocker blocker(this);
    // The selected text goes, and the validator and the greatest length still hold for the result.
    insert(text);
}

// The widget starts its text anew with another limit.
void LineEdit::limitChanged() {
    // With a limit of 10 and a text of 25 this stays 25. Once the text is down to 8, the next
    // WM_CHAR brings it to 10.
    const int wanted = std::min(std::max(limit_, length()), largestLength);
    if (wanted == maxLength())
        return;
    const QSignalBlocker blocker(this);
    const Selection before = selection();
    setMaxLength(wanted);
    select(before);
}

void LineEdit::useReadOnly(bool isReadOnly) {
    setReadOnly(isReadOnly);
}

void LineEdit::usePasswordCharacter(WCHAR character) {
    setEchoMode(character ? QLineEdit::Password : QLineEdit::Normal);
}

}  // namespace platform
