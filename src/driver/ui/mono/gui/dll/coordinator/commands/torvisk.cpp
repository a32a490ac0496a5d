#include "coordinator/commands/torvisk.h"

#include <shellapi.h>
#include <windows.h>

#include "foundation/text/strings.h"
#include "window/application.h"

void Torvisk::onUpdate() {
    const CDB_Item_S* item = application() ? application()->getItem(u"torviskportname") : nullptr;
    const std::u16string address = item ? textOrEmpty(item->currentValue) : std::u16string();
    if (address.empty())
        return;
    // Only an IPv6 address has colons. That of a port named by a web address has its brackets.
    const bool needsBrackets = address.find(u':') != address.npos && !address.starts_with(u'[');
    const std::u16string url = u"http://" + (needsBrackets ? u"[" + address + u"]" : address);
    ShellExecuteW(nullptr, u"open", url.c_str(), nullptr, nullptr, SW_SHOWNORMAL);
}
