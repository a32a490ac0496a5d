// The pages of a document that start a chapter, and how they are printed.
#pragma once

#include <memory>

class CapsItem;
class ItemTable;

// Both answer null for a model without chapter pages.

// "chapterpages_setting": rows of pages, print mode and input tray, as the user lists them.
std::unique_ptr<CapsItem> createChapterPagesSettingItem(ItemTable& table);
// "chapterpages_combination": the print modes and input trays that the list uses, for conditions.
// The list keeps it up to date.
std::unique_ptr<CapsItem> createChapterPagesCombinationItem(const ItemTable& table);
