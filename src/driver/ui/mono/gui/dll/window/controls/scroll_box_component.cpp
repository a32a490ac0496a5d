/*
 * Keeps a scroll bar and a number field in step. The field's number is the real position, and
 * position_ is just what the bar was last told to show. Scroll messages and the wheel go through
 * onScroll, which limits the new position, writes it to both and tells the coordinator. A typed
 * number goes the other way, from the field to the bar, once it is valid.
 */
#include "window/controls/scroll_box_component.h"

#include <commctrl.h>

#include <algorithm>
#include <cstdlib>

#include "window/controls/control_creation.h"

std::shared_ptr<ScrollBoxComponent> ScrollBoxComponent::create(
    const std::u16string& name, const ComponentPlacement& placement,
    const ComponentPlacement& buddyPlacement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings, bool coarse) {
    auto component = createControl<ScrollBoxComponent>(name, placement, parentWindow, coordinator,
                                                       idPool, settings);
    component->coarse_ = coarse;
    component->buddy_ = ValueEditBoxComponent::create(name, buddyPlacement, parentWindow,
                                                      coordinator, idPool, settings);
    return component;
}

HWND ScrollBoxComponent::createWindow() {
    return createChildWindow(WC_SCROLLBARW, u"", 0);
}

void ScrollBoxComponent::refreshText() {
    // Has to be asked before realize, which makes the window. Range and page set earlier had no
    // window to go to, so they are sent to the new one now.
    const bool isNew = !getWindow();
    realize();
    if (isNew)
        showScrollInfo();
    buddy_->refreshText();
    // The bar itself tells of moves.
    buddy_->setSilent(true);
    // The first small moves of a coarse bar are measured from the number shown now.
    lastReported_ = getPosition();
}

void ScrollBoxComponent::showScrollInfo() {
    SCROLLINFO info{};
    info.cbSize = sizeof(info);
    // With SIF_DISABLENOSCROLL the bar is greyed instead of vanishing when a page covers the whole
    // range.
    info.fMask = SIF_RANGE | SIF_PAGE | SIF_POS | SIF_DISABLENOSCROLL;
    info.nMin = minimum_;
    info.nMax = maximum_;
    info.nPage = page_;
    info.nPos = position_;
    SetScrollInfo(getWindow(), SB_CTL, &info, TRUE);
}

void ScrollBoxComponent::setRange(LONG first, LONG second, LONG step, DWORD decimals) {
    step_ = step;
    // The limits may come in either order: 100 and 0 give a minimum of 0 and a maximum of 100. The
    // field gets them as they came.
    std::tie(minimum_, maximum_) = std::minmax(first, second);
    showScrollInfo();
    buddy_->setRange(first, second, decimals);
}

void ScrollBoxComponent::setScrollTarget(HWND window) {
    scrollTarget_ = window;
    RECT area;
    // Without a readable window the page keeps its former size.
    if (!GetWindowRect(window, &area))
        return;
    page_ = area.bottom - area.top;
    showScrollInfo();
}

LONG ScrollBoxComponent::getPosition() const {
    return buddy_->getNumber();
}

void ScrollBoxComponent::setPosition(LONG position) {
    // Compares with what the bar shows, not with the field's number, and leaves that number alone.
    if (position == position_)
        return;
    position_ = position;
    showScrollInfo();
}

LONG ScrollBoxComponent::largestPosition() const {
    // Windows counts the page as part of the range. From 0 to 100 with a page of 30, the last
    // position is 71, where the page covers 71 to 100.
    return maximum_ - page_ + 1;
}

LONG ScrollBoxComponent::limit(LONG position) const {
    // The minimum is applied last, so it wins when the page is larger than the range. From 0 to
    // 100 with a page of 200, the largest position is -99 and every position becomes 0.
    return std::max(std::min(position, largestPosition()), minimum_);
}

// Moves bar and field and counts as reported, but doesn't tell the coordinator; onScroll does that
// itself.
void ScrollBoxComponent::scrollTo(LONG position) {
    position = limit(position);
    setPosition(position);
    buddy_->setNumber(position);
    lastReported_ = position;
}

