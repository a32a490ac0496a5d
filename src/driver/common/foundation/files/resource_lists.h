// Lists of texts that screens and documents name by where they are stored. What is missing, or no
// list, gives the empty list.
#pragma once

#include "foundation/storage/local_storage.h"

WideStrings getDocumentStringList(LocalStorage& storage, const std::u16string& scope,
                                  const std::u16string& name, std::u16string_view path,
                                  const JsonPathArgs& args = {});
// The texts at a resource URI.
WideStrings resolveItemsUri(LocalStorage& storage, const std::u16string& uri);
