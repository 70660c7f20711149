// Reads the columns of one row into typed fields, and notes what can't be read. A new table is its file in
// res/config, a header with the row and its id, and a source file that names the one and reads the other:
//
//     using SoldierId = Id<struct SoldierRow>;
//     struct SoldierRow
//     {
//         static const Table<SoldierRow> TABLE;
//         SoldierId id;
//         …
//         void read(ConfigRow& in);
//     };
//
//     const Table<SoldierRow> SoldierRow::TABLE("soldier");
//
//     void SoldierRow::read(ConfigRow& in)
//     {
//         in("id", id)("speed", speed);
//         in.text("name", name);             // in the game's language
//         in.optional("special", special);   // a column that may be missing
//     }
//
// A field is a number, a text, an id, a time in seconds, or a list or pair of these, packed as "a,b" or
// "a:b,c:d". The text "nil" stands for nothing.
#pragma once

#include "data/config.hpp"
#include "data/table_words.hpp"
#include "engine/base/json.hpp"
#include "engine/base/text.hpp"

#include <type_traits>
#include <utility>

template<class Field>
concept PackedList = requires(Field& field)
{
    field.emplace_back();
}
&&!std::is_same_v<Field, std::string>;
template<class Field>
concept PackedPair = requires(Field& field)
{
    field.second;
};

// False if the text is no such value. A pair may lack its second half.
template<class Field>
[[nodiscard]] bool unpack(std::string_view text, Field& field)
{
    field = {};
    if (text.empty() || text == "nil")
        return true;
    if constexpr (PackedList<Field>) {
        for (const std::string_view part : split(text, ','))
            if (!unpack(part, field.emplace_back()))
                return false;
        return true;
    } else if constexpr (PackedPair<Field>) {
        const std::size_t colon = text.find(':');
        return unpack(text.substr(0, colon), field.first) &&
               (colon == text.npos || unpack(text.substr(colon + 1), field.second));
    } else if constexpr (std::is_same_v<Field, std::string>) {
        field = text;
        return true;
    } else if constexpr (std::is_floating_point_v<Field>) {
        const auto number = parseNumber(text);
        field = number.value_or(0);
        return number.has_value();
    } else { // whole numbers, enumerators, ids and seconds
        const auto number = parseInt(text);
        field = static_cast<Field>(number.value_or(0));
        return number.has_value();
    }
}

struct TableFile
{
    std::string name;
    Json rows;
};

// A row goes by the text of its first column.
[[nodiscard]] std::string nameOfRow(const Json& row);
// Names the rows that an earlier one shares its id with. Slow: for when there are some.
void reportDoubles(const std::vector<TableFile>& files, ConfigProblems& problems);

class ConfigRow
{
public:
    ConfigRow(Json row, std::string_view file, const TableWords& words, ConfigProblems& problems)
        : row_(std::move(row)), file_(file), words_(words), problems_(problems)
    {}

    template<class Field>
    ConfigRow& operator()(std::string_view column, Field& field)
    {
        const Json value = find(column);
        if (!value.exists())
            report(column, "is missing");
        fill(column, value, field);
        return *this;
    }
    template<class Field>
    ConfigRow& optional(std::string_view column, Field& field)
    {
        fill(column, find(column), field);
        return *this;
    }
    // In the game's language: from its own column, such as `name_de`, if there is one and it isn't "nil",
    // else from the word list, which has a line for each piece of a list.
    ConfigRow& text(std::string_view column, std::string& field) { return translated(column, field, 0); }
    template<class Field>
    ConfigRow& text(std::string_view column, Field& field, char separator)
    {
        return translated(column, field, separator);
    }

    void report(std::string_view column, std::string what)
    {
        sound_ = false;
        problems_.push_back({std::string(file_), nameOfRow(row_), std::string(column), std::move(what)});
    }
    [[nodiscard]] bool sound() const { return sound_; }

private:
    template<class Field>
    ConfigRow& translated(std::string_view column, Field& field, char separator)
    {
        if (words_.english())
            return (*this)(column, field);
        const Json english = find(column);
        if (!english.exists())
            report(column, "is missing");
        const std::string ownColumn = concat(column, '_', words_.language());
        const Json own = find(ownColumn);
        if (own.isText() && own.textView() != "nil")
            fill(ownColumn, own, field);
        else if (!english.isText())
            fill(column, english, field);
        else if (!unpack(words_.translate(english.textView(), separator), field))
            report(column, concat("can't be ", english.dump()));
        return *this;
    }
    [[nodiscard]] Json find(std::string_view column) { return row_.next(column, place_); }
    template<class Field>
    void fill(std::string_view column, const Json& value, Field& field)
    {
        if (value.exists() && !take(value, field))
            report(column, concat("can't be ", value.dump()));
    }
    template<class Field>
    [[nodiscard]] static bool take(const Json& value, Field& field)
    {
        if (value.isText())
            return unpack(value.textView(), field);
        if constexpr (std::is_floating_point_v<Field>) {
            field = value.toNumber();
            return value.isNumber();
        } else if constexpr (PackedList<Field> || PackedPair<Field> || std::is_same_v<Field, std::string>) {
            return value.isNumber() && unpack(value.toText(), field);
        } else {
            const std::int64_t number = value.toInt();
            field = static_cast<Field>(number);
            return value.isBool() || (value.isNumber() && value.toNumber() == double(number));
        }
    }

    Json row_;
    std::string_view file_;
    const TableWords& words_;
    ConfigProblems& problems_;
    std::size_t place_ = 0; // behind the column that was read last
    bool sound_ = true;
};

template<class Row>
std::shared_ptr<const void> readTable(const std::vector<TableFile>& files, const TableWords& words,
                                      ConfigProblems& problems)
{
    std::vector<Row> rows;
    rows.reserve(files.front().rows.size());
    for (const TableFile& file : files)
        for (const Json& entry : file.rows) {
            ConfigRow in(entry, file.name, words, problems);
            rows.emplace_back().read(in);
            if (!in.sound())
                rows.pop_back();
        }
    const std::size_t sound = rows.size();
    auto table = std::make_shared<const ConfigTable<Row>>(std::move(rows));
    if (table->size() < sound)
        reportDoubles(files, problems);
    return table;
}

template<class Row>
Table<Row>::Table(std::string_view name) : TableKind(name, readTable<Row>)
{}
