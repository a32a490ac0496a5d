#include "ui/window/spoken_names.h"

#include <QAccessible>
#include <QComboBox>
#include <QLabel>
#include <algorithm>

#include "ui/controls/text.h"
#include "ui/window/control.h"

namespace platform {
namespace {

LRESULT codesOf(const Window& window) {
    return window.control ? window.control->answer(WM_GETDLGCODE, 0, 0) : 0;
}

// The text of the label that stands before the control, with nothing to work between them.
std::u16string labelOf(const Window& window) {
    if (!window.isChild() || !window.parent)
        return {};
    const auto& siblings = window.parent->children;
    auto here = std::find(siblings.begin(), siblings.end(), &window);
    while (here != siblings.begin()) {
        const Window& other = **--here;
        if (!other.isVisible())
            continue;
        const bool isLabel =
            codesOf(other) & DLGC_STATIC && (other.style & SS_TYPEMASK) != SS_OWNERDRAW;
        if (isLabel && !other.text.empty())
            return other.text;
        if (other.style & WS_TABSTOP)
            break;
    }
    return {};
}

std::u16string spokenNameOf(Window& window) {
    const LRESULT codes = codesOf(window);
    if (!window.isChild() || codes & DLGC_STATIC)
        return {};
    if (codes & DLGC_BUTTON && !window.text.empty())
        return window.text;
    std::u16string name = labelOf(window);
    // A field's text is what was typed.
    if (name.empty() && !(codes & DLGC_HASSETSEL))
        name = window.text;
    if (!name.empty())
        return name;
    // A part of a control has the control's name.
    const bool isPart = window.parent && !window.parent->dialogProcedure;
    return isPart && window.parent->isChild() ? spokenNameOf(*window.parent)
                                              : window.topLevel().text;
}

// A drop-down list calls itself what is chosen in it; readers ask for its label.
void labelBox(QComboBox& box, const QString& name) {
    const auto labels =
        box.parentWidget()->findChildren<QLabel*>(QString(), Qt::FindDirectChildrenOnly);
    const auto own = std::find_if(labels.begin(), labels.end(),
                                  [&](const QLabel* label) { return label->buddy() == &box; });
    if (own != labels.end())
        return (*own)->setText(name);
    auto* label = new QLabel(name, box.parentWidget());
    label->hide();
    label->setBuddy(&box);
    QObject::connect(&box, &QObject::destroyed, label, &QObject::deleteLater);
}

void giveName(QWidget& widget, Window& window) {
    const QString name = withoutAccessKey(spokenNameOf(window));
    if (auto* box = qobject_cast<QComboBox*>(&widget); box && box->parentWidget())
        return labelBox(*box, name);
    if (!name.isEmpty() && widget.accessibleName() != name)
        widget.setAccessibleName(name);
}

// Makes nothing itself: the toolkit goes on to its own description of the widget.
QAccessibleInterface* nameFirst(const QString&, QObject* object) {
    if (auto* widget = qobject_cast<QWidget*>(object))
        if (Window* window = Window::of(widget); window && window->control &&
                                                 (widget == &window->control->widget() ||
                                                  widget == window->control->widget().focusProxy()))
            giveName(*widget, *window);
    return nullptr;
}

}  // namespace

void giveSpokenName(Window& window) {
    QWidget* widget = &window.control->widget();
    while (widget->focusProxy())
        widget = widget->focusProxy();
    giveName(*widget, window);
}

void nameControlsForReaders() {
    // The last one is asked first, and each application brings its own.
    QAccessible::removeFactory(nameFirst);
    QAccessible::installFactory(nameFirst);
}

}  // namespace platform
