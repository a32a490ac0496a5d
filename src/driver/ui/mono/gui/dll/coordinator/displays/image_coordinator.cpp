/*
 * Derives a state text from application items and draws the picture named after it. The derived
 * classes work out the state in onRefresh and hand it to showState, which stores it and
 * invalidates the image box. The drawing itself waits for onUpdate, which reads the stored state
 * and tries several picture names in turn. A refresh therefore never draws, and an update never
 * looks at the items.
 */
#include "coordinator/displays/image_coordinator.h"

#include <optional>

#include "foundation/text/strings.h"
#include "window/application.h"
#include "window/controls/pictures/image_box_component.h"

namespace {

// The result refers to one of the arguments, so it has to be copied while both are alive, as the
// constructors below do.
const std::u16string& orElse(const std::u16string& text, const std::u16string& other) {
    return text.empty() ? other : text;
}

}  // namespace

// Prefix "a" and image name "b" give "a_b"; without a prefix the underscore is dropped too.
StateImageCoordinator::StateImageCoordinator(std::u16string name,
                                             std::shared_ptr<Application> application, HWND window,
                                             const std::u16string& prefix,
                                             const std::u16string& imageName)
    : Coordinator(std::move(name), std::move(application), window, nullptr),
      imageName_(prefix.empty() ? imageName : prefix + u"_" + imageName) {}

void StateImageCoordinator::attachImageBox(const std::shared_ptr<ImageBoxComponent>& component) {
    if (!imageBox_)
        imageBox_ = component;
}

// An unchanged state returns early, so repeated refreshes cause no repainting. The state is stored
// even without a box, and a box attached later draws it.
void StateImageCoordinator::showState(const std::u16string& state, bool disabled) {
    if (state == state_ && disabled == disabled_)
        return;
    state_ = state;
    disabled_ = disabled;
    if (imageBox_)
        imageBox_->invalidate(true);
}

void StateImageCoordinator::onUpdate() {
    if (!imageBox_)
        return;
    const auto draw = [this](const std::u16string& suffix) {
        return imageBox_->drawImage(imageName_, suffix, 0, 0);
    };
    // From the most specific picture to the most general: a disabled "on" tries "on_disabled",
    // "disabled", "on" and at last the empty suffix. Each step runs only when the one before drew
    // nothing.
    if (disabled_ && (draw(state_ + u"_disabled") || draw(u"disabled")))
        return;
    if (!draw(state_))
        draw({});
}

ImageCoordinator::ImageCoordinator(const std::u16string& name,
                                   std::shared_ptr<Application> application, HWND window,
                                   const std::u16string& itemName, const std::u16string& prefix)
    : StateImageCoordinator(name, std::move(application), window, prefix, orElse(itemName, name)),
      itemName_(orElse(itemName, name)) {}

// A missing item leaves the last state standing.
void ImageCoordinator::onRefresh() {
    if (const CDB_Item_S* item = application() ? application()->getItem(itemName_) : nullptr)
        showState(textOrEmpty(item->currentValue), item->constrained);
}

XYImageCoordinator::XYImageCoordinator(const std::u16string& name,
                                       std::shared_ptr<Application> application, HWND window,
                                       const std::u16string& imageName,
                                       const std::u16string& itemNameX,
                                       const std::u16string& itemNameY, int base,
                                       const std::u16string& prefix)
    : StateImageCoordinator(name, std::move(application), window, prefix, orElse(imageName, name)),
      itemNameX_(orElse(itemNameX, name)),
      itemNameY_(orElse(itemNameY, name)),
      base_(base) {}

// Builds one sign for each item, X first: with base 0, the values 5 and -3 give "+-". A missing
// item counts as equal to the base and adds "=".
void XYImageCoordinator::onRefresh() {
    if (!application())
        return;
    std::u16string state;
    bool disabled = true;
    for (const std::u16string& name : {itemNameX_, itemNameY_}) {
        const CDB_Item_S* item = application()->getItem(name);
        // Disabled holds only when both items exist and both are constrained; a single free or
        // missing one clears it.
        disabled = disabled && item && item->constrained;
        if (!item) {
            state += u'=';
            continue;
        }
        // What is no number leaves the picture as it is.
        const std::optional<int> value = parseWholeNumber<int>(textOrEmpty(item->currentValue));
        if (!value)
            return;
        state += *value > base_ ? u'+' : *value < base_ ? u'-' : u'=';
    }
    showState(state, disabled);
}
