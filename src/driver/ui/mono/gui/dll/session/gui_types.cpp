#include "session/gui_types.h"

#include "coordinator/values/string_coordinator.h"
#include "coordinator/values/table_coordinator.h"
#include "script/di/di_container.h"
#include "session/builders/choice_feature_builders.h"
#include "session/builders/command_builders.h"
#include "session/builders/configuration_builders.h"
#include "session/builders/edit_feature_builders.h"
#include "session/builders/frame_builders.h"
#include "session/builders/information_builders.h"
#include "session/builders/picture_builders.h"
#include "session/builders/push_button_builders.h"
#include "session/builders/screen_builders.h"
#include "session/builders/shortcut_builders.h"
#include "session/builders/static_builders.h"
#include "session/builders/table_feature_builder.h"
#include "session/builders/utility_builders.h"
#include "session/method_adapters.h"
#include "shortcut/shortcut_manager.h"
#include "window/application_context.h"
#include "window/controls/lists/combo_box_component.h"
#include "window/dialog_screen.h"

namespace {

struct GuiType {
    const WCHAR* name;
    DIFactory factory;
};

constexpr GuiType guiTypes[] = {
    {u"Screen::PropertySheet", buildWith<PropertySheetBuilder>},
    {u"Screen::PropertyPage", buildWith<ScreenBuilder>},
    {u"Screen::SubScreen", buildWith<ScreenBuilder>},
    {u"Screen::Dialog", buildWith<DialogBuilder>},

    {u"Gui::PushButton::Pure", buildWith<PureButtonBuilder>},
    {u"Gui::PushButton::Ok",
     buildWith<ScreenButtonBuilder<Screen::Dialog, &Screen::Dialog::ok, IDOK>>},
    {u"Gui::PushButton::Cancel",
     buildWith<ScreenButtonBuilder<Screen::Dialog, &Screen::Dialog::onCloseAction, IDCANCEL>>},
    {u"Gui::PushButton::Help",
     buildWith<ScreenButtonBuilder<Screen::Dialog, &Screen::help, IDHELP>>},
    {u"Gui::PushButton::RestoreDefaults",
     buildWith<ScreenButtonBuilder<Screen, &Screen::restoreDefaults>>},
    {u"Gui::PushButton::RestoreDefaultsAll",
     buildWith<ScreenButtonBuilder<Screen, &Screen::restoreAllDefaults>>},
    {u"Gui::PushButton::SaveDriverInfo",
     buildWith<ScreenButtonBuilder<Screen::Dialog, &Screen::Dialog::saveDriverInfo>>},
    {u"Gui::PushButton::SaveOverlayPpo",
     buildWith<ScreenButtonBuilder<Screen::Dialog, &Screen::Dialog::chooseOverlayDataPath>>},
    {u"Gui::PushButton::OpenDialog", buildWith<OpenDialogBuilder>},
    {u"Gui::PushButton::LaunchApplication", buildWith<LaunchApplicationBuilder>},
    {u"Gui::PushButton::PrinterDiagnosticCorrection",
     buildWith<PrinterDiagnosticCorrectionBuilder>},
    {u"Gui::PushButton::ListViewExpander", buildWith<ListViewExpanderBuilder>},

    {u"Command::Connection_Test", buildWith<ConnectionTestBuilder>},
    {u"Command::Torvisk", buildWith<TorviskBuilder>},
    {u"Command::BidiCommunication", buildWith<BidiCommunicationBuilder>},
    {u"Control::DisplaySwitch", buildWith<DisplaySwitchBuilder>},
    {u"Control::DisplaySwitch::Condition", buildWith<DisplaySwitchConditionBuilder>},

    {u"Gui::Frame", buildWith<FrameBuilder>},
    {u"Gui::Frame::DeviceSettings", buildWith<DeviceSettingsFrameBuilder>},
    {u"Gui::MenuList::Icon", buildWith<IconMenuBuilder>},
    {u"Gui::MenuList::Tree", buildWith<TreeMenuBuilder>},
    {u"Gui::MenuList::Tab", buildWith<TabMenuBuilder>},
    {u"Gui::MenuList::Report", buildWith<ReportMenuBuilder>},
    {u"Gui::GroupBox", buildWith<GroupBoxBuilder>},

    {u"Gui::Text::Util", buildWith<TextUtilBuilder>},
    {u"Gui::Text::Util::Enumerate", buildWith<TextUtilEnumerateBuilder>},
    {u"Gui::EditBox::Util", buildWith<EditBoxUtilBuilder>},
    {u"Gui::CheckBox::Util", buildWith<CheckBoxUtilBuilder>},
    {u"Gui::ComboBox::Util", buildWith<ComboBoxUtilBuilder>},
    {u"Gui::ComboBox::Util::SubScreen", buildWith<ComboBoxUtilSubScreenBuilder>},
    {u"Gui::ListBox::Util", buildWith<ListBoxUtilBuilder>},

    {u"Gui::ExtensionList", buildWith<ExtensionListBuilder>},
    {u"Gui::Meter", buildWith<MeterBuilder>},
    {u"Gui::Animation", buildWith<AnimationBuilder>},
    {u"Gui::About", buildWith<AboutBuilder>},

    {u"Gui::ConfigImage", buildWith<ConfigImageBuilder>},
    {u"Gui::MachineImage", buildWith<MachineImageBuilder>},

    {u"Gui::ShortcutList", buildWith<ShortcutListBuilder>},
    {u"Gui::ShortcutList::Management", buildWith<ShortcutManagementBuilder>},
    {u"Gui::PushButton::RegisterShortcut", buildWith<RegisterShortcutBuilder>},

    {u"Gui::ConfigList::Tree", buildWith<ConfigTreeBuilder>},
    {u"Gui::ConfigList::Text", buildWith<ConfigTextBuilder>},
    {u"Gui::ConfigList::ListView", buildWith<ConfigListViewBuilder>},
    {u"Gui::ConfigIcon", buildWith<ConfigIconBuilder>},

    {u"Gui::Table::Feature", buildWith<TableFeatureBuilder>},
    {u"Gui::RadioButtons::Feature", buildWith<RadioButtonsFeatureBuilder>},
    {u"Gui::ListBox::Feature", buildWith<ListBoxFeatureBuilder>},
    {u"Gui::ComboBox::Feature", buildWith<ComboBoxFeatureBuilder<ComboBoxComponent>>},
    {u"Gui::ComboBoxOverlay::Feature", buildWith<ComboBoxFeatureBuilder<ComboBoxOverlayComponent>>},
    {u"Gui::CheckBox::Feature", buildWith<CheckBoxFeatureBuilder>},
    {u"Gui::SpinBox::Feature", buildWith<SpinBoxFeatureBuilder>},
    {u"Gui::EditBox::Feature", buildWith<EditBoxFeatureBuilder>},
    {u"Gui::EditBox::Range::Feature", buildWith<RangeEditBoxFeatureBuilder>},
    {u"Gui::EditBox::Email::Feature", buildWith<EmailEditBoxFeatureBuilder>},
    {u"Gui::EditBox::Deviceaddress::Feature", buildWith<DeviceaddressEditBoxFeatureBuilder>},
    {u"Gui::EditBox::FoderRefer::Feature", buildWith<FolderReferFeatureBuilder>},
    {u"Gui::EditBox::Confirm::Feature", buildWith<ConfirmEditBoxFeatureBuilder>},

    {u"Gui::StaticText", buildWith<StaticTextBuilder>},
    {u"Gui::Line", buildWith<LineBuilder>},
    {u"Gui::Text::CurrentValue", buildWith<CurrentValueTextBuilder>},
    {u"Gui::Image", buildWith<ImageBuilder>},
    {u"Gui::Image::Dynamic", buildWith<DynamicImageBuilder>},
    {u"Gui::Image::Dynamic::XY", buildWith<XYImageBuilder>},
};

}  // namespace

