// A small SQLite database. Values are always bound, never written into the SQL text.
//
//     for (const DbRow& row : db.query("SELECT name, power FROM lord WHERE kingdom = ?", kingdom))
//         show(row.text(0), row.integer(1));
//
//     DbTransaction save(db);
//     for (const Lord& lord : lords)
//         db.run("INSERT OR REPLACE INTO lord VALUES (?, ?)", lord.id, lord.name);
//     if (!save.commit())
//         logError("The lords are not saved: ", db.problem());
//
// One thread uses a database at a time; two threads or programs open the file once each.
#pragma once

#include <concepts>
#include <cstdint>
#include <filesystem>
#include <functional>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

struct sqlite3;
struct sqlite3_stmt;

struct DbBytes
{
    std::string_view bytes;
};

// What can stand for a "?": whole numbers, fractions, texts, bytes, and nothing (nullptr or an empty
// optional).
class DbValue
{
public:
    DbValue(std::nullptr_t) {}
    DbValue(std::integral auto number) : value_(std::int64_t(number)) {}
    DbValue(std::floating_point auto number) : value_(double(number)) {}
    DbValue(std::string_view text) : value_(text) {}
    DbValue(const std::string& text) : value_(std::string_view(text)) {}
    DbValue(const char* text) : value_(std::string_view(text)) {}
    DbValue(DbBytes bytes) : value_(bytes) {}
    template<class Value>
    DbValue(const std::optional<Value>& value) : DbValue(value ? DbValue(*value) : DbValue(nullptr))
    {}

private:
    friend class Database;
    std::variant<std::nullptr_t, std::int64_t, double, std::string_view, DbBytes> value_;
};

// The row that a query stands at. Its texts live until the query moves on.
class DbRow
{
public:
    [[nodiscard]] std::int64_t integer(int column) const;
    [[nodiscard]] double number(int column) const;
    [[nodiscard]] std::string_view text(int column) const; // bytes too
    [[nodiscard]] bool isNull(int column) const;

private:
    friend class DbRows;
    sqlite3_stmt* statement_ = nullptr;
};

class Database;

// The rows of one query, read as they are asked for. A failure ends them early; `Database::problem` tells.
class DbRows
{
public:
    DbRows(DbRows&&) noexcept;
    DbRows& operator=(DbRows&&) = delete;
    ~DbRows();

    struct End
    {};
    class Iterator
    {
    public:
        explicit Iterator(DbRows* rows) : rows_(rows) {}
        [[nodiscard]] const DbRow& operator*() const { return rows_->row_; }
        Iterator& operator++()
        {
            rows_->step();
            return *this;
        }
        [[nodiscard]] bool operator!=(End) const { return rows_->row_.statement_ != nullptr; }

    private:
        DbRows* rows_;
    };
    [[nodiscard]] Iterator begin() { return Iterator(this); }
    [[nodiscard]] End end() const { return {}; }
    // The first row, or nullptr: for queries that have at most one.
    [[nodiscard]] const DbRow* first() const { return row_.statement_ ? &row_ : nullptr; }

private:
    friend class Database;
    DbRows(Database& database, sqlite3_stmt* statement);
    void step();

    Database* database_;
    sqlite3_stmt* statement_;
    DbRow row_; // empty behind the last one
};

class Database
{
public:
    // Makes the file and its folder if there are none; ":memory:" keeps everything in memory. A damaged file
    // is not opened.
    [[nodiscard]] static std::unique_ptr<Database> open(const std::filesystem::path& file,
                                                        std::string* problem = nullptr);
    // For data that the program can live without: a damaged file is renamed, which `problem` reports, and a
    // new one begun. Nothing where a file can't be made, or where a sound one can't be opened now.
    [[nodiscard]] static std::unique_ptr<Database> openOrBeginAnew(const std::filesystem::path& file,
                                                                   std::string* problem = nullptr);
    // Renames a file that is damaged, and returns its new name; nothing for any other.
    [[nodiscard]] static std::optional<std::filesystem::path>
    setAsideIfDamaged(const std::filesystem::path& file);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    // False if it failed; inside a transaction its `commit` then fails too, so that one check is enough.
    template<class... Values>
    bool run(std::string_view sql, const Values&... values)
    {
        return execute(sql, {DbValue(values)...});
    }
    template<class... Values>
    [[nodiscard]] DbRows query(std::string_view sql, const Values&... values)
    {
        return start(sql, {DbValue(values)...});
    }
    // Whether a query has any row.
    template<class... Values>
    [[nodiscard]] bool has(std::string_view sql, const Values&... values)
    {
        return query(sql, values...).first() != nullptr;
    }
    // The number that a query asks for; 0 without a row.
    template<class... Values>
    [[nodiscard]] std::int64_t integer(std::string_view sql, const Values&... values)
    {
        const DbRows rows = query(sql, values...);
        return rows.first() ? rows.first()->integer(0) : 0;
    }
    // The last failure in words.
    [[nodiscard]] const std::string& problem() const { return problem_; }
    // It was that the disk has no room left.
    [[nodiscard]] bool diskFull() const { return diskFull_; }
    // Hears of every failure, with its statement.
    std::function<void(std::string_view)> onFailure;
    // Inserted, updated or deleted since the file was opened, also those that were taken back.
    [[nodiscard]] std::int64_t rowsWritten() const;

private:
    friend class DbRows;
    friend class DbTransaction;
    explicit Database(sqlite3* connection) : connection_(connection) {}
    // Whatever comes of it; `problem_` is empty if the database can be used.
    [[nodiscard]] static std::unique_ptr<Database> tryToOpen(const std::filesystem::path& file);
    bool execute(std::string_view sql, std::initializer_list<DbValue> values);
    DbRows start(std::string_view sql, std::initializer_list<DbValue> values);
    sqlite3_stmt* prepare(std::string_view sql, std::initializer_list<DbValue> values);
    void release(sqlite3_stmt* statement);
    void fail(std::string_view sql, const char* reason = nullptr);

    sqlite3* connection_;
    std::map<std::string, sqlite3_stmt*, std::less<>> idle_; // prepared statements by their SQL text
    std::string problem_;
    int transactions_ = 0; // one within the other
    bool damaged_ = false;
    bool diskFull_ = false;
    bool failed_ = false; // since the transaction began
};

// Everything until `commit`, or nothing. Waits for another program's transaction, for some seconds at most.
// One within another can be taken back alone; what it commits lasts only if the outer one does.
class [[nodiscard]] DbTransaction
{
public:
    explicit DbTransaction(Database& database);
    ~DbTransaction();
    DbTransaction(const DbTransaction&) = delete;
    DbTransaction& operator=(const DbTransaction&) = delete;

    // False if this or any statement since the beginning failed: then nothing has changed.
    [[nodiscard]] bool commit();

private:
    Database& database_;
    bool inner_;
    bool open_;
    bool committed_ = false;
};
