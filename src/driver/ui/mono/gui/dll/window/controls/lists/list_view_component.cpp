#include "window/controls/lists/list_view_component.h"

#include <algorithm>
#include <numeric>

#include "foundation/system/environment.h"
#include "foundation/text/strings.h"
#include "script/di/bound_action.h"
#include "window/controls/control_creation.h"
#include "window/dialog_base_units.h"
#include "window/optional_features.h"
#include "window/text_measure.h"

namespace {

constexpr LONG scrollBarWidth = 17;
constexpr LONG widestTip = 400;
constexpr int longestCell = 1024;
constexpr COLORREF classicSelection = 0xC8D0D4;

bool isFocusFromElsewhere(UINT message, WPARAM wParam, LPARAM) {
    return message == WM_SETFOCUS && wParam == 0;
}

std::u16string withoutLineBreaks(std::u16string text) {
    for (std::size_t at; (at = text.find(u"\r\n")) != std::u16string::npos;)
        text.erase(at, 2);
    return text;
}

// To pixels; the last column takes what the others leave.
void fitColumns(std::vector<ListViewColumn>& columns, LONG listWidth) {
    const LONG scrollBar = scaleByBaseUnitsX(scrollBarWidth);
    LONG remaining = listWidth - scrollBar;
    for (ListViewColumn& column : columns) {
        if (&column == &columns.back()) {
            column.width = remaining;
            break;
        }
        const LONG width = scaleByBaseUnitsX(column.width);
        column.width = listWidth > 0 ? width - scrollBar * width / listWidth : width;
        remaining -= column.width;
    }
}

}  // namespace

std::shared_ptr<ListViewComponent> ListViewComponent::create(
    const std::u16string& name, const ComponentPlacement& placement, HWND parentWindow,
    const std::shared_ptr<Coordinator>& coordinator, const std::shared_ptr<ControlIdPool>& idPool,
    MetaDataIF* settings, const std::shared_ptr<LocalStorage>& storage, DWORD viewFlags,
    bool rightToLeft, std::vector<ListViewColumn> columns) {
    auto component = createControl<ListViewComponent>(name, placement, parentWindow, coordinator,
                                                      idPool, settings, storage, viewFlags,
                                                      rightToLeft, std::move(columns));
    component->addMessageHandler(
        isFocusFromElsewhere,
        makeBoundAction(component, [](ListViewComponent& list) { list.invalidate(true); }));
    return component;
}

ListViewComponent::ListViewComponent(const std::u16string& name,
                                     const ComponentPlacement& placement, WORD controlId,
                                     HWND parentWindow,
                                     const std::shared_ptr<Coordinator>& coordinator,
                                     const std::shared_ptr<ControlIdPool>& idPool,
                                     MetaDataIF* settings,
                                     const std::shared_ptr<LocalStorage>& storage, DWORD viewFlags,
                                     bool rightToLeft, std::vector<ListViewColumn> columns)
    : GuiComponent(name, placement, controlId, parentWindow, coordinator, idPool, settings,
                   rightToLeft),
      wordings_(settings),
      columns_(std::move(columns)),
      viewFlags_(viewFlags),
      classicLook_(getOsVersion().major < 6) {
    largeImages_.setLocalStorage(storage);
    smallImages_.setLocalStorage(storage);
    const LONG width = this->placement().width;
    if (columns_.empty())
        columns_.push_back({u"", width, true, true});
    else
        fitColumns(columns_, width);
}

HWND ListViewComponent::createWindow() {
    ComponentPlacement place = placement();
    place.style |= LVS_SINGLESEL | LVS_SHAREIMAGELISTS;
    if (!classicLook_)
        place.style |= LVS_SHOWSELALWAYS;
    place.style |= viewFlags_ & iconView ? LVS_AUTOARRANGE : LVS_REPORT | LVS_NOSORTHEADER;
    setPlacement(place);

    const HWND window = createChildWindow(WC_LISTVIEWW, u"", WS_BORDER | WS_GROUP | WS_TABSTOP);
    const DWORD extended =
        LVS_EX_FULLROWSELECT | LVS_EX_INFOTIP | LVS_EX_LABELTIP | LVS_EX_DOUBLEBUFFER;
    SendMessageW(window, LVM_SETEXTENDEDLISTVIEWSTYLE, extended, extended);
    applyWindowTheme(window, u"explorer", nullptr);
    largeImages_.attachWindow(window);
    smallImages_.attachWindow(window);
    return window;
}

