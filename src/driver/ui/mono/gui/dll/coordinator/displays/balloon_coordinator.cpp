#include "coordinator/displays/balloon_coordinator.h"

#include <algorithm>

#include "coordinator/displays/ui_position_table.h"
#include "foundation/capabilities/feature_values.h"
#include "foundation/capabilities/lang_db_if.h"
#include "foundation/text/strings.h"
#include "script/di/bound_action.h"
#include "window/application.h"
#include "window/controls/items/wording_lookup.h"
#include "window/controls/pictures/balloon_icon_component.h"
#include "window/wordings.h"

namespace {

const CDB_PickOneElement_S* optionsOf(const CDB_Item_S& item) {
    return isItemKind(item.kind, u"pickone")
               ? static_cast<const CDB_PickOneElement_S*>(item.kindData)
               : nullptr;
}

void replaceFirst(std::u16string& text, std::u16string_view placeholder,
                  const std::u16string& replacement) {
    if (const std::size_t position = text.find(placeholder); position != std::u16string::npos)
        text.replace(position, placeholder.size(), replacement);
}

}  // namespace

BalloonCoordinator::BalloonCoordinator(std::u16string name,
                                       std::shared_ptr<Application> application, HWND window,
                                       MetaDataIF* settings, std::shared_ptr<LocalStorage> storage,
                                       std::shared_ptr<Action> openDialog, bool watchOptions,
                                       std::u16string screenName)
    : Coordinator(std::move(name), std::move(application), window, settings),
      storage_(std::move(storage)),
      openDialog_(std::move(openDialog)),
      watchOptions_(watchOptions),
      screenName_(std::move(screenName)) {}

BalloonCoordinator::~BalloonCoordinator() = default;

std::shared_ptr<BalloonCoordinator> BalloonCoordinator::createForFeature(
    std::u16string name, std::u16string optionName, std::shared_ptr<Application> application,
    HWND window, MetaDataIF* settings, std::shared_ptr<LocalStorage> storage,
    std::shared_ptr<Action> openDialog, std::u16string screenName) {
    auto coordinator =
        create(std::move(name), std::move(application), window, settings, std::move(storage),
               std::move(openDialog), true, std::move(screenName));
    coordinator->optionName_ = std::move(optionName);
    return coordinator;
}

void BalloonCoordinator::attachBalloonIcon(const std::shared_ptr<BalloonIconComponent>& icon) {
    if (icon)
        balloonIcon_ = icon;
}

void BalloonCoordinator::onInitialize() {
    if (balloonIcon_)
        balloonIcon_->setText(getItemDisplayName(settings(), getName()) + u" " +
                              getWording(settings(), u"tip_balloon"));
}

void BalloonCoordinator::onRefresh() {
    if (!application() || !balloonIcon_)
        return;
    const CDB_Item_S* item = application()->getItem(getName());
    bool isLimited = item && !item->hidden && (item->constrained || item->customizationFixed);
    if (item && !item->hidden && watchOptions_) {
        for (const auto* option = optionsOf(*item); option; option = option->next) {
            if ((option->constrained || option->locked) &&
                (optionName_.empty() || optionName_ == textOrEmpty(option->name)))
                isLimited = true;
        }
    }
    if (isLimited)
        balloonIcon_->showIcon();
    else
        balloonIcon_->hideIcon();
}

void BalloonCoordinator::onUpdate() {
    const WideStrings lines =
        application() && application()->isReadOnly()
            ? WideStrings{getWordingOr(settings(), u"balloon_readonly",
                                       u"You may not change this printer's settings.")}
            : composeMessage(collectReasons());
    setJsonStringArray(storage_->tempDocument(), u".balloon_message", lines);
    if (openDialog_)
        openDialog_->execute();
}

std::vector<BalloonCoordinator::Reason> BalloonCoordinator::collectReasons() const {
    std::vector<Reason> reasons;
    const auto add = [&](const std::u16string& option, bool constrained, bool locked,
                         const CDB_ConstraintRule_S* constraints) {
        std::vector<Rule> rules =
            constrained ? readConstraintRules(constraints) : std::vector<Rule>();
        if (!rules.empty() || locked)
            reasons.push_back({option, std::move(rules), locked});
    };
    const std::u16string& name = targetItem_.empty() ? getName() : targetItem_;
    const CDB_Item_S* item = application() ? application()->getItem(name) : nullptr;
    if (!item)
        return reasons;
    add({}, item->constrained, item->customizationFixed, item->constraints);
    if (!reasons.empty())
        return reasons;
    for (const auto* option = optionsOf(*item); option; option = option->next) {
        const std::u16string optionName = textOrEmpty(option->name);
        if (optionName_.empty() || optionName_ == optionName)
            add(optionName, option->constrained, option->locked, option->constraints);
    }
    return reasons;
}

