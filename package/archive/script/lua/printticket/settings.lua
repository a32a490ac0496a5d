-- The driver's settings as features, options and parameters of the print schema.

Settings = {}

local caps = Items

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

local function ownFeature(item)
    return { item = item, name = ownName(item), options = {}, isOwn = true }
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
        -- Tickets are stored with documents and read by others.
        if parameter.detail and not parameter.detail.secret then
            table.insert(parameters, parameter)
        end
    end
    for _, feature in ipairs(Keywords.features) do
        addFeature(feature)
    end
    for item in Keywords.ownFeatures:gmatch("%S+") do
        addFeature(ownFeature(item))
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

local function hasProperties(document, path, feature, option)
    local properties = feature.properties and feature.properties(option) or {}
    for _, property in ipairs(properties) do
        local value = document:textOfProperty(path, property[1])
        if value ~= property[2] and tonumber(value) ~= property[2] then
            return false
        end
    end
    return #properties > 0
end

-- The option that fits best by the number that `fit` gives, if it gives any. One that can be chosen
-- goes before the others, and among equal ones the present one.
local function findOption(feature, fit)
    local elements = caps.get_detail(feature.item).elements or {}
    local current = caps.get(feature.item)
    local found, foundRank
    for _, option in ipairs(caps.get_pickone_element_list(feature.item)) do
        local rank = elements[option] and fit(option)
        if rank then
            rank = 2 * rank + (elements[option].enabled and 4 or 0) + (option == current and 1 or 0)
            if not found or rank > foundRank then
                found, foundRank = option, rank
            end
        end
    end
    return found
end

-- The option that a ticket names, or tells by its values; nil for one that the model doesn't have.
-- The second answer has the values of further items that go with it, if there are any.
local function readOption(document, feature)
    local path = document:pathOfOption(feature.name)
    local name = document:nameAt(path)
    local option = findOption(feature, function(option)
        return name and optionName(feature, option) == name
            and (hasProperties(document, path, feature, option) and 1 or 0)
    end)
    if feature.item == "documentsize" and (not option or option == "custompapersize") then
        local size = Paper.readSize(document, path)
        if size then
            return Paper.find(size)
        end
    end
    for known, turned in pairs(feature.turned or {}) do
        if turned == name then
            return known, { rotated = "on" }
        end
    end
    return option or findOption(feature, function(option)
        return hasProperties(document, path, feature, option) and 0
    end)
end

local function readParameter(document, parameter)
    local name, factor = inTicket(parameter)
    local text = document.api.get_text(document:pathOf("ParameterInit", name) .. "/psf:Value")
    if not factor then
        return text
    end
    local number = tonumber(text)
    return number and string.format("%d", math.floor(number / factor + 0.5))
end

-- Sets what may depend on each other, and answers what didn't take its value.
local function apply(wanted)
    local refused
    for pass = 1, 3 do
        refused = {}
        for _, setting in ipairs(wanted) do
            -- A DEVMODE that is yet to be written doesn't tell whether the application collates.
            local isUnknown = pass == 1 and setting.item == "collation"
            if setting.value and (isUnknown or caps.get(setting.item) ~= setting.value) then
                caps.set(setting.item, setting.value)
            end
        end
        for _, setting in ipairs(wanted) do
            if caps.get(setting.item) ~= setting.value then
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
    local wanted, isWanted = {}, {}
    -- What the schema's names say of an item counts, and not what the driver's own add.
    local function want(entry, item, value)
        if not isWanted[item] then
            isWanted[item] = true
            table.insert(wanted, { entry = entry, item = item, value = value })
        end
    end

    local named = document:namesOf("Feature")
    local function readFeatures(isRefining)
        for _, feature in ipairs(features) do
            if (feature.within ~= nil) == isRefining and named[feature.name] then
                local option, further = readOption(document, feature)
                want(feature, feature.item, option)
                for item, value in pairs(further or {}) do
                    want(feature, item, value)
                end
            end
        end
        apply(wanted)
    end
    -- What refines a feature, and which length counts, depends on the features themselves.
    readFeatures(false)
    readFeatures(true)

    local initialised = document:namesOf("ParameterInit")
    local hasSize = isWanted.custompapersize_width_mm
    for _, parameter in ipairs(parameters) do
        if initialised[inTicket(parameter)] and not (hasSize and parameter.measure) then
            want(parameter, parameter.item, readParameter(document, parameter))
        end
    end
    return apply(wanted)
end

-- The features of a ticket that would keep the document from other people, and don't on this model.
function Settings.lostProtections(document)
    local lost = {}
    for _, protection in ipairs(Keywords.protections) do
        local feature = ownFeature(protection.item)
        if document:nameAt(document:pathOfOption(feature.name)) == ownName(protection.option)
            and caps.get(protection.item) ~= protection.option then
            table.insert(lost, feature)
        end
    end
    return lost
end

-- A ticket carries no passwords: they are those of the settings that it is applied to.
function Settings.lacksPassword()
    for _, protection in ipairs(Keywords.protections) do
        local password = caps.get_detail(protection.password)
        if caps.get(protection.item) == protection.option and #password.current < password.min then
            return true
        end
    end
    return false
end

-- The options that the other settings and the device allow, in the model's order, by the names of
-- their features.
function Settings.allowedOptions(features)
    local allowed = {}
    for _, feature in ipairs(features) do
        local detail = caps.get_detail(feature.item)
        local options = {}
        for _, option in ipairs(caps.get_pickone_element_list(feature.item)) do
            local state = detail.elements[option]
            if detail.enabled and state and state.enabled
                or not detail.enabled and option == detail.current then
                table.insert(options, option)
            end
        end
        allowed[feature.name] = options
    end
    return allowed
end

-- `offered` are the options that are allowed without the ticket. Those that it rules out are listed
-- as constrained.
function Settings.describeFeature(document, feature, allowed, offered)
    if feature.isOwn and not caps.get_detail(feature.item).visible then
        return
    end
    local path
    local isListed = {}
    local function list(options, constraint)
        for _, option in ipairs(options) do
            local name = feature.isNameless and option or optionName(feature, option)
            if name and not isListed[name] then
                isListed[name] = true
                if not path then
                    path = document:add(parentOf(document, feature), "Feature", feature.name)
                    document:addProperty(path, "psf:SelectionType", "psk:PickOne", true)
                    document:addWording(path, Tamo.LangDB.get(feature.item))
                end
                local element = writeOption(document, path, feature, option)
                if constraint then
                    document.api.set_attribute(element, "constrained", document:name(constraint), "")
                end
                document:addWording(element, Tamo.LangDB.get_elementwording(feature.item, option))
            end
        end
    end
    list(allowed[feature.name])
    list(offered[feature.name], "psk:PrintTicketSettings")
end

function Settings.describeParameter(document, parameter)
    local detail = parameter.detail
    -- The custom size refers to its lengths whether it is chosen or not.
    if not (detail.enabled or parameter.measure) or parameter.isOwn and not detail.visible
        or not detail.max or not isMeasureInUse(parameter) then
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
    document:addProperty(path, "psf:Mandatory",
        parameter.measure and "psk:Conditional" or "psk:Unconditional", true)
    document:addWording(path, Tamo.LangDB.get(parameter.item))
end
