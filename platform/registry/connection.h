// The registry's database: a connection a thread, opened at its first use.
#pragma once

#include <windef.h>

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct sqlite3_stmt;

namespace platform::registry {

// Ends every thread's connection, when no transaction runs any more. Threads open new ones as they
// need them.
void closeConnections();

// Why the registry can't do what was asked.
struct StoreError {
    DWORD code;
};

// Whether the thread's transaction was opened for writing.
bool isWriting();

// One run of a statement on the thread's connection, inside a transaction. Statements are prepared
// once: `sql` must be a literal.
class Query {
public:
    explicit Query(const char* sql);
    ~Query();
    Query(const Query&) = delete;
    Query& operator=(const Query&) = delete;

    // In the order of the statement's parameters.
    Query& bind(std::int64_t number);
    Query& bind(std::u16string_view text);
    Query& bind(const void* data, std::size_t size);

    // Whether there is another row.
    bool next();
    std::int64_t integer(int column) const;
    std::u16string text(int column) const;
    std::vector<BYTE> bytes(int column) const;

private:
    sqlite3_stmt* statement_;
    int bound_ = 0;
};

}  // namespace platform::registry
