// Plain lists of texts.
#include <winbase.h>

#include <QListWidget>
#include <QPainter>
#include <QSignalBlocker>
#include <QStyledItemDelegate>

#include "ui/controls/text.h"
#include "ui/dialogs/dialog.h"
#include "ui/window/control.h"

namespace platform {
namespace {

// Draws the parts between tabs at their stops.
class TabbedLines : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    // The style draws the item without its text, that is background, selection and focus. Then
    // each part between tabs is drawn over it, starting where nextStop puts it.
    void paint(QPainter* painter, const QStyleOptionViewItem& given,
               const QModelIndex& index) const override {
        QStyleOptionViewItem option = given;
        initStyleOption(&option, index);
        // Taken out of the option, or the style would draw the text a second time, tabs and all.
        const QString text = std::exchange(option.text, QString());
        const QWidget* view = option.widget;
        view->style()->drawControl(QStyle::CE_ItemViewItem, &option, painter, view);
        const auto role =
            option.state & QStyle::State_Selected ? QPalette::HighlightedText : QPalette::Text;
        const auto parts = text.split(u'\t');
        int x = margin;
        for (qsizetype i = 0; i < parts.size(); ++i) {
            // x counts from the item's leading edge; visualRect mirrors the area for text that
            // runs from right to left.
            const QRect area =
                QStyle::visualRect(option.direction, option.rect, option.rect.adjusted(x, 0, 0, 0));
            view->style()->drawItemText(
                painter, area,
                QStyle::visualAlignment(option.direction, Qt::AlignVCenter | Qt::AlignLeft),
                option.palette, option.state & QStyle::State_Enabled, parts[i], role);
            x = nextStop(x + option.fontMetrics.horizontalAdvance(parts[i]));
        }
    }
    // The width is what the program set as extent, whatever the text, so longer lines don't widen
    // the scrolling range by themselves.
    QSize sizeHint(const QStyleOptionViewItem& option, const QModelIndex&) const override {
        return {extent, option.fontMetrics.height()};
    }

    static constexpr int margin = 2;
    // Pixels from the text's start.
    std::vector<int> stops;
    int extent = 0;

private:
    // The first stop beyond x. A part that ends exactly on a stop goes on to the next one.
    int nextStop(int x) const {
        for (int stop : stops)
            if (margin + stop > x)
                return margin + stop;
        // Past the last stop they repeat: a single stop gives its own distance, otherwise it is
        // 48. Without stops a part ending at x = 32 leads to (30 / 48 + 1) * 48 + 2 = 50; with one
        // stop at 40, x = 92 leads to 122.
        const int step = stops.size() == 1 ? stops.front() : 48;
        return margin + ((x - margin) / step + 1) * step;
    }
};

class ListBox : public ScrollingControlOf<QListWidget> {
public:
    ListBox(Window& owner, QWidget* parent) : ScrollingControlOf(owner, parent) {
        setItemDelegate(&lines_);
        // Holds because sizeHint looks only at the font and the extent, not at the row.
        setUniformItemSizes(true);
        setHorizontalScrollMode(QAbstractItemView::ScrollPerPixel);
        if (!(record.extendedStyle & WS_EX_CLIENTEDGE) && !(record.style & WS_BORDER))
            setFrameShape(QFrame::NoFrame);
        if (!(record.style & WS_HSCROLL))
            setHorizontalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        if (!(record.style & WS_VSCROLL))
            setVerticalScrollBarPolicy(Qt::ScrollBarAlwaysOff);
        if (record.style & LBS_NOSEL)
            setSelectionMode(QAbstractItemView::NoSelection);
        connect(this, &QListWidget::currentRowChanged, this, [this] { notify(LBN_SELCHANGE); });
        connect(this, &QListWidget::itemDoubleClicked, this, [this] { notify(LBN_DBLCLK); });
    }

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        const int index = static_cast<int>(wParam);
        // Null for an index outside the list, which the cases below answer with LB_ERR. Where
        // wParam is no index, the line isn't used.
        QListWidgetItem* line = index >= 0 ? item(index) : nullptr;
        // Blocks only the list's own signals, which lead to notify. The model's signals still
        // reach the view, so it keeps showing the right rows.
        const QSignalBlocker blocker(isInput(message) ? nullptr : this);
        switch (message) {
            case LB_ADDSTRING:
                return insertAt(count(), toQt(lParam));
            case LB_INSERTSTRING:
                // An index of -1 appends.
                return insertAt(index < 0 ? count() : index, toQt(lParam));
            case LB_DELETESTRING:
                delete line;
                return line ? count() : LB_ERR;
            case LB_RESETCONTENT:
                clear();
                return 0;
            case LB_GETCOUNT:
                return count();
            case LB_GETCURSEL:
                return currentRow();
            case LB_SETCURSEL:
                // An index without a line, such as -1, takes the choice away and still answers
                // LB_ERR, as Windows does.
                setCurrentRow(line ? index : -1);
                return line ? index : LB_ERR;
            case LB_GETTEXT:
                return line ? copyWhole(line->text(), lParam) : LB_ERR;
            case LB_GETTEXTLEN:
                return line ? line->text().size() : LB_ERR;
            case LB_GETITEMDATA:
                return line ? line->data(Qt::UserRole).toLongLong() : LB_ERR;
            case LB_SETITEMDATA:
                if (!line)
                    return LB_ERR;
                line->setData(Qt::UserRole, static_cast<qlonglong>(lParam));
                return 0;
            case LB_SETHORIZONTALEXTENT:
                lines_.extent = index;
                // The extent is part of sizeHint, so the items must be laid out again for the
                // scroll bar to follow.
                scheduleDelayedItemsLayout();
                return 0;
            case LB_GETHORIZONTALEXTENT:
                return lines_.extent;
            case LB_SETTABSTOPS:
                useStops(reinterpret_cast<const INT*>(lParam), wParam);
                return TRUE;
            case WM_GETDLGCODE:
                return DLGC_WANTARROWS | DLGC_WANTCHARS;
            case WM_SETFOCUS:
                notify(LBN_SETFOCUS);
                return 0;
            case WM_KILLFOCUS:
                notify(LBN_KILLFOCUS);
                return 0;
            default:
                return ScrollingControlOf::answer(message, wParam, lParam);
        }
    }

private:
    // Only what a person does notifies the parent.
    static bool isInput(UINT message) {
        // The list box messages lie in this range of numbers. Everything outside it, such as keys
        // and the mouse, counts as input.
        return message < LB_ADDSTRING || message > LB_FINDSTRINGEXACT;
    }

    void notify(UINT code) {
        if (record.style & LBS_NOTIFY)
            record.notifyParent(static_cast<WORD>(code));
    }
    LRESULT insertAt(int index, const QString& text) {
        // An index equal to the count is fine and appends.
        if (index > count())
            return LB_ERR;
        insertItem(index, text);
        return index;
    }
    // They come in quarters of the dialog's unit.
    void useStops(const INT* stops, WPARAM number) {
        const int unit = dialogUnits(font()).width();
        lines_.stops.clear();
        // With a unit of 6 a stop of 32 lies at 32 * 6 / 4 = 48 pixels. At least 1, because
        // nextStop divides by a single stop.
        for (WPARAM i = 0; i < number; ++i)
            lines_.stops.push_back(std::max(MulDiv(stops[i], unit, 4), 1));
        viewport()->update();
    }

    TabbedLines lines_;
};

const WindowClass listBoxClass(u"ListBox", [](Window& window, QWidget* parent) {
    return std::unique_ptr<Control>(new ListBox(window, parent));
});

}  // namespace
}  // namespace platform
