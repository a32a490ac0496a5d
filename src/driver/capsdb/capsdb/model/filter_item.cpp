/*
 * Passes a rule on to the wrapped item, here where CustomizationRule is complete, as destroying
 * the parameter requires.
 */
#include "model/filter_item.h"

#include "model/customization_rule.h"

bool FilterItem::attachRule(std::unique_ptr<CustomizationRule> rule) {
    return wrapped_->attachRule(std::move(rule));
}
