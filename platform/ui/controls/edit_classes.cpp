// The classes "Edit" and "RICHEDIT50W".
#include <richedit.h>

#include <QPlainTextEdit>
#include <QTextEdit>
#include <algorithm>

#include "ui/controls/line_edit.h"
#include "ui/controls/text_edit.h"
#include "ui/gdi/objects.h"
#include "ui/gdi/stock.h"

namespace platform {
namespace {

// A rich edit control whose text has a single format, so a program's CHARFORMATW becomes one font
// for the widget. Other messages go to TextEdit.
class RichEdit : public TextEdit<QTextEdit> {
public:
    RichEdit(Window& owner, QWidget* parent) : TextEdit(owner, parent) { setAcceptRichText(false); }

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        if (message != EM_SETCHARFORMAT)
            return TextEdit::answer(message, wParam, lParam);
        // The larger CHARFORMAT2W starts with the same fields, so it can be read this way, too.
        const auto& format = *reinterpret_cast<const CHARFORMATW*>(lParam);
        if (wParam & SCF_ALL)
            useFormat(format);
        // A format for the selection alone changes nothing and is answered with 0.
        return (wParam & SCF_ALL) != 0;
    }

private:
    // The whole text has one format, which new text takes, too.
    void useFormat(const CHARFORMATW& format) {
        // It starts from the present font, so what dwMask leaves out stays as it is.
        QFont font = this->font();
        if (format.dwMask & CFM_FACE) {
            LOGFONTW description{};
            std::copy(std::begin(format.szFaceName), std::end(format.szFaceName),
                      description.lfFaceName);
            // Only the families are taken from the described font; its zero height and weight must
            // not reach the widget.
            font.setFamilies(Font(description).font.families());
        }
        // yHeight counts twips, 1440 to an inch. Zero or less keeps the size.
        if (format.dwMask & CFM_SIZE && format.yHeight > 0)
            font.setPixelSize(-fontHeight(format.yHeight));
        // The mask says that the effect counts, the effect says on or off: CFM_BOLD without
        // CFE_BOLD takes bold away.
        if (format.dwMask & CFM_BOLD)
            font.setBold(format.dwEffects & CFE_BOLD);
        if (format.dwMask & CFM_ITALIC)
            font.setItalic(format.dwEffects & CFE_ITALIC);
        if (format.dwMask & CFM_UNDERLINE)
            font.setUnderline(format.dwEffects & CFE_UNDERLINE);
        if (format.dwMask & CFM_STRIKEOUT)
            font.setStrikeOut(format.dwEffects & CFE_STRIKEOUT);
        useFont(font);
    }
};

const WindowClass editClass(u"Edit", [](Window& window, QWidget* parent) {
    if (window.style & ES_MULTILINE)
        return std::unique_ptr<Control>(new TextEdit<QPlainTextEdit>(window, parent));
    return std::unique_ptr<Control>(new LineEdit(window, parent));
});
const WindowClass richEditClass(u"RICHEDIT50W", [](Window& window, QWidget* parent) {
    return std::unique_ptr<Control>(new RichEdit(window, parent));
});

}  // namespace
}  // namespace platform
