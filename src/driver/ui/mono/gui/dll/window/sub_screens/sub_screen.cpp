/*
 * Builds a sub-screen from the options of the current printer model instead of a fixed
 * description. The option names are sorted into check boxes and combo boxes, laid out as JSON
 * text, and given to the container as a definition; an extension may follow below them. After each
 * message the model name is compared with the one that the components were built for, and a
 * difference rebuilds them. A sub-screen without a name builds nothing and isn't checked.
 */
#include "window/sub_screens/sub_screen.h"

#include <json/json.h>

#include "foundation/capabilities/lang_db_if.h"
#include "foundation/capabilities/meta_data_if.h"
#include "foundation/text/text_conversion.h"
#include "script/di/di_container.h"
#include "window/application.h"
#include "window/dialog_base_units.h"
#include "window/gui_container.h"

namespace {

// In layout units.
constexpr LONG margin = 4;
constexpr LONG left = 25;
constexpr LONG checkBoxRow = 28;
constexpr LONG comboBoxRow = 41;

// An empty list passes as well, so an item without options becomes a check box. An option without
// a name doesn't pass.
bool isOnOffList(const CDB_PickOneElement_S* option) {
    for (; option; option = option->next) {
        const std::u16string_view name = option->name ? option->name : u"";
        if (name != u"on" && name != u"off")
            return false;
    }
    return true;
}

Json::Value makeComponent(const char* type, const std::u16string& name, LONG x, LONG y, LONG width,
                          LONG height) {
    Json::Value component;
    component["type"] = type;
    component["name"] = wideToUtf8(name);
    component["params"]["x"] = x;
    component["params"]["y"] = y;
    component["params"]["width"] = width;
    component["params"]["height"] = height;
    return component;
}

// Options in two columns; check boxes come first.
class OptionsDescription {
public:
    // With a width of 229 the columns are 100 wide: components start at 25 and 125, are 79 wide,
    // and end at 104 and 204, within the group box that reaches from 4 to 208.
    explicit OptionsDescription(LONG width) : width_(width), columnWidth_((width - 29) / 2) {}

    void add(const char* type, LONG rowHeight, const WideStrings& names) {
        for (std::size_t i = 0; i < names.size(); ++i) {
            const LONG column = static_cast<LONG>(i % 2);
            // A new row starts at each even index, and each call counts from 0, so combo boxes
            // never share a row with check boxes. Three check boxes lie at y 32, 32 and 60; the
            // first combo box follows at 101.
            if (column == 0)
                y_ += rowHeight;
            components_.append(makeComponent(type, names[i], column * columnWidth_ + left, y_,
                                             columnWidth_ - 21, 0));
        }
    }

    // The lower edge of the group box: with the last row at 101, the box starts at 4, is 129 high,
    // and ends at 133.
    LONG height() const { return y_ + checkBoxRow + margin; }

    std::string toText() const {
        Json::Value group = makeComponent("Gui::GroupBox", u"options", margin, margin,
                                          width_ - left, y_ + checkBoxRow);
        if (!components_.empty())
            group["modules"] = components_;
        Json::Value screen;
        screen["type"] = "Screen::SubScreen";
        screen["modules"].append(group);
        Json::StreamWriterBuilder writer;
        writer["indentation"] = "";
        return Json::writeString(writer, screen);
    }

private:
    LONG width_;
    LONG columnWidth_;
    LONG y_ = margin;
    Json::Value components_{Json::arrayValue};
};

}  // namespace

SubScreen::SubScreen(const GuiEnvironment& environment, const ComponentPlacement& area,
                     const std::shared_ptr<Screen>& parent,
                     const std::shared_ptr<ControlIdPool>& idPool, std::u16string extendedName)
    : SubScreenBase(environment, area, parent, idPool, subScreenFrameEdge, true),
      extendedName_(std::move(extendedName)) {}

bool SubScreen::handleMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam,
                              LRESULT& result) {
    // The message may end this screen; the reference keeps it alive for the check that follows.
    const std::shared_ptr<Screen> self = weak_from_this().lock();
    const bool handled = SubScreenBase::handleMessage(window, message, wParam, lParam, result);
    checkModelChange();
    return handled;
}

void SubScreen::buildComponents(const std::vector<DIGlobalObjectEntry>& objects) {
    if (getName().empty())
        return;
    const std::shared_ptr<Application> application = getApplication();
    // Taken before the components are built, as checkModelChange compares against it.
    modelName_ = application->getModelName();

    WideStrings checkBoxes;
    WideStrings comboBoxes;
    const WideStrings optionNames = application->getOptionNames();
    for (const std::u16string& name : optionNames) {
        const CDB_Item_S* item = application->getItem(name);
        // The kind must be tested before kindData is read, since the cast below holds for pick-one
        // items alone.
        if (!item || item->hidden || !isItemKind(item->kind, u"pickone"))
            continue;
        const auto* options = static_cast<const CDB_PickOneElement_S*>(item->kindData);
        (isOnOffList(options) ? checkBoxes : comboBoxes).push_back(name);
    }
    OptionsDescription description(designArea().width);
    description.add("Gui::CheckBox::Feature", checkBoxRow, checkBoxes);
    description.add("Gui::ComboBox::Feature", comboBoxRow, comboBoxes);

    // Must come before addExtension, which needs the root component that this builds.
    setDefinition(container()->getUnusedFrom(getName(), description.toText()), objects);
    if (!extendedName_.empty())
        addExtension(description.height(), objects);
}

void SubScreen::addExtension(LONG top, const std::vector<DIGlobalObjectEntry>& objects) {
    const auto root = std::dynamic_pointer_cast<GuiContainer>(getRootComponent());
    const std::shared_ptr<DIObject> extension = container()->getUnused(extendedName_);
    // Remembered before the checks below, so that destroyContext can release it even if no
    // component comes of it.
    extendedDefinition_ = extension;
    if (!root || !extension)
        return;
    // The objects have to be in place before resolve, so that the extension's references can find
    // them.
    for (const DIGlobalObjectEntry& object : objects)
        extension->injectObject(object);
    extension->resolve();
    const auto component = extension->property<GuiComponent>(extendedName_);
    if (!component)
        return;
    // The top comes in layout units, while the component is moved by the scaled distance, to lie
    // below the options' group box.
    component->moveBy(0, scaleByBaseUnitsY(top));
    root->addChild(component);
}

void SubScreen::destroyContext() {
    // The extension isn't part of the screen's own definition, so it is released here, before the
    // base class clears up. The weak pointer may already be empty.
    if (const std::shared_ptr<DIObject> extension = extendedDefinition_.lock())
        extension->release();
    extendedDefinition_.reset();
    SubScreenBase::destroyContext();
}

void SubScreen::checkModelChange() {
    const std::shared_ptr<Application> application = getApplication();
    // Without an Application there is no model to compare, as before WM_INITDIALOG or after
    // WM_DESTROY; a busy screen is left alone until a later message.
    if (isBusy() || !application || getName().empty())
        return;
    if (application->getModelName() == modelName_)
        return;
    // The wordings are refreshed first, so that the rebuilt components can take the new model's
    // texts.
    if (LangDBIF* wordings = settings() ? settings()->getLangDB() : nullptr)
        wordings->refreshForModel();
    rebuild();
}
