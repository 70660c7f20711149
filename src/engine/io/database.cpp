/*
 * Runs SQL over one SQLite connection and keeps compiled statements for their next use. prepare
 * takes a statement out of idle_ or compiles it and binds the values; execute or DbRows steps it,
 * and release puts it back. Failures go to fail, whose marks steer the rest: opening goes by
 * problem_ and damaged_, transactions by failed_. A DbTransaction is a real transaction when
 * outermost and a savepoint inside another, and it undoes its work unless commit succeeded.
 */
#include "engine/io/database.hpp"

#include "engine/base/text.hpp"

#include <sqlite3.h>

#include <algorithm>
#include <ctime>
#include <utility>

namespace {

constexpr int WAIT_FOR_OTHERS_MS = 5000;

void bind(sqlite3_stmt* statement, int place, std::nullptr_t)
{
    sqlite3_bind_null(statement, place);
}
void bind(sqlite3_stmt* statement, int place, std::int64_t value)
{
    sqlite3_bind_int64(statement, place, value);
}
void bind(sqlite3_stmt* statement, int place, double value)
{
    sqlite3_bind_double(statement, place, value);
}
// SQLite copies the bytes, so the caller's text may be gone before the rows are read.
void bind(sqlite3_stmt* statement, int place, std::string_view value)
{
    // An empty view may point nowhere, which would be bound as NULL.
    sqlite3_bind_text64(statement, place, value.empty() ? "" : value.data(), value.size(), SQLITE_TRANSIENT,
                        SQLITE_UTF8);
}
void bind(sqlite3_stmt* statement, int place, DbBytes value)
{
    sqlite3_bind_blob64(statement, place, value.bytes.empty() ? "" : value.bytes.data(), value.bytes.size(),
                        SQLITE_TRANSIENT);
}

// The log that belongs to a database goes with it.
std::filesystem::path setAside(const std::filesystem::path& file)
{
    // At time 1000 game.db becomes game.db.damaged-1000 and its log game.db.damaged-1000-wal, the
    // name under which SQLite looks for it.
    const std::string ending = concat(".damaged-", std::time(nullptr));
    std::error_code ignored; // the log and its index need not exist
    for (const char* part : {"-wal", "-shm", ""})
        std::filesystem::rename(file.string() + part, file.string() + ending + part, ignored);
    return file.string() + ending;
}

} // namespace

std::int64_t DbRow::integer(int column) const
{
    return sqlite3_column_int64(statement_, column);
}
double DbRow::number(int column) const
{
    return sqlite3_column_double(statement_, column);
}
// Ask this before reading the column, as SQLite's answer is undefined after a conversion.
bool DbRow::isNull(int column) const
{
    return sqlite3_column_type(statement_, column) == SQLITE_NULL;
}

// The view points into SQLite's memory and ends with the next step or the release of the
// statement.
std::string_view DbRow::text(int column) const
{
    const void* bytes = sqlite3_column_blob(statement_, column); // first, as it may convert the value
    return {static_cast<const char*>(bytes), std::size_t(sqlite3_column_bytes(statement_, column))};
}

// Goes to the first row at once; the null that prepare gives on failure makes no rows.
DbRows::DbRows(Database& database, sqlite3_stmt* statement) : database_(&database), statement_(statement)
{
    if (statement_)
        step();
}

DbRows::DbRows(DbRows&& other) noexcept
    : database_(other.database_), statement_(std::exchange(other.statement_, nullptr)),
      row_(std::exchange(other.row_, {}))
{}

// Rows must end before their Database, which takes the statement back here.
DbRows::~DbRows()
{
    if (statement_)
        database_->release(statement_);
}

// A failure ends the rows just as the last row does; only what fail has noted tells the two apart.
void DbRows::step()
{
    const int result = sqlite3_step(statement_);
    row_.statement_ = result == SQLITE_ROW ? statement_ : nullptr;
    if (result != SQLITE_ROW && result != SQLITE_DONE)
        database_->fail(sqlite3_sql(statement_));
}

