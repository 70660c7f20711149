#include "workshop/sqlite_data.hpp"

#include "engine/base/log.hpp"

namespace workshop {

namespace {

std::string quoted(std::string_view name)
{
    std::string text = "\"";
    for (const char letter : name)
        text += letter == '"' ? std::string("\"\"") : std::string(1, letter);
    return text + '"';
}

} // namespace

SqliteData::SqliteData(const std::filesystem::path& file)
{
    std::error_code unreadable;
    if (std::filesystem::exists(file, unreadable)) // or opening would make one
        db_ = Database::open(file);
}

SqliteData::Table SqliteData::LoadSqlite3(std::string_view table)
{
    logInfo("load  ", table);
    if (!db_)
        logInfo("打开失败或者读取失败！！！");
    Table rows;
    for (Row& row : exsql(concat("SELECT * FROM ", quoted(table)))) {
        const std::string id = row["id"];
        if (parseInt(id))
            rows[id] = std::move(row);
        else
            logWarning("a row of ", table, " has no number for an id: \"", id, '"');
    }
    return rows;
}

std::vector<SqliteData::Row> SqliteData::exsql(std::string_view query)
{
    std::vector<Row> rows;
    if (!db_ || !db_->run(concat("CREATE TEMP VIEW asked AS ", query))) // a view can tell its columns
        return rows;
    std::vector<std::string> names;
    for (const DbRow& column : db_->query("SELECT name FROM pragma_table_info('asked')"))
        names.emplace_back(column.text(0));
    for (const DbRow& found : db_->query("SELECT * FROM asked")) {
        Row& row = rows.emplace_back();
        for (int column = 0; column < int(names.size()); ++column)
            if (!found.isNull(column))
                row[names[std::size_t(column)]] = found.text(column);
    }
    db_->run("DROP VIEW asked");
    return rows;
}

bool SqliteData::exec(std::string_view statement)
{
    const bool done = db_ && db_->run(statement);
    logInfo(done ? "done" : "failed", ": ", statement);
    return done;
}

} // namespace workshop
