// The common property sheet: its makers add pages, or further makers, and are told of its end.
#include <compstui.h>

#include <algorithm>
#include <memory>
#include <vector>

#include "ui/sheet/option_page.h"

namespace {

class CommonSheet;

// One of the sheet's callers. Its address serves as the handle in info.hComPropSheet, so a Maker
// must never move.
struct Maker {
    CommonSheet& sheet;
    PFNPROPSHEETUI function;
    LPARAM parameter;
    // The same block goes with each reason, so what the maker stores in it at the start is still
    // there at the end.
    PROPSHEETUI_INFO info{};
};

// Collects pages and shows them. addMaker tells a maker to start; during that call the maker comes
// back through pfnComPropSheet to perform, which adds pages or further makers. show then hands the
// pages to the system, and end must follow whatever came of it.
class CommonSheet {
public:
    // Whether the maker wants the sheet.
    bool addMaker(PFNPROPSHEETUI function, LPARAM parameter);
    LONG_PTR perform(Maker& maker, UINT function, LPARAM first, LPARAM second);
    LONG show(HWND owner);
    void end();

    LONG_PTR result() const { return result_; }

private:
    static LONG_PTR CALLBACK perform(HANDLE maker, UINT function, LPARAM first, LPARAM second) {
        auto& caller = *static_cast<Maker*>(maker);
        return caller.sheet.perform(caller, function, first, second);
    }
    LONG tell(Maker& maker, WORD reason, LPARAM parameter) {
        maker.info.Reason = reason;
        return maker.function(&maker.info, parameter);
    }
    LONG_PTR addPage(HPROPSHEETPAGE page) {
        if (page)
            pages_.push_back(page);
        return reinterpret_cast<LONG_PTR>(page);
    }

    // In the order in which they came; each keeps its address.
    std::vector<std::unique_ptr<Maker>> makers_;
    std::vector<HPROPSHEETPAGE> pages_;
    // Each page holds a pointer to its OptionPage, which must therefore outlive the dialog.
    std::vector<std::unique_ptr<platform::OptionPage>> optionPages_;
    std::size_t startPage_ = 0;
    LONG_PTR result_ = CPSUI_CANCEL;
};

bool CommonSheet::addMaker(PFNPROPSHEETUI function, LPARAM parameter) {
    // It joins the list before it is told: makers that it adds meanwhile must come after it, as
    // show takes the first for the main one and end works backwards.
    auto& maker = *makers_.emplace_back(new Maker{*this, function, parameter});
    maker.info.cbSize = sizeof maker.info;
    maker.info.Version = PROPSHEETUI_INFO_VERSION;
    maker.info.hComPropSheet = &maker;
    maker.info.pfnComPropSheet = perform;
    maker.info.lParamInit = parameter;
    if (tell(maker, PROPSHEETUI_REASON_INIT, parameter) > 0)
        return true;
    // Found by address, as makers that it added meanwhile may stand behind it.
    std::erase_if(makers_, [&](const auto& other) { return other.get() == &maker; });
    return false;
}

LONG_PTR CommonSheet::perform(Maker&, UINT function, LPARAM first, LPARAM second) {
    switch (function) {
        case CPSFUNC_ADD_HPROPSHEETPAGE:
            return addPage(reinterpret_cast<HPROPSHEETPAGE>(first));
        case CPSFUNC_ADD_PROPSHEETPAGEW:
            return addPage(CreatePropertySheetPageW(reinterpret_cast<LPCPROPSHEETPAGEW>(first)));
        case CPSFUNC_ADD_PCOMPROPSHEETUIW:
            optionPages_.push_back(std::make_unique<platform::OptionPage>(
                *reinterpret_cast<const COMPROPSHEETUI*>(first)));
            return addPage(optionPages_.back()->createPage());
        case CPSFUNC_ADD_PFNPROPSHEETUIW:
            return addMaker(reinterpret_cast<PFNPROPSHEETUI>(first), second);
        case CPSFUNC_SET_HSTARTPAGE: {
            const auto found =
                std::find(pages_.begin(), pages_.end(), reinterpret_cast<HPROPSHEETPAGE>(first));
            if (found == pages_.end())
                return 0;
            startPage_ = static_cast<std::size_t>(found - pages_.begin());
            return TRUE;
        }
        case CPSFUNC_GET_PAGECOUNT:
            return static_cast<LONG_PTR>(pages_.size());
        case CPSFUNC_SET_RESULT:
            result_ = second;
            return static_cast<LONG_PTR>(makers_.size());
        default:
            return 0;
    }
}

LONG CommonSheet::show(HWND owner) {
    if (makers_.empty() || pages_.empty())
        return -1;
    PROPSHEETUI_INFO_HEADER header{};
    header.cbSize = sizeof header;
    header.hWndParent = owner;
    // The maker that opened the sheet gives the title and may replace the owner.
    tell(*makers_.front(), PROPSHEETUI_REASON_GET_INFO_HEADER, reinterpret_cast<LPARAM>(&header));

    PROPSHEETHEADERW sheet{};
    sheet.dwSize = sizeof sheet;
    sheet.hwndParent = header.hWndParent;
    sheet.hInstance = header.hInst;
    sheet.pszCaption = header.pTitle;
    sheet.nPages = static_cast<UINT>(pages_.size());
    sheet.nStartPage = static_cast<UINT>(startPage_);
    sheet.phpage = pages_.data();
    const INT_PTR shown = PropertySheetW(&sheet);
    // The system destroys the pages that it is given along with the sheet, so end must not do it
    // again.
    pages_.clear();
    // Closing by OK and by Cancel both give 1; the outcome is left to result_.
    return shown < 0 ? -1 : 1;
}

// The last ones end first: they may lean on what those before them keep.
void CommonSheet::end() {
    // Pages are left only if show gave up early or was never called.
    for (HPROPSHEETPAGE page : pages_)
        DestroyPropertySheetPage(page);
    while (!makers_.empty()) {
        tell(*makers_.back(), PROPSHEETUI_REASON_DESTROY, TRUE);
        makers_.pop_back();
    }
}

}  // namespace

LONG CommonPropertySheetUIW(HWND owner, PFNPROPSHEETUI maker, LPARAM parameter, LPDWORD result) {
    CommonSheet sheet;
    const LONG shown = sheet.addMaker(maker, parameter) ? sheet.show(owner) : -1;
    sheet.end();
    // Read only after end, since a maker may still set the result while it is told of the end.
    if (result)
        *result = static_cast<DWORD>(sheet.result());
    return shown;
}
