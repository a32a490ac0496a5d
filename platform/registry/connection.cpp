/*
 * Runs registry work as SQLite transactions, with one connection for each thread. inTransaction
 * opens the calling thread's connection when needed, begins a transaction, runs the action and
 * commits or rolls back; Query objects made inside the action take their statements from that same
 * connection. A thread holds inUse shared for the whole transaction, while closeConnections and
 * the fork handler take it alone, after which a connection opens again on its next transaction.
 * SQLite failures travel as StoreError and become an error code in inTransaction.
 */
#include "registry/connection.h"

#include <platform/control.h>
#include <pthread.h>
#include <sqlite3.h>
#include <unistd.h>
#include <winerror.h>

#include <algorithm>
#include <fstream>
#include <functional>
#include <mutex>
#include <new>
#include <optional>
#include <shared_mutex>
#include <unordered_map>
#include <utility>

#include "registry/store.h"

namespace platform::registry {

namespace {

constexpr int schemaVersion = 1;
// AUTOINCREMENT keeps the id of a deleted key from going to a new one. The cascades remove subkeys
// and data with their key, but only with foreign_keys switched on, as open does.
constexpr char schema[] = R"(
    CREATE TABLE keys(
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        parent INTEGER REFERENCES keys(id) ON DELETE CASCADE,
        name TEXT NOT NULL,
        folded TEXT NOT NULL,
        volatile INTEGER NOT NULL,
        UNIQUE(parent, folded));
    CREATE TABLE data(
        id INTEGER PRIMARY KEY,
        key INTEGER NOT NULL REFERENCES keys(id) ON DELETE CASCADE,
        name TEXT NOT NULL,
        folded TEXT NOT NULL,
        type INTEGER NOT NULL,
        bytes BLOB NOT NULL,
        UNIQUE(key, folded));
    CREATE TABLE start(boot TEXT NOT NULL);
    INSERT INTO start VALUES('');
    INSERT INTO keys VALUES(1, NULL, 'HKEY_LOCAL_MACHINE', 'HKEY_LOCAL_MACHINE', 0);
    INSERT INTO keys VALUES(2, NULL, 'HKEY_USERS', 'HKEY_USERS', 0);
)";

DWORD errorFrom(int result) {
    // The low byte is the primary code and extended codes add detail above it:
    // SQLITE_BUSY_SNAPSHOT is 517, and 517 & 0xFF = 5 is SQLITE_BUSY.
    switch (result & 0xFF) {
        case SQLITE_NOMEM:
            return ERROR_NOT_ENOUGH_MEMORY;
        case SQLITE_FULL:
            return ERROR_DISK_FULL;
        case SQLITE_BUSY:
        case SQLITE_LOCKED:
            return ERROR_BUSY;
        case SQLITE_CORRUPT:
        case SQLITE_NOTADB:
            return ERROR_BADDB;
        default:
            return ERROR_ACCESS_DENIED;
    }
}

void check(int result) {
    if (result != SQLITE_OK)
        throw StoreError{errorFrom(result)};
}

// Other writers are done within a millisecond or so; one that hangs is waited for half a minute.
int waitForOthers(void*, int attempts) {
    constexpr int shortest = 100, longest = 2000, limit = 30'000'000;
    // The pause grows by 100 microseconds each time, up to 2000 at the twentieth attempt. Past
    // attempt 30'000'000 / 2000 = 15000 the answer is 0, and SQLite reports SQLITE_BUSY.
    if (attempts > limit / longest)
        return 0;
    usleep(std::min(shortest * (attempts + 1), longest));
    return 1;
}

std::string bootId() {
    std::string id;
    std::getline(std::ifstream("/proc/sys/kernel/random/boot_id"), id);
    return id;
}

class Connection {
public:
    Connection();
    ~Connection();

    void open();
    void close();
    void run(const char* sql) { check(sqlite3_exec(database_, sql, nullptr, nullptr, nullptr)); }
    // Harmless when SQLite has ended the transaction itself.
    void rollBack() { sqlite3_exec(database_, "ROLLBACK", nullptr, nullptr, nullptr); }
    sqlite3_stmt* prepare(const char* sql);

    // Of the transaction that runs.
    std::optional<Access> access;

private:
    void useWriteAheadLog();
    void createTables();
    void dropVolatileKeys();

