// The device's own web pages: where they are, and the button that opens them.
#pragma once

#include <memory>

class CapsItem;
class ItemTable;
class PrinterInfoAccessor;

// "torviskportname": the device's network address. It is looked up when it is first asked for.
std::unique_ptr<CapsItem> createTorviskPortNameItem(const PrinterInfoAccessor& printer);
// "btn_torvisk": can't be used while the address isn't known.
std::unique_ptr<CapsItem> createTorviskButtonItem(const ItemTable& table);
