#pragma once

#include <map>

#include "foundation/capabilities/cdb_records.h"
#include "foundation/system/basic_types.h"
#include "window/coordinator.h"

class CriticalSection;
class ImageBoxComponent;
class LocalStorage;
class PainterPlugin;
class PrinterHandle;

// Shows a page as the present settings make it, drawn by a plug-in.
class ConfigImageCoordinator : public Coordinator,
                               public CreatedAsObserver<ConfigImageCoordinator> {
public:
    // The document at `configFileUri` names the settings that the plug-in `dllName` draws. With
    // `eraseBackground`, what was there before is wiped away.
    ConfigImageCoordinator(std::u16string name, CriticalSection* lock,
                           std::shared_ptr<Application> application, HWND window,
                           std::shared_ptr<LocalStorage> storage, PrinterHandle* printer,
                           std::u16string configFileUri, std::u16string dllName, bool transparent,
                           bool eraseBackground);
    ~ConfigImageCoordinator() override;

    // The first one stays.
    void attachImageBox(const std::shared_ptr<ImageBoxComponent>& component);
    const std::u16string& getConfigFileUri() const { return configFileUri_; }
    const std::u16string& getDllName() const { return dllName_; }
    std::u16string getClassName() const override { return u"ConfigImageCoordinator"; }

protected:
    void onInitialize() override;
    void onUpdate() override;
    void onRefresh() override;

private:
    using Values = std::map<std::u16string, std::u16string>;

    void adjustPrintSize();
    void addDerivedValues();
    WideStrings getOfferedOptionNames(const std::u16string& item) const;
    bool needsBackgroundErase(const Values& shown) const;

    CriticalSection* lock_;
    PrinterHandle* printer_;
    std::shared_ptr<LocalStorage> storage_;
    std::u16string configFileUri_;
    std::u16string dllName_;
    bool transparent_;
    bool eraseBackground_;
    std::shared_ptr<ImageBoxComponent> imageBox_;
    std::shared_ptr<PainterPlugin> painter_;
    Values values_;
    LONG width_ = 0;
    LONG height_ = 0;
};
