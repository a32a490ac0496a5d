/*
 * Puts a Qt scroll bar behind the Win32 scroll bar messages. SetScrollInfo and GetScrollInfo send
 * messages that end in set and get, and info_ holds the range, page and position that the program
 * last gave, from which useInfo fills the widget. What a person does goes the other way: request
 * and release turn it into scroll codes, and tell sends these to the parent. The widget's own
 * moves are not kept, so the parent has to answer with a new position.
 */
#include <QScrollBar>
#include <QSignalBlocker>

#include "ui/window/control.h"

namespace platform {
namespace {

// A person's movements are requests: the position is what the parent then sets.
class ScrollBar : public ControlOf<QScrollBar> {
public:
    ScrollBar(Window& owner, QWidget* parent)
        : ControlOf(owner, owner.style & SBS_VERT ? Qt::Vertical : Qt::Horizontal, parent) {
        setContextMenuPolicy(Qt::NoContextMenu);
        useInfo();
        connect(this, &QScrollBar::actionTriggered, this, [this](int action) { request(action); });
        connect(this, &QScrollBar::sliderReleased, this, [this] { release(); });
    }

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        switch (message) {
            case SBM_SETSCROLLINFO:
                return set(*reinterpret_cast<const SCROLLINFO*>(lParam));
            case SBM_GETSCROLLINFO:
                return get(*reinterpret_cast<SCROLLINFO*>(lParam));
            // The wheel never moves the bar itself; the parent decides what it scrolls.
            case WM_MOUSEWHEEL:
                return record.parent ? record.parent->send(message, wParam, lParam) : 0;
            default:
                return ControlOf::answer(message, wParam, lParam);
        }
    }

private:
    int set(const SCROLLINFO& info) {
        if (info.fMask & SIF_RANGE) {
            info_.nMin = info.nMin;
            // A maximum below the minimum is raised to it, so the range is never reversed.
            info_.nMax = std::max(info.nMin, info.nMax);
        }
        if (info.fMask & SIF_PAGE)
            info_.nPage = info.nPage;
        if (info.fMask & SIF_POS)
            info_.nPos = info.nPos;
        // The minimum is applied last, so it wins when the page is larger than the range. With 0
        // to 100 and a page of 200, lastPosition() is -99 and the position becomes 0.
        info_.nPos = std::max(std::min(info_.nPos, lastPosition()), info_.nMin);
        useInfo();
        return info_.nPos;
    }

    BOOL get(SCROLLINFO& info) const {
        if (info.fMask & SIF_RANGE) {
            info.nMin = info_.nMin;
            info.nMax = info_.nMax;
        }
        if (info.fMask & SIF_PAGE)
            info.nPage = info_.nPage;
        if (info.fMask & SIF_POS)
            info.nPos = info_.nPos;
        if (info.fMask & SIF_TRACKPOS)
            info.nTrackPos = tracked_;
        return TRUE;
    }

    // The last page ends at nMax. With a maximum of 100 and a page of 10 the result is 91, as 91
    // to 100 are ten units. A page of 0 or 1 leaves nMax itself.
    int lastPosition() const { return info_.nMax - std::max(static_cast<int>(info_.nPage) - 1, 0); }

    void useInfo() {
        const QSignalBlocker blocker(this);
        setRange(info_.nMin, std::max(lastPosition(), info_.nMin));
        setPageStep(std::max(static_cast<int>(info_.nPage), 1));
        // While a person holds the slider it stays under the mouse, even if the parent sets a
        // position in answer to SB_THUMBTRACK.
        if (!isSliderDown())
            setValue(info_.nPos);
        tracked_ = sliderPosition();
    }

    void request(int action) {
        // A drag sends no SB_ENDSCROLL here; release() sends it once the slider is let go.
        if (action == SliderMove) {
            tracked_ = sliderPosition();
            tell(SB_THUMBTRACK);
            return;
        }
        // Qt emits actionTriggered after it has moved the slider but before it takes over the
        // value. Putting the slider back here cancels the step, and only the parent's answer to
        // the code moves the bar.
        setSliderPosition(info_.nPos);
        switch (action) {
            case SliderSingleStepAdd:
                tell(SB_LINEDOWN);
                break;
            case SliderSingleStepSub:
                tell(SB_LINEUP);
                break;
            case SliderPageStepAdd:
                tell(SB_PAGEDOWN);
                break;
            case SliderPageStepSub:
                tell(SB_PAGEUP);
                break;
            case SliderToMinimum:
                tell(SB_TOP);
                break;
            case SliderToMaximum:
                tell(SB_BOTTOM);
                break;
            default:
                return;
        }
        tell(SB_ENDSCROLL);
    }

    // The parent hears the final place before useInfo() runs. If it sets no position meanwhile,
    // the slider returns to info_.nPos.
    void release() {
        tell(SB_THUMBPOSITION);
        tell(SB_ENDSCROLL);
        useInfo();
    }

    // The position has only 16 bits in the message, so 70000 arrives as 4464. SIF_TRACKPOS gives
    // the parent the full number.
    void tell(int code) {
        if (record.handle && record.parent)
            record.parent->send(orientation() == Qt::Vertical ? WM_VSCROLL : WM_HSCROLL,
                                MAKEWPARAM(static_cast<WORD>(code), static_cast<WORD>(tracked_)),
                                reinterpret_cast<LPARAM>(record.handle));
    }

    SCROLLINFO info_{sizeof(SCROLLINFO), 0, 0, 100, 0, 0, 0};
    int tracked_ = 0;
};

const WindowClass scrollBarClass(u"ScrollBar", [](Window& window, QWidget* parent) {
    return std::unique_ptr<Control>(new ScrollBar(window, parent));
});

}  // namespace
}  // namespace platform

// Only bars that are windows of their own (SB_CTL) are served; for the others both functions
// answer 0.
int SetScrollInfo(HWND window, int bar, const SCROLLINFO* info, BOOL redraw) {
    return bar == SB_CTL ? static_cast<int>(SendMessageW(window, SBM_SETSCROLLINFO,
                                                         static_cast<WPARAM>(redraw),
                                                         reinterpret_cast<LPARAM>(info)))
                         : 0;
}

BOOL GetScrollInfo(HWND window, int bar, SCROLLINFO* info) {
    return bar == SB_CTL &&
           SendMessageW(window, SBM_GETSCROLLINFO, 0, reinterpret_cast<LPARAM>(info));
}
