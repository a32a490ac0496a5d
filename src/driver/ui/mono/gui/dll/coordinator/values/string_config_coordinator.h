#pragma once

#include "coordinator/values/component_holder.h"
#include "window/coordinator.h"

class LocalStorage;

// Binds a text to a value that the user interface keeps for itself, under a resource URI.
class StringConfigCoordinator : public Coordinator,
                                public CreatedAsObserver<StringConfigCoordinator> {
public:
    StringConfigCoordinator(std::u16string name, std::shared_ptr<Application> application,
                            HWND window, std::shared_ptr<LocalStorage> storage,
                            std::u16string resourceUri, std::u16string charType, DWORD minLength,
                            DWORD maxLength, bool required, std::u16string prohibitedTextsUri);

    // Of both, the first one stays.
    void attachValueAccessor(const std::shared_ptr<ComponentHolder>& holder);
    void attachWholeGui(const std::shared_ptr<GuiComponent>& component);
    // Binds the control to another value. A list is shown one element a line.
    void showStoredText(const std::u16string& uri);
    std::u16string getClassName() const override { return u"StringConfigCoordinator"; }

protected:
    void onInitialize() override;
    void onUpdate() override;
    void onRefresh() override;
    void onRestoreDefaults() override;

private:
    std::shared_ptr<ComponentHolder> valueAccessor_;
    std::shared_ptr<GuiComponent> wholeGui_;
    std::u16string currentValue_;
    std::shared_ptr<LocalStorage> storage_;
    std::u16string resourceUri_;
    std::u16string prohibitedTextsUri_;
    std::u16string charType_;
    DWORD minLength_;
    DWORD maxLength_;
    bool required_;
};
