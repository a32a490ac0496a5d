// Drop-down lists: "ComboBox", and "ComboBoxEx32", which shows pictures and holds one of the
// former.
#include <commctrl.h>

#include <QAbstractItemView>
#include <QComboBox>
#include <QLineEdit>
#include <QSignalBlocker>

#include "ui/controls/text.h"
#include "ui/gdi/image_list.h"
#include "ui/window/control.h"

namespace platform {
namespace {

// The closed box is as high as its text asks, whatever height a window was given; that one is the
// height with the list.
int closedHeight(const QWidget& widget) {
    return widget.fontMetrics().height() + 9;
}

class ComboBox : public ControlOf<QComboBox> {
public:
    ComboBox(Window& owner, QWidget* parent) : ControlOf(owner, parent) {
        // CBS_DROPDOWNLIST (3) is made of the bits of CBS_SIMPLE (1) and CBS_DROPDOWN (2), so both
        // must be set: a test for any bit would take a CBS_DROPDOWN box for a plain list.
        setEditable((record.style & CBS_DROPDOWNLIST) != CBS_DROPDOWNLIST);
        // By default Qt adds typed text to the items on Enter; the list should hold only what the
        // program put there.
        setInsertPolicy(QComboBox::NoInsert);
        setMaxVisibleItems(20);
        connect(this, &QComboBox::activated, this, [this](int index) {
            // Qt emits activated even when the user picks the same item again, so the index is
            // compared with the last one known. By then currentIndex is the new one, which a
            // parent asking with CB_GETCURSEL receives.
            if (std::exchange(selected_, index) != index)
                record.notifyParent(CBN_SELCHANGE);
        });
        connect(this, &QComboBox::editTextChanged, this,
                [this] { record.notifyParent(CBN_EDITCHANGE); });
    }

    std::u16string shownText() const override { return currentText().toStdU16String(); }
    void showText(const std::u16string& text) override {
        if (isEditable())
            setEditText(toQt(text));
    }
    // The height asked for is remembered as the one with the list, and the widget gets only the
    // closed one: with a font 16 pixels high, a place of 200 x 150 becomes 200 x 25 and
    // droppedHeight_ 150.
    QRect fitPlace(const QRect& place) override {
        droppedHeight_ = std::max(place.height(), closedHeight(*this));
        return {place.topLeft(), QSize(place.width(), closedHeight(*this))};
    }
    void useFont(const QFont& font) override {
        ControlOf::useFont(font);
        // The closed height depends on the font, so the place is set again. It must carry
        // droppedHeight_, because fitPlace takes the height it is given for the one with the list.
        const QRect place(record.place.topLeft(), QSize(record.place.width(), droppedHeight_));
        if (!record.place.isNull())
            record.setPlace(place);
    }

