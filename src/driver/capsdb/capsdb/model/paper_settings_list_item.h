#pragma once

#include <memory>

class CapsItem;
class ItemTable;

// "papersettings_list": the paper size that each usable input tray holds. Null for a model without
// paper settings.
std::unique_ptr<CapsItem> createPaperSettingsListItem(const ItemTable& table);
