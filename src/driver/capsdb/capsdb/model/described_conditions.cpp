/*
 * Turns the "condition" children of a description element into parsed conditions; the result is
 * shorter than the list of elements when some expressions don't parse, and empty when none does.
 */
#include "model/described_conditions.h"

#include "input/xml_document.h"

ItemReferences readDescribedConditions(const ItemTable& table, const XmlNodeRecord& owner,
                                       bool mayBeHidden, bool valuesHaveBlanks) {
    ItemReferences conditions;
    for (const XmlNodeRecord& element : owner.children(u"condition")) {
        const bool hidden = mayBeHidden && element.attributeText(u"hidden") == u"yes";
        auto condition =
            parseCondition(table, element.attributeText(u"expression"), hidden, valuesHaveBlanks);
        if (condition)
            conditions.push_back(std::move(*condition));
    }
    return conditions;
}
