#pragma once

#include <memory>

class CriticalSection;
class DIContainer;
class DriverInfo;
class ListenerSet;
class LocalStorage;
class MetaDataIF;
class PrinterHandle;
class ShortcutModel;
class StringValueProvider;

// What all screens of a sheet share. It keeps none of it alive: what outlives the session finds
// empty pointers.
class GuiEnvironment {
public:
    GuiEnvironment(PrinterHandle* printer, MetaDataIF* settings, CriticalSection* lock,
                   const std::shared_ptr<DriverInfo>& driverInfo,
                   const std::shared_ptr<DIContainer>& container,
                   const std::shared_ptr<StringValueProvider>& values,
                   const std::shared_ptr<ListenerSet>& listeners,
                   const std::shared_ptr<LocalStorage>& storage,
                   const std::shared_ptr<ShortcutModel>& shortcutModel, bool rightToLeft)
        : printer_(printer),
          settings_(settings),
          lock_(lock),
          driverInfo_(driverInfo),
          container_(container),
          values_(values),
          listeners_(listeners),
          storage_(storage),
          shortcutModel_(shortcutModel),
          rightToLeft_(rightToLeft) {}

    PrinterHandle* getPrinter() const { return printer_; }
    MetaDataIF* getMetaData() const { return settings_; }
    CriticalSection* getLock() const { return lock_; }
    std::shared_ptr<DriverInfo> getDriverInfo() const { return driverInfo_.lock(); }
    std::shared_ptr<DIContainer> getDIContainer() const { return container_.lock(); }
    std::shared_ptr<StringValueProvider> getValueStore() const { return values_.lock(); }
    std::shared_ptr<ListenerSet> getListenerSet() const { return listeners_.lock(); }
    std::shared_ptr<LocalStorage> getLocalStorage() const { return storage_.lock(); }
    std::shared_ptr<ShortcutModel> getShortcutModel() const { return shortcutModel_.lock(); }
    bool isRightToLeft() const { return rightToLeft_; }

private:
    PrinterHandle* printer_;
    MetaDataIF* settings_;
    CriticalSection* lock_;
    std::weak_ptr<DriverInfo> driverInfo_;
    std::weak_ptr<DIContainer> container_;
    std::weak_ptr<StringValueProvider> values_;
    std::weak_ptr<ListenerSet> listeners_;
    std::weak_ptr<LocalStorage> storage_;
    std::weak_ptr<ShortcutModel> shortcutModel_;
    bool rightToLeft_;
};
