/*
 * Loads the JSON tables below config/ and keeps each in a slot of a Config. The kinds enter
 * themselves in one shared registry as they are constructed, and their place in it is their slot.
 * To load a kind, its files are read in order, edits are applied to the raw rows, and the kind's
 * own reader turns them into a table. The old table is replaced only after every file could be
 * read. Problems are gathered on the way and logged at the end.
 */
#include "data/config.hpp"

#include "data/config_row.hpp"
#include "engine/base/log.hpp"
#include "engine/io/files.hpp"

#include <map>

namespace {

// The list is made on first use, because kinds are static objects in several source files, whose
// order of construction isn't fixed.
std::vector<const TableKind*>& registeredKinds()
{
    static std::vector<const TableKind*> kinds;
    return kinds;
}

// The rows with their edits, which come off the list.
Json edited(const Json& list, std::vector<ConfigEdit>& edits)
{
    std::vector<JsonWriter> rows;
    for (const Json row : list) {
        auto columns = row.members();
        const std::string id = nameOfRow(row);
        JsonWriter& copy = rows.emplace_back();
        // The edits for this row move to the back, in their order, so that they can be applied and
        // then cut off. What remains at the end matched no row, and read() reports it.
        const auto own = std::stable_partition(edits.begin(), edits.end(),
                                               [&](const ConfigEdit& edit) { return edit.row != id; });
        for (auto edit = own; edit != edits.end(); ++edit) {
            // The old value goes first, so the column isn't written twice. An edit may also name a
            // column that the row lacks, which adds it.
            std::erase_if(columns, [&](const auto& column) { return column.first == edit->column; });
            copy.member(edit->column, edit->value);
        }
        for (const auto& [name, value] : columns)
            copy.member(name, value);
        edits.erase(own, edits.end());
    }
    return (*Json::parse(JsonWriter().member("rows", rows).text()))["rows"];
}

// The reason comes from whichever step failed, reading or parsing. A file that parses but holds no
// array gets a text of its own.
std::optional<Json> readRows(const SearchPath& files, const std::string& file, ConfigProblems& problems)
{
    std::string what;
    const std::optional<std::string> text = files.read(file, &what);
    std::optional<Json> list = text ? Json::parse(*text, &what) : std::nullopt;
    if (list && list->isArray())
        return list;
    problems.push_back({file, "", "", list ? "is no list of rows" : what});
    return std::nullopt;
}

} // namespace

std::string ConfigProblem::text() const
{
    std::string where = file;
    if (!row.empty())
        where += concat(", row ", row);
    if (!column.empty())
        where += concat(", column ", column);
    return concat(where, ": ", what);
}

std::string nameOfRow(const Json& row)
{
    const auto columns = row.members();
    return columns.empty() ? "without columns" : columns.front().second.toText();
}

void reportDoubles(const std::vector<TableFile>& files, ConfigProblems& problems)
{
    const std::size_t before = problems.size();
    std::map<std::string, std::string_view> fileOfRow;
    // The first file with an id stays in the map, so a third row with it is reported against the
    // first as well.
    for (const TableFile& file : files)
        for (const Json row : file.rows)
            if (const auto [first, fresh] = fileOfRow.emplace(nameOfRow(row), file.name); !fresh)
                problems.push_back(
                    {file.name, first->first, "", concat("stands in ", first->second, " already")});
    // Nothing new was found by the first column, so the clash must lie elsewhere. This relies on
    // being called only when an id is known to be double, and with at least one file.
    if (problems.size() == before)
        problems.push_back({files.front().name, "", "", "has an id twice, which isn't the first column"});
}

// The slot is the registry's size before this kind is added, so the first one gets 0.
TableKind::TableKind(std::string_view name, Reader reader)
    : name_(name), read_(reader), slot_(registeredKinds().size())
{
    registeredKinds().push_back(this);
}

std::vector<const TableKind*> TableKind::all()
{
    // Sorts a copy, which leaves the registry in the order of the slots.
    std::vector<const TableKind*> kinds = registeredKinds();
    std::ranges::sort(kinds, {}, &TableKind::name);
    return kinds;
}

const TableKind* TableKind::named(std::string_view name)
{
    const auto kind = std::ranges::find(registeredKinds(), name, &TableKind::name);
    return kind != registeredKinds().end() ? *kind : nullptr;
}

std::vector<std::string> TableKind::filesIn(const SearchPath& files) const
{
    std::vector<std::string> names = files.listBelow(concat("config/", name_), ".json");
    std::string main = concat("config/", name_, ".json");
    // The main file goes in front, so rows from the folder come later and win over its rows with
    // the same id. It is also named when nothing was found, so that loading fails with its name.
    if (names.empty() || files.find(main))
        names.insert(names.begin(), std::move(main));
    return names;
}

bool Config::load(const TableKind& kind, const SearchPath& files, std::string_view language,
                  ConfigProblems* problems, const std::vector<ConfigEdit>& edits)
{
    ConfigProblems found;
    const bool loaded = read(kind, files, language, edits, found);
    for (const ConfigProblem& problem : found)
        logWarning(problem.text());
    if (problems)
        problems->insert(problems->end(), found.begin(), found.end());
    return loaded;
}

bool Config::read(const TableKind& kind, const SearchPath& files, std::string_view language,
                  const std::vector<ConfigEdit>& edits, ConfigProblems& problems)
{
    std::vector<TableFile> found;
    std::vector<ConfigEdit> left = edits;
    for (const std::string& file : kind.filesIn(files)) {
        const std::optional<Json> rows = readRows(files, file, problems);
        if (!rows)
            return false;
        found.push_back({file, left.empty() ? *rows : edited(*rows, left)});
    }
    // Such edits are reported but don't make the load fail.
    for (const ConfigEdit& edit : left)
        problems.push_back(
            {found.front().name, edit.row, edit.column, "is to be edited, but there is no such row"});

    if (!words_ || words_->language() != language)
        words_ = TableWords::load(language, files);
    // Kinds may have been added since the last load, and the slot has to exist before it is used.
    tables_.resize(registeredKinds().size());
    TableKind::AnyTable& table = tables_[kind.slot_];
    // The replaced table is kept alive, because find() and operator[] hand out pointers and
    // references into it.
    if (table)
        former_.push_back(table);
    table = kind.read_(found, *words_, problems);
    return true;
}

bool Config::loadAll(const SearchPath& files, std::string_view language, ConfigProblems* problems)
{
    bool all = true;
    for (const TableKind* kind : TableKind::all())
        all = load(*kind, files, language, problems) && all;
    return all;
}
