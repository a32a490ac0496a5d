// The text that appears beside the resting mouse.
#pragma once

#include <QPoint>
#include <QString>

class QWidget;

namespace platform {

// As it is written, also when it looks like a document. An empty text hides what was shown.
void showTip(const QPoint& place, const QString& text, QWidget* widget);

}  // namespace platform
