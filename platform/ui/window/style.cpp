#include "ui/window/style.h"

#include <QApplication>
#include <QPainter>
#include <QStyleFactory>
#include <QStyleOptionTab>
#include <algorithm>

#include "ui/window/contrast.h"

namespace platform {
namespace {

constexpr QPalette::ColorRole textRoles[] = {QPalette::WindowText, QPalette::Text,
                                             QPalette::ButtonText};

QPalette lightPalette() {
    QPalette palette(QColor(0xF3, 0xF3, 0xF3));
    palette.setColor(QPalette::Base, Qt::white);
    palette.setColor(QPalette::Button, QColor(0xFB, 0xFB, 0xFB));
    palette.setColor(QPalette::Highlight, QColor(0x00, 0x67, 0xC0));
    palette.setColor(QPalette::HighlightedText, Qt::white);
    palette.setColor(QPalette::ToolTipBase, Qt::white);
    for (auto role : textRoles) {
        palette.setColor(role, QColor(0x1A, 0x1A, 0x1A));
        palette.setColor(QPalette::Disabled, role, QColor(0x9A, 0x9A, 0x9A));
    }
    return palette;
}

// What is off and what only frames stands halfway between the desktop's background and its text.
QPalette withHalfTones(QPalette palette) {
    const QColor window = palette.color(QPalette::Window);
    const QColor text = palette.color(QPalette::WindowText);
    const QColor half((window.red() + text.red()) / 2, (window.green() + text.green()) / 2,
                      (window.blue() + text.blue()) / 2);
    for (auto role : {QPalette::Window, QPalette::Base, QPalette::Button})
        palette.setColor(QPalette::Disabled, role, palette.color(QPalette::Active, role));
    for (auto role : textRoles)
        palette.setColor(QPalette::Disabled, role, half);
    palette.setColor(QPalette::Mid, half);
    return palette;
}

// The style draws the lines around controls somewhat darker than windows: nobody sees that on
// black.
QPalette withClearLines(QPalette palette) {
    if (isForContrast(palette))
        palette.setColor(QPalette::Window, palette.color(QPalette::Mid).lighter(140));
    return palette;
}

// The style draws tabs and their pages in a lighter colour than windows, dark ones even more so.
// Pages here hold areas in the windows' own, and must not differ from them.
template <class Option>
Option withPlainPage(const QStyleOption& given) {
    Option option = static_cast<const Option&>(given);
    const QColor window = given.palette.color(QPalette::Window);
    const int lightened = 104 * (100 + std::max(1, (180 - qGray(window.rgb())) / 6)) / 100;
    option.palette.setColor(QPalette::Button, window.darker(lightened));
    return option;
}

}  // namespace

SheetStyle::SheetStyle() : QProxyStyle(QStyleFactory::create(QStringLiteral("Fusion"))) {}

void SheetStyle::install() {
    const QPalette desktop = desktopPalette();
    QApplication::setStyle(new SheetStyle);
    if (!isForContrast(desktop)) {
        QApplication::setPalette(lightPalette());
        return;
    }
    const QPalette palette = withHalfTones(desktop);
    QApplication::setPalette(palette);
    for (const char* control :
         {"QAbstractButton", "QAbstractSlider", "QAbstractSpinBox", "QComboBox", "QLineEdit"})
        QApplication::setPalette(withClearLines(palette), control);
}

void SheetStyle::drawPrimitive(PrimitiveElement element, const QStyleOption* option,
                               QPainter* painter, const QWidget* widget) const {
    if (element == PE_FrameTabWidget) {
        auto page = withPlainPage<QStyleOptionTabWidgetFrame>(*option);
        page.palette = withClearLines(page.palette);
        QProxyStyle::drawPrimitive(element, &page, painter, widget);
    } else if (element == PE_Frame) {
        auto frame = static_cast<const QStyleOptionFrame&>(*option);
        frame.palette = withClearLines(frame.palette);
        QProxyStyle::drawPrimitive(element, &frame, painter, widget);
    } else {
        QProxyStyle::drawPrimitive(element, option, painter, widget);
    }
}

void SheetStyle::drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                             const QWidget* widget) const {
    if (element != CE_TabBarTabShape) {
        QProxyStyle::drawControl(element, option, painter, widget);
        return;
    }
    const auto tab = withPlainPage<QStyleOptionTab>(*option);
    QProxyStyle::drawControl(element, &tab, painter, widget);
    if (!isForContrast(option->palette))
        return;
    // The upper three sides: below, the chosen one is one with its page.
    const QRect area = option->rect.adjusted(0, option->state & State_Selected ? 0 : 2, -1, 0);
    const QPoint corners[] = {area.bottomLeft(), area.topLeft(), area.topRight(),
                              area.bottomRight()};
    painter->setPen(option->palette.color(QPalette::Mid));
    painter->drawPolyline(corners, 4);
}

// Lists drop down below their box instead of covering it.
int SheetStyle::styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                          QStyleHintReturn* details) const {
    return hint == SH_ComboBox_Popup ? 0 : QProxyStyle::styleHint(hint, option, widget, details);
}

}  // namespace platform