    sqlite3* database_ = nullptr;
    // Found by the address of the SQL, not by its text, so prepare needs strings that live as long
    // as the connection, such as literals.
    std::unordered_map<const char*, sqlite3_stmt*> statements_;
};

// Held shared while a thread uses its connection, and alone to end all of them: on another root,
// and before a fork. SQLite keeps what it knows of a file's locks in memory, so a child that
// inherited an open connection would take its parent's locks for its own.
class Connections {
public:
    static Connections& instance() {
        static Connections& connections = *new Connections;
        return connections;
    }

    void add(Connection* connection) {
        std::lock_guard lock(listMutex_);
        all_.push_back(connection);
    }
    void remove(Connection* connection) {
        // Keeps closeAll from touching the connection meanwhile. The two locks are taken in the
        // same order as before a fork, so neither side can block the other for good.
        std::shared_lock use(inUse);
        connection->close();
        std::lock_guard lock(listMutex_);
        std::erase(all_, connection);
    }
    void closeAll() {
        for (Connection* connection : all_)
            connection->close();
    }

    std::shared_mutex inUse;

private:
    Connections() {
        pthread_atfork(
            [] {
                instance().inUse.lock();
                instance().listMutex_.lock();
                instance().closeAll();
            },
            [] {
                instance().listMutex_.unlock();
                instance().inUse.unlock();
            },
            [] {
                // The lock remembers its owner's thread id, which the child doesn't have.
                new (&instance().inUse) std::shared_mutex;
                instance().listMutex_.unlock();
            });
    }

    std::mutex listMutex_;
    std::vector<Connection*> all_;
};

Connection& threadConnection() {
    thread_local Connection connection;
    return connection;
}

Connection::Connection() {
    Connections::instance().add(this);
}

Connection::~Connection() {
    Connections::instance().remove(this);
}

// Works only on the calling thread's own connection, because the Query objects in createTables and
// dropVolatileKeys look it up through threadConnection.
void Connection::open() {
    if (database_)
        return;
    try {
        const std::string file = root() + "/registry.db";
        check(sqlite3_open_v2(file.c_str(), &database_,
                              SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX,
                              nullptr));
        sqlite3_busy_handler(database_, waitForOthers, nullptr);
        // The log and its index keep their place on the disk: even reading needs them.
        int keep = 1;
        sqlite3_file_control(database_, nullptr, SQLITE_FCNTL_PERSIST_WAL, &keep);
        run("PRAGMA encoding = 'UTF-16le'");
        useWriteAheadLog();
        // foreign_keys can't be changed inside a transaction, so it is set before the first BEGIN;
        // dropVolatileKeys relies on the cascades.
        run("PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON");
        createTables();
        dropVolatileKeys();
    } catch (const StoreError&) {
        // SQLite can hand out a handle even when opening fails. Closing it also sets database_
        // back to null, so the next transaction starts over.
        close();
        throw;
    }
}

void Connection::close() {
    // Statements go first: sqlite3_close refuses a database that still has some.
    for (const auto& [sql, statement] : std::exchange(statements_, {}))
        sqlite3_finalize(statement);
    sqlite3_close(std::exchange(database_, nullptr));
}

void Connection::useWriteAheadLog() {
    // Processes that start on a new registry at once disturb each other here, and SQLite reports
    // that without asking the busy handler.
    for (int attempt = 0;; ++attempt) {
        const int result =
            sqlite3_exec(database_, "PRAGMA journal_mode = WAL", nullptr, nullptr, nullptr);
        if ((result & 0xFF) != SQLITE_BUSY || !waitForOthers(nullptr, attempt))
            return check(result);
    }
}

void Connection::createTables() {
    auto isCreated = [&] {
        Query query("PRAGMA user_version");
        return query.next() && query.integer(0) == schemaVersion;
    };
    if (isCreated())
        return;
    run("BEGIN IMMEDIATE");
    // Asked again under the write lock, as another process may have made the tables since the
    // first look. The version is set in the same transaction, so a process that dies halfway
    // leaves neither.
    if (!isCreated()) {
        run(schema);
        run(("PRAGMA user_version = " + std::to_string(schemaVersion)).c_str());
    }
    run("COMMIT");
}

// They last until the machine starts anew.
void Connection::dropVolatileKeys() {
    static const std::u16string& boot = *new std::u16string([] {
        const std::string id = bootId();
        return std::u16string(id.begin(), id.end());
    }());
    auto isOfThisStart = [&] {
        Query query("SELECT boot FROM start");
        return query.next() && query.text(0) == boot;
    };
    if (isOfThisStart())
        return;
    run("BEGIN IMMEDIATE");
    if (!isOfThisStart()) {
        run("DELETE FROM keys WHERE volatile");
        Query("UPDATE start SET boot = ?").bind(boot).next();
    }
    run("COMMIT");
}

sqlite3_stmt* Connection::prepare(const char* sql) {
    auto [entry, isNew] = statements_.try_emplace(sql);
    if (isNew) {
        const int result = sqlite3_prepare_v3(database_, sql, -1, SQLITE_PREPARE_PERSISTENT,
                                              &entry->second, nullptr);
        if (result != SQLITE_OK) {
            statements_.erase(entry);
            check(result);
        }
    }
    return entry->second;
}

}  // namespace

