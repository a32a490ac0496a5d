// One page of a property sheet.
#pragma once

#include <prsht.h>

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "ui/dialogs/template.h"

namespace platform {

class SheetPage {
public:
    explicit SheetPage(const PROPSHEETPAGEW& values);
    ~SheetPage();
    SheetPage(const SheetPage&) = delete;
    SheetPage& operator=(const SheetPage&) = delete;

    // Pages that wait for their first showing lose procedures that are gone.
    static void resetProcedures(const std::function<bool(const void*)>& isGone);

    static HPROPSHEETPAGE add(std::shared_ptr<SheetPage> page);
    static std::shared_ptr<SheetPage> take(HPROPSHEETPAGE handle);

    // As it is in the module at this moment: programs change it there. None when the module lacks
    // it.
    std::optional<DialogTemplate> dialogTemplate() const;
    std::u16string title() const;

    // WM_INITDIALOG hands it to the page's procedure.
    PROPSHEETPAGEW record;
    // Null until the page is shown for the first time.
    HWND window = nullptr;
    bool hasChanged = false;

private:
    std::u16string templateName_;
    std::u16string title_;
};

}  // namespace platform
