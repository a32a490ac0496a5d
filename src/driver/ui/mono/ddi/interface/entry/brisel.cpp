#include "entry/brisel.h"

// Nothing is kept outside the DEVMODE so far.

Bytes Brisel::loadDeviceSettings() {
    return {};
}

Bytes Brisel::deserializeBrisel() {
    return {};
}

bool Brisel::saveDeviceSettings(const Bytes&) {
    return false;
}

bool Brisel::serializeBrisel(const Bytes&) {
    return false;
}
