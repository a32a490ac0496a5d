#pragma once

#include <windef.h>

#include <memory>
#include <string>

#include "foundation/storage/module_entry.h"

class MetaDataIF;

// Shows the help page of a screen or a control, in the user's language.
class HelpViewer {
public:
    HelpViewer(HMODULE module, CriticalSection* lock, PrinterHandle* printer, MetaDataIF* settings,
               std::shared_ptr<LocalStorage> storage, HWND owner);

    // True when there is a page. `wildcards` counts the keys that stand for several topics.
    bool showTopic(const std::u16string& topic, bool wildcards);
    void showScreenHelp(const std::u16string& screen, const std::u16string& childScreen);
    void showContextHelp(const std::u16string& screen, const std::u16string& component);

private:
    std::u16string findPage(const std::u16string& topic, bool wildcards);
    std::u16string findHelpFile();

    HMODULE module_;
    ModuleEntry package_;
    MetaDataIF* settings_;
    std::shared_ptr<LocalStorage> storage_;
    HWND owner_;
};

bool isHighContrast();