void ListViewComponent::refreshText() {
    GuiComponent::refreshText();
    if (columnTitles_.empty() && getWindow())
        insertColumns();
    applyIconSpacing();
}

void ListViewComponent::insertColumns() {
    for (const ListViewColumn& column : columns_) {
        std::u16string title =
            truncateAtAnyOf(wordings_.elementWording(getName(), column.name), u":\uFF1A");
        const int index = static_cast<int>(columnTitles_.size());
        LVCOLUMNW description{};
        description.mask = LVCF_FMT | LVCF_WIDTH | LVCF_TEXT | LVCF_SUBITEM;
        description.fmt = LVCFMT_LEFT;
        description.cx = column.width;
        description.pszText = title.data();
        description.iSubItem = index;
        SendMessageW(getWindow(), LVM_INSERTCOLUMNW, index, reinterpret_cast<LPARAM>(&description));
        columnTitles_.push_back(std::move(title));
    }
}

void ListViewComponent::disable(bool flag) {
    flag ? GuiComponent::enable() : GuiComponent::disable();
}

bool ListViewComponent::handleParentMessage(HWND parent, UINT message, WPARAM wParam, LPARAM lParam,
                                            LRESULT& result) {
    bool handled = GuiComponent::handleParentMessage(parent, message, wParam, lParam, result);
    if (message != WM_NOTIFY)
        applyPendingValue();
    else if (!handled && LOWORD(wParam) == getControlId() && isEnabled())
        handled = onNotify(lParam, result);
    return handled;
}

bool ListViewComponent::onNotify(LPARAM notification, LRESULT& result) {
    bool handled = false;
    const UINT code = reinterpret_cast<const NMHDR*>(notification)->code;
    if (code == LVN_GETINFOTIPW) {
        showTip(*reinterpret_cast<NMLVGETINFOTIPW*>(notification));
        handled = true;
    } else if (code == LVN_ITEMCHANGED) {
        handled = onItemChanged(*reinterpret_cast<const NMLISTVIEW*>(notification));
    } else if (code == NM_CUSTOMDRAW && classicLook_) {
        result = onCustomDraw(*reinterpret_cast<NMLVCUSTOMDRAW*>(notification));
        handled = true;
    }

    const auto registered = notifyHandlers_.find(code);
    if (registered == notifyHandlers_.end())
        return handled;
    // A handler may add others, or end this component's screen.
    const std::vector<std::weak_ptr<Updatable>> handlers = registered->second;
    for (const std::weak_ptr<Updatable>& entry : handlers) {
        if (const std::shared_ptr<Updatable> handler = entry.lock())
            handler->update();
    }
    return handled;
}

bool ListViewComponent::onItemChanged(const NMLISTVIEW& change) {
    const bool isSelection = (change.uChanged & LVIF_STATE) && (change.uNewState & LVIS_SELECTED) &&
                             !(change.uOldState & LVIS_SELECTED);
    if (!isSelection || !coordinator())
        return false;
    SendMessageW(getWindow(), LVM_ENSUREVISIBLE, change.iItem, TRUE);
    updateCoordinator();
    return true;
}

void ListViewComponent::showTip(NMLVGETINFOTIPW& tip) const {
    if (!(viewFlags_ & columnTips) || tip.cchTextMax < 1)
        return;
    std::u16string text;
    for (std::size_t column = 0; column < columnTitles_.size(); ++column) {
        text += column ? u"\n" : u"";
        text += columnTitles_[column] + u": \n" +
                cellText(tip.iItem, static_cast<int>(column), tip.cchTextMax) + u"\n";
    }
    const auto tipWindow = reinterpret_cast<HWND>(SendMessageW(getWindow(), LVM_GETTOOLTIPS, 0, 0));
    text = wrapTextToWidth(text, scaleByBaseUnitsX(widestTip), tipWindow);
    text.resize(std::min<std::size_t>(text.size(), tip.cchTextMax - 1));
    *std::ranges::copy(text, tip.pszText).out = u'\0';
}

