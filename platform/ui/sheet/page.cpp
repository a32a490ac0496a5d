/*
 * Turns the records that programs pass for property sheet pages into objects, and hands out
 * handles for them. A page enters the map under a new handle and leaves it once, when a sheet or
 * DestroyPropertySheetPage takes it; after that the taker owns it. One mutex guards the map, the
 * handle counter and the set through which resetProcedures reaches taken and waiting pages alike.
 */
#include "ui/sheet/page.h"

#include <errhandlingapi.h>
#include <libloaderapi.h>
#include <platform/resources.h>
#include <winerror.h>

#include <cstddef>
#include <cstring>
#include <map>
#include <mutex>
#include <set>

#include "text/fold_name.h"

namespace platform {
namespace {

constexpr WORD dialogResource = 5;

std::mutex lock;
// Outlives the pages, which take themselves out of it.
std::set<SheetPage*> living;
// Those that no sheet has taken yet.
std::map<HPROPSHEETPAGE, std::shared_ptr<SheetPage>> pages;
ULONG_PTR lastHandle = 0x1000;

const void* findDialog(HINSTANCE module, std::u16string_view name) {
    const auto* resource =
        reinterpret_cast<const ModuleResource*>(GetProcAddress(module, "moduleResources"));
    // The table ends at an entry with null data. A module without the export skips the loop.
    for (; resource && resource->data; ++resource)
        if (resource->type == dialogResource && sameName(resource->name, name))
            return resource->data;
    return nullptr;
}

}  // namespace

// Older programs know a shorter record.
SheetPage::SheetPage(const PROPSHEETPAGEW& values) : record{} {
    // The record starts zeroed, so what a shorter one lacks stays null or 0; of a longer one the
    // excess is cut.
    std::memcpy(&record, &values, std::min<std::size_t>(values.dwSize, sizeof record));
    // The pointer still leads to the caller's string, so it is copied and the record points to the
    // copy. An indirect template is not copied.
    if (!(record.dwFlags & PSP_DLGINDIRECT) && !IS_INTRESOURCE(record.pszTemplate)) {
        templateName_ = record.pszTemplate;
        record.pszTemplate = templateName_.c_str();
    }
    if (record.dwFlags & PSP_USETITLE && !IS_INTRESOURCE(record.pszTitle)) {
        title_ = record.pszTitle;
        record.pszTitle = title_.c_str();
    }
    std::lock_guard guard(lock);
    living.insert(this);
}

SheetPage::~SheetPage() {
    std::lock_guard guard(lock);
    living.erase(this);
}

void SheetPage::resetProcedures(const std::function<bool(const void*)>& isGone) {
    std::lock_guard guard(lock);
    for (SheetPage* page : living)
        if (isGone(reinterpret_cast<const void*>(page->record.pfnDlgProc)))
            page->record.pfnDlgProc = nullptr;
}

HPROPSHEETPAGE SheetPage::add(std::shared_ptr<SheetPage> page) {
    std::lock_guard guard(lock);
    // The first handle is 0x1001. Counting on means that a taken handle isn't given out again.
    const auto handle = reinterpret_cast<HPROPSHEETPAGE>(++lastHandle);
    pages[handle] = std::move(page);
    return handle;
}

std::shared_ptr<SheetPage> SheetPage::take(HPROPSHEETPAGE handle) {
    std::lock_guard guard(lock);
    auto found = pages.extract(handle);
    // The page leaves in the result, so its destructor, which needs this same lock, can't run
    // until the guard is gone.
    return found ? std::move(found.mapped()) : nullptr;
}

std::optional<DialogTemplate> SheetPage::dialogTemplate() const {
    const void* source = record.dwFlags & PSP_DLGINDIRECT
                             ? record.pResource
                             : findDialog(record.hInstance, templateName_);
    if (!source)
        return std::nullopt;
    return DialogTemplate(static_cast<LPCDLGTEMPLATEW>(source));
}

std::u16string SheetPage::title() const {
    if (record.dwFlags & PSP_USETITLE)
        return title_;
    const auto source = dialogTemplate();
    return source ? source->title : std::u16string();
}

}  // namespace platform

using namespace platform;

HPROPSHEETPAGE CreatePropertySheetPageW(LPCPROPSHEETPAGEW values) {
    if (!values || values->dwSize < offsetof(PROPSHEETPAGEW, pszHeaderTitle)) {
        SetLastError(ERROR_INVALID_PARAMETER);
        return nullptr;
    }
    auto page = std::make_shared<SheetPage>(*values);
    if (!page->dialogTemplate()) {
        SetLastError(ERROR_RESOURCE_NAME_NOT_FOUND);
        return nullptr;
    }
    return SheetPage::add(std::move(page));
}

BOOL DestroyPropertySheetPage(HPROPSHEETPAGE page) {
    return SheetPage::take(page) != nullptr;
}
