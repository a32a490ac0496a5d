#include "coordinator/values/pick_one_config_coordinator.h"

#include <algorithm>

#include "foundation/storage/uri_store.h"
#include "foundation/text/strings.h"
#include "window/application.h"
#include "window/controls/values/value_accessor.h"
#include "window/gui_component.h"
#include "window/screen.h"

PickOneConfigCoordinator::PickOneConfigCoordinator(std::u16string name,
                                                   std::shared_ptr<Application> application,
                                                   HWND window,
                                                   std::shared_ptr<LocalStorage> storage,
                                                   WideStrings items, std::u16string storeUri,
                                                   bool referWordings)
    : Coordinator(std::move(name), std::move(application), window, nullptr),
      storage_(std::move(storage)),
      items_(std::move(items)),
      storeUri_(std::move(storeUri)),
      referWordings_(referWordings) {}

std::shared_ptr<PickOneConfigCoordinator> PickOneConfigCoordinator::createWithItemsUri(
    std::u16string name, std::shared_ptr<Application> application, HWND window,
    std::shared_ptr<LocalStorage> storage, std::u16string itemsUri, std::u16string storeUri,
    bool referWordings) {
    auto coordinator = create(std::move(name), std::move(application), window, std::move(storage),
                              WideStrings(), std::move(storeUri), referWordings);
    coordinator->itemsUri_ = std::move(itemsUri);
    return coordinator;
}

void PickOneConfigCoordinator::attachValueAccessor(const std::shared_ptr<ValueAccessor>& accessor) {
    if (!valueAccessor_)
        valueAccessor_ = accessor;
}

void PickOneConfigCoordinator::attachWholeGui(const std::shared_ptr<GuiComponent>& component) {
    if (!wholeGui_)
        wholeGui_ = component;
}

void PickOneConfigCoordinator::onInitialize() {
    // The shortcut dialog's check box follows its own rules from here on.
    if (wholeGui_ && wholeGui_->getName() == u"shortcut_share")
        wholeGui_->enable();
    if (!valueAccessor_)
        return;
    if (items_.empty())
        items_ = resolveItemsUri(*storage_, itemsUri_);
    valueAccessor_->clear();
    for (std::size_t i = 0; i < items_.size(); ++i) {
        if (referWordings_)
            valueAccessor_->addValue(items_[i], false);
        else
            valueAccessor_->addItem(toWideNumber(i), items_[i], false);
    }
    if (storeUri_.empty())
        return;
    currentValue_ = UriStore(storage_).getString(storeUri_);
    showValue();
}

void PickOneConfigCoordinator::showValue() {
    if (!valueAccessor_)
        return;
    if (referWordings_) {
        valueAccessor_->select(currentValue_);
        return;
    }
    const auto found = std::ranges::find(items_, currentValue_);
    valueAccessor_->select(toWideNumber(found == items_.end() ? 0 : found - items_.begin()));
}

void PickOneConfigCoordinator::onUpdate() {
    if (!valueAccessor_)
        return;
    std::u16string value = valueAccessor_->getValue();
    if (!referWordings_) {
        const auto position = parseWholeNumber<std::size_t>(value);
        if (!position || *position >= items_.size())
            return;
        value = items_[*position];
    }
    if (value == currentValue_)
        return;
    currentValue_ = value;
    if (storeUri_.empty())
        return;
    UriStore(storage_).setString(storeUri_, value);
    if (application())
        application()->update(true, false);
    notifyPageChanged(window());
}

void PickOneConfigCoordinator::onRefresh() {
    if (storeUri_.empty() || !valueAccessor_)
        return;
    const std::u16string stored = UriStore(storage_).getString(storeUri_);
    if (stored == currentValue_)
        return;
    currentValue_ = stored;
    showValue();
}

void PickOneConfigCoordinator::onRestoreDefaults() {
    if (items_.empty() || items_.front() == currentValue_)
        return;
    currentValue_ = items_.front();
    if (!storeUri_.empty())
        UriStore(storage_).setString(storeUri_, currentValue_);
    showValue();
}