std::vector<BalloonCoordinator::Rule> BalloonCoordinator::readConstraintRules(
    const CDB_ConstraintRule_S* constraints) {
    std::vector<Rule> rules;
    for (; constraints; constraints = constraints->next) {
        if (!constraints->inForce)
            continue;
        Rule rule;
        for (const auto* condition = constraints->conditions; condition;
             condition = condition->next) {
            if (!condition->hidden)
                rule.push_back({textOrEmpty(condition->operation) == u"==",
                                textOrEmpty(condition->itemName), textOrEmpty(condition->value)});
        }
        if (!rule.empty())
            rules.push_back(std::move(rule));
    }
    return rules;
}

WideStrings BalloonCoordinator::composeMessage(const std::vector<Reason>& reasons) {
    const std::u16string fixedText =
        getWording(settings(), u"balloon_" + getName(), exactWordingKey);
    if (targetItem_.empty() && !fixedText.empty())
        return {fixedText + u"\n"};
    if (!reasons.empty())
        loadPositions();
    WideStrings lines;
    for (const Reason& reason : reasons) {
        if (!lines.empty())
            lines.emplace_back();
        const bool isOfItem = reason.optionName.empty();
        std::u16string heading = getWording(settings(), u"balloon_reason");
        replaceFirst(heading, u"$item",
                     isOfItem
                         ? getItemDisplayName(settings(), getName())
                         : WordingLookup(settings()).elementWording(getName(), reason.optionName));
        lines.push_back(std::move(heading));
        for (const Rule& rule : reason.rules)
            lines.push_back(describeRule(rule));
        if (reason.locked)
            lines.push_back(getWording(
                settings(), isOfItem ? u"balloon_locked_item" : u"balloon_locked_element"));
    }
    return lines;
}

std::u16string BalloonCoordinator::describeRule(const Rule& rule) const {
    std::u16string line = u"- ";
    for (Condition condition : rule) {
        // A switch is named by the value that would lift the limit.
        if (condition.equal && isOnOffItem(condition.feature)) {
            condition.equal = false;
            condition.value = condition.value == u"on" ? u"off" : u"on";
        }
        std::u16string phrase =
            getWording(settings(), condition.equal ? u"balloon_condition_equal"
                                                   : u"balloon_condition_notequal");
        replaceFirst(phrase, u"[$sbj]", subjectDisplayName(condition.feature));
        replaceFirst(phrase, u"$obj",
                     WordingLookup(settings()).elementWording(condition.feature, condition.value));
        line += phrase + u"  ";
    }
    return line;
}

std::u16string BalloonCoordinator::subjectDisplayName(const std::u16string& feature) const {
    const std::u16string position = describePosition(feature);
    return position.empty() ? u"[" + getItemDisplayName(settings(), feature) + u"]" : position;
}

// "[Page]-[Group]-[Setting]", from what follows the present screen.
std::u16string BalloonCoordinator::describePosition(const std::u16string& feature) const {
    if (!positions_)
        return {};
    const WideStrings position = positions_->featurePosition(feature);
    const auto screen = std::ranges::find(position, positions_->substitute(screenName_));
    WideStrings parts;
    for (auto element = screen == position.end() ? position.begin() : screen + 1;
         element != position.end(); ++element) {
        if (!positions_->isNotDisplayed(*element))
            parts.push_back(u"[" + getItemDisplayName(settings(), *element) + u"]");
    }
    return joinStrings(parts, u"-");
}

bool BalloonCoordinator::isOnOffItem(const std::u16string& feature) const {
    const CDB_Item_S* item = application()->getItem(feature);
    const WideStrings options = getPickOneElementNames(item, false);
    return options.size() == 2 && std::ranges::all_of(options, [](const std::u16string& option) {
               return option == u"on" || option == u"off";
           });
}

void BalloonCoordinator::loadPositions() {
    const std::u16string model = application()->getModelName();
    if (positions_ && model == positionsModel_)
        return;
    positions_ =
        std::make_unique<UiPositionTable>(UiPositionTable::load(*storage_->getReadOnly(), model));
    positionsModel_ = model;
}
