#include "coordinator/displays/config_list_output.h"

#include <algorithm>
#include <utility>

#include "window/controls/lists/list_view_component.h"
#include "window/controls/lists/tree_view_component.h"
#include "window/wordings.h"

void ConfigListTextOutput::clear() {
    buffer_.clear();
    skipNext_ = true;
}

void ConfigListTextOutput::add(const std::u16string& path, const std::u16string&,
                               const std::u16string& text) {
    if (std::exchange(skipNext_, false))
        return;
    if (indent_) {
        const auto depth = std::ranges::count(path, u'/');
        buffer_.append(depth > 1 ? 2 * (depth - 1) : 0, u' ');
    }
    buffer_ += text + u"\r\n";
}

void ConfigListTextOutput::finish() {
    if (buffer_.ends_with(u"\r\n"))
        buffer_.resize(buffer_.size() - 2);
    if (!component_ || buffer_ == shown_)
        return;
    shown_ = buffer_;
    component_->setText(shown_);
}

void ConfigListViewOutput::clear() {
    rows_.clear();
    skipNext_ = true;
    awaitsValue_ = false;
}

void ConfigListViewOutput::add(const std::u16string&, const std::u16string& key,
                               const std::u16string& text) {
    if (std::exchange(skipNext_, false))
        return;
    if (awaitsValue_)
        rows_.back().value = text;
    else
        rows_.push_back({key, cutBeforeColon(text), {}});
    awaitsValue_ = !awaitsValue_;
}

// An unchanged list keeps its selection and its place.
void ConfigListViewOutput::finish() {
    if (!component_ || rows_ == shown_)
        return;
    shown_ = rows_;
    component_->clearItems();
    for (const Row& row : shown_)
        component_->addItem(row.key, {row.label, row.value}, {}, false);
    if (!shown_.empty())
        component_->setValue(shown_.front().key);
}

void TreeViewValueAccessor::clear() {
    if (component_)
        component_->clearItems();
}

void TreeViewValueAccessor::add(const std::u16string& path, const std::u16string& key,
                                const std::u16string& text) {
    if (component_)
        component_->addItem(path, key, text);
}
