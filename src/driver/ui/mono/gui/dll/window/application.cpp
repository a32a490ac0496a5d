#include "window/application.h"

#include <algorithm>

#include "foundation/capabilities/meta_data_if.h"
#include "foundation/capabilities/paper_db_if.h"
#include "foundation/json/json_path.h"
#include "foundation/system/scope_guard.h"
#include "foundation/text/strings.h"
#include "window/coordinator.h"
#include "window/listener_set.h"
#include "window/string_value_provider.h"

namespace {

WideStrings copyNames(const CDB_Name_S* list) {
    WideStrings names;
    for (; list; list = list->next) {
        if (list->name)
            names.emplace_back(list->name);
    }
    return names;
}

std::u16string makeNameArray(const WideStrings& names) {
    std::u16string text;
    for (const std::u16string& name : names)
        text += (text.empty() ? u"[\"" : u",\"") + escapeJsonText(name) + u'"';
    return text.empty() ? text : text + u']';
}

}  // namespace

std::shared_ptr<Application> Application::create(MetaDataIF* settings,
                                                 const std::shared_ptr<DriverInfo>& driverInfo,
                                                 const std::shared_ptr<StringValueProvider>& values,
                                                 const std::shared_ptr<ListenerSet>& listeners) {
    auto application = std::make_shared<Application>(settings, driverInfo, values);
    application->setListenerSet(listeners);
    return application;
}

Application::Application(MetaDataIF* settings, std::shared_ptr<DriverInfo> driverInfo,
                         std::shared_ptr<StringValueProvider> values)
    : values_(std::move(values)), settings_(settings), driverInfo_(std::move(driverInfo)) {}

Application::~Application() {
    setListenerSet(nullptr);
    for (const std::shared_ptr<ListenerSet>& listeners : childListeners_)
        listeners->remove(this);
}

void Application::initialize() {
    forEachObserver([](Coordinator& observer) { observer.initialize(); });
    refreshObservers();
}

void Application::release() {
    observers_.clear();
    servedNames_.clear();
    priorValues_.clear();
    markStale();
    dropStaleItems();
    settings_ = nullptr;
}

void Application::addObserver(const std::shared_ptr<Coordinator>& coordinator) {
    if (coordinator)
        observers_.push_back(coordinator);
}

bool Application::setValue(const std::u16string& name, const std::u16string& value, bool share) {
    const std::shared_ptr<Application> self = weak_from_this().lock();
    const bool isStored = storeHolds(name) && values_->setValue(name, value);
    const bool set = isStored ? finishSetting(true, share) : setCapabilityValue(name, value, share);
    if (set)
        chosenNames_.insert(name);
    return set;
}

bool Application::setCapabilityValue(const std::u16string& name, const std::u16string& value,
                                     bool share) {
    CapsDBIF* capabilities = this->capabilities();
    return finishSetting(
        capabilities && capabilities->SetItemCurrentValue(name.c_str(), value.c_str(), 0), share);
}

bool Application::finishSetting(bool set, bool share) {
    const std::shared_ptr<Application> self = weak_from_this().lock();
    if (set)
        invalidate();
    // A refused value is taken back on the screen, too.
    if (set && share)
        updateAll(false);
    else
        update(true, false);
    return set;
}

void Application::setValues(const Values& values, bool all) {
    Values rest = values;
    std::erase_if(rest, [this](const Values::value_type& pair) {
        return storeHolds(pair.first) && values_->setValue(pair.first, pair.second);
    });
    if (CapsDBIF* capabilities = this->capabilities())
        capabilities->SetMultiItemCurrentValue(makeQuotedPairList(all ? values : rest).c_str());
    invalidate();
}

void Application::resetValues(WideStrings names) {
    const auto ofStore =
        std::stable_partition(names.begin(), names.end(),
                              [this](const std::u16string& name) { return !storeHolds(name); });
    const WideStrings stored(ofStore, names.end());
    names.erase(ofStore, names.end());
    if (CapsDBIF* capabilities = this->capabilities())
        capabilities->ResetMultiItemCurrentValue(makeNameArray(names).c_str());
    if (!stored.empty())
        values_->resetValues(stored);
    invalidate();
}

