#include "game/hot_fixes.hpp"

#include "data/config_row.hpp"
#include "data/profile.hpp"
#include "data/texts.hpp"
#include "engine/io/files.hpp"
#include "engine/io/script.hpp"
#include "engine/io/signature.hpp"
#include "model/session.hpp"

#include <algorithm>
#include <map>

namespace {

constexpr std::string_view SECTION_MARK = "--@-----------------------------@";

struct HotFixes
{
    std::map<HotFixSection, std::string> sections; // those that have not run yet
    std::map<const TableKind*, std::vector<ConfigEdit>> edits;
};

// Runs one section, and keeps what it wants to change until it has ended well.
class Section
{
public:
    explicit Section(HotFixes& fixes) : fixes_(fixes), edits_(fixes.edits) {}

    void run(const std::string& script)
    {
        const auto bind = [this](auto function) {
            return [this, function](const auto& arguments) { return (this->*function)(arguments); };
        };
        std::string problem;
        if (!runScript(script,
                       {{"set", bind(&Section::set)},
                        {"get", bind(&Section::get)},
                        {"text", bind(&Section::text)},
                        {"print", bind(&Section::print)}},
                       &problem))
            return logError("a hot fix changes nothing: ", problem);
        Config config = session().config;
        if (!loadEdited(config))
            return logError("a hot fix changes nothing: its tables can't be read");
        session().config = config;
        fixes_.edits = edits_;
        addTexts(texts_);
    }

private:
    using Arguments = std::vector<std::string_view>;
    using Result = std::optional<std::string>;

    static void require(bool right, const char* usage)
    {
        if (!right)
            throw std::invalid_argument(usage);
    }

    static const TableKind* kindOf(std::string_view table)
    {
        const TableKind* kind = TableKind::named(table);
        require(kind != nullptr, "there is no such table");
        return kind;
    }

    Result set(const Arguments& a)
    {
        require(a.size() == 4, "set(table, row, column, value)");
        const TableKind* kind = kindOf(a[0]);
        edits_[kind].push_back({std::string(a[1]), std::string(a[2]), std::string(a[3])});
        changed_.insert(kind);
        return {};
    }

    Result get(const Arguments& a)
    {
        require(a.size() == 3, "get(table, row, column)");
        const TableKind* kind = kindOf(a[0]);
        const auto& edits = edits_[kind];
        const auto edit = std::find_if(edits.rbegin(), edits.rend(), [&](const ConfigEdit& made) {
            return made.row == a[1] && made.column == a[2];
        });
        return edit != edits.rend() ? edit->value : valueInFile(kind, a[1], a[2]);
    }

    Result valueInFile(const TableKind* kind, std::string_view row, std::string_view column)
    {
        for (const std::string& file : kind->filesIn(resources())) {
            Json& rows = files_[file];
            if (!rows.exists())
                rows = Json::parse(resources().read(file).value_or("")).value_or(Json());
            for (const Json found : rows)
                if (nameOfRow(found) == row)
                    return found.has(column) ? Result(found[column].toText()) : std::nullopt;
        }
        return {};
    }

    Result text(const Arguments& a)
    {
        require(a.size() == 2, "text(key, text)");
        texts_ += concat(a[0], " = ");
        for (const char letter : a[1])
            texts_ += letter == '\n' ? "\\n" : std::string(1, letter);
        texts_ += '\n';
        return {};
    }

    Result print(const Arguments& a)
    {
        std::string line;
        for (const std::string_view part : a)
            line += concat(part, ' ');
        logInfo(line);
        return {};
    }

    bool loadEdited(Config& config)
    {
        ConfigProblems problems;
        for (const TableKind* kind : changed_)
            config.load(*kind, resources(), texts().language(), &problems, edits_[kind]);
        return problems.empty();
    }

    HotFixes& fixes_;
    std::map<const TableKind*, std::vector<ConfigEdit>> edits_; // with those of earlier sections
    std::set<const TableKind*> changed_;
    std::map<std::string, Json> files_;
    std::string texts_;
};

} // namespace

void setHotFixes(std::string_view downloaded)
{
    const auto body = signedPart(downloaded, session().device.profile.hotFixKey);
    if (!body) {
        if (!trim(downloaded).empty())
            logWarning("the hot fixes are not signed by this build's key, and are left out");
        return;
    }
    auto& sections = session().part<HotFixes>().sections;
    std::string_view left = *body;
    for (int number = 0; number <= int(HotFixSection::DUMMY); ++number) {
        const std::size_t end = std::min(left.find(SECTION_MARK), left.size());
        if (end == 0)
            return;
        sections[HotFixSection(number)] = left.substr(0, end);
        left.remove_prefix(std::min(end + SECTION_MARK.size(), left.size()));
    }
}

void excuteHotFix(HotFixSection section)
{
    auto& fixes = session().part<HotFixes>();
    if (const auto held = fixes.sections.extract(section); held && !trim(held.mapped()).empty())
        Section(fixes).run(held.mapped());
}
