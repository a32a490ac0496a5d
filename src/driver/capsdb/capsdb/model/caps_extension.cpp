#include "model/caps_extension.h"

CapsExtensions createCapsExtensions(CapsExtensionHost*) {
    return {};
}