const CDB_Item_S* Application::getItem(const std::u16string& name) {
    dropStaleItems();
    if (const CDB_Item_S* item = findCachedItem(name))
        return item;
    if (storeHolds(name)) {
        if (const CDB_Item_S* item = values_->getItem(name))
            return item;
    }
    CapsItem item = getCapsItem(capabilities(), name.c_str());
    return item ? items_.emplace(name, std::move(item)).first->second.get() : nullptr;
}

NullableText Application::getValue(const std::u16string& name) {
    dropStaleItems();
    if (const CDB_Item_S* item = findCachedItem(name))
        return NullableText(item->currentValue);
    if (storeHolds(name)) {
        const CDB_Item_S* item = values_->getItem(name);
        if (item && item->currentValue && *item->currentValue)
            return NullableText(item->currentValue);
    }
    return readCapabilityValue(name);
}

NullableText Application::getCapabilityValue(const std::u16string& name) {
    dropStaleItems();
    if (const CDB_Item_S* item = findCachedItem(name))
        return NullableText(item->currentValue);
    return readCapabilityValue(name);
}

NullableText Application::readCapabilityValue(const std::u16string& name) const {
    const std::optional<std::u16string> value = findItemCurrentValue(capabilities(), name.c_str());
    return NullableText(value ? value->c_str() : nullptr);
}

std::u16string Application::getModelName() {
    CapsDBIF* capabilities = this->capabilities();
    const WCHAR* model = capabilities ? capabilities->GetModelName() : nullptr;
    return model ? model : u"";
}

PaperExtent Application::getPaperInfo(const std::u16string& /*item*/, const std::u16string& paper,
                                      PaperUnit unit) {
    PaperDB* papers = settings_ ? settings_->getPaperDB() : nullptr;
    if (!papers)
        return {};
    const WCHAR* selector = papers->getSelector();
    const CDB_Item_S* table = selector ? getItem(selector) : nullptr;
    PaperExtent size;
    if (!papers->getPaperSize(size, table ? table->currentValue : nullptr, paper.c_str(), unit,
                              sameResolution, sameResolution))
        return {};
    if (isSynchrocutFeature(paper) && !getSynchrocutMaxCutSize(size, capabilities(), unit))
        return {};
    return size;
}

void Application::checkModelChange() {
    const std::u16string model = getModelName();
    if (model == modelName_)
        return;
    const bool isFirst = modelName_.empty();
    modelName_ = model;
    if (isFirst)
        return;
    forEachObserver([](Coordinator& observer) { observer.updateAvailability(); });
    refreshObservers();
}

const WideStrings& Application::getFeatureNames() {
    dropOutdatedNames();
    CapsDBIF* capabilities = this->capabilities();
    if (featureNames_.empty() && capabilities)
        featureNames_ = copyNames(capabilities->GetFeatureNameList());
    return featureNames_;
}

const WideStrings& Application::getOptionNames() {
    dropOutdatedNames();
    CapsDBIF* capabilities = this->capabilities();
    if (optionNames_.empty() && capabilities)
        optionNames_ = copyNames(capabilities->GetOptionNameList());
    return optionNames_;
}

void Application::dropOutdatedNames() {
    std::u16string model = getModelName();
    if (model == modelOfNames_)
        return;
    modelOfNames_ = std::move(model);
    featureNames_.clear();
    optionNames_.clear();
}

int Application::updateFromDevice(bool queryDevice) {
    const std::shared_ptr<Application> self = weak_from_this().lock();
    // The query may find another model than this one.
    checkModelChange();
    // The device's answers count more.
    const Values chosen = queryDevice ? Values() : getChosenValues();
    CapsDBIF* capabilities = this->capabilities();
    const int result = capabilities ? capabilities->DoUpdateNow(queryDevice) : 0;
    invalidate();
    if (getModelName() != modelName_ && !chosen.empty())
        setValues(chosen, true);
    checkModelChange();
    updateAll(true);
    return result;
}

Application::Values Application::getChosenValues() const {
    std::set<std::u16string> names = chosenNames_;
    if (listeners_) {
        for (const Application* screen : listeners_->members())
            names.insert(screen->chosenNames_.begin(), screen->chosenNames_.end());
    }
    Values values;
    for (const std::u16string& name : names) {
        if (const NullableText value = readCapabilityValue(name); !value.isNull())
            values.emplace(name, value.text());
    }
    return values;
}

