// The game's tables: buildings, soldiers, items, prices. A family of rows has its header in data/config/, and
// an id finds its row:
//
//     #include "data/config/troops.hpp"
//     const SoldierRow& soldier = config[soldierId];        // an id without a row gives an empty one
//     for (const CountryRow& country : config.all<CountryRow>())
//
// The tables lie in res/config, one row a line. No list names them: data/config_row.hpp shows a new one.
#pragma once

#include "data/ids.hpp"

#include <algorithm>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class ConfigRow;
class SearchPath;
class TableWords;
struct TableFile;

// That of the texts in the tables. Their words in others stand in res/text.
inline constexpr std::string_view DEFAULT_LANGUAGE = "en";

// Rows in the order of their ids.
template<class Row>
class ConfigTable
{
public:
    ConfigTable() = default;
    // Of two rows with one id the later one holds.
    explicit ConfigTable(std::vector<Row> rows) : rows_(std::move(rows))
    {
        const auto before = [](const Row& a, const Row& b) { return a.id < b.id; };
        if (!std::is_sorted(rows_.begin(), rows_.end(), before)) // rows are heavy to move about
            std::stable_sort(rows_.begin(), rows_.end(), before);
        const auto last = std::unique(rows_.rbegin(), rows_.rend(),
                                      [](const Row& a, const Row& b) { return a.id == b.id; });
        rows_.erase(rows_.begin(), last.base());
    }

    [[nodiscard]] const Row* find(const auto& id) const
    {
        const auto row = std::lower_bound(rows_.begin(), rows_.end(), id,
                                          [](const Row& r, const auto& wanted) { return r.id < wanted; });
        return row != rows_.end() && row->id == id ? &*row : nullptr;
    }
    [[nodiscard]] auto begin() const { return rows_.begin(); }
    [[nodiscard]] auto end() const { return rows_.end(); }
    [[nodiscard]] std::size_t size() const { return rows_.size(); }

private:
    std::vector<Row> rows_;
};

// What is wrong in a table, for those who keep it. Without a row the whole file is meant.
struct ConfigProblem
{
    std::string file;
    std::string row;
    std::string column;
    std::string what;

    [[nodiscard]] std::string text() const;
};
using ConfigProblems = std::vector<ConfigProblem>;

// Another value for one column. A row goes by the text of its first column.
struct ConfigEdit
{
    std::string row;
    std::string column;
    std::string value;
};

// A kind of table, whatever its rows. Each is known to all from the program's start.
class TableKind
{
public:
    TableKind(const TableKind&) = delete;
    TableKind& operator=(const TableKind&) = delete;

    [[nodiscard]] static std::vector<const TableKind*> all(); // by name
    [[nodiscard]] static const TableKind* named(std::string_view name);

    [[nodiscard]] std::string_view name() const { return name_; }
    // "config/item.json", and what features add to it in the folder "config/item".
    [[nodiscard]] std::vector<std::string> filesIn(const SearchPath& files) const;

protected:
    using AnyTable = std::shared_ptr<const void>;
    using Reader = AnyTable (*)(const std::vector<TableFile>& files, const TableWords& words,
                                ConfigProblems& problems);
    TableKind(std::string_view name, Reader reader);

private:
    friend class Config;
    std::string_view name_;
    Reader read_;
    std::size_t slot_; // in every Config
};

// The kind of table that holds such rows: their member `TABLE`.
template<class Row>
class Table : public TableKind
{
public:
    explicit Table(std::string_view name); // in data/config_row.hpp
};

class Config
{
public:
    // Reads one table, with its texts in `language` where it has them. Rows that can't be read are left out.
    // False if one of its files can't be read: then the kind stays as it was, and one may try again. The log
    // tells all that is wrong; `problems` is for those who do something about it. With edits the table is as
    // if its files held them.
    bool load(const TableKind& kind, const SearchPath& files, std::string_view language,
              ConfigProblems* problems = nullptr, const std::vector<ConfigEdit>& edits = {});
    // Reads them all; false if one failed.
    bool loadAll(const SearchPath& files, std::string_view language, ConfigProblems* problems = nullptr);

    template<class Row>
    [[nodiscard]] const ConfigTable<Row>& all() const
    {
        static const ConfigTable<Row> EMPTY;
        const std::size_t slot = Row::TABLE.slot_;
        const void* table = slot < tables_.size() ? tables_[slot].get() : nullptr;
        return table ? *static_cast<const ConfigTable<Row>*>(table) : EMPTY;
    }
    // nullptr for an id without a row.
    template<class Row>
    [[nodiscard]] const Row* find(Id<Row> id) const
    {
        return all<Row>().find(id);
    }
    template<class Row>
    [[nodiscard]] const Row& operator[](Id<Row> id) const
    {
        static const Row EMPTY;
        const Row* row = find(id);
        return row ? *row : EMPTY;
    }

private:
    bool read(const TableKind& kind, const SearchPath& files, std::string_view language,
              const std::vector<ConfigEdit>& edits, ConfigProblems& problems);

    std::shared_ptr<const TableWords> words_; // of the language that was asked for last
    std::vector<TableKind::AnyTable> tables_;
    std::vector<TableKind::AnyTable> former_; // somebody may still hold a row
};
