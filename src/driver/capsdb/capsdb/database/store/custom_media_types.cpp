#include "database/store/custom_media_types.h"

bool loadCustomMediaTypes(const DataAccessAdapter&, ItemTable&) {
    return true;
}
