#include "coordinator/commands/torvisk.h"

#include <shellapi.h>
#include <windows.h>

#include "foundation/text/strings.h"
#include "window/application.h"

void Torvisk::onUpdate() {
    const CDB_Item_S* item = application() ? application()->getItem(u"vovidivozev") : nullptr;
    const std::u16string address = item ? textOrEmpty(item->currentValue) : std::u16string();
    if (address.empty())
        return;
    // Only an IPv6 address has colons.
    const bool isIPv6 = address.find(u':') != std::u16string::npos;
    const std::u16string url = u"http://" + (isIPv6 ? u"[" + address + u"]" : address);
    ShellExecuteW(nullptr, u"open", url.c_str(), nullptr, nullptr, SW_SHOWNORMAL);
}
