// Tables of the game's configuration out of an SQLite file, as the first versions kept them.
#pragma once

#include "engine/io/database.hpp"

#include <vector>

namespace workshop {

class SqliteData
{
public:
    using Row = std::map<std::string, std::string>; // by column; what is empty in the database is left out
    using Table = std::map<std::string, Row>;       // by the row's id

    // Without that file every table is empty.
    explicit SqliteData(const std::filesystem::path& file);

    // Of two rows with one id the later one stays. A row without a number for an id is left out, and logged.
    [[nodiscard]] Table LoadSqlite3(std::string_view table);
    // Any SQL, so never one that holds what somebody has typed.
    [[nodiscard]] std::vector<Row> exsql(std::string_view query);
    bool exec(std::string_view statement);
    void closeSqlite3() { db_.reset(); }

private:
    std::unique_ptr<Database> db_;
};

} // namespace workshop
