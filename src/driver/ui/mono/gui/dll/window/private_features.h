#pragma once

#include "foundation/storage/local_storage.h"

// The items whose values nobody may read on the screen.
WideStrings getPrivateFeatures(LocalStorage& storage);
bool isPrivateFeature(LocalStorage& storage, const std::u16string& name);
