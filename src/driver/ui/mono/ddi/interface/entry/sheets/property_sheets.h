#pragma once

#include <winddiui.h>

#include <map>
#include <optional>
#include <vector>

#include "devmode/record/validation.h"
#include "entry/driver_call.h"
#include "entry/printer_state.h"
#include "entry/sheets/gui_if.h"
#include "entry/sheets/lite_delegate_if.h"

// What a host that opens the sheet may ask to be told. It lies at UserData before the sheet begins.
struct PresetHooks {
    ULONG_PTR context;
    void(CALLBACK* afterApply)(ULONG_PTR context);
    // Takes the printer's new default DEVMODE, which is then not given to the spooler.
    BOOL(CALLBACK* applyDevmode)(ULONG_PTR context, DEVMODEW* devmode);
};

// One session of document settings or printer properties: with the pages of a property sheet, or
// without any, when applications ask for a DEVMODE. False and the failure values stand for whatever
// went wrong; nothing throws.
class PropertySheets : private LiteDelegateIF {
public:
    enum class Kind { Document, Device };

    PropertySheets(std::unique_ptr<DriverCall> call, Kind kind);
    ~PropertySheets() override;

    // Reads the settings and adds the pages. Applied settings go to `output` and, for a device, to
    // the printer. The sheet's structure is not kept.
    bool open(const PROPSHEETUI_INFO& sheet, const DEVMODEW* input, DEVMODEW* output);
    // Saves, unless the user cancelled. Answers CPSUI_OK when settings were saved at any time.
    LONG_PTR finish();

    // Does what fMode asks for. A positive answer tells success.
    LONG processWithoutUi(const DOCUMENTPROPERTYHEADER& header);
    // Goes on with another handle of the same printer; false when it is another's, when the printer
    // was set up differently since, or when the session opened its printer itself.
    bool attachPrinter(HANDLE printer);

private:
    // What is installed, by the options' names.
    using Options = std::map<std::u16string, std::u16string>;
    struct ConvertedDevmode {
        DrvDevmode_S input;
        DrvDevmode_S output;
    };

    void invoke(bool applied) override;
    void makeSettings();
    bool readSettings(const DEVMODEW* input, DEVMODEW* output);
    bool showGui(const PROPSHEETUI_INFO& sheet);
    // Whether the user may change the printer itself.
    bool isPrinterChangeable();
    bool save();
    void tellNotSaved();
    void refreshAfterApply();
    DriverCall callForEverybody() const;
    void writeNewModelsDefault();
    void writePrinterDefault(DrvDevmode_S printerDefault);
    std::u16string getModelName() const;
    Options readOptions() const;
    void applyOptionsToPrinterDefault();
    bool getDefaultDevmode(DEVMODEW* output);
    bool mergeDevmode(const DEVMODEW* input, DEVMODEW* output);
    bool mergeForJobSeparation(const DEVMODEW* input, DEVMODEW* output);

    std::unique_ptr<DriverCall> call_;
    Kind kind_;
    PrinterState state_;
    std::optional<PresetHooks> presetHooks_;
    HANDLE sheet_ = nullptr;
    PFNCOMPROPSHEET sheetFunction_ = nullptr;
    // Else the pages can only be looked at.
    bool isChangeable_ = false;
    bool cancelled_ = false;
    bool saved_ = false;
    // As they were saved last.
    Options options_;
    std::u16string model_;
    // Until the new model's settings are the printer's default, too.
    bool isModelNew_ = false;
    std::vector<ConvertedDevmode> converted_;
    std::optional<DrvDevmode_S> default_;
    std::unique_ptr<MetaDataIF> settings_;
    std::unique_ptr<ValidationIF> validation_;
    // Its pages use all the rest.
    std::unique_ptr<GuiIF> gui_;
};
