#pragma once

#include <windef.h>

#include <memory>
#include <vector>

class CapsExtensionHost;

// A module that adds items of its own to the database and keeps their values.
class CapsExtension {
public:
    void close() {}
    bool notify(DWORD) { return true; }
};

using CapsExtensions = std::vector<std::unique_ptr<CapsExtension>>;

// One for each module that the host names; none without a host.
CapsExtensions createCapsExtensions(CapsExtensionHost* host);
