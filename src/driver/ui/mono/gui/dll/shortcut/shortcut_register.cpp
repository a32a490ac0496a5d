#include "shortcut/shortcut_register.h"

#include "foundation/json/json_path.h"
#include "foundation/storage/local_storage.h"
#include "shortcut/shortcut_model.h"
#include "window/gui_component.h"

ShortcutRegister::ShortcutRegister(std::u16string name, std::shared_ptr<Application> application,
                                   std::shared_ptr<ShortcutModel> model, HWND window)
    : Coordinator(std::move(name), std::move(application), window, nullptr),
      model_(std::move(model)) {}

ShortcutRegister::~ShortcutRegister() = default;

void ShortcutRegister::addComponent(const std::u16string& key,
                                    const std::shared_ptr<GuiComponent>& component) {
    if (component)
        components_.emplace(key, component);
}

void ShortcutRegister::onRefresh() {
    const auto button = components_.find(u"register");
    const std::shared_ptr<ShortcutSelection> selection =
        model_ ? model_->getShortcutSelection() : nullptr;
    if (button == components_.end() || !selection)
        return;
    selection->checkModified();
    if (selection->canRegister())
        button->second->enable();
    else
        button->second->disable();
}

void ShortcutRegister::onUpdate() {
    const std::shared_ptr<ShortcutSelection> selection =
        model_ ? model_->getShortcutSelection() : nullptr;
    if (!selection)
        return;
    constexpr std::u16string_view namePath = u".shortcut_new_name";
    constexpr std::u16string_view commentPath = u".shortcut_new_comment";
    Json::Value& typed = model_->getLocalStorage()->tempDocument();
    const std::u16string name = getJsonString(typed, namePath);
    if (name.empty() || model_->isNameInUse(name, ShortcutKind::Personal, false))
        return;
    const std::u16string id = selection->registerShortcut(
        {{u"name", name}, {u"comment", getJsonString(typed, commentPath)}});
    if (id.empty()) {
        model_->warnNotStored(window());
        return;
    }
    setJsonString(typed, namePath, {});
    setJsonString(typed, commentPath, {});
    model_->selectCurrent(id);
    model_->publishProhibitedNames();
    refreshAllScreens();
}