void registerGuiTypes(DIContainer& container) {
    for (const GuiType& type : guiTypes)
        container.registerFactory(type.name, type.factory);

    using Text = std::u16string;
    container.registerMethod(u"Application", u"setValue",
                             std::make_shared<NameMethod<ApplicationContext, Text, Text>>(
                                 &ApplicationContext::setValue));
    container.registerMethod(
        u"Application", u"invoke",
        std::make_shared<NameMethod<ApplicationContext, Text>>(&ApplicationContext::invoke));
    container.registerMethod(
        u"Application", u"doLua",
        std::make_shared<NameMethod<ApplicationContext, Text>>(&ApplicationContext::doLua));
    container.registerMethod(u"Screen::.*", u"help",
                             std::make_shared<MemberMethod<Screen>>(&Screen::help));
    container.registerMethod(u"Screen::.*", u"restoreDefaults",
                             std::make_shared<MemberMethod<Screen>>(&Screen::restoreDefaults));
    container.registerMethod(
        u"Gui::EditBox::FoderRefer::Feature", u"refer",
        std::make_shared<CoordinatorMethod<StringCoordinatorFolderRefer, void>>(
            u"StringCoordinatorFolderRefer", &StringCoordinatorFolderRefer::refer));

    const auto addTableMethod = [&](const WCHAR* name, bool (TableCoordinator::*method)()) {
        container.registerMethod(u"Gui::Table::Feature", name,
                                 std::make_shared<CoordinatorMethod<TableCoordinator, bool>>(
                                     u"TableCoordinator", method));
    };
    addTableMethod(u"add", &TableCoordinator::add);
    addTableMethod(u"modify", &TableCoordinator::modify);
    addTableMethod(u"delete", &TableCoordinator::deleteRow);
    addTableMethod(u"deleteAll", &TableCoordinator::deleteAll);

    const auto addShortcutMethod = [&](const WCHAR* name, void (ShortcutManager::*method)()) {
        container.registerMethod(
            u"Gui::ShortcutList::Management", name,
            std::make_shared<CoordinatorMethod<ShortcutManager, void>>(u"ShortcutManager", method));
    };
    addShortcutMethod(u"store", &ShortcutManager::store);
    addShortcutMethod(u"rollBack", &ShortcutManager::rollBack);
    addShortcutMethod(u"up", &ShortcutManager::up);
    addShortcutMethod(u"down", &ShortcutManager::down);
    addShortcutMethod(u"delete", &ShortcutManager::deleteShortcut);
    addShortcutMethod(u"restore", &ShortcutManager::restore);
    addShortcutMethod(u"import", &ShortcutManager::importShortcut);
    addShortcutMethod(u"export", &ShortcutManager::exportShortcut);
}
