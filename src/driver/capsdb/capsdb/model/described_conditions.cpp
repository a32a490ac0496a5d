#include "model/described_conditions.h"

#include "database/description/xml_document.h"

std::vector<ItemReference> readDescribedConditions(const ItemTable& table,
                                                   const XmlNodeRecord& owner, bool mayBeHidden,
                                                   bool valuesHaveBlanks) {
    std::vector<ItemReference> conditions;
    for (const XmlNodeRecord& element : owner.children(u"condition")) {
        const bool hidden = mayBeHidden && element.attributeValue(u"hidden").text() == u"yes";
        auto condition = parseCondition(table, element.attributeValue(u"expression").text(), hidden,
                                        valuesHaveBlanks);
        if (condition)
            conditions.push_back(std::move(*condition));
    }
    return conditions;
}