// The selected row keeps its colour while the list has no focus.
LRESULT ListViewComponent::onCustomDraw(NMLVCUSTOMDRAW& draw) const {
    if (draw.nmcd.dwDrawStage == CDDS_PREPAINT) {
        SetWindowLongPtrW(parentWindow(), DWLP_MSGRESULT, CDRF_NOTIFYITEMDRAW);
        return CDRF_NOTIFYITEMDRAW;
    }
    if (draw.nmcd.dwDrawStage == CDDS_ITEMPREPAINT &&
        static_cast<int>(draw.nmcd.dwItemSpec) == selectedRow()) {
        draw.clrText = 0;
        draw.clrTextBk = classicSelection;
    }
    return CDRF_DODEFAULT;
}

void ListViewComponent::applyPendingValue() {
    if (pendingValue_.empty())
        return;
    const LONG key = keys_.idOf(std::exchange(pendingValue_, {}));
    LVITEMW state{};
    state.stateMask = LVIS_SELECTED | LVIS_FOCUSED;
    const auto setState = [&](int row) {
        SendMessageW(getWindow(), LVM_SETITEMSTATE, row, reinterpret_cast<LPARAM>(&state));
    };

    const std::vector<int> rows = rowsOf(key);
    if (rows.empty()) {
        for (int row = 0; row < rowCount(); ++row)
            setState(row);
        return;
    }
    state.state = state.stateMask;
    for (const int row : rows) {
        setState(row);
        SendMessageW(getWindow(), LVM_ENSUREVISIBLE, row, TRUE);
    }
}

std::u16string ListViewComponent::getValue() const {
    const int row = selectedRow();
    return row < 0 ? std::u16string() : keys_.textOf(keyOfRow(row));
}

void ListViewComponent::clearItems() {
    SendMessageW(getWindow(), LVM_DELETEALLITEMS, 0, 0);
    records_.clear();
    keys_.clear();
    itemCount_ = 0;
}

WideStrings ListViewComponent::wordingsOf(const WideStrings& keys) const {
    WideStrings texts;
    for (std::size_t column = 0; column < std::min(keys.size(), columns_.size()); ++column)
        texts.push_back(wordings_.elementWording(columns_[column].name, keys[column]));
    return texts;
}

void ListViewComponent::addItemWithKeys(const std::u16string& value, const WideStrings& keys,
                                        const std::u16string& imageName) {
    records_.push_back({value, keys, true});
    addItem(value, wordingsOf(keys), imageName, false);
}

void ListViewComponent::addItemByValue(const std::u16string& value,
                                       const std::u16string& imageName) {
    WideStrings keys;
    WideStrings texts;
    for (const ListViewColumn& column : columns_) {
        keys.push_back(keys.empty() ? value : value + u"_" + column.name);
        texts.push_back(wordings_.elementWording(getName(), keys.back()));
    }
    records_.push_back({value, std::move(keys), true});
    addItem(value, texts, imageName, false);
}

void ListViewComponent::addItem(const std::u16string& value, const WideStrings& texts,
                                const std::u16string& imageName, bool recordOnly) {
    if (!findRecord(value))
        records_.push_back({value, texts, !recordOnly});
    if (!recordOnly)
        insertRow(value, texts, imageName);
    ++itemCount_;
}

void ListViewComponent::insertRow(const std::u16string& value, const WideStrings& texts,
                                  const std::u16string& imageName) {
    std::u16string first = texts.empty() ? std::u16string() : withoutLineBreaks(texts.front());
    LVITEMW item{};
    item.mask = LVIF_TEXT | LVIF_IMAGE | LVIF_PARAM;
    item.iItem = rowCount();
    item.pszText = first.data();
    item.iImage = getImageIndex(value, imageName);
    item.lParam = keys_.idOf(value);
    const auto row = static_cast<int>(
        SendMessageW(getWindow(), LVM_INSERTITEMW, 0, reinterpret_cast<LPARAM>(&item)));
    if (row >= 0)
        setCells(row, texts);
}

