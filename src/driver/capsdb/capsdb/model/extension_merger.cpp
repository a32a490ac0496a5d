#include "model/extension_merger.h"

bool mergeExtensionPsd(const Bytes&, PsdReader&) {
    return true;
}
