#pragma once

#include "foundation/system/basic_types.h"
#include "window/coordinator.h"

class GuiComponent;
class LocalStorage;
class ValueAccessor;

// Binds a choice to a value that the user interface keeps for itself, under a resource URI.
class PickOneConfigCoordinator : public Coordinator,
                                 public CreatedAsObserver<PickOneConfigCoordinator> {
public:
    // With `referWordings` the items are names whose wordings are shown; otherwise the control
    // shows the items themselves.
    PickOneConfigCoordinator(std::u16string name, std::shared_ptr<Application> application,
                             HWND window, std::shared_ptr<LocalStorage> storage, WideStrings items,
                             std::u16string storeUri, bool referWordings);
    // The items are those that a resource URI holds when the screen starts.
    static std::shared_ptr<PickOneConfigCoordinator> createWithItemsUri(
        std::u16string name, std::shared_ptr<Application> application, HWND window,
        std::shared_ptr<LocalStorage> storage, std::u16string itemsUri, std::u16string storeUri,
        bool referWordings);

    // Of both, the first one stays.
    void attachValueAccessor(const std::shared_ptr<ValueAccessor>& accessor);
    void attachWholeGui(const std::shared_ptr<GuiComponent>& component);
    const std::shared_ptr<ValueAccessor>& getValueAccessor() const { return valueAccessor_; }
    std::u16string getClassName() const override { return u"PickOneConfigCoordinator"; }

protected:
    void onInitialize() override;
    void onUpdate() override;
    void onRefresh() override;
    void onRestoreDefaults() override;

private:
    void showValue();

    std::shared_ptr<ValueAccessor> valueAccessor_;
    std::shared_ptr<GuiComponent> wholeGui_;
    std::u16string currentValue_;
    std::shared_ptr<LocalStorage> storage_;
    WideStrings items_;
    std::u16string itemsUri_;
    std::u16string storeUri_;
    bool referWordings_;
};
