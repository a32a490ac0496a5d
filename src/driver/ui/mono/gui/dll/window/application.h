#pragma once

#include <windef.h>

#include <map>
#include <memory>
#include <set>
#include <string>
#include <vector>

#include "foundation/capabilities/feature_values.h"
#include "foundation/system/basic_types.h"

class Coordinator;
class DriverInfo;
class ListenerSet;
class MetaDataIF;
class StringValueProvider;

// A text that may be missing altogether.
class NullableText {
public:
    explicit NullableText(const WCHAR* text = nullptr)
        : text_(text ? text : u""), isNull_(text == nullptr) {}

    bool isNull() const { return isNull_; }
    const std::u16string& text() const { return text_; }
    // Null when there is no text.
    const WCHAR* c_str() const { return isNull_ ? nullptr : text_.c_str(); }

private:
    std::u16string text_;
    bool isNull_;
};

// One screen's way to the settings. Its coordinators read and change values here and are told to
// show them again; the other screens of the sheet learn of a change through the listener set.
//
// It remembers what each value was before the screen first touched it, for Cancel.
class Application : public std::enable_shared_from_this<Application> {
public:
    using Values = std::map<std::u16string, std::u16string>;

    // Empty when the object can't be made. The listener set may be empty.
    static std::shared_ptr<Application> create(MetaDataIF* settings,
                                               const std::shared_ptr<DriverInfo>& driverInfo,
                                               const std::shared_ptr<StringValueProvider>& values,
                                               const std::shared_ptr<ListenerSet>& listeners);
    Application(MetaDataIF* settings, std::shared_ptr<DriverInfo> driverInfo,
                std::shared_ptr<StringValueProvider> values);
    ~Application();
    Application(const Application&) = delete;
    Application& operator=(const Application&) = delete;

    // Starts the observers, once the screen stands.
    void initialize();
    // The screen is gone: from now on there are no observers and no settings.
    void release();
    void addObserver(const std::shared_ptr<Coordinator>& coordinator);

    // True when the value was taken. `share` shows it on the other screens, too.
    bool setValue(const std::u16string& name, const std::u16string& value, bool share);
    // Past the sheet's own store.
    bool setCapabilityValue(const std::u16string& name, const std::u16string& value, bool share);
    // In one step, without refreshing anything. With `all`, the capabilities get even the values
    // that the sheet's own store took.
    void setValues(const Values& values, bool all);
    void resetValues(WideStrings names);

    // For texts in the user's language.
    MetaDataIF* settings() const { return settings_; }
    // Null when there is none. Good until the next read after any change.
    const CDB_Item_S* getItem(const std::u16string& name);
    NullableText getValue(const std::u16string& name);
    NullableText getCapabilityValue(const std::u16string& name);
    std::u16string getModelName();
    // {0, 0} when the paper is unknown.
    PaperExtent getPaperInfo(const std::u16string& item, const std::u16string& paper,
                             PaperUnit unit);

    // Tells the observers when the device has become another model.
    void checkModelChange();
    // Of the present model.
    const WideStrings& getFeatureNames();
    const WideStrings& getOptionNames();
    // Has the capabilities take over the chosen model or, with `queryDevice`, ask the device;
    // answers their code. What was chosen on the sheet stays with a chosen model that has it.
    int updateFromDevice(bool queryDevice);

    // A coordinator is about to serve this item: its present value is what Cancel brings back.
    // `track` counts it as changed.
    void notifyChanged(const std::u16string& name, bool track);
    // Of the items that this screen serves.
    void resetChangedToDefaults();
    // Those of other screens, which end with this one. What is known already is older.
    void keepPriorValues(const Values& values) {
        priorValues_.insert(values.begin(), values.end());
    }
    // Brings the prior values back.
    void revert();
    const Values& getPriorValues() const { return priorValues_; }

    // Shows all values again on this screen, those within it and the sheet's others.
    void updateAll(bool commit);
    // Of this screen; with `notifyChildren`, also on the screens within this one.
    void update(bool notifyChildren, bool commit);
    // Has the sheet's other screens show their values again.
    void broadcast();
    void store(bool share);
    // Marks every screen's items as outdated.
    void invalidate();
    // This screen's alone; the listener set calls it.
    void markStale() { stale_ = true; }
    // While read-only, nothing is shown anew.
    void setReadOnly(bool readOnly) { readOnly_ = readOnly; }
    bool isReadOnly() const { return readOnly_; }

    // The screens within this one.
    void addListenerSet(const std::shared_ptr<ListenerSet>& listeners);
    // Changes the set that shares values with this one; empty takes it out of all sharing.
    void setListenerSet(const std::shared_ptr<ListenerSet>& listeners);

private:
    CapsDBIF* capabilities() const;
    // On all screens of the sheet.
    Values getChosenValues() const;
    bool storeHolds(const std::u16string& name) const;
    void dropStaleItems();
    bool finishSetting(bool set, bool share);
    NullableText readCapabilityValue(const std::u16string& name) const;
    const CDB_Item_S* findCachedItem(const std::u16string& name) const;
    void refreshObservers();
    template <class Operation>
    void forEachObserver(Operation operation);
    // Empties the lists of names when they are another model's.
    void dropOutdatedNames();

    std::map<std::u16string, CapsItem> items_;
    // Outdated items that an observer may still be showing.
    std::vector<CapsItem> retiredItems_;
    int observersRunning_ = 0;
    std::vector<std::weak_ptr<Coordinator>> observers_;
    std::set<std::u16string> servedNames_;
    Values priorValues_;
    WideStrings changedNames_;
    std::set<std::u16string> chosenNames_;
    std::shared_ptr<StringValueProvider> values_;
    MetaDataIF* settings_;
    std::shared_ptr<DriverInfo> driverInfo_;
    bool stale_ = false;
    std::u16string modelName_;
    std::u16string modelOfNames_;
    WideStrings featureNames_;
    WideStrings optionNames_;
    std::shared_ptr<ListenerSet> listeners_;
    std::vector<std::shared_ptr<ListenerSet>> childListeners_;
    bool readOnly_ = false;
};