    void showPopup() override {
        selected_ = currentIndex();
        // Comes before the list opens, so the parent can still fill it. Its handler may also
        // destroy or disable this window, and then nothing opens.
        record.notifyParent(CBN_DROPDOWN);
        if (!record.handle || !isEnabled())
            return;
        isOpen_ = true;
        ControlOf::showPopup();
    }
    void hidePopup() override {
        ControlOf::hidePopup();
        // However often this is called, the parent hears CBN_CLOSEUP once for each opening, and
        // not at all if the list never opened.
        if (std::exchange(isOpen_, false))
            record.notifyParent(CBN_CLOSEUP);
    }

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        const int index = static_cast<int>(wParam);
        const bool isItem = index >= 0 && index < count();
        // The value is worked out even when the index is out of range; Qt then gives an empty text
        // or variant, and the answer is CB_ERR. Only messages that carry an index in wParam may
        // use this.
        const auto found = [&](LRESULT value) { return isItem ? value : CB_ERR; };
        switch (message) {
            case CB_ADDSTRING:
                return insertAt(count(), toQt(lParam));
            case CB_INSERTSTRING:
                return insertAt(index < 0 ? count() : index, toQt(lParam));
            case CB_DELETESTRING:
                if (isItem)
                    removeAt(index);
                // isItem dates from before the removal and the count from after it: deleting one
                // of three items answers 2, a wrong index CB_ERR.
                return found(count());
            case CB_RESETCONTENT:
                clearItems();
                return 0;
            case CB_GETCOUNT:
                return count();
            case CB_GETCURSEL:
                return currentIndex();
            case CB_SETCURSEL:
                // An index of -1 or beyond the end clears the choice and still answers CB_ERR.
                selectAt(isItem ? index : -1);
                return found(index);
            case CB_GETLBTEXT:
                return isItem ? copyWhole(itemText(index), lParam) : CB_ERR;
            case CB_GETLBTEXTLEN:
                return found(itemText(index).size());
            case CB_FINDSTRINGEXACT:
                // Without Qt::MatchCaseSensitive the whole text is compared regardless of case.
                // Qt's -1 for no match is the same number as CB_ERR.
                return findText(toQt(lParam), Qt::MatchFixedString);
            case CB_GETITEMDATA:
                return found(itemData(index).toLongLong());
            case CB_SETITEMDATA:
                setItemData(index, static_cast<qlonglong>(lParam));
                return found(TRUE);
            case CB_GETITEMHEIGHT:
                return itemHeight();
            case CB_GETDROPPEDCONTROLRECT: {
                const QRect area = record.screenRect();
                *reinterpret_cast<RECT*>(lParam) = {area.x(), area.y(), area.x() + area.width(),
                                                    area.y() + droppedHeight_};
                return TRUE;
            }
            case CB_SETDROPPEDWIDTH:
                // A minimum only: the list can become wider than the box but not narrower, so
                // CB_GETDROPPEDWIDTH answers the larger of the two.
                view()->setMinimumWidth(index);
                return index;
            case CB_GETDROPPEDWIDTH:
                return std::max(view()->minimumWidth(), width());
            case CB_SHOWDROPDOWN:
                wParam ? showPopup() : hidePopup();
                return TRUE;
            case CB_GETDROPPEDSTATE:
                return isOpen_;
            case WM_SETFOCUS:
                record.notifyParent(CBN_SETFOCUS);
                return 0;
            case WM_KILLFOCUS:
                record.notifyParent(CBN_KILLFOCUS);
                return 0;
            case WM_GETDLGCODE:
                return DLGC_WANTARROWS | DLGC_WANTCHARS;
            default:
                return ControlOf::answer(message, wParam, lParam);
        }
    }

    int insertAt(int index, const QString& text, const QIcon& icon = {}) {
        // Qt would quietly move such an index to the end, and the answer would then name the wrong
        // place.
        if (index > count())
            return CB_ERR;
        // Filling the list can change the text of the box, and the parent must not get
        // CBN_EDITCHANGE for what the program did itself.
        const QSignalBlocker blocker(this);
        const int before = currentIndex();
        insertItem(index, icon, text, qlonglong{0});
        // The widget chooses its first item by itself.
        if (before < 0)
            setCurrentIndex(-1);
        // An item inserted above the chosen one moves it: with item 1 chosen, an insertion at 0
        // makes it 2. If selected_ stayed behind, the next comparison would go by the old place.
        selected_ = currentIndex();
        return index;
    }

private:
    void removeAt(int index) {
        const QSignalBlocker blocker(this);
        // Has to be asked before the removal, after which Qt has already chosen a neighbour. Here
        // removing the chosen item leaves none chosen.
        const bool wasSelected = index == currentIndex();
        removeItem(index);
        if (wasSelected)
            setCurrentIndex(-1);
        selected_ = currentIndex();
    }
    void clearItems() {
        const QSignalBlocker blocker(this);
        clear();
        selected_ = -1;
    }
    void selectAt(int index) {
        const QSignalBlocker blocker(this);
        setCurrentIndex(index);
        selected_ = index;
    }
    int itemHeight() const { return std::max(fontMetrics().height() + 2, iconSize().height()); }

    // The list is made when it opens for the first time, so this doesn't ask for it.
    bool isOpen_ = false;
    int droppedHeight_ = 0;
    // What the parent knows to be chosen.
    int selected_ = -1;
};

// A shell around a real "ComboBox" window, which holds the items and the choice. This class adds
// the pictures, passes messages down and hands notifications up.
class ComboBoxEx : public ControlOf<QWidget> {
public:
    ComboBoxEx(Window& owner, QWidget* parent) : ControlOf(owner, parent) {
        // The border is the inner box's.
        record.style &= ~WS_BORDER;
    }

