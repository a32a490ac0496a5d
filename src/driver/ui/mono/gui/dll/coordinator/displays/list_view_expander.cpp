/*
 * Switches a list view between two sizes and remembers which one was chosen. onInitialize loads
 * the stored state, onUpdate flips it, and both end in apply, which brings the list, the
 * sub-screen, the text and the store into line with it. The setters only keep what they are given,
 * so they have to run before initialization to have an effect there. Each target is optional.
 */
#include "coordinator/displays/list_view_expander.h"

#include "foundation/capabilities/lang_db_if.h"
#include "foundation/storage/resource_uri.h"
#include "foundation/storage/uri_store.h"
#include "window/controls/lists/list_view_component.h"
#include "window/sub_screens/sub_screen_base.h"
#include "window/wordings.h"

ListViewExpander::ListViewExpander(std::u16string name, std::shared_ptr<Application> application,
                                   HWND window, MetaDataIF* settings,
                                   std::shared_ptr<LocalStorage> storage, std::u16string storeUri)
    : Coordinator(std::move(name), std::move(application), window, settings),
      storage_(std::move(storage)),
      storeUri_(std::move(storeUri)) {}

// Takes effect at the next apply. A geometry that was never set is all zeros, and apply would give
// the list that size.
void ListViewExpander::setExpandedGeometry(int width, int height, int iconSpacingX,
                                           int iconSpacingY) {
    expandedGeometry_ = {width, height, iconSpacingX, iconSpacingY};
}

void ListViewExpander::setCollapsedGeometry(int width, int height, int iconSpacingX,
                                            int iconSpacingY) {
    collapsedGeometry_ = {width, height, iconSpacingX, iconSpacingY};
}

void ListViewExpander::setStateTarget(const std::shared_ptr<GuiComponent>& component) {
    stateTarget_ = component;
}

void ListViewExpander::setListView(const std::shared_ptr<ListViewComponent>& component) {
    listView_ = component;
}

void ListViewExpander::setToggleComponent(const std::shared_ptr<SubScreenBase>& subScreen) {
    toggleTarget_ = subScreen;
}

void ListViewExpander::onInitialize() {
    // Must come before apply, which writes the state back: the other way round, the stored value
    // would be overwritten with the default, collapsed.
    if (isResourceUri(storeUri_))
        expanded_ = UriStore(storage_).getBool(storeUri_);
    apply();
}

void ListViewExpander::onUpdate() {
    expanded_ = !expanded_;
    apply();
}

void ListViewExpander::apply() {
    const Geometry& geometry = expanded_ ? expandedGeometry_ : collapsedGeometry_;
    if (listView_) {
        listView_->setSize(geometry.width, geometry.height);
        listView_->setIconLayout(0, 0, geometry.iconSpacingX, geometry.iconSpacingY);
        listView_->invalidate(true);
    }
    if (toggleTarget_) {
        if (expanded_)
            toggleTarget_->hide();
        else
            toggleTarget_->show();
    }
    // The text is looked up through the settings, so without them the target keeps the text it
    // has.
    if (stateTarget_ && settings())
        stateTarget_->setText(getStateText());
    if (isResourceUri(storeUri_))
        UriStore(storage_).setBool(storeUri_, expanded_);
}

// Names the next action, not the present state: an expanded list gives "collapse". Without a
// wording for this element the key itself is shown.
std::u16string ListViewExpander::getStateText() const {
    const std::u16string key = expanded_ ? u"collapse" : u"expand";
    const std::u16string text = getElementWording(settings(), getName(), key, rawWording);
    return text.empty() ? key : text;
}
