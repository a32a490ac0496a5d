/*
 * Quotes a text for XPath, which has no escapes, with whichever quote the text lacks.
 */
#include "foundation/text/xpath_text.h"

std::u16string quoteXPathText(std::u16string_view text) {
    if (text.find(u'\'') == text.npos)
        return u"'" + std::u16string(text) + u"'";
    if (text.find(u'"') == text.npos)
        return u"\"" + std::u16string(text) + u"\"";
    // No literal can hold both quotes.
    std::u16string joined = u"concat('";
    // Each apostrophe becomes an argument of its own: a'b"c gives concat('a',"'",'b"c').
    for (const char16_t character : text) {
        if (character == u'\'')
            joined += u"',\"'\",'";
        else
            joined += character;
    }
    return joined + u"')";
}
