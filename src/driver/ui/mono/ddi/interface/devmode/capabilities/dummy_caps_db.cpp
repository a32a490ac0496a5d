#include "devmode/capabilities/dummy_caps_db.h"

std::unique_ptr<DummyCapsDB> DummyCapsDB::create(const WCHAR* modelName) try {
    if (!modelName || !*modelName)
        return nullptr;
    return std::unique_ptr<DummyCapsDB>(new DummyCapsDB(modelName));
} catch (const std::exception&) {
    return nullptr;
}

void DummyCapsDB::setValueQuery(const CDB_ValueQuery_S* query) {
    if (query)
        query_ = *query;
}

WCHAR* DummyCapsDB::GetItemCurrentValue(const WCHAR* itemName) {
    return query_.query && query_.release ? query_.query(query_.handle, itemName) : nullptr;
}

void DummyCapsDB::ReleaseStream(void* text) {
    if (text && query_.query && query_.release)
        query_.release(text);
}
