#include "coordinator/values/string_config_coordinator.h"

#include "foundation/storage/uri_store.h"
#include "window/application.h"

StringConfigCoordinator::StringConfigCoordinator(
    std::u16string name, std::shared_ptr<Application> application, HWND window,
    std::shared_ptr<LocalStorage> storage, std::u16string resourceUri, std::u16string charType,
    DWORD minLength, DWORD maxLength, bool required, std::u16string prohibitedTextsUri)
    : Coordinator(std::move(name), std::move(application), window, nullptr),
      storage_(std::move(storage)),
      resourceUri_(std::move(resourceUri)),
      prohibitedTextsUri_(std::move(prohibitedTextsUri)),
      charType_(std::move(charType)),
      minLength_(minLength),
      maxLength_(maxLength),
      required_(required) {}

void StringConfigCoordinator::attachValueAccessor(const std::shared_ptr<ComponentHolder>& holder) {
    if (!valueAccessor_)
        valueAccessor_ = holder;
}

void StringConfigCoordinator::attachWholeGui(const std::shared_ptr<GuiComponent>& component) {
    if (!wholeGui_)
        wholeGui_ = component;
}

void StringConfigCoordinator::onInitialize() {
    if (!valueAccessor_)
        return;
    valueAccessor_->setCharType(charType_);
    valueAccessor_->setLengthLimits(minLength_, maxLength_);
    valueAccessor_->setRequired(required_);
    valueAccessor_->setProhibitedTexts(resolveItemsUri(*storage_, prohibitedTextsUri_));
    showStoredText(resourceUri_);
}

void StringConfigCoordinator::showStoredText(const std::u16string& uri) {
    if (!valueAccessor_)
        return;
    resourceUri_ = uri;
    std::u16string text = UriStore(storage_).getString(uri);
    if (text.empty()) {
        for (const std::u16string& line : resolveItemsUri(*storage_, uri))
            text += line + u"\r\n";
    }
    valueAccessor_->setValue(text);
}

void StringConfigCoordinator::onUpdate() {
    if (!valueAccessor_)
        return;
    const std::u16string text = valueAccessor_->getValue();
    if (text == currentValue_)
        return;
    currentValue_ = text;
    UriStore(storage_).setString(resourceUri_, text);
    if (application())
        application()->update(true, false);
}

void StringConfigCoordinator::onRefresh() {
    if (!valueAccessor_)
        return;
    valueAccessor_->setProhibitedTexts(resolveItemsUri(*storage_, prohibitedTextsUri_));
    const std::u16string stored = UriStore(storage_).getString(resourceUri_);
    if (stored == currentValue_)
        return;
    currentValue_ = stored;
    valueAccessor_->setValue(stored);
}

void StringConfigCoordinator::onRestoreDefaults() {
    if (currentValue_.empty())
        return;
    currentValue_.clear();
    if (!resourceUri_.empty())
        UriStore(storage_).setString(resourceUri_, currentValue_);
    if (valueAccessor_)
        valueAccessor_->setValue(currentValue_);
}