    std::u16string shownText() const override { return inner().shownText(); }
    QRect fitPlace(const QRect& place) override {
        droppedHeight_ = place.height();
        return {place.topLeft(), QSize(place.width(), closedHeight(*this))};
    }
    void useFont(const QFont& font) override {
        ControlOf::useFont(font);
        // The box needs the same font, as both windows work out their closed height from their
        // own.
        SendMessageW(box_, WM_SETFONT, reinterpret_cast<WPARAM>(record.font), TRUE);
        if (!record.place.isNull())
            record.setPlace({record.place.topLeft(), QSize(record.place.width(), droppedHeight_)});
    }

    LRESULT answer(UINT message, WPARAM wParam, LPARAM lParam) override {
        switch (message) {
            case WM_CREATE:
                // The low 16 bits of a style belong to the window class, so the CBS_ styles pass
                // to the box and the WS_ ones don't. Its size comes later, with WM_SIZE.
                box_ = CreateWindowExW(WS_EX_NOPARENTNOTIFY, WC_COMBOBOXW, u"",
                                       WS_CHILD | WS_VISIBLE | (record.style & 0xFFFF), 0, 0, 0, 0,
                                       record.handle, reinterpret_cast<HMENU>(record.id),
                                       record.instance, nullptr);
                return 0;
            case WM_SIZE:
                // The box takes its height as the one with the list too, so it gets droppedHeight_
                // and not the closed height of this window.
                SetWindowPos(box_, nullptr, 0, 0, record.place.width(), droppedHeight_,
                             SWP_NOZORDER);
                return 0;
            case WM_ENABLE:
                EnableWindow(box_, static_cast<BOOL>(wParam));
                return 0;
            case WM_SETFOCUS:
                SetFocus(box_);
                return 0;
            // What the box tells, this window tells its own parent.
            case WM_COMMAND:
                record.notifyParent(HIWORD(wParam));
                return 0;
            case CBEM_INSERTITEMW:
                return insert(*reinterpret_cast<const COMBOBOXEXITEMW*>(lParam));
            case CBEM_GETCOMBOCONTROL:
                return reinterpret_cast<LRESULT>(box_);
            case CBEM_GETIMAGELIST:
                return reinterpret_cast<LRESULT>(images_);
            case CBEM_SETIMAGELIST: {
                const auto before = std::exchange(images_, reinterpret_cast<HIMAGELIST>(lParam));
                inner().setIconSize(iconSizeOf(images_));
                return reinterpret_cast<LRESULT>(before);
            }
            default:
                // The CB_ messages are numbered in a row, so one range takes them all to the box,
                // which keeps the items.
                if (message >= CB_GETEDITSEL && message <= CB_SETDROPPEDWIDTH)
                    return SendMessageW(box_, message, wParam, lParam);
                return ControlOf::answer(message, wParam, lParam);
        }
    }

private:
    // Needs box_, so it may be called only once WM_CREATE has made the box. The cast holds because
    // the class "ComboBox" makes its controls as ComboBox.
    ComboBox& inner() const { return static_cast<ComboBox&>(*Window::find(box_)->control); }

    LRESULT insert(const COMBOBOXEXITEMW& item) {
        ComboBox& box = inner();
        const int index = item.iItem < 0 ? box.count() : static_cast<int>(item.iItem);
        // The picture is looked up once, at insertion, so the image list has to be set before the
        // items that use it.
        const QIcon icon = item.mask & CBEIF_IMAGE ? iconOf(images_, item.iImage) : QIcon();
        const QString text = item.mask & CBEIF_TEXT ? toQt(item.pszText) : QString();
        // Called directly, since CB_INSERTSTRING has no room for a picture. The item starts with 0
        // as its data, which is why lParam follows as a second step, and only if the insertion
        // succeeded.
        const int inserted = box.insertAt(index, text, icon);
        if (inserted >= 0 && item.mask & CBEIF_LPARAM)
            SendMessageW(box_, CB_SETITEMDATA, static_cast<WPARAM>(inserted), item.lParam);
        return inserted;
    }

    HWND box_ = nullptr;
    // Borrowed: nothing here destroys it, and CBEM_SETIMAGELIST hands the former one back to the
    // caller.
    HIMAGELIST images_ = nullptr;
    int droppedHeight_ = 0;
};

const WindowClass comboBoxClass(u"ComboBox", [](Window& window, QWidget* parent) {
    return std::unique_ptr<Control>(new ComboBox(window, parent));
});
const WindowClass comboBoxExClass(u"ComboBoxEx32", [](Window& window, QWidget* parent) {
    return std::unique_ptr<Control>(new ComboBoxEx(window, parent));
});

}  // namespace
}  // namespace platform
