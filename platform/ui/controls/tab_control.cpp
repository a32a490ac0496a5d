// Rows of tabs over a frame, in which the program shows what the chosen tab stands for.
#include <commctrl.h>

#include <QSignalBlocker>
#include <QStyleOptionTabWidgetFrame>
#include <QStylePainter>
#include <QTabBar>
#include <QToolButton>

#include "ui/controls/text.h"
#include "ui/window/control.h"

namespace platform {
namespace {

// A row of tabs whose widget also covers the area below, where it paints the frame. Messages from
// code change the tabs with signals blocked, so currentChanged reaches choose() only for a
// person's choice. selected_ must follow each change of the current index, or choose() would put
// back the wrong tab.
class TabControl : public ControlOf<QTabBar> {
public:
    TabControl(Window& owner, QWidget* parent) : ControlOf(owner, parent) {
        setExpanding(false);
        // paintEvent draws the frame under the row, so the bar's own base line is left out.
        setDrawBase(false);
        setFocusPolicy(Qt::TabFocus);
        connect(this, &QTabBar::currentChanged, this, [this](int index) { choose(index); });
    }

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        switch (message) {
            case TCM_INSERTITEMW:
                return insertAt(static_cast<int>(wParam),
                                *reinterpret_cast<const TCITEMW*>(lParam));
            case TCM_GETITEMCOUNT:
                return count();
            case TCM_GETCURSEL:
                return currentIndex();
            case TCM_SETCURSEL:
                return select(static_cast<int>(wParam));
            case TCM_ADJUSTRECT:
                adjust(*reinterpret_cast<RECT*>(lParam), wParam);
                return 0;
            case WM_GETDLGCODE:
                return DLGC_WANTARROWS | DLGC_WANTCHARS;
            default:
                return ControlOf::answer(message, wParam, lParam);
        }
    }

protected:
    void paintEvent(QPaintEvent* event) override {
        QStyleOptionTabWidgetFrame frame;
        frame.initFrom(this);
        // The frame begins on the last pixel row of the tabs, so that the two join. With tabs 24
        // pixels high it starts at 23.
        frame.rect.setTop(rowHeight() - 1);
        frame.lineWidth = 1;
        frame.tabBarSize = {width(), rowHeight()};
        frame.tabBarRect = QRect(0, 0, width(), rowHeight());
        frame.selectedTabRect = tabRect(currentIndex());
        QStylePainter(this).drawPrimitive(QStyle::PE_FrameTabWidget, frame);
        QTabBar::paintEvent(event);
    }
    // The buttons that scroll a long row would be as high as the whole control.
    void tabLayoutChange() override {
        for (auto* button : findChildren<QToolButton*>(QString(), Qt::FindDirectChildrenOnly))
            button->resize(button->width(), rowHeight());
    }

private:
    // Without tabs the row has no height, and the frame and the inner area then begin at the top.
    int rowHeight() const { return count() ? tabRect(0).height() : 0; }

    // Only what a person chooses is told.
    void choose(int index) {
        if (index == selected_)
            return;
        NMHDR header;
        {
            // The widget has already switched when it emits the signal. It goes back first, so a
            // parent that asks for the selection during TCN_SELCHANGING still gets the old tab,
            // and a refusal needs no further step.
            const QSignalBlocker blocker(this);
            setCurrentIndex(selected_);
        }
        if (record.notifyParent(header, TCN_SELCHANGING) || !record.handle)
            return;
        // The new tab is in place before TCN_SELCHANGE, because parents read the selection when
        // they hear it.
        select(index);
        record.notifyParent(header, TCN_SELCHANGE);
    }
    // Answers the tab chosen before, as TCM_SETCURSEL wants. An index out of range changes
    // nothing.
    int select(int index) {
        const QSignalBlocker blocker(this);
        const int before = currentIndex();
        if (index >= 0 && index < count())
            setCurrentIndex(index);
        selected_ = currentIndex();
        update();
        return before;
    }
    int insertAt(int index, const TCITEMW& item) {
        const QSignalBlocker blocker(this);
        QString text = item.mask & TCIF_TEXT ? toQt(item.pszText) : QString();
        // An index past the end appends. Qt would take a single "&" for the mark of an access key,
        // so "A&B" is passed as "A&&B" and appears as "A&B".
        const int inserted = insertTab(std::min(index, count()), text.replace("&", "&&"));
        // The first tab becomes the current one by itself, and a tab inserted before the current
        // one moves it: with tab 1 chosen, an insertion at 0 makes it 2.
        selected_ = currentIndex();
        return inserted;
    }
    // From the control's rectangle to the one within the frame, or the way back.
    void adjust(RECT& area, bool toControl) const {
        // With a row of 24 pixels, the control's rectangle 0, 0, 300, 200 becomes 4, 28, 296, 196,
        // and the other direction gives the first one back.
        constexpr int edge = 4;
        const int sign = toControl ? -1 : 1;
        area.left += sign * edge;
        area.top += sign * (rowHeight() + edge);
        area.right -= sign * edge;
        area.bottom -= sign * edge;
    }

    // What the parent knows to be chosen.
    int selected_ = -1;
};

const WindowClass tabControlClass(u"SysTabControl32", [](Window& window, QWidget* parent) {
    return std::unique_ptr<Control>(new TabControl(window, parent));
});

}  // namespace
}  // namespace platform
