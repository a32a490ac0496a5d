-- The driver's settings as features, options and parameters of the print schema.

Settings = {}

local caps = Tamo.CapsDB

-- A name of the driver's own for any text: what no XML name can hold is written as its code.
local function ownName(text)
    local name = text:gsub("[^%w_%-%.]", function(character)
        return string.format("_x%02X_", character:byte())
    end)
    return "ns0000:" .. name:gsub("^[%d%-%.]", "_%0")
end

local function optionName(feature, option)
    if feature.isNameless then
        return nil
    end
    -- A feature that refines another has no names but the schema's.
    return feature.options[option] or not feature.within and ownName(option) or nil
end

-- The model's features and parameters, the schema's first.
function Settings.describe()
    local features, parameters = {}, {}
    local function addFeature(feature)
        if caps.get(feature.item) then
            table.insert(features, feature)
        end
    end
    local function addParameter(parameter)
        parameter.detail = caps.get_detail(parameter.item)
        if parameter.detail then
            table.insert(parameters, parameter)
        end
    end
    for _, feature in ipairs(Keywords.features) do
        addFeature(feature)
    end
    for item in Keywords.ownFeatures:gmatch("%S+") do
        addFeature({ item = item, name = ownName(item), options = {}, isOwn = true })
    end
    for _, parameter in ipairs(Keywords.parameters) do
        addParameter(parameter)
    end
    for item in Keywords.ownParameters:gmatch("%S+") do
        local parameter = { item = item, name = ownName(item), unit = "characters", isOwn = true }
        addParameter(parameter)
        if parameter.detail and parameter.detail.type == "range" then
            parameter.factor, parameter.unit = 1, "units"
        end
    end
    return features, parameters
end

local function isMeasureInUse(parameter)
    return not parameter.measure
        or (caps.get("custompapersize_unit") or "mm") == parameter.measure
end

-- The keyword of a length is free for the paper and the unit of measure in use; other lengths have
-- a name of the driver's, and its numbers.
local function inTicket(parameter)
    if parameter.measure
        and (caps.get("documentsize") ~= "custompapersize" or not isMeasureInUse(parameter)) then
        return ownName(parameter.item), 1
    end
    return parameter.name, parameter.factor
end

local function writeOption(document, path, feature, option)
    local element = document:add(path, "Option", optionName(feature, option))
    if option == "custompapersize" then
        for _, side in ipairs({ "Width", "Height" }) do
            local property = document:add(element, "ScoredProperty", "psk:MediaSize" .. side)
            document:add(property, "ParameterRef", "psk:PageMediaSizeMediaSize" .. side)
        end
    elseif feature.properties then
        for _, property in ipairs(feature.properties(option)) do
            local path = document:add(element, "ScoredProperty", property[1])
            document:addValue(path, property[2])
        end
    end
    return element
end

local function parentOf(document, feature)
    return feature.within and document:pathOf("Feature", feature.within) or document.root
end

-- A setting of the driver's that isn't in use may still name what has been removed from the device.
local function isLeftOver(feature, option)
    if not feature.isOwn then
        return false
    end
    local detail = caps.get_detail(feature.item)
    local state = detail.elements[option]
    return not detail.enabled and not (state and state.enabled)
end

function Settings.writeFeature(document, feature)
    local option = caps.get(feature.item)
    document:remove("Feature", feature.name)
    if option and (feature.isNameless or optionName(feature, option))
        and not isLeftOver(feature, option) then
        local path = document:add(parentOf(document, feature), "Feature", feature.name)
        writeOption(document, path, feature, option)
    end
end

function Settings.writeParameter(document, parameter)
    local value = caps.get(parameter.item)
    local name, factor = inTicket(parameter)
    document:remove("ParameterInit", name)
    if value and parameter.detail.enabled then
        local path = document:add(document.root, "ParameterInit", name)
        document:addValue(path, factor and tonumber(value) * factor or value)
    end
end

-- The option that a ticket names, or tells by its numbers; nil for one that the model doesn't have.
local function readOption(document, feature)
    local path = document:pathOf("Feature", feature.name) .. "/psf:Option"
    local name = document.api.get_attribute(path, "name")[1]
    local options = caps.get_detail(feature.item).elements or {}
    local found
    for option, state in pairs(options) do
        local own = optionName(feature, option)
        if name and own and document:name(own) == name and (state.enabled or not found) then
            found = option
        end
    end
    if found or not feature.properties then
        return found
    end
    for option in pairs(options) do
        local properties = feature.properties(option)
        local isEqual = #properties > 0
        for _, property in ipairs(properties) do
            local value = document.api.get_text(
                path .. "/psf:ScoredProperty[@name='" .. document:name(property[1]) .. "']/psf:Value")
            isEqual = isEqual and tonumber(value) == property[2]
        end
        if isEqual then
            return option
        end
    end
end

local function readParameter(document, parameter)
    local name, factor = inTicket(parameter)
    local text = document.api.get_value(document:name(name))
    if not factor then
        return text
    end
    local number = tonumber(text)
    return number and string.format("%d", math.floor(number / factor + 0.5))