void ScrollBoxComponent::onScroll(int code) {
    constexpr LONG stepsOfAll = 20;
    // The step is worked out at the first scroll and kept until setRange is called again. From 0
    // to 100 with a page of 1 it is 100 / 20 = 5; from 0 to 19 the way is too short, and it is 1.
    if (step_ == 0) {
        const bool isLong = (largestPosition() - minimum_) / stepsOfAll >= 1;
        step_ = isLong ? largestPosition() / stepsOfAll : 1;
    }
    // The arrows of a fine bar move by 1. The page codes move by a step on either kind, not by
    // page_.
    const LONG line = coarse_ ? step_ : 1;
    LONG position = getPosition();
    switch (code) {
        case SB_LINEUP:
            position -= line;
            break;
        case SB_LINEDOWN:
            position += line;
            break;
        case SB_PAGEUP:
            position -= step_;
            break;
        case SB_PAGEDOWN:
            position += step_;
            break;
        case SB_THUMBPOSITION:
        case SB_THUMBTRACK:
            position = trackedPosition(position);
            break;
        case SB_TOP:
            position = minimum_;
            break;
        case SB_BOTTOM:
            position = largestPosition();
            break;
        default:
            break;
    }
    position = limit(position);
    const bool atEnd = position == minimum_ || position == largestPosition();
    // Saved because scrollTo overwrites it.
    const LONG lastReported = lastReported_;
    scrollTo(position);
    // A small move shows in bar and field but isn't reported, and the old mark is put back so that
    // small moves add up. With a step of 5 and 20 reported last, 23 stays untold and 25 is told.
    // The ends are told however short the move was.
    if (coarse_ && !atEnd && std::abs(lastReported - position) < step_)
        lastReported_ = lastReported;
    else
        updateCoordinator();
}

// Where the user holds the bar; WM_VSCROLL has only 16 bits for it.
LONG ScrollBoxComponent::trackedPosition(LONG fallback) const {
    // If the bar can't be asked, the fallback, which is the current position, leaves it where it
    // is.
    SCROLLINFO info{};
    info.cbSize = sizeof(info);
    info.fMask = SIF_TRACKPOS;
    return GetScrollInfo(getWindow(), SB_CTL, &info) ? info.nTrackPos : fallback;
}

bool ScrollBoxComponent::handleParentMessage(HWND parent, UINT message, WPARAM wParam,
                                             LPARAM lParam, LRESULT& result) {
    if (GuiComponent::handleParentMessage(parent, message, wParam, lParam, result))
        return true;

    bool handled = false;
    // For scroll messages lParam is the bar's window; for the wheel it is a point on the screen.
    if (isEnabled() && (message == WM_HSCROLL || message == WM_VSCROLL) &&
        reinterpret_cast<HWND>(lParam) == getWindow()) {
        onScroll(LOWORD(wParam));
        handled = true;
    } else if (isEnabled() && message == WM_MOUSEWHEEL && isUnderPointer(lParam)) {
        onScroll(GET_WHEEL_DELTA_WPARAM(wParam) > 0 ? SB_PAGEUP : SB_PAGEDOWN);
        handled = true;
    }
    if (handled)
        result = 0;

    // The field sees the message even when the bar has used it. Afterwards setPosition moves the
    // bar alone, so the field isn't rewritten under the user's typing.
    if (!buddy_->handleParentMessage(parent, message, wParam, lParam, result))
        return handled;
    // A number may have been typed.
    if (buddy_->validate() == EntryVerdict::Acceptable)
        setPosition(getPosition());
    return true;
}

bool ScrollBoxComponent::isUnderPointer(LPARAM screenPoint) const {
    const POINT point{GET_X_LPARAM(screenPoint), GET_Y_LPARAM(screenPoint)};
    return std::ranges::any_of(
        std::initializer_list<HWND>{getWindow(), scrollTarget_}, [&](HWND window) {
            // Without a scroll target its handle is null, GetWindowRect fails and only the bar
            // counts.
            RECT area;
            return GetWindowRect(window, &area) && point.x >= area.left && point.x <= area.right &&
                   point.y >= area.top && point.y <= area.bottom;
        });
}

// Both windows take the same bits, here and in clearStyle, so that bar and field stay alike.
void ScrollBoxComponent::setStyle(DWORD bits, bool replace) {
    GuiComponent::setStyle(bits, replace);
    buddy_->setStyle(bits, replace);
}

void ScrollBoxComponent::clearStyle(DWORD bits) {
    GuiComponent::clearStyle(bits);
    buddy_->clearStyle(bits);
}
