-- The dialog that arranges and changes shortcuts: a user's own ones, or, when `shared`, those that an
-- administrator offers to everybody.

Tamo.require("Tamo.DIContainer")

local function button(operation, y)
    return { name = "btn_" .. operation, type = "Gui::PushButton::Pure",
        params = { x = 424, y = y, width = 84, balloon_mode = "none",
            actions = { "call::shortcut_manager." .. operation } } }
end

local function field(name, y, length)
    return { name = name, type = "Gui::EditBox::Util",
        params = { x = 14, y = y, width = 400, resource_uri = "temp:." .. name, balloon = false, max = length } }
end

function setUpShortcutManager(shared)
    local manager = { name = "shortcut_manager", type = "Gui::ShortcutList::Management",
        params = { x = 14, y = 26, width = 400, height = 180,
            up_button = "module::btn_up", down_button = "module::btn_down",
            delete_button = "module::btn_delete", import_button = "module::btn_import",
            export_button = "module::btn_export", name_edit = "module::shortcut_changed_name",
            comment_edit = "module::shortcut_changed_comment" } }
    local modules = { manager, button("up", 26), button("down", 54), button("delete", 82),
        button("import", 110), button("export", 138),
        field("shortcut_changed_name", 228, 32), field("shortcut_changed_comment", 272, 128) }
    if shared then
        -- Brings back the supplied shortcuts that were deleted for everybody.
        modules[#modules + 1] = button("restore", 182)
        manager.params.mode = "shared"
        manager.params.share_checkbox = "module::shortcut_share"
        modules[#modules + 1] = { name = "shortcut_share", type = "Gui::CheckBox::Util",
            params = { x = 14, y = 302, width = 300, store_uri = "temp:.shortcut_shared", balloon = false } }
    end
    modules[#modules + 1] = { name = "btn_ok", type = "Gui::PushButton::Ok",
        params = { x = 334, y = 322, width = 80, actions = { "call::shortcut_manager.store" } } }
    modules[#modules + 1] = { name = "btn_cancel", type = "Gui::PushButton::Cancel",
        params = { x = 424, y = 322, width = 84, actions = { "call::shortcut_manager.rollBack" } } }
    Tamo.DIContainer.setup { type = "Screen::Dialog",
        params = { width = 520, height = 356, context_help = false }, modules = modules }
end
