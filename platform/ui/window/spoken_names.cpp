/*
 * Finds a name for controls that can have the keyboard and gives it to their widgets. What a
 * control answers to WM_GETDLGCODE tells labels, buttons and fields apart, and so where its name
 * comes from. One window is named directly on request; all windows are named in a queued pass,
 * which is asked for only while a screen reader is active. Two flags steer that pass, and the
 * observer installed for each application keeps the first of them current.
 */
#include "ui/window/spoken_names.h"

#include <QAccessible>
#include <QComboBox>
#include <QCoreApplication>
#include <QLabel>
#include <algorithm>
#include <utility>

#include "ui/controls/text.h"
#include "ui/window/control.h"

namespace platform {
namespace {

// A window without a control answers 0 and so counts as neither label, button nor field.
LRESULT codesOf(const Window& window) {
    return window.control ? window.control->answer(WM_GETDLGCODE, 0, 0) : 0;
}

// The text of the label that stands before the control, with nothing to work between them.
std::u16string labelOf(const Window& window) {
    if (!window.isChild() || !window.parent)
        return {};
    const auto& siblings = window.parent->children;
    auto here = std::find(siblings.begin(), siblings.end(), &window);
    // Walks back from the control, past hidden windows and empty labels, up to the nearest tab
    // stop. With a label and two fields in a row, the second field stops at the first and gets no
    // label.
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

// Group boxes share their class with buttons, but answer as static.
bool isGroup(const Window& window) {
    return codesOf(window) & DLGC_STATIC && !window.text.empty() &&
           std::u16string_view(window.windowClass.name) == u"Button";
}

// Where a page has the same text several times, the title of the group around this one comes first.
std::u16string withGroup(const std::u16string& name, const Window& window) {
    if (!window.isChild() || !window.parent)
        return name;
    const auto& siblings = window.parent->children;
    // The count takes in the window or label that the name comes from, so only more than one means
    // a repetition. Of two "Browse" buttons, the one inside the group "Source" becomes "Source,
    // Browse".
    const auto same = std::count_if(siblings.begin(), siblings.end(), [&](const Window* other) {
        return other->isVisible() && !isGroup(*other) && other->text == name;
    });
    const auto group = std::find_if(siblings.begin(), siblings.end(), [&](const Window* other) {
        return other->isVisible() && isGroup(*other) && other->place.contains(window.place);
    });
    return same > 1 && group != siblings.end() ? (*group)->text + u", " + name : name;
}

// Tries a button's own text, then the label before the control, then its text unless that can be
// edited, and at last the windows around it. Labels and windows that aren't children get no name.
std::u16string spokenNameOf(Window& window) {
    const LRESULT codes = codesOf(window);
    if (!window.isChild() || codes & DLGC_STATIC)
        return {};
    if (codes & DLGC_BUTTON && !window.text.empty())
        return withGroup(window.text, window);
    std::u16string name = withGroup(labelOf(window), window);
    // A field's text is what was typed.
    if (name.empty() && !(codes & DLGC_HASSETSEL))
        name = window.text;
    if (!name.empty())
        return name;
    // A part of a control has the control's name.
    const bool isPart = window.parent && !window.parent->dialogProcedure;
    // Climbs as long as the parent is a child window without a dialog procedure; otherwise the
    // title of the topmost window serves.
    return isPart && window.parent->isChild() ? spokenNameOf(*window.parent)
                                              : window.topLevel().text;
}

// A drop-down list calls itself what is chosen in it; readers ask for its label.
void labelBox(QComboBox& box, const QString& name) {
    const auto labels =
        box.parentWidget()->findChildren<QLabel*>(QString(), Qt::FindDirectChildrenOnly);
    const auto own = std::find_if(labels.begin(), labels.end(),
                                  [&](const QLabel* label) { return label->buddy() == &box; });
    // The label made on an earlier call is found by its buddy and reused, so repeated naming
    // doesn't pile up labels.
    if (own != labels.end())
        return (*own)->setText(name);
    auto* label = new QLabel(name, box.parentWidget());
    label->hide();
    label->setBuddy(&box);
    // The label belongs to the box's parent, which may outlive the box.
    QObject::connect(&box, &QObject::destroyed, label, &QObject::deleteLater);
}

void giveName(QWidget& widget, Window& window) {
    const QString name = withoutAccessKey(spokenNameOf(window));
    if (auto* box = qobject_cast<QComboBox*>(&widget); box && box->parentWidget())
        return labelBox(*box, name);
    // An empty result leaves the name that the widget has.
    if (!name.isEmpty() && widget.accessibleName() != name)
        widget.setAccessibleName(name);
}

// The widget that has the keyboard for the window.
QWidget& focusWidgetOf(const Window& window) {
    QWidget* widget = &window.control->widget();
    while (widget->focusProxy())
        widget = widget->focusProxy();
    return *widget;
}

// All that can have the keyboard.
void nameAll(const std::vector<Window*>& windows) {
    for (Window* window : windows) {
        // Skips all that is inside a hidden window, too.
        if (!window->isVisible() || !window->control)
            continue;
        if (QWidget& widget = focusWidgetOf(*window); widget.focusPolicy() != Qt::NoFocus)
            giveName(widget, *window);
        nameAll(window->children);
    }
}

bool isReaderAtWork = false;
// True while a pass waits in the queue, so that many changes in a row cause only one.
bool isRenewing = false;

struct ReaderObserver : QAccessible::ActivationObserver {
    void accessibilityActiveChanged(bool isActive) override {
        isReaderAtWork = isActive;
        renewSpokenNames();
    }
};

}  // namespace

void giveSpokenName(Window& window) {
    giveName(focusWidgetOf(window), window);
}

void renewSpokenNames() {
    // The order matters: without a reader the second flag must stay untouched, or it would remain
    // set with no pass queued and block later ones.
    if (!isReaderAtWork || std::exchange(isRenewing, true))
        return;
    const auto renew = [] {
        // Cleared before the naming, so that a change during the pass can queue another.
        isRenewing = false;
        nameAll(Window::topLevels());
    };
    QMetaObject::invokeMethod(QCoreApplication::instance(), renew, Qt::QueuedConnection);
}

void nameControlsForReaders() {
    static ReaderObserver observer;
    // The observer hears only of changes, so the present state is asked for here.
    isReaderAtWork = QAccessible::isActive();
    // An application that ended may have taken the last call along.
    isRenewing = false;
    // Static, the observer outlasts an application; removing it first keeps it from being
    // installed twice.
    QAccessible::removeActivationObserver(&observer);
    QAccessible::installActivationObserver(&observer);
}

}  // namespace platform
