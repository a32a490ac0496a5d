#pragma once

#include <optional>

#include "entry/capabilities/capability_table.h"
#include "entry/capabilities/device_capability_answer.h"
#include "entry/component_factory_if.h"
#include "foundation/capabilities/feature_values.h"

// Works out what a printer is capable of, from its configuration and the settings of a DEVMODE.
class DeviceCapabilityHandler {
public:
    using Answer = std::optional<CapabilityAnswer>;

    // Without a DEVMODE the driver's defaults count. The arguments must outlive the object.
    DeviceCapabilityHandler(const PrinterEnvironment& environment, ComponentFactoryIF& factory,
                            const DEVMODEW* devmode)
        : environment_(environment), factory_(factory), devmode_(devmode) {}

    // None for an index that has no answer. `withOutput` tells that the caller takes more than the
    // count: some private indices then act. Throws when the model's data hold no numbers where
    // they should.
    Answer query(WORD index, bool withOutput);
    // Without its settings the printer has fewer answers than it will have.
    bool hasSettings() { return capsDB() != nullptr; }

private:
    // All are made when they are first needed, and null as long as they can't be made.
    MetaDataIF* metaData();
    CapsDBIF* capsDB();
    const DEVMODEW* devmodeOrDefault();

    std::u16string currentValueOf(const WCHAR* feature);
    bool isMediaTypeAsBinOn();

    Answer answerFields();
    Answer answerExtent(LONG CDB_RangeInfo_S::*limit, DWORD longest);
    Answer answerDriverVersion();
    Answer answerCopies();
    Answer answerSwitch(const WCHAR* feature);
    Answer answerPersonality();
    Answer answerPrintRate();
    Answer answerColorDevice();
    Answer answerPaperSizes();
    Answer answerReadyPapers();
    Answer answerPlatformType();
    Answer answerExtendedModel(WORD index, bool withOutput);
    // `add`(answer, option) writes the option's element.
    template <class Add>
    Answer listOptions(const WCHAR* feature, Add add);
    template <class Number>
    Answer listNumbers(const WCHAR* feature, LONG addend = 0);
    Answer listNames(const WCHAR* feature, DWORD width);
    // `list`(feature, addend) answers for one of the features that offer bins.
    template <class List>
    Answer listBins(List list);

    PrinterEnvironment environment_;
    ComponentFactoryIF& factory_;
    const DEVMODEW* devmode_;
    std::unique_ptr<DrvDevmode_S> defaultDevmode_;
    std::unique_ptr<MetaDataIF> settings_;
    CapsDBIF* capsDB_ = nullptr;
};
