#pragma once

#include <json/json.h>

#include <set>
#include <vector>

#include "coordinator/displays/config_list_condition.h"
#include "foundation/system/basic_types.h"
#include "window/coordinator.h"

class ConfigListOutput;
class LocalStorage;

// Shows the present settings as a list, in words.
class ConfigListCoordinator : public Coordinator, public CreatedAsObserver<ConfigListCoordinator> {
public:
    enum Flag : DWORD { EnabledOnly = 1, NonBlankOnly = 2 };

    // The document at `listFileUri` names the settings, unless addItem did before the screen
    // starts. `serialized` folds a table into one row. The values of private features are shown as
    // stars.
    ConfigListCoordinator(std::u16string name, std::shared_ptr<Application> application,
                          HWND window, MetaDataIF* settings, std::shared_ptr<LocalStorage> storage,
                          std::u16string listFileUri, bool serialized,
                          const WideStrings& privateFeatures);
    ~ConfigListCoordinator() override;

    void setOutput(std::shared_ptr<ConfigListOutput> output) { output_ = std::move(output); }
    // `mode` tells how a table is shown: "nested", "serialized", or "collected_by:" and a column.
    // An empty display name stands for the item's.
    void addItem(const std::u16string& name, const WideStrings& conditions, DWORD flags,
                 const std::u16string& mode, const std::u16string& displayName);
    // What is added until endGroup lies within this item.
    void beginGroup(const std::u16string& name, const WideStrings& conditions, DWORD flags,
                    const std::u16string& mode, const std::u16string& displayName);
    void endGroup();
    std::u16string getClassName() const override { return u"ConfigListCoordinator"; }

protected:
    void onInitialize() override;
    void onUpdate() override {}
    void onRefresh() override;

private:
    struct Item {
        std::u16string name;
        std::u16string mode;
        std::u16string displayName;
        DWORD flags = 0;
        std::vector<ConfigListCondition> conditions;
        std::vector<std::unique_ptr<Item>> children;
    };

    Item* addItemTo(Item& parent, const std::u16string& name, const WideStrings& conditions,
                    DWORD flags, const std::u16string& mode, const std::u16string& displayName);
    void loadList(const Json::Value& entries);
    void render();
    void renderItem(const Item& item, const std::u16string& parentPath);
    void renderTable(const Item& item, const std::u16string& path);
    bool isVisible(const Item& item) const;
    std::u16string getDisplayText(const std::u16string& itemName, const std::u16string& value,
                                  bool isPrivate) const;
    void sortByItem(WideStrings& values, const std::u16string& itemName) const;

    std::shared_ptr<LocalStorage> storage_;
    std::shared_ptr<ConfigListOutput> output_;
    Item root_;
    // The groups that are being filled, innermost last.
    std::vector<Item*> parents_;
    std::u16string listFileUri_;
    bool loaded_ = false;
    bool serialized_;
    std::set<std::u16string> privateFeatures_;
};
