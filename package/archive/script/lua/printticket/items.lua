-- The printer's items, and one more: "collation" is "printer", or what the application wishes, which
-- is a field of the DEVMODE and no item.

local caps = Tamo.CapsDB

Items = setmetatable({}, { __index = caps })

function Items.get(item)
    if item ~= "collation" then
        return caps.get(item)
    end
    local collate = caps.get("collate")
    if collate ~= "application" then
        return collate
    end
    return Tamo.Devmode.get("dmCollate") == "1" and "on" or "off"
end

function Items.set(item, value)
    if item == "collation" then
        Tamo.Devmode.set("dmCollate", value == "off" and "0" or "1")
        item, value = "collate", value == "printer" and "printer" or "application"
    end
    return caps.set(item, value)
end

function Items.get_detail(item)
    if item ~= "collation" then
        return caps.get_detail(item)
    end
    local detail = caps.get_detail("collate")
    local elements = detail.elements
    detail.current = Items.get(item)
    detail.elements =
        { off = elements.application, on = elements.application, printer = elements.printer }
    return detail
end

function Items.get_pickone_element_list(item)
    return item == "collation" and { "off", "on", "printer" } or caps.get_pickone_element_list(item)
end