// Must not be called inside inTransaction: the thread would wait for the shared hold it has
// itself.
void closeConnections() {
    Connections& connections = Connections::instance();
    std::lock_guard lock(connections.inUse);
    connections.closeAll();
}

bool isWriting() {
    return threadConnection().access == Access::Write;
}

DWORD inTransaction(Access access, const std::function<DWORD()>& action) {
    Connection& connection = threadConnection();
    // A nested call joins the running transaction and doesn't lock inUse again. Its error code
    // goes back to the outer action, and whether the whole commits depends on what that one
    // returns.
    if (connection.access)
        return action();

    std::shared_lock use(Connections::instance().inUse);
    try {
        connection.open();
        // IMMEDIATE takes the write lock at the start, where the busy handler can wait; a read
        // transaction that turns to writing later may be refused at once.
        Query(access == Access::Write ? "BEGIN IMMEDIATE" : "BEGIN").next();
    } catch (const StoreError& error) {
        return error.code;
    }
    connection.access = access;
    // Declared outside the try, so a failed COMMIT is rolled back too. The lock in use was taken
    // earlier and is therefore released only after the rollback.
    struct End {
        Connection& connection;
        bool isCommitted = false;
        ~End() {
            connection.access.reset();
            if (!isCommitted)
                connection.rollBack();
        }
    } end{connection};
    try {
        const DWORD code = action();
        if (code == ERROR_SUCCESS) {
            Query("COMMIT").next();
            end.isCommitted = true;
        }
        return code;
    } catch (const StoreError& error) {
        return error.code;
    }
}

Query::Query(const char* sql) : statement_(threadConnection().prepare(sql)) {}

Query::~Query() {
    // The statement stays prepared for the next Query with the same SQL, so two such queries must
    // not be alive at once on one thread.
    sqlite3_reset(statement_);
}

Query& Query::bind(std::int64_t number) {
    check(sqlite3_bind_int64(statement_, ++bound_, number));
    return *this;
}

Query& Query::bind(std::u16string_view text) {
    // An empty view may have no address, which SQLite would take for NULL.
    check(sqlite3_bind_text16(statement_, ++bound_, text.empty() ? u"" : text.data(),
                              static_cast<int>(text.size() * sizeof(WCHAR)), SQLITE_TRANSIENT));
    return *this;
}

Query& Query::bind(const void* data, std::size_t size) {
    // A null address would be bound as NULL, which the bytes column refuses, so empty data gets
    // the address of a literal instead.
    check(sqlite3_bind_blob64(statement_, ++bound_, size ? data : "", size, SQLITE_TRANSIENT));
    return *this;
}

bool Query::next() {
    const int result = sqlite3_step(statement_);
    if (result != SQLITE_ROW && result != SQLITE_DONE)
        throw StoreError{errorFrom(result)};
    return result == SQLITE_ROW;
}

std::int64_t Query::integer(int column) const {
    return sqlite3_column_int64(statement_, column);
}

std::u16string Query::text(int column) const {
    const auto* text = static_cast<const WCHAR*>(sqlite3_column_text16(statement_, column));
    // Copied, because SQLite's own buffer goes at the next step or reset. The count is in bytes
    // without the final zero, so 6 bytes make 3 characters.
    return {text, sqlite3_column_bytes16(statement_, column) / sizeof(WCHAR)};
}

std::vector<BYTE> Query::bytes(int column) const {
    const auto* bytes = static_cast<const BYTE*>(sqlite3_column_blob(statement_, column));
    return {bytes, bytes + sqlite3_column_bytes(statement_, column)};
}

}  // namespace platform::registry
