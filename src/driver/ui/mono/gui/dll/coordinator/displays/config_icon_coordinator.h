#pragma once

#include <map>
#include <vector>

#include "window/coordinator.h"

class ImageBoxComponent;
class LocalStorage;

// Shows the present settings as a grid of icons, each with a tooltip.
class ConfigIconCoordinator : public Coordinator, public CreatedAsObserver<ConfigIconCoordinator> {
public:
    // The document at `listFileUri` names the settings, their icons and where they stand.
    ConfigIconCoordinator(std::u16string name, std::shared_ptr<Application> application,
                          HWND window, MetaDataIF* settings, std::shared_ptr<LocalStorage> storage,
                          std::u16string listFileUri, DWORD columns, DWORD rows);
    ~ConfigIconCoordinator() override;

    void setImageBox(std::shared_ptr<ImageBoxComponent> imageBox) {
        imageBox_ = std::move(imageBox);
    }
    std::u16string getClassName() const override { return u"ConfigIconCoordinator"; }

protected:
    void onInitialize() override;
    void onUpdate() override;
    void onRefresh() override;

private:
    struct Entry {
        std::u16string feature;
        // Counted from 1; -1 for none.
        int position = -1;
        // By value.
        std::map<std::u16string, std::u16string> images;
    };
    struct Icon {
        std::u16string feature;
        std::u16string value;
        std::u16string image;
        bool operator==(const Icon&) const = default;
    };
    // By cell, from 0.
    using Arrangement = std::map<int, Icon>;

    void loadEntries();
    Arrangement arrange() const;
    void addTooltip(int cell, const Icon& icon, const RECT& area);
    void removeTooltips();

    std::shared_ptr<ImageBoxComponent> imageBox_;
    std::shared_ptr<LocalStorage> storage_;
    std::u16string listFileUri_;
    DWORD columns_;
    DWORD rows_;
    std::vector<Entry> entries_;
    Arrangement arrangement_;
    HWND tooltipWindow_ = nullptr;
    // The cells that have a tooltip.
    std::vector<int> tooltips_;
};
