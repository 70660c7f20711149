#include "game/hot_fixes.hpp"

#include "data/config_row.hpp"
#include "data/profile.hpp"
#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "engine/io/files.hpp"
#include "engine/io/native_bridge.hpp"
#include "engine/io/script.hpp"
#include "engine/io/signature.hpp"
#include "kit/build.hpp"
#include "model/session.hpp"

#include <algorithm>
#include <map>

namespace {

constexpr std::string_view SECTION_MARK = "--@-----------------------------@";
constexpr keys::Number NEWEST{.key = "newestHotFix", .flush = true};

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

// "-- EDITION VERSION NUMBER": whether they are this build's, and none older than those it has had.
bool areForThisBuild(std::string_view firstLine)
{
    Device& device = session().device;
    const std::string updatedTo = device.settings.get(keys::userDefaultVersion);
    const std::vector<std::string_view> words = split(trim(firstLine), ' ');
    const std::int64_t number = words.size() == 4 ? parseInt(words[3]).value_or(-1) : -1;
    if (number < device.settings.get(NEWEST) || words[1] != editionOf(device.profile, device.bridge) ||
        words[2] != (updatedTo.empty() ? device.bridge.getAppPackageBaseVersion() : updatedTo))
        return false;
    device.settings.set(NEWEST, number);
    return true;
}

} // namespace

void setHotFixes(std::string_view downloaded)
{
    const auto body = signedPart(downloaded, session().device.profile.hotFixKey);
    if (!body) {
        if (!trim(downloaded).empty())
            logWarning("the hot fixes are not signed by this build's key, and are left out");
        return;
    }
    const std::size_t lineEnd = body->find('\n');
    if (lineEnd == body->npos || !areForThisBuild(body->substr(0, lineEnd)))
        return logWarning("the hot fixes are for another build, or older than the last ones");
    auto& sections = session().part<HotFixes>().sections;
    std::string_view left = body->substr(lineEnd + 1);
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
