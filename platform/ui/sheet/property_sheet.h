// The window that holds the pages: tabs, and OK, Cancel, Apply and Help.
#pragma once

#include <memory>
#include <vector>

#include "ui/dialogs/dialog.h"
#include "ui/sheet/page.h"

namespace platform {

class PropertySheet : public Dialog {
public:
    PropertySheet(Window& owner, QWidget* parent) : Dialog(owner, parent) {}

    // Null with the last error set.
    static PropertySheet* create(const PROPSHEETHEADERW& header,
                                 std::vector<std::shared_ptr<SheetPage>> pages);

    // Shows the first page that takes it, from this one on.
    bool open(std::size_t startPage);
    bool hasApplied() const { return hasApplied_; }

    bool takeShortcut(int virtualKey, bool withShift) override;

protected:
    LRESULT answerByDefault(UINT message, WPARAM wParam, LPARAM lParam) override;

private:
    void layOut(const PROPSHEETHEADERW& header);
    HWND addButton(const char16_t* text, int id, int right, int top);

    LRESULT notifyPage(SheetPage& page, UINT code, LPARAM parameter = 0);
    // Whether the shown page lets go.
    bool leavePage();
    bool enterPage(std::size_t index);
    bool showWindowOf(SheetPage& page);
    // Leaves the shown page for another one, or stays.
    bool switchTo(std::size_t index);
    bool apply(bool isLast);
    void press(int button);
    void markChanged(HWND page, bool hasChanged);
    void offerApply(bool isOffered);
    SheetPage* shownPage();

    std::vector<std::shared_ptr<SheetPage>> pages_;
    std::size_t shown_ = 0;
    HWND tabs_ = nullptr;
    HWND applyButton_ = nullptr;
    HWND helpButton_ = nullptr;
    bool hasApplied_ = false;
};

}  // namespace platform