void Application::notifyChanged(const std::u16string& name, bool track) {
    if (track) {
        if (std::find(changedNames_.begin(), changedNames_.end(), name) == changedNames_.end())
            changedNames_.push_back(name);
        if (values_)
            values_->forget(name);
    }
    if (servedNames_.contains(name))
        return;
    if (const CDB_Item_S* item = getItem(name)) {
        servedNames_.insert(name);
        priorValues_.emplace(name, item->currentValue ? item->currentValue : u"");
    }
}

void Application::resetChangedToDefaults() {
    const std::shared_ptr<Application> self = weak_from_this().lock();
    resetValues({servedNames_.begin(), servedNames_.end()});
    if (values_)
        values_->refresh(changedNames_);
    forEachObserver([](Coordinator& observer) { observer.restoreDefaults(); });
    updateAll(false);
}

void Application::revert() {
    setValues(priorValues_, true);
    broadcast();
}

void Application::update(bool notifyChildren, bool commit) {
    const std::shared_ptr<Application> self = weak_from_this().lock();
    if (commit && values_)
        values_->refresh(changedNames_);
    refreshObservers();
    if (!notifyChildren)
        return;
    const std::vector<std::shared_ptr<ListenerSet>> children = childListeners_;
    for (const std::shared_ptr<ListenerSet>& listeners : children)
        listeners->broadcast(this, commit);
}

void Application::updateAll(bool commit) {
    const std::shared_ptr<Application> self = weak_from_this().lock();
    // The screens within this one are usually the sheet's, too; each shows its values once.
    std::vector<std::weak_ptr<Application>> others;
    std::set<const Application*> seen{this};
    const auto add = [&](const ListenerSet& listeners) {
        for (Application* member : listeners.members()) {
            if (seen.insert(member).second)
                others.push_back(member->weak_from_this());
        }
    };
    for (const std::shared_ptr<ListenerSet>& listeners : childListeners_)
        add(*listeners);
    if (listeners_)
        add(*listeners_);

    update(false, commit);
    for (const std::weak_ptr<Application>& entry : others) {
        if (const std::shared_ptr<Application> other = entry.lock())
            other->update(false, commit);
    }
}

void Application::broadcast() {
    // The set may be changed while its members refresh.
    if (const std::shared_ptr<ListenerSet> listeners = listeners_)
        listeners->broadcast(this, false);
}

void Application::store(bool share) {
    if (values_)
        values_->commit(changedNames_);
    if (share)
        broadcast();
}

void Application::invalidate() {
    markStale();
    if (listeners_) {
        listeners_->invalidateAll();
        return;
    }
    for (const std::shared_ptr<ListenerSet>& listeners : childListeners_)
        listeners->invalidateAll();
}

void Application::addListenerSet(const std::shared_ptr<ListenerSet>& listeners) {
    if (!listeners)
        return;
    childListeners_.push_back(listeners);
    listeners->add(this);
}

void Application::setListenerSet(const std::shared_ptr<ListenerSet>& listeners) {
    if (listeners_)
        listeners_->remove(this);
    listeners_ = listeners;
    if (listeners_)
        listeners_->add(this);
}

CapsDBIF* Application::capabilities() const {
    return settings_ ? settings_->getCapsDB() : nullptr;
}

bool Application::storeHolds(const std::u16string& name) const {
    return values_ && values_->holds(name);
}

const CDB_Item_S* Application::findCachedItem(const std::u16string& name) const {
    const auto item = items_.find(name);
    return item == items_.end() ? nullptr : item->second.get();
}

void Application::dropStaleItems() {
    if (!stale_)
        return;
    stale_ = false;
    if (observersRunning_ > 0) {
        for (auto& [name, item] : items_)
            retiredItems_.push_back(std::move(item));
    }
    items_.clear();
}

void Application::refreshObservers() {
    if (!readOnly_)
        forEachObserver([](Coordinator& observer) { observer.refresh(); });
}

template <class Operation>
void Application::forEachObserver(Operation operation) {
    const std::shared_ptr<Application> self = weak_from_this().lock();
    const std::vector<std::weak_ptr<Coordinator>> observers = observers_;
    ++observersRunning_;
    const ScopeGuard leave([this] {
        if (--observersRunning_ == 0)
            retiredItems_.clear();
    });
    for (const std::weak_ptr<Coordinator>& entry : observers) {
        // One of them may have ended the screen.
        if (observers_.empty())
            return;
        if (const std::shared_ptr<Coordinator> observer = entry.lock())
            operation(*observer);
    }
}
