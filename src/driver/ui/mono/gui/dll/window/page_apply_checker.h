#pragma once

#include <windef.h>

#include <chrono>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "foundation/system/basic_types.h"

class Application;
class GuiComponent;
class MetaDataIF;
class ShortcutModel;

// Tells whether all that was typed on a screen may be applied, and tells the user why not.
class PageApplyChecker {
public:
    // The shortcut model may be empty.
    static std::shared_ptr<PageApplyChecker> create(HWND owner, MetaDataIF* settings,
                                                    const std::shared_ptr<Application>& application,
                                                    const std::shared_ptr<ShortcutModel>& model);
    PageApplyChecker(HWND owner, MetaDataIF* settings, std::shared_ptr<Application> application,
                     std::shared_ptr<ShortcutModel> model);

    // By its typed text. The first component of a name counts.
    void addComponent(const std::shared_ptr<GuiComponent>& component);
    // By its rows.
    void addTable(const std::shared_ptr<GuiComponent>& component);
    // A text item without a control of its own, by its length.
    void addItemName(const std::u16string& name);

    // With `show`, one box tells all that is wrong.
    bool check(bool show);

private:
    struct Entry {
        std::u16string name;
        std::shared_ptr<GuiComponent> component;
    };

    bool hasEntry(const std::u16string& name) const;
    bool isItemAcceptable(const std::u16string& name) const;
    WideStrings findProblems() const;
    // Whether all that is wrong is the name of a new shortcut, and another may give way to it.
    bool isReplacingShortcut(const WideStrings& problems) const;
    // True when the user has the problems passed over.
    bool showProblems(const WideStrings& problems);

    MetaDataIF* settings_;
    std::shared_ptr<Application> application_;
    std::shared_ptr<ShortcutModel> shortcutModel_;
    HWND owner_;
    std::vector<Entry> entries_;
    std::vector<std::shared_ptr<GuiComponent>> tables_;
    std::optional<std::chrono::steady_clock::time_point> lastWarning_;
};
