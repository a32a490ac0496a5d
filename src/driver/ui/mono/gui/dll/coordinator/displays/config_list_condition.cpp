#include "coordinator/displays/config_list_condition.h"

#include "foundation/text/strings.h"
#include "foundation/text/wide_regex.h"
#include "window/application.h"

std::optional<ConfigListCondition> ConfigListCondition::parse(const std::u16string& text) {
    static const WideRegex comparison(u"\\s*([a-zA-Z0-9_]+)\\s*(==|!=)\\s*([a-zA-Z0-9_]+)\\s*");
    static const WideRegex function(u"\\s*([a-zA-Z0-9_]+)\\s*\\(\\s*([a-zA-Z0-9_]+)\\s*\\)\\s*");
    ConfigListCondition condition;
    if (const std::optional<WideStrings> groups = comparison.match(text)) {
        condition.itemName_ = (*groups)[1];
        condition.isEqual_ = (*groups)[2] == u"==";
        condition.value_ = (*groups)[3];
    } else if (const std::optional<WideStrings> groups = function.match(text)) {
        condition.function_ = (*groups)[1];
        condition.itemName_ = (*groups)[2];
    } else {
        return std::nullopt;
    }
    return condition;
}

bool ConfigListCondition::holds(Application& application) const {
    const CDB_Item_S* item = application.getItem(itemName_);
    if (function_.empty())
        return !item || (textOrEmpty(item->currentValue) == value_) == isEqual_;
    if (function_ == u"exist")
        return item != nullptr;
    return function_ != u"notexist" || !item;
}