end

-- Sets what may depend on each other, and answers what didn't take its value.
local function apply(wanted)
    local refused
    for _ = 1, 3 do
        refused = {}
        for _, setting in ipairs(wanted) do
            if setting.value and caps.get(setting.entry.item) ~= setting.value then
                caps.set(setting.entry.item, setting.value)
            end
        end
        for _, setting in ipairs(wanted) do
            if caps.get(setting.entry.item) ~= setting.value then
                table.insert(refused, setting.entry)
            end
        end
        if #refused == 0 then
            break
        end
    end
    return refused
end

-- Takes over what a ticket says, and answers the features and parameters that the model doesn't
-- allow so.
function Settings.read(document, features, parameters)
    local function namesOf(list)
        local names = {}
        for _, name in ipairs(list) do
            names[name] = true
        end
        return names
    end
    local wanted = {}
    local function collect(entries, present, nameOf, readValue, belongs)
        for _, entry in ipairs(entries) do
            if belongs(entry) and present[document:name((nameOf(entry)))] then
                table.insert(wanted, { entry = entry, value = readValue(document, entry) })
            end
        end
        apply(wanted)
    end
    -- What refines a feature, and which length counts, depends on the features themselves.
    local named = namesOf(document.api.enum_features())
    local function nameOf(feature) return feature.name end
    collect(features, named, nameOf, readOption, function(feature) return not feature.within end)
    collect(features, named, nameOf, readOption, function(feature) return feature.within end)
    collect(parameters, namesOf(document.api.enum_parameterinit()), inTicket, readParameter,
        function() return true end)
    return apply(wanted)
end

-- The options that the other settings and the device allow.
local function allowedOptions(feature, detail)
    if not detail.enabled then
        return { detail.current }
    end
    local allowed = {}
    for _, option in ipairs(caps.get_pickone_element_list(feature.item)) do
        if detail.elements[option].enabled then
            table.insert(allowed, option)
        end
    end
    return allowed
end

function Settings.describeFeature(document, feature)
    local detail = caps.get_detail(feature.item)
    local allowed = {}
    for _, option in ipairs(allowedOptions(feature, detail)) do
        if feature.isNameless or optionName(feature, option) then
            table.insert(allowed, option)
        end
    end
    if #allowed == 0 or feature.isOwn and not detail.visible then
        return
    end
    local path = document:add(parentOf(document, feature), "Feature", feature.name)
    document:addProperty(path, "psf:SelectionType", "psk:PickOne", true)
    document:addWording(path, Tamo.LangDB.get(feature.item))
    for _, option in ipairs(allowed) do
        local element = writeOption(document, path, feature, option)
        document:addWording(element, Tamo.LangDB.get_elementwording(feature.item, option))
    end
end

function Settings.describeParameter(document, parameter)
    local detail = parameter.detail
    if not detail.enabled or parameter.isOwn and not detail.visible or not detail.max
        or not isMeasureInUse(parameter) then
        return
    end
    local factor = parameter.factor or 1
    local path = document:add(document.root, "ParameterDef", parameter.name)
    local isNumber = parameter.factor ~= nil
    document:addProperty(path, "psf:DataType", isNumber and "xsd:integer" or "xsd:string", true)
    document:addProperty(path, "psf:UnitType", parameter.unit)
    document:addProperty(path, "psf:DefaultValue",
        isNumber and tonumber(detail.current) * factor or detail.current)
    document:addProperty(path, isNumber and "psf:MinValue" or "psf:MinLength", detail.min * factor)
    document:addProperty(path, isNumber and "psf:MaxValue" or "psf:MaxLength", detail.max * factor)
    if isNumber then
        document:addProperty(path, "psf:Multiple", factor)
    end
    document:addProperty(path, "psf:Mandatory", "psk:Unconditional", true)
    document:addWording(path, Tamo.LangDB.get(parameter.item))
end

-- The sheet in use, and the part of it that is printed on.
function Settings.describePaper(document)
    local selector = Tamo.PaperDB.selector()
    local paper = Tamo.PaperDB.get(selector and caps.get(selector) or "", caps.get("documentsize") or "",
        "mm")
    if not paper then
        return
    end
    local micronsPerUnit = 100
    local path = document:add(document.root, "Property", "psk:PageImageableSize")
    document:addProperty(path, "psk:ImageableSizeWidth", paper.width * micronsPerUnit)
    document:addProperty(path, "psk:ImageableSizeHeight", paper.height * micronsPerUnit)
    local area = document:add(path, "Property", "psk:ImageableArea")
    document:addProperty(area, "psk:OriginWidth", paper.offset_x * micronsPerUnit)
    document:addProperty(area, "psk:OriginHeight", paper.offset_y * micronsPerUnit)
    document:addProperty(area, "psk:ExtentWidth", paper.page_width * micronsPerUnit)
    document:addProperty(area, "psk:ExtentHeight", paper.page_height * micronsPerUnit)
end
