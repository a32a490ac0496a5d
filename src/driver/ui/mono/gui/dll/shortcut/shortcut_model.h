#pragma once

#include <utility>

#include "shortcut/shortcut_selection.h"

class DriverInfo;
class LocalStorage;
class MetaDataIF;

// All that a sheet knows of shortcuts: the stored ones, the current one, and what the user may do.
//
// Without shortcuts in the driver's package there is neither collection nor selection. Both are
// replaced when the stored shortcuts are read again: ask for them each time.
class ShortcutModel : public std::enable_shared_from_this<ShortcutModel> {
public:
    // `sheetKind` is "documentproperties" or "deviceproperties". Empty when the object can't be
    // made.
    static std::shared_ptr<ShortcutModel> create(const std::shared_ptr<Application>& application,
                                                 const std::shared_ptr<LocalStorage>& localStorage,
                                                 MetaDataIF* settings,
                                                 const std::shared_ptr<DriverInfo>& driverInfo,
                                                 const std::u16string& sheetKind);
    ShortcutModel(std::shared_ptr<Application> application,
                  std::shared_ptr<LocalStorage> localStorage, MetaDataIF* settings,
                  std::shared_ptr<DriverInfo> driverInfo, std::u16string sheetKind);
    ~ShortcutModel();

    // Reads everything anew. When it fails, what was read before stays.
    bool load();
    // The rights and the device may have changed on the printer's sheet.
    void reloadIfDeviceProperties();

    const std::shared_ptr<LocalStorage>& getLocalStorage() const { return localStorage_; }
    const std::shared_ptr<ShortcutCollection>& getShortcutCollection() const { return collection_; }
    const std::shared_ptr<ShortcutSelection>& getShortcutSelection() const { return selection_; }
    const std::u16string& getSheetKind() const { return sheetKind_; }

    // The one that is kept with the settings.
    std::u16string currentShortcutId() const;
    void setCurrentShortcutId(const std::u16string& id);
    // Shows its name as the current one.
    void selectCurrent(const std::u16string& id);
    // After settings changed.
    void followSelection();

    // As people read them; a missing shortcut has empty texts. Keys are "name" and "comment".
    std::u16string shortcutText(const Shortcut* shortcut, const std::u16string& key) const;
    std::u16string typeLabel(const Shortcut* shortcut) const;
    // Name, comment and type.
    WideStrings nameAndComment(const Shortcut* shortcut) const;
    // Names the picture of a shared or personal shortcut; empty for the others.
    std::u16string typeWordingKey(const Shortcut* shortcut) const;

    // Whether a new shortcut may not have the name. Unless `strict`, one of the same name may be
    // replaced where the settings allow it.
    bool isNameInUse(const std::u16string& name, ShortcutKind kind, bool strict) const;
    // No shortcut may have these.
    WideStrings reservedNames() const;
    // For the fields in which names are typed.
    void publishProhibitedNames();
    // The stored shortcuts were changed.
    void markUpdated();
    bool takeUpdatedFlag() { return std::exchange(updated_, false); }

    // The settings as they are don't appear among the shortcuts.
    bool isUnregisteredPresetHidden() const { return unregisteredPresetHidden_; }
    bool exportsAllSettings() const { return exportAllSettings_; }
    // Whether what is shared by all users can be changed.
    bool isSharedWritable() const { return sharedWritable_; }

    // Tells the user that a shortcut couldn't be stored.
    void warnNotStored(HWND owner) const;

private:
    class UpdateNotifier;

    bool isOn(const std::u16string& item) const;
    bool makePrinterDataWritable();

    MetaDataIF* settings_;
    std::shared_ptr<Application> application_;
    std::shared_ptr<LocalStorage> localStorage_;
    std::shared_ptr<DriverInfo> driverInfo_;
    std::shared_ptr<UpdateNotifier> notifier_;
    std::shared_ptr<ShortcutCollection> collection_;
    std::shared_ptr<ShortcutSelection> selection_;
    std::u16string sheetKind_;
    bool updated_ = false;
    bool unregisteredPresetHidden_ = false;
    bool exportAllSettings_ = false;
    bool sharedWritable_ = false;
};
