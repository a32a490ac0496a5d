-- What the driver answers to the print-ticket service. Each function works on the documents and the
-- settings of one call.

for _, module in ipairs({
    "Tamo.CapsDB", "Tamo.PaperDB", "Tamo.Devmode",
    "printticket.items", "printticket.paper", "printticket.keywords", "printticket.document",
    "printticket.settings",
}) do
    Tamo.require(module)
end

local hasTicket = Tamo.require("Tamo.PrintTicket")

-- Answers the document, and what the model doesn't allow as it is there.
local function readTicket()
    local ticket = Document.open(Tamo.PrintTicket)
    return ticket, Settings.read(ticket, Settings.describe())
end

function printticket_to_devmode()
    local ticket = readTicket()
    -- Nobody would see that a document is printed openly.
    if #Settings.lostProtections(ticket) > 0 then
        error("The printer can't protect the document.")
    end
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
    local offered = Settings.allowedOptions((Settings.describe()))
    if hasTicket then
        readTicket()
    end
    Tamo.require("Tamo.PrintCapabilities")
    Tamo.require("Tamo.LangDB")
    local capabilities = Document.prepare(Tamo.PrintCapabilities, "PrintCapabilities")
    local features, parameters = Settings.describe()
    local allowed = Settings.allowedOptions(features)
    for _, feature in ipairs(features) do
        Settings.describeFeature(capabilities, feature, allowed, offered)
    end
    for _, parameter in ipairs(parameters) do
        Settings.describeParameter(capabilities, parameter)
    end
    Paper.writeImageableSize(capabilities)
end

function validate_printticket()
    local ticket, conflicts = readTicket()
    for _, feature in ipairs(Settings.lostProtections(ticket)) do
        table.insert(conflicts, feature)
    end
    if #conflicts == 0 then
        -- A print that asks for protection keeps it, whoever has to enter the password.
        return Settings.lacksPassword() and "conflict" or "no_conflict"
    end
    ticket = Document.prepare(Tamo.PrintTicket, "PrintTicket")
    for _, entry in ipairs(conflicts) do
        -- Whether the settings of the ticket allow a parameter shows only now.
        entry.detail = entry.detail and Items.get_detail(entry.item)
        local write = entry.options and Settings.writeFeature or Settings.writeParameter
        write(ticket, entry)
    end
    return "conflict_resolved"
end
