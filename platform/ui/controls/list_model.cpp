/*
 * Fills in how an item looks: first the usual style, then its picture from the image list. The
 * program's hook comes last, so its changes win.
 */
#include "ui/controls/list_model.h"

#include "ui/gdi/image_list.h"

namespace platform {

void ItemDelegate::initStyleOption(QStyleOptionViewItem* option, const QModelIndex& index) const {
    QStyledItemDelegate::initStyleOption(option, index);
    if (const int image = imageOf(index); images && image >= 0) {
        option->icon = iconOf(images, image);
        option->decorationSize = iconSizeOf(images);
        option->features |= QStyleOptionViewItem::HasDecoration;
    }
    if (customise)
        customise(*option, index.row());
}

}  // namespace platform
