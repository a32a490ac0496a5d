#pragma once

#include <vector>

#include "foundation/capabilities/cdb_records.h"
#include "foundation/system/basic_types.h"
#include "window/coordinator.h"

class Action;
class BalloonIconComponent;
class LocalStorage;
class UiPositionTable;

// Tells why a setting can't be changed: an icon beside the control shows that it can't, and a click
// on it opens a dialog with the settings that are the reason.
class BalloonCoordinator : public Coordinator, public CreatedAsObserver<BalloonCoordinator> {
public:
    // With `watchOptions`, an option that can't be chosen shows the icon, too. `openDialog` shows
    // what is at "temp:.balloon_message".
    BalloonCoordinator(std::u16string name, std::shared_ptr<Application> application, HWND window,
                       MetaDataIF* settings, std::shared_ptr<LocalStorage> storage,
                       std::shared_ptr<Action> openDialog, bool watchOptions,
                       std::u16string screenName);
    // For one option alone.
    static std::shared_ptr<BalloonCoordinator> createForFeature(
        std::u16string name, std::u16string optionName, std::shared_ptr<Application> application,
        HWND window, MetaDataIF* settings, std::shared_ptr<LocalStorage> storage,
        std::shared_ptr<Action> openDialog, std::u16string screenName);
    ~BalloonCoordinator() override;

    void attachBalloonIcon(const std::shared_ptr<BalloonIconComponent>& icon);
    // Explains another item instead; empty ends that.
    void setTargetItem(const std::u16string& item) { targetItem_ = item; }
    std::u16string getClassName() const override { return u"BalloonCoordinator"; }

protected:
    void onInitialize() override;
    void onUpdate() override;
    void onRefresh() override;

private:
    struct Condition {
        bool equal;
        std::u16string feature;
        std::u16string value;
    };
    using Rule = std::vector<Condition>;
    struct Reason {
        // Empty for the item itself.
        std::u16string optionName;
        std::vector<Rule> rules;
        bool locked;
    };

    static std::vector<Rule> readConstraintRules(const CDB_ConstraintRule_S* rules);
    std::vector<Reason> collectReasons() const;
    WideStrings composeMessage(const std::vector<Reason>& reasons);
    std::u16string describeRule(const Rule& rule) const;
    std::u16string subjectDisplayName(const std::u16string& feature) const;
    std::u16string describePosition(const std::u16string& feature) const;
    bool isOnOffItem(const std::u16string& feature) const;
    void loadPositions();

    std::u16string optionName_;
    std::u16string targetItem_;
    std::shared_ptr<BalloonIconComponent> balloonIcon_;
    std::shared_ptr<LocalStorage> storage_;
    std::shared_ptr<Action> openDialog_;
    bool watchOptions_;
    std::u16string screenName_;
    std::unique_ptr<UiPositionTable> positions_;
    std::u16string positionsModel_;
};
