#pragma once

#include <QPalette>
#include <QProxyStyle>

namespace platform {

// Clean and light, and the same on every desktop.
class SheetStyle : public QProxyStyle {
public:
    SheetStyle();

    static QPalette palette();

    void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                       const QWidget* widget) const override;
    void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override;
    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* details) const override;
};

}  // namespace platform
