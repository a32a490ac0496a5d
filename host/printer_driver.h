#pragma once

#include <winddiui.h>

#include <optional>
#include <string>
#include <vector>

#include "module.h"
#include "printer.h"

// A DEVMODE with everything that belongs to it.
class Devmode {
public:
    explicit Devmode(std::size_t size) : bytes_(size) {}
    // Throws when the bytes are fewer than the DEVMODE in them says.
    explicit Devmode(std::vector<BYTE> bytes);

    DEVMODEW* get() { return reinterpret_cast<DEVMODEW*>(bytes_.data()); }
    const DEVMODEW& operator*() const { return *reinterpret_cast<const DEVMODEW*>(bytes_.data()); }
    const std::vector<BYTE>& bytes() const { return bytes_; }

private:
    std::vector<BYTE> bytes_;
};

// A printer's driver as applications reach it through the print system: with DeviceCapabilities and
// DocumentProperties.
class PrinterDriver {
public:
    explicit PrinterDriver(const std::u16string& printerName, DWORD access = PRINTER_ACCESS_USE);

    // None when the driver doesn't answer.
    std::optional<DWORD> capability(WORD index) const;
    template <class Element>
    std::optional<std::vector<Element>> capabilityList(WORD index) const {
        const std::optional<DWORD> count = capability(index);
        if (!count)
            return std::nullopt;
        std::vector<Element> elements(*count);
        elements.resize(ask(index, elements.data()).value_or(0));
        return elements;
    }
    // Texts in fields of that many characters.
    template <std::size_t width>
    std::optional<std::vector<std::u16string>> capabilityTexts(WORD index) const {
        struct Field {
            WCHAR text[width];
        };
        const auto fields = capabilityList<Field>(index);
        if (!fields)
            return std::nullopt;
        std::vector<std::u16string> texts;
        for (const Field& field : *fields)
            texts.emplace_back(field.text);
        return texts;
    }

    Devmode defaultSettings() const;
    // What the driver makes of the settings: its own DEVMODE, in which all fit together.
    Devmode merge(Devmode settings) const;

    const Printer& printer() const { return printer_; }
    const Module& module() const { return module_; }

private:
    std::optional<DWORD> ask(WORD index, void* output) const;
    Devmode documentProperties(DEVMODEW* input) const;
    LONG documentProperties(DEVMODEW* input, DEVMODEW* output, DWORD mode) const;

    std::u16string name_;
    Printer printer_;
    Module module_;
};