void ListViewComponent::setCells(int row, const WideStrings& texts) {
    for (std::size_t column = 0; column < std::min(texts.size(), columns_.size()); ++column) {
        std::u16string text = withoutLineBreaks(texts[column]);
        LVITEMW cell{};
        cell.iSubItem = static_cast<int>(column);
        cell.pszText = text.data();
        SendMessageW(getWindow(), LVM_SETITEMTEXTW, row, reinterpret_cast<LPARAM>(&cell));
    }
}

// Both holders are asked, as the list may change its view later.
int ListViewComponent::getImageIndex(const std::u16string& value, const std::u16string& imageName) {
    constexpr int noImage = ItemImageHolder::noImage;
    const auto find = [this](ItemImageHolder& images, const std::u16string& name,
                             const std::u16string& suffix) {
        return images.getImageIndex(name, suffix, !isEnabled(), isRightToLeft());
    };
    int large = noImage;
    int small = noImage;
    if (!imageName.empty()) {
        large = find(largeImages_, imageName, u"");
        small = find(smallImages_, imageName + u"_s", u"");
    }
    if (small == noImage) {
        large = find(largeImages_, getName(), value);
        small = find(smallImages_, getName(), value + u"_s");
    }

    const auto attach = [this](int image, int kind, const ItemImageHolder& images) {
        if (image != noImage && !SendMessageW(getWindow(), LVM_GETIMAGELIST, kind, 0))
            SendMessageW(getWindow(), LVM_SETIMAGELIST, kind,
                         reinterpret_cast<LPARAM>(images.getImageList()));
    };
    attach(large, LVSIL_NORMAL, largeImages_);
    attach(small, LVSIL_SMALL, smallImages_);
    return viewFlags_ & iconView ? large : small;
}

void ListViewComponent::updateItemKeys(const std::u16string& value, const WideStrings& keys) {
    ItemRecord* record = findRecord(value);
    if (!record)
        return;
    record->strings = keys;
    for (const int row : rowsOf(keys_.idOf(value)))
        setCells(row, wordingsOf(keys));
}

void ListViewComponent::updateItemTexts(const std::u16string& value, const WideStrings& texts) {
    if (ItemRecord* record = findRecord(value))
        record->strings = texts;
    for (const int row : rowsOf(keys_.idOf(value)))
        setCells(row, texts);
}

void ListViewComponent::removeItem(const std::u16string& value) {
    std::vector<int> rows = rowsOf(keys_.idOf(value));
    std::ranges::reverse(rows);
    for (const int row : rows) {
        SendMessageW(getWindow(), LVM_DELETEITEM, row, 0);
        const auto record = std::ranges::find(records_, value, &ItemRecord::value);
        if (record != records_.end())
            records_.erase(record);
    }
}

void ListViewComponent::removeLastItem() {
    if (itemCount_ == 0)
        return;
    --itemCount_;
    const bool hasRow = records_.empty() || records_.back().hasRow;
    if (!records_.empty())
        records_.pop_back();
    if (hasRow)
        SendMessageW(getWindow(), LVM_DELETEITEM, rowCount() - 1, 0);
}

ListViewComponent::ItemRecord* ListViewComponent::findRecord(const std::u16string& value) {
    const auto record = std::ranges::find(records_, value, &ItemRecord::value);
    return record == records_.end() ? nullptr : &*record;
}

WideStrings ListViewComponent::itemStrings(const std::u16string& value) const {
    const auto record = std::ranges::find(records_, value, &ItemRecord::value);
    return record == records_.end() ? WideStrings() : record->strings;
}

int ListViewComponent::rowCount() const {
    return static_cast<int>(SendMessageW(getWindow(), LVM_GETITEMCOUNT, 0, 0));
}

int ListViewComponent::selectedRow() const {
    return static_cast<int>(
        SendMessageW(getWindow(), LVM_GETNEXTITEM, static_cast<WPARAM>(-1), LVNI_SELECTED));
}

