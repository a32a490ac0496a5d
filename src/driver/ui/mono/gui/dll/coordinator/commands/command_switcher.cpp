#include "coordinator/commands/command_switcher.h"

#include "foundation/text/strings.h"
#include "script/di/bound_action.h"
#include "window/application.h"
#include "window/command_invoker.h"

void CommandSwitcher::addCase(const std::u16string& value, const std::shared_ptr<Action>& action) {
    const auto found = cases_.find(value);
    std::shared_ptr<Action> chain = found == cases_.end() ? nullptr : found->second;
    appendCommand(chain, action);
    cases_[value] = chain;
}

void CommandSwitcher::onUpdate() {
    const CDB_Item_S* item = application() ? application()->getItem(getName()) : nullptr;
    if (!item)
        return;
    auto found = cases_.find(textOrEmpty(item->currentValue));
    if (found == cases_.end())
        found = cases_.find(u"@otherwise");
    if (found != cases_.end())
        found->second->execute();
}
