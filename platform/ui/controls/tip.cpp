/*
 * Shows tips through QToolTip, turning text that Qt would read as markup into markup that displays
 * it literally.
 */
#include "ui/controls/tip.h"

#include <QTextDocument>
#include <QToolTip>

namespace platform {

void showTip(const QPoint& place, const QString& text, QWidget* widget) {
    QToolTip::showText(
        place,
        Qt::mightBeRichText(text) ? Qt::convertFromPlainText(text, Qt::WhiteSpaceNormal) : text,
        widget);
}

}  // namespace platform
