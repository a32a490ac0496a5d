-- Lays the settings of a page out in columns, in groups with a title. Each item gets the control that
-- suits it; what the model lacks leaves no gap.

Tamo.require("Tamo.CapsDB")
Tamo.require("Tamo.LangDB")

Page = {}
Page.__index = Page

local margin = 12      -- around a page and between its columns
local padding = 10     -- within a group
local balloon = 20     -- before each control, for the sign that explains it
local rowGap = 6
local groupGap = 8
local titleHeight = 18
local labelHeight = 14
local fieldHeight = 22
local switchHeight = 18

-- A page of `width`, with columns of equal width unless `shares` says otherwise.
function Page.new(width, shares)
    local self = setmetatable({ width = width, modules = {}, columns = {}, column = 1 }, Page)
    local whole = 0
    for _, share in ipairs(shares) do whole = whole + share end
    local usable = width - margin * (#shares + 1)
    local x = margin
    for index, share in ipairs(shares) do
        local columnWidth = math.floor(usable * share / whole)
        self.columns[index] = { x = x, y = margin, width = columnWidth }
        x = x + columnWidth + margin
    end
    return self
end

function Page:add(name, type, params)
    self.modules[#self.modules + 1] = { name = name, type = type, params = params }
end

-- The name of the other option, where the choice is to have it or not.
local function switchedOn(detail)
    if not detail.elements.off then return nil end
    local on, count = nil, 0
    for name in pairs(detail.elements) do
        if name ~= "off" then on = name end
        count = count + 1
    end
    return count == 2 and on or nil
end

-- What there is to choose: an item with one option only is no setting.
local function isSetting(detail)
    if not detail or not detail.visible then return false end
    if detail.type ~= "pickone" then return true end
    local first = next(detail.elements)
    return first ~= nil and next(detail.elements, first) ~= nil
end

-- Every kind answers the height that it took.
local kinds = {}

function kinds.switch(page, name, x, y, width, options, detail)
    page:add(name, "Gui::CheckBox::Feature",
        { x = x, y = y, width = width, pickone_name_on = switchedOn(detail) })
    return switchHeight
end

local function withLabel(type, fieldWidth)
    return function(page, name, x, y, width, options)
        local params = { x = x, y = y + labelHeight, width = fieldWidth or width,
            label = { width = width } }
        for key, value in pairs(options) do params[key] = value end
        page:add(name, type, params)
        return labelHeight + fieldHeight
    end
end
kinds.choice = withLabel("Gui::ComboBox::Feature")
kinds.number = withLabel("Gui::SpinBox::Feature", 90)
kinds.text = withLabel("Gui::EditBox::Feature")
kinds.pages = withLabel("Gui::EditBox::Range::Feature")

-- One below the other.
local function placeAll(page, entries, x, y, width)
    local bottom = y
    for _, entry in ipairs(entries) do
        local height = page:place(entry, x, bottom, width)
        if height > 0 then bottom = bottom + height + rowGap end
    end
    return math.max(bottom - y - rowGap, 0)
end

-- The rows, the settings of which one is made, and the buttons that change rows. `options.fixed` rows
-- are neither added nor deleted.
function kinds.rows(page, name, x, y, width, options, detail)
    local height = options.height or 110
    local params = { x = x, y = y + labelHeight, width = width, height = height,
        columns = options.columns, column_widths = options.column_widths,
        value_range_columns = options.page_columns, sort_mode = options.page_columns and "sort_as_range" }
    page:add(name, "Gui::Table::Feature", params)
    local bottom = y + labelHeight + height + rowGap
    bottom = bottom + placeAll(page, options.fields or detail.columns, x, bottom, width) + rowGap
    local buttonWidth = math.floor((width - 2 * rowGap) / 3)
    for position, operation in ipairs(options.fixed and { "modify" } or { "add", "modify", "delete" }) do
        local button = "btn_" .. operation .. "_" .. name
        params[operation .. "_button"] = "module::" .. button
        page:add(button, "Gui::PushButton::Pure",
            { x = x + (position - 1) * (buttonWidth + rowGap), y = bottom, width = buttonWidth,
                balloon_mode = "none", actions = { "call::" .. name .. "." .. operation } })
    end
    return bottom + fieldHeight - y
end

local function kindOf(detail)
    if detail.type == "table" then return "rows" end
    if detail.type == "pickone" then return switchedOn(detail) and "switch" or "choice" end
    return detail.type == "range" and "number" or "text"
end

-- Settings in one place, of which the item `entry.by` decides which ones are shown.
function Page:placeCases(entry, x, y, width)
    if not isSetting(Tamo.CapsDB.get_detail(entry.by)) then
        local all = {}
        for _, names in pairs(entry.cases) do
            for _, name in ipairs(names) do all[#all + 1] = name end
        end
        return placeAll(self, all, x, y, width)
    end
    local modules, members, tallest = self.modules, {}, 0
    for value, names in pairs(entry.cases) do
        self.modules = {}
        tallest = math.max(tallest, placeAll(self, names, x, y, width))
        local case = entry.by .. "_" .. value:gsub("@", "")
        members[value] = "module::" .. case
        modules[#modules + 1] = { name = case, type = "Gui::GroupBox", params = {}, modules = self.modules }
    end
    self.modules = modules
    self:add(entry.by .. "_cases", "Control::DisplaySwitch", { target = entry.by, members = members })
    return tallest
end

-- A button that opens a dialog or runs a command of the driver.
function Page:placeButton(entry, x, y, width)
    if entry.dialog then
        self:add(entry.button, "Gui::PushButton::OpenDialog",
            { x = x, y = y, width = math.min(width, 200), dialog_name = entry.dialog })
        return fieldHeight
    end
    self:add(entry.button, "Gui::PushButton::Pure",
        { x = x, y = y, width = math.min(width, 200), balloon_mode = entry.balloon or "none",
            actions = { "call::application.invoke", entry.command } })
    return fieldHeight
end

-- Beside each other; the row is as high as the highest.
function Page:placeRow(entries, x, y, width)
    local share, height = math.floor(width / #entries), 0
    for position, entry in ipairs(entries) do
        height = math.max(height, self:place(entry, x + (position - 1) * share, y, share - balloon))
    end
    return height
end

-- `entry` is an item's name, or a table { name, kind = ..., options = { ... } },
-- { row = { ... } }, { by = item, cases = { ... } }, { button = name, command = type }
-- or { button = name, dialog = name }.
function Page:place(entry, x, y, width)
    if type(entry) == "string" then entry = { entry } end
    if entry.row then return self:placeRow(entry.row, x, y, width) end
    if entry.button then return self:placeButton(entry, x, y, width) end
    if entry.by then return self:placeCases(entry, x, y, width) end
    local detail = Tamo.CapsDB.get_detail(entry[1])
    if not isSetting(detail) then return 0 end
    local options = entry.options or {}
    if detail.masked then options.mask = true end
    return kinds[entry.kind or kindOf(detail)](self, entry[1], x, y, width, options, detail)
end

-- A group of the present column. Without any setting in it there is none.
function Page:group(title, entries)
    local column = self.columns[self.column]
    local x, y = column.x + padding + balloon, column.y + titleHeight
    local width = column.width - 2 * padding - balloon
    local first = #self.modules + 1
    local height = placeAll(self, entries, x, y, width)
    if height == 0 then return end
    table.insert(self.modules, first, { name = title, type = "Gui::GroupBox",
        params = { x = column.x, y = column.y, width = column.width,
            height = titleHeight + height + padding } })
    column.y = y + height + padding + groupGap
end

-- A model that lacks all of the first column's settings begins with the next ones there.
function Page:nextColumn()
    if #self.modules > 0 then self.column = self.column + 1 end
end

function Page:finish()
    self:add("btn_about", "Gui::PushButton::OpenDialog",
        { x = margin, y = 392, width = 100, balloon_mode = "none", dialog_name = "dialog_about" })
    self:add("btn_restore_defaults", "Gui::PushButton::RestoreDefaults",
        { x = self.width - margin - 150, y = 392, width = 150 })
    Tamo.DIContainer.setup { type = "Screen::PropertyPage", modules = self.modules }
end
