#pragma once

class ItemTable;

// Copies what the hidden inner items know of the model, its largest paper and its colours, into
// the items that depend on it. Runs before every evaluation of the whole table.
class InnerItemValueApplier {
public:
    explicit InnerItemValueApplier(ItemTable& table) : table_(table) {}

    void apply();
    void applyMaxPaperSize();
    void applyModelColorType();

private:
    ItemTable& table_;
};
