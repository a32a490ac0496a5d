#pragma once

#include <memory>
#include <string>
#include <vector>

class GuiComponent;
class ListViewComponent;
class TreeViewComponent;

// What becomes of a configuration list's rows. The first row after clear is the list's own.
class ConfigListOutput {
public:
    virtual ~ConfigListOutput() = default;
    virtual void clear() = 0;
    // The path holds the keys of the rows above, each after a "/". An entry's value is the row
    // after its label.
    virtual void add(const std::u16string& path, const std::u16string& key,
                     const std::u16string& text) = 0;
    virtual void finish() = 0;
};

// One line a row.
class ConfigListTextOutput : public ConfigListOutput {
public:
    ConfigListTextOutput(std::shared_ptr<GuiComponent> component, bool indent)
        : component_(std::move(component)), indent_(indent) {}

    void clear() override;
    void add(const std::u16string& path, const std::u16string& key,
             const std::u16string& text) override;
    void finish() override;

private:
    std::shared_ptr<GuiComponent> component_;
    std::u16string buffer_;
    std::u16string shown_;
    bool skipNext_ = true;
    bool indent_;
};

// Label and value in two columns.
class ConfigListViewOutput : public ConfigListOutput {
public:
    explicit ConfigListViewOutput(std::shared_ptr<ListViewComponent> component)
        : component_(std::move(component)) {}

    void clear() override;
    void add(const std::u16string& path, const std::u16string& key,
             const std::u16string& text) override;
    void finish() override;

private:
    struct Row {
        std::u16string key;
        std::u16string label;
        std::u16string value;
        bool operator==(const Row&) const = default;
    };

    std::shared_ptr<ListViewComponent> component_;
    std::vector<Row> rows_;
    std::vector<Row> shown_;
    bool skipNext_ = true;
    // The last row has its label alone as yet.
    bool awaitsValue_ = false;
};

// A configuration list shown as a tree.
class TreeViewValueAccessor : public ConfigListOutput {
public:
    explicit TreeViewValueAccessor(std::shared_ptr<TreeViewComponent> component)
        : component_(std::move(component)) {}

    void clear() override;
    void add(const std::u16string& path, const std::u16string& key,
             const std::u16string& text) override;
    void finish() override {}

private:
    std::shared_ptr<TreeViewComponent> component_;
};