std::unique_ptr<Database> Database::tryToOpen(const std::filesystem::path& file)
{
    std::error_code ignored; // opening the file tells what is wrong
    if (file.has_parent_path())
        std::filesystem::create_directories(file.parent_path(), ignored);
    sqlite3* connection = nullptr;
    const int result = sqlite3_open_v2(
        file.c_str(), &connection, SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX, nullptr);
    // SQLite usually hands over a connection even when opening fails, so it gets its owner before
    // the result is looked at.
    std::unique_ptr<Database> database(new Database(connection));
    if (result != SQLITE_OK)
        database->fail("");
    sqlite3_busy_timeout(connection, WAIT_FOR_OTHERS_MS);
    // With a log beside the file readers never wait for the writer; "full" brings each commit to the disk.
    const bool ready = result == SQLITE_OK && database->run("PRAGMA journal_mode = WAL") &&
                       database->run("PRAGMA synchronous = FULL") &&
                       database->run("PRAGMA foreign_keys = ON");
    if (ready) {
        DbRows check = database->query("PRAGMA quick_check(1)");
        // Without a row the check itself has failed, and step has already called fail.
        if (check.first() && check.first()->text(0) != "ok") {
            database->problem_ = check.first()->text(0);
            database->damaged_ = true;
        }
    }
    return database;
}

std::unique_ptr<Database> Database::open(const std::filesystem::path& file, std::string* problem)
{
    auto database = tryToOpen(file);
    if (database->problem_.empty())
        return database;
    if (problem)
        *problem = concat(file.string(), ": ", database->problem_);
    return nullptr;
}

std::unique_ptr<Database> Database::openOrBeginAnew(const std::filesystem::path& file, std::string* problem)
{
    auto database = tryToOpen(file);
    if (database->problem_.empty())
        return database;
    std::string reason = concat(file.string(), ": ", database->problem_);
    const bool damaged = database->damaged_; // unlike an empty file, which a full disk leaves
    database.reset();                        // lets go of the file
    if (damaged)
        reason += concat("; it is kept as ", setAside(file).string());
    if (problem)
        *problem = reason;
    // open gets no `problem` here, so the reason above stays with the caller even when a new
    // database is returned.
    return damaged ? open(file) : nullptr;
}

std::optional<std::filesystem::path> Database::setAsideIfDamaged(const std::filesystem::path& file)
{
    std::error_code unknown;
    const bool emptied =
        std::filesystem::file_size(file, unknown) == 0; // one that was ever opened has a head
    // A missing file must stop here, as tryToOpen would create it. The Database it gives is gone
    // at the end of the condition, so the file is closed before setAside renames it.
    if (unknown || (!emptied && !tryToOpen(file)->damaged_))
        return std::nullopt;
    return setAside(file);
}

Database::~Database()
{
    // sqlite3_close refuses while statements are left.
    for (const auto& [sql, statement] : idle_)
        sqlite3_finalize(statement);
    sqlite3_close(connection_);
}

bool Database::execute(std::string_view sql, std::initializer_list<DbValue> values)
{
    // The transaction never began, or a failure has ended it: the rest of it would be saved alone.
    if (transactions_ > 0 && failed_ && sqlite3_get_autocommit(connection_))
        return false;
    sqlite3_stmt* statement = prepare(sql, values);
    if (!statement)
        return false;
    int result = SQLITE_ROW;
    while (result == SQLITE_ROW)
        result = sqlite3_step(statement);
    if (result != SQLITE_DONE)
        fail(sql);
    release(statement);
    return result == SQLITE_DONE;
}

DbRows Database::start(std::string_view sql, std::initializer_list<DbValue> values)
{
    return DbRows(*this, prepare(sql, values));
}

