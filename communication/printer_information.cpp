/*
 * Asks a printer over SNMP for its trays and memory and lays the answers out as records linked by
 * pointers. The constructor reads just the categories wanted: for trays it walks the column of
 * names and then asks for the other cells of each row, for memory it reads one object. Strings,
 * records and lists belong to the object, so pointers into them last as long as it does. All
 * questions use up the device's common time; fields asked for after that get their fallback
 * values.
 */
#include "printer_information.h"

namespace {

const ObjectId hrMemorySize{1, 3, 6, 1, 2, 1, 25, 2, 2, 0};

// The columns of the printer's table of trays.
const ObjectId prtInputEntry{1, 3, 6, 1, 2, 1, 43, 8, 2, 1};
enum InputColumn : oid {
    DimensionUnit = 3,
    DeclaredFeedDimension = 4,
    DeclaredCrossDimension = 5,
    ChosenFeedDimension = 6,
    ChosenCrossDimension = 7,
    InputName = 13,
    InputDescription = 18,
};

constexpr std::size_t mostTrays = 50;

ObjectId columnOf(const ObjectId& table, oid column) {
    ObjectId object = table;
    object.push_back(column);
    return object;
}

class TrayRow {
public:
    // A cell's identifier is the 10 numbers of the table entry, one for the column and then the
    // row's index. Skipping 11 numbers of 1.3.6.1.2.1.43.8.2.1.13.1.2 leaves 1.2, which read puts
    // behind other columns.
    TrayRow(SnmpDevice& printer, const ObjectId& cell)
        : printer_(printer), index_(cell.begin() + prtInputEntry.size() + 1, cell.end()) {}

    std::optional<SnmpValue> read(InputColumn column) const {
        ObjectId cell = columnOf(prtInputEntry, column);
        cell.insert(cell.end(), index_.begin(), index_.end());
        return printer_.get(cell);
    }
    // The printer goes by what was chosen, but not every one tells it.
    DWORD readDimension(InputColumn chosen, InputColumn declared) const {
        constexpr DWORD unknown = static_cast<DWORD>(-2);
        for (const InputColumn column : {chosen, declared}) {
            const auto value = read(column);
            // Negative codes arrive as large unsigned numbers, -2 as 4294967294, so the sign is
            // looked at before a value is accepted.
            if (value && value->number && static_cast<LONG>(*value->number) > 0)
                return *value->number;
        }
        return unknown;
    }

private:
    SnmpDevice& printer_;
    const ObjectId index_;
};

}  // namespace

PrinterInformation::PrinterInformation(SnmpDevice& printer, DWORD categories) : PMDevInformation{} {
    if (categories & PMDevTrays)
        readTrays(printer);
    if (categories & PMDevSystemMemory)
        readMemory(printer);
}

void PrinterInformation::readTrays(SnmpDevice& printer) {
    for (const SnmpObject& cell : printer.walk(columnOf(prtInputEntry, InputName), mostTrays)) {
        const TrayRow row(printer, cell.id);
        std::optional<SnmpValue> name = cell.value;
        // A tray with an empty name goes by its description, or by an empty string if that is
        // missing too.
        if (name->text.value_or("").empty())
            name = row.read(InputDescription);
        // A deque doesn't move its elements when it grows at the end. In a vector, the addresses
        // of trays and of short names taken here would go stale.
        PMDevTray& tray = trayRecords_.emplace_back();
        tray.name = names_.emplace_back(name ? name->text.value_or("") : "").c_str();
        tray.feedDimension = row.readDimension(ChosenFeedDimension, DeclaredFeedDimension);
        tray.crossDimension = row.readDimension(ChosenCrossDimension, DeclaredCrossDimension);
        const auto unit = row.read(DimensionUnit);
        tray.dimensionUnit = unit ? unit->number.value_or(0) : 0;
        trayPointers_.push_back(&tray);
    }
    if (trayPointers_.empty())
        return;
    // Taken after the loop, because this vector may move its contents while it grows.
    trayList_ = {static_cast<DWORD>(trayPointers_.size()), trayPointers_.data()};
    trays = &trayList_;
}

void PrinterInformation::readMemory(SnmpDevice& printer) {
    constexpr DWORD kilobyte = 1024;
    const auto size = printer.get(hrMemorySize);
    if (!size || !size->number)
        return;
    // The object counts in units of 1024 bytes: 262144 stands for 256 MB.
    memoryRecord_ = {0, *size->number, kilobyte};
    memory = &memoryRecord_;
}
