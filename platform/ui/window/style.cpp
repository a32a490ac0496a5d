#include "ui/window/style.h"

#include <QStyleFactory>
#include <QStyleOptionTab>

namespace platform {
namespace {

// The style draws tabs and their pages in a lighter colour than windows. Pages here hold areas in
// the windows' own, and must not differ from them.
template <class Option>
Option withPlainPage(const QStyleOption& given) {
    Option option = static_cast<const Option&>(given);
    option.palette.setColor(QPalette::Button, given.palette.color(QPalette::Window).darker(105));
    return option;
}

}  // namespace

SheetStyle::SheetStyle() : QProxyStyle(QStyleFactory::create(QStringLiteral("Fusion"))) {}

QPalette SheetStyle::palette() {
    QPalette palette(QColor(0xF3, 0xF3, 0xF3));
    palette.setColor(QPalette::Base, Qt::white);
    palette.setColor(QPalette::Button, QColor(0xFB, 0xFB, 0xFB));
    palette.setColor(QPalette::Highlight, QColor(0x00, 0x67, 0xC0));
    palette.setColor(QPalette::HighlightedText, Qt::white);
    palette.setColor(QPalette::ToolTipBase, Qt::white);
    for (auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText}) {
        palette.setColor(role, QColor(0x1A, 0x1A, 0x1A));
        palette.setColor(QPalette::Disabled, role, QColor(0x9A, 0x9A, 0x9A));
    }
    return palette;
}

void SheetStyle::drawPrimitive(PrimitiveElement element, const QStyleOption* option,
                               QPainter* painter, const QWidget* widget) const {
    if (element != PE_FrameTabWidget) {
        QProxyStyle::drawPrimitive(element, option, painter, widget);
        return;
    }
    const auto page = withPlainPage<QStyleOptionTabWidgetFrame>(*option);
    QProxyStyle::drawPrimitive(element, &page, painter, widget);
}

void SheetStyle::drawControl(ControlElement element, const QStyleOption* option, QPainter* painter,
                             const QWidget* widget) const {
    if (element != CE_TabBarTabShape) {
        QProxyStyle::drawControl(element, option, painter, widget);
        return;
    }
    const auto tab = withPlainPage<QStyleOptionTab>(*option);
    QProxyStyle::drawControl(element, &tab, painter, widget);
}

// Lists drop down below their box instead of covering it.
int SheetStyle::styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                          QStyleHintReturn* details) const {
    return hint == SH_ComboBox_Popup ? 0 : QProxyStyle::styleHint(hint, option, widget, details);
}

}  // namespace platform
