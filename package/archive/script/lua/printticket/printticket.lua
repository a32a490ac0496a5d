-- What the driver answers to the print-ticket service. Each function works on the documents and the
-- settings of one call.

for _, module in ipairs({
    "Tamo.CapsDB", "Tamo.PaperDB",
    "printticket.keywords", "printticket.document", "printticket.settings",
}) do
    Tamo.require(module)
end

local hasTicket = Tamo.require("Tamo.PrintTicket")

local function readTicket()
    return Settings.read(Document.open(Tamo.PrintTicket), Settings.describe())
end

function printticket_to_devmode()
    readTicket()
end

function devmode_to_printticket()
    local ticket = Document.prepare(Tamo.PrintTicket, "PrintTicket")
    local features, parameters = Settings.describe()
    for _, feature in ipairs(features) do
        Settings.writeFeature(ticket, feature)
    end
    for _, parameter in ipairs(parameters) do
        Settings.writeParameter(ticket, parameter)
    end
end

-- The capabilities are those that the settings of the ticket leave, if there is one.
function get_print_capabilities()
    if hasTicket then
        readTicket()
    end
    Tamo.require("Tamo.PrintCapabilities")
    Tamo.require("Tamo.LangDB")
    local capabilities = Document.prepare(Tamo.PrintCapabilities, "PrintCapabilities")
    local features, parameters = Settings.describe()
    for _, feature in ipairs(features) do
        Settings.describeFeature(capabilities, feature)
    end
    for _, parameter in ipairs(parameters) do
        Settings.describeParameter(capabilities, parameter)
    end
    Settings.describePaper(capabilities)
end

function validate_printticket()
    local conflicts = readTicket()
    if #conflicts == 0 then
        return "no_conflict"
    end
    local ticket = Document.prepare(Tamo.PrintTicket, "PrintTicket")
    for _, entry in ipairs(conflicts) do
        -- Whether the settings of the ticket allow a parameter shows only now.
        entry.detail = entry.detail and Tamo.CapsDB.get_detail(entry.item)
        local write = entry.options and Settings.writeFeature or Settings.writeParameter
        write(ticket, entry)
    end
    return "conflict_resolved"
end
