// Texts that appear when the mouse rests over a place in a window.
#include <commctrl.h>

#include <QApplication>
#include <QHelpEvent>

#include "ui/controls/text.h"
#include "ui/controls/tip.h"
#include "ui/window/control.h"

namespace platform {
namespace {

// Keeps a list of areas with texts and shows them without a window of its own: as an event filter
// it catches Qt's request for a tip, and looks for an area under the mouse.
class Tooltip : public ControlOf<QWidget> {
public:
    Tooltip(Window& owner, QWidget* parent) : ControlOf(owner, parent) {
        // A filter on the application object sees the events of its widgets, so the tools' windows
        // need no preparation.
        QApplication::instance()->installEventFilter(this);
    }

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        const auto* tool = reinterpret_cast<const TOOLINFOW*>(lParam);
        switch (message) {
            case TTM_ADDTOOLW:
                return add(*tool);
            case TTM_DELTOOLW:
                // A tool is known by its window and id together. Adding does not look for
                // duplicates, so one deletion removes each entry with that pair.
                std::erase_if(tools_, [tool](const Tool& known) {
                    return known.window == tool->hwnd && known.id == tool->uId;
                });
                return 0;
            case TTM_GETTOOLCOUNT:
                return static_cast<LRESULT>(tools_.size());
            default:
                return ControlOf::answer(message, wParam, lParam);
        }
    }

protected:
    bool eventFilter(QObject* object, QEvent* event) override {
        if (event->type() != QEvent::ToolTip || !record.handle || !object->isWidgetType())
            return false;
        const auto* widget = static_cast<QWidget*>(object);
        const QPoint place = static_cast<QHelpEvent*>(event)->globalPos();
        // The search begins at the window under the mouse and climbs through its parents, so the
        // innermost window with a matching area wins. Returning true ends the event, and the
        // widget shows no tip of its own.
        for (const Window* window = Window::of(widget); window; window = window->parent)
            if (const Tool* tool = findTool(*window, place)) {
                showTip(place, tool->text, nullptr);
                return true;
            }
        return false;
    }

private:
    struct Tool {
        HWND window;
        UINT_PTR id;
        QRect area;
        QString text;
    };

    BOOL add(const TOOLINFOW& tool) {
        // Structures larger than the known one are refused. So are tools without TTF_SUBCLASS,
        // whose programs would pass on the mouse messages themselves.
        if (tool.cbSize > sizeof tool || !(tool.uFlags & TTF_SUBCLASS))
            return FALSE;
        // The right and bottom edges of a RECT lie outside it: 10 to 30 is a width of 20 and
        // covers 10 to 29.
        const RECT& area = tool.rect;
        tools_.push_back(
            {tool.hwnd, tool.uId,
             QRect(area.left, area.top, area.right - area.left, area.bottom - area.top),
             toQt(tool.lpszText)});
        return TRUE;
    }
    // Areas are relative to their window, hence the conversion. The first match in order of adding
    // wins, and the pointer holds only until tools_ changes.
    const Tool* findTool(const Window& window, QPoint place) const {
        const QPoint point = window.fromScreen(place);
        const auto found = std::find_if(tools_.begin(), tools_.end(), [&](const Tool& tool) {
            return tool.window == window.handle && tool.area.contains(point);
        });
        return found == tools_.end() ? nullptr : &*found;
    }

    std::vector<Tool> tools_;
};

const WindowClass tooltipClass(u"tooltips_class32", [](Window& window, QWidget* parent) {
    return std::unique_ptr<Control>(new Tooltip(window, parent));
});

}  // namespace
}  // namespace platform