LONG ListViewComponent::keyOfRow(int row) const {
    LVITEMW item{};
    item.mask = LVIF_PARAM;
    item.iItem = row;
    const bool isRow =
        SendMessageW(getWindow(), LVM_GETITEMW, 0, reinterpret_cast<LPARAM>(&item)) != 0;
    return isRow ? static_cast<LONG>(item.lParam) : ItemKeyMap::invalidKey;
}

std::vector<int> ListViewComponent::rowsOf(LONG key) const {
    std::vector<int> rows;
    for (int row = 0; row < rowCount(); ++row) {
        if (keyOfRow(row) == key)
            rows.push_back(row);
    }
    return rows;
}

std::u16string ListViewComponent::cellText(int row, int column, int capacity) const {
    std::u16string text(capacity, u'\0');
    LVITEMW cell{};
    cell.iSubItem = column;
    cell.pszText = text.data();
    cell.cchTextMax = capacity;
    SendMessageW(getWindow(), LVM_GETITEMTEXTW, row, reinterpret_cast<LPARAM>(&cell));
    return text.c_str();
}

bool ListViewComponent::validateRows() {
    std::set<WideStrings> seen;
    for (int row = 0; row < rowCount(); ++row) {
        WideStrings cells;
        for (std::size_t column = 0; column < columns_.size(); ++column) {
            if (!columns_[column].validated)
                continue;
            cells.push_back(cellText(row, static_cast<int>(column), longestCell));
            const bool isMissing = columns_[column].required && cells.back().empty();
            if (isMissing || (column == 0 && prohibitedValues_.contains(cells.back())))
                return false;
        }
        if (!seen.insert(std::move(cells)).second)
            return false;
    }
    return true;
}

void ListViewComponent::setViewFlags(DWORD set, DWORD clear) {
    const DWORD flags = (viewFlags_ & ~clear) | set;
    if (flags == std::exchange(viewFlags_, flags) || !getWindow())
        return;
    if (flags & reportView) {
        clearStyle(LVS_AUTOARRANGE);
        setStyle(LVS_REPORT | LVS_NOSORTHEADER, false);
    } else if (flags & iconView) {
        clearStyle(LVS_REPORT | LVS_NOSORTHEADER);
        setStyle(LVS_AUTOARRANGE, false);
    }
}

void ListViewComponent::setIconLayout(DWORD imageWidth, DWORD imageHeight, DWORD columns,
                                      DWORD rows) {
    if (imageWidth && imageHeight) {
        // The same factor for both keeps the icons' proportions.
        const auto scale = [](DWORD length) {
            const LONG units = static_cast<LONG>(length);
            return std::min(scaleByBaseUnitsX(units), scaleByBaseUnitsY(units));
        };
        largeImages_.reset(scale(imageWidth), scale(imageHeight));
    }
    if (columns && rows) {
        iconColumns_ = columns;
        iconRows_ = rows;
    }
    applyIconSpacing();
}

void ListViewComponent::applyIconSpacing() {
    if (!getWindow() || !iconColumns_ || !iconRows_)
        return;
    const ComponentPlacement& place = placement();
    const LONG scrollBar = place.style & LVS_ALIGNLEFT ? 0 : scaleByBaseUnitsX(scrollBarWidth);
    const DWORD horizontal =
        static_cast<DWORD>(std::max(place.width - scrollBar - 2, LONG{0})) / iconColumns_;
    const DWORD vertical =
        iconRows_ == 1 ? static_cast<DWORD>(place.height)
                       : static_cast<DWORD>(std::max(place.height - 2, LONG{0})) / iconRows_;
    SendMessageW(getWindow(), LVM_SETICONSPACING, 0,
                 MAKELONG(static_cast<WORD>(horizontal), static_cast<WORD>(vertical)));
}

void ListViewComponent::addNotifyHandler(UINT code, const std::shared_ptr<Updatable>& handler) {
    notifyHandlers_[code].push_back(handler);
    if (auto action = std::dynamic_pointer_cast<Action>(handler))
        keptActions_.push_back(std::move(action));
}
