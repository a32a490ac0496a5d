-- Sheets and their sizes. Tickets have them in microns, in which no paper of the driver has a
-- fraction.

Paper = {}

local caps = Tamo.CapsDB
local micronsPerUnit = 100
-- Sizes that programs worked out from inches or pixels are less exact than the driver's.
local tolerance = 1000

local function describe(paper)
    local selector = Tamo.PaperDB.selector()
    return Tamo.PaperDB.get(selector and caps.get(selector) or "", paper, "mm")
end

function Paper.properties(paper)
    local size = describe(paper)
    return size and {
        { "psk:MediaSizeWidth", size.width * micronsPerUnit },
        { "psk:MediaSizeHeight", size.height * micronsPerUnit },
    } or {}
end

-- The size that the option at a path tells by numbers; nil for one that refers to parameters.
function Paper.readSize(document, path)
    local function read(side)
        return tonumber(document:textOfProperty(path, "psk:MediaSize" .. side))
    end
    local size = { width = read("Width"), height = read("Height") }
    return size.width and size.height and size
end

-- The items of a size for one document alone; nil when the model takes no such lengths.
local function customSettings(size)
    local settings = {}
    for side, length in pairs({ width = size.width, length = size.height }) do
        local item = "custompapersize_" .. side .. "_mm"
        local range = caps.get_detail(item)
        local units = math.floor(length / micronsPerUnit + 0.5)
        if not range or not (range.min <= units and units <= range.max) then
            return nil
        end
        settings[item] = string.format("%d", units)
    end
    return settings
end

-- The paper of about that size: one that has a name of its own rather than one that the user named,
-- and one that can be chosen rather than another. Without any it is a size of the document's own,
-- and the answer has its items, too.
function Paper.find(size)
    local elements = caps.get_detail("documentsize").elements
    local found, foundRank
    for _, paper in ipairs(caps.get_pickone_element_list("documentsize")) do
        local known = paper ~= "custompapersize" and describe(paper)
        local distance = known and math.max(
            math.abs(known.width * micronsPerUnit - size.width),
            math.abs(known.height * micronsPerUnit - size.height))
        if distance and distance <= tolerance then
            local rank = distance + (elements[paper].enabled and 0 or 2 * tolerance)
                + (paper:find("^custompapersize") and 4 * tolerance or 0)
            if not found or rank < foundRank then
                found, foundRank = paper, rank
            end
        end
    end
    local settings = not found and elements.custompapersize and customSettings(size)
    return found or settings and "custompapersize" or nil, settings
end

-- The sheet in use, and the part of it that is printed on, as the page lies.
function Paper.writeImageableSize(document)
    local paper = describe(caps.get("documentsize") or "")
    if not paper then
        return
    end
    local isLandscape = caps.get("orientation") == "landscape"
    local function addLengths(path, name, width, height)
        if isLandscape then
            width, height = height, width
        end
        document:addProperty(path, "psk:" .. name .. "Width", width * micronsPerUnit)
        document:addProperty(path, "psk:" .. name .. "Height", height * micronsPerUnit)
    end
    local path = document:add(document.root, "Property", "psk:PageImageableSize")
    addLengths(path, "ImageableSize", paper.width, paper.height)
    local area = document:add(path, "Property", "psk:ImageableArea")
    addLengths(area, "Origin", paper.offset_x, paper.offset_y)
    addLengths(area, "Extent", paper.page_width, paper.page_height)
end
