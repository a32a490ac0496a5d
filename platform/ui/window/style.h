#pragma once

#include <QProxyStyle>

namespace platform {

// Clean and light, and the same on every desktop. Who chose dark or strongly differing colours
// there gets those.
class SheetStyle : public QProxyStyle {
public:
    SheetStyle();

    // Gives it to the application, with its colours.
    static void install();

    void drawPrimitive(PrimitiveElement element, const QStyleOption* option, QPainter* painter,
                       const QWidget* widget) const override;
    void drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                     const QWidget* widget) const override;
    int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                  QStyleHintReturn* details) const override;
};

}  // namespace platform
