/*
 * Sorts a described text by its prefix into a module reference, a function or a plain string.
 */
#include "script/di/description_text.h"

#include "foundation/text/strings.h"
#include "foundation/text/text_conversion.h"

void addDescribedText(DIDefinitionSet& definitions, std::string_view text,
                      std::u16string_view name) {
    constexpr std::string_view modulePrefix = "module::";
    constexpr std::string_view callPrefix = "call::";
    if (text.starts_with(modulePrefix)) {
        definitions.addModuleReference(utf8ToWide(text.substr(modulePrefix.size())), name);
    } else if (text.starts_with(callPrefix)) {
        const WideStrings pieces =
            splitString(utf8ToWide(text.substr(callPrefix.size())), u".", true);
        // "call::screen.close" names the component "screen" and its method "close". With any other
        // number of pieces nothing is added, not even as plain text.
        if (pieces.size() == 2)
            definitions.addFunction(pieces[0], pieces[1], name);
    } else {
        definitions.addValue(std::make_shared<DI::String>(utf8ToWide(text)), name);
    }
}
