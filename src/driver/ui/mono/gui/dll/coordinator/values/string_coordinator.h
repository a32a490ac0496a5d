#pragma once

#include <optional>

#include "coordinator/values/component_holder.h"
#include "coordinator/values/value_coordinator.h"

// What the coordinators of text items share.
class TextItemCoordinator : public ValueCoordinator {
public:
    // The first one stays.
    void attachValueAccessor(const std::shared_ptr<ComponentHolder>& accessor);

protected:
    // `share` tells the sheet's other screens of a change.
    TextItemCoordinator(std::u16string name, std::shared_ptr<Application> application, HWND window,
                        bool share)
        : ValueCoordinator(std::move(name), std::move(application), window), share_(share) {}

    void initializeItem() override;
    Applied applyControlValue() override;
    void showItem(const CDB_Item_S& item) override;
    void restoreControlValue() override;
    void onRestoreDefaults() override { unfinished_.reset(); }

    const std::shared_ptr<ComponentHolder>& valueAccessor() const { return valueAccessor_; }
    bool isUnfinished() const { return unfinished_.has_value(); }

private:
    // A text that is too short for the item, and the value that the item still has.
    struct Unfinished {
        std::u16string text;
        std::u16string over;
    };

    std::shared_ptr<ComponentHolder> valueAccessor_;
    std::optional<Unfinished> unfinished_;
    bool share_;
};

// Binds a text item to an edit box.
class StringCoordinator : public TextItemCoordinator,
                          public CreatedForItem<StringCoordinator, true> {
public:
    StringCoordinator(std::u16string name, std::shared_ptr<Application> application, HWND window,
                      bool notifyOnAccept)
        : TextItemCoordinator(std::move(name), std::move(application), window, notifyOnAccept) {}
    std::u16string getClassName() const override { return u"StringCoordinator"; }

protected:
    void showItem(const CDB_Item_S& item) override;
};

// The same for the path of a folder, which the user may also choose in the system's browser.
class StringCoordinatorFolderRefer : public TextItemCoordinator,
                                     public CreatedForItem<StringCoordinatorFolderRefer, true> {
public:
    StringCoordinatorFolderRefer(std::u16string name, std::shared_ptr<Application> application,
                                 HWND window, MetaDataIF* settings, std::u16string titleKey)
        : TextItemCoordinator(std::move(name), std::move(application), window, false),
          wordingSettings_(settings),
          titleKey_(std::move(titleKey)) {}

    void refer();
    std::u16string getClassName() const override { return u"StringCoordinatorFolderRefer"; }

private:
    MetaDataIF* wordingSettings_;
    std::u16string titleKey_;
};
