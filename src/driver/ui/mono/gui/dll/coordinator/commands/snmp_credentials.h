#pragma once

#include <array>
#include <string>

class Application;

// With what the driver identifies itself to the device.
class SnmpCredentials {
public:
    // What the user typed, applied or not.
    static SnmpCredentials fromScreen(Application& application);
    static SnmpCredentials fromCapabilities(Application& application);
    // Hands them to the capabilities. Each step refreshes the screen.
    void store(Application& application) const;

private:
    std::array<std::u16string, 3> values_;
};
