// The rows of a list view, and how its views draw them.
#pragma once

#include <commctrl.h>

#include <QStandardItemModel>
#include <QStyledItemDelegate>
#include <functional>

namespace platform {

// The picture's number in the image list of the view that shows the item; none below 0.
inline constexpr int imageRole = Qt::UserRole;
inline constexpr int parameterRole = Qt::UserRole + 1;

inline int imageOf(const QModelIndex& index) {
    const QVariant image = index.data(imageRole);
    return image.isValid() ? image.toInt() : -1;
}

// Draws items with the pictures of an image list, in colours that the program may change.
class ItemDelegate : public QStyledItemDelegate {
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    void initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const override;

    HIMAGELIST images = nullptr;
    // Changes the look of one item before it is drawn; empty when the program lets it be.
    std::function<void(QStyleOptionViewItem&, int row)> customise;
};

}  // namespace platform