sqlite3_stmt* Database::prepare(std::string_view sql, std::initializer_list<DbValue> values)
{
    sqlite3_stmt* statement = nullptr;
    const char* const end = sql.data() + sql.size();
    const char* rest = end;
    if (const auto known = idle_.find(sql); known != idle_.end()) {
        statement = known->second;
        // Out of the map while in use, so the same text run inside it gets a statement of its own.
        idle_.erase(known);
    } else if (sqlite3_prepare_v3(connection_, sql.data(), int(sql.size()), SQLITE_PREPARE_PERSISTENT,
                                  &statement, &rest) != SQLITE_OK) {
        fail(sql);
        return nullptr;
    }
    // SQLite would pass over both in silence.
    const bool hasMore = std::any_of(rest, end, [](char letter) { return letter != ' ' && letter != '\n'; });
    // After "SELECT 1; SELECT 2" the rest is " SELECT 2", which is refused; only blanks and line
    // ends may follow a statement.
    if (hasMore || std::size_t(sqlite3_bind_parameter_count(statement)) != values.size()) {
        sqlite3_finalize(statement);
        fail(sql, hasMore ? "more than one statement" : "not one value for each ?");
        return nullptr;
    }
    int place = 0;
    for (const DbValue& value : values)
        std::visit([&](const auto& plain) { bind(statement, ++place, plain); }, value.value_);
    return statement;
}

void Database::release(sqlite3_stmt* statement)
{
    // Without the reset a query left half-way would keep its read lock.
    sqlite3_reset(statement);
    sqlite3_clear_bindings(statement);
    // A query that ran inside itself has two statements of one text; one is enough to keep.
    if (!idle_.emplace(sqlite3_sql(statement), statement).second)
        sqlite3_finalize(statement);
}

std::int64_t Database::rowsWritten() const
{
    return sqlite3_total_changes64(connection_);
}

void Database::fail(std::string_view sql, const char* reason)
{
    const int code = sqlite3_errcode(connection_);
    // Where there is no room for the log's index either, SQLite speaks of a broken disk.
    diskFull_ = code == SQLITE_FULL || sqlite3_extended_errcode(connection_) == SQLITE_IOERR_SHMSIZE;
    problem_ = reason ? reason : diskFull_ ? sqlite3_errstr(SQLITE_FULL) : sqlite3_errmsg(connection_);
    // Stays once it is set, while failed_ is cleared again by transactions.
    damaged_ = damaged_ || code == SQLITE_CORRUPT || code == SQLITE_NOTADB;
    failed_ = true;
    if (onFailure)
        onFailure(concat(problem_, " in: ", sql));
}

// The first finds a count of 0 and is the outermost; one begun inside it finds 1 and is inner.
DbTransaction::DbTransaction(Database& database) : database_(database), inner_(database.transactions_++ > 0)
{
    // Must come before BEGIN, which execute would refuse while an old failure stands. An inner one
    // leaves the mark, so it doesn't open where the outer transaction has already failed.
    if (!inner_)
        database_.failed_ = database_.diskFull_ = false;
    // IMMEDIATE takes the write lock now, so the wait for other writers comes here and not at a
    // later statement.
    open_ = !database_.failed_ && database_.run(inner_ ? "SAVEPOINT nested" : "BEGIN IMMEDIATE");
}

DbTransaction::~DbTransaction()
{
    if (committed_)
        return;
    --database_.transactions_;
    if (!open_ || sqlite3_get_autocommit(database_.connection_)) // some failures end it by themselves
        return;
    // ROLLBACK TO keeps the savepoint itself, hence the RELEASE. If both work, failed_ is false
    // again and the outer transaction can go on.
    if (inner_) // its failures go with it
        database_.failed_ = !(database_.run("ROLLBACK TO nested") && database_.run("RELEASE nested"));
    else
        database_.run("ROLLBACK");
}

bool DbTransaction::commit()
{
    // A failure inside stops the commit even when the caller overlooked it. After false the
    // destructor rolls back and counts transactions_ down, which is done here only on success.
    if (!open_ || committed_ || database_.failed_ || !database_.run(inner_ ? "RELEASE nested" : "COMMIT"))
        return false;
    committed_ = true;
    --database_.transactions_;
    return true;
}
