#include "data/config.hpp"

#include "data/config/buildings.hpp"
#include "data/config/constants.hpp"
#include "data/config/heroes.hpp"
#include "data/config/items.hpp"
#include "data/config/lord.hpp"
#include "data/config/notices.hpp"
#include "data/config/research.hpp"
#include "data/config/tasks.hpp"
#include "data/config/troops.hpp"
#include "data/config_row.hpp"
#include "engine/base/log.hpp"
#include "engine/io/files.hpp"

namespace {

using AnyTable = std::shared_ptr<const void>;

template<class Row>
AnyTable readRows(const Json& list, std::string_view language, ConfigProblems& problems)
{
    std::vector<Row> rows;
    rows.reserve(list.size());
    for (const Json& entry : list) {
        ConfigRow in(entry, language, problems);
        rows.emplace_back().read(in);
        if (!in.sound())
            rows.pop_back();
    }
    return std::make_shared<const ConfigTable<Row>>(std::move(rows));
}

struct Kind
{
    CfgType type;
    std::string_view file;
    AnyTable (*read)(const Json& list, std::string_view language, ConfigProblems& problems);
};

template<class Row>
constexpr Kind kind(std::string_view file)
{
    return {Row::KIND, file, readRows<Row>};
}

constexpr Kind KINDS[] = {
    kind<ItemRow>("item.json"),
    kind<LevelRow>("level.json"),
    kind<CountryRow>("country.json"),
    kind<BuildingRow>("building.json"),
    kind<BuildingShopRow>("buildingShop.json"),
    kind<CityResourceRow>("cityResource.json"),
    kind<TechRow>("tech.json"),
    kind<SoldierRow>("soldier.json"),
    kind<TaskRow>("task.json"),
    kind<BuildingTitleRow>("buildingTitle.json"),
    kind<ConstRow>("const.json"),
    kind<LordInfoRow>("lordInfo.json"),
    kind<BuildingTipRow>("buildingTip.json"),
    kind<SysNoticeRow>("sysNotice.json"),
    kind<GuideTextRow>("guideText.json"),
    kind<BuildingQueueRow>("buildingQueue.json"),
    kind<ButtonRow>("button.json"),
    kind<LanguageRow>("language.json"),
    kind<PushRow>("push.json"),
    kind<PushSwitchRow>("pushSwitch.json"),
    kind<TechTypeRow>("techType.json"),
    kind<HeroRow>("servant.json"),
    kind<HeroLevelRow>("servantExp.json"),
    kind<HeroStageRow>("servantStage.json"),
    kind<HeroSkillRow>("heroSkill.json"),
};

// The rows with their edits, which come off the list.
Json edited(const Json& list, std::vector<ConfigEdit>& edits)
{
    std::vector<JsonWriter> rows;
    for (const Json row : list) {
        auto columns = row.members();
        const std::string id = columns.empty() ? "" : columns.front().second.toText();
        JsonWriter& copy = rows.emplace_back();
        const auto own = std::stable_partition(edits.begin(), edits.end(),
                                               [&](const ConfigEdit& edit) { return edit.row != id; });
        for (auto edit = own; edit != edits.end(); ++edit) {
            std::erase_if(columns, [&](const auto& column) { return column.first == edit->column; });
            copy.member(edit->column, edit->value);
        }
        for (const auto& [name, value] : columns)
            copy.member(name, value);
        edits.erase(own, edits.end());
    }
    return (*Json::parse(JsonWriter().member("rows", rows).text()))["rows"];
}

const Kind& kindOf(CfgType type)
{
    return *std::find_if(std::begin(KINDS), std::end(KINDS),
                         [type](const Kind& k) { return k.type == type; });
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

std::vector<CfgType> Config::kinds()
{
    std::vector<CfgType> types;
    for (const Kind& entry : KINDS)
        types.push_back(entry.type);
    return types;
}

std::string_view Config::fileOf(CfgType type)
{
    return kindOf(type).file;
}

bool Config::load(CfgType type, const SearchPath& files, std::string_view language, ConfigProblems* problems,
                  const std::vector<ConfigEdit>& edits)
{
    ConfigProblems found;
    const bool loaded = read(type, files, language, edits, found);
    for (const ConfigProblem& problem : found)
        logWarning(problem.text());
    if (problems)
        problems->insert(problems->end(), found.begin(), found.end());
    return loaded;
}

bool Config::read(CfgType type, const SearchPath& files, std::string_view language,
                  const std::vector<ConfigEdit>& edits, ConfigProblems& problems)
{
    const Kind& entry = kindOf(type);
    const std::string file = concat("config/", entry.file);
    std::string what;
    const std::optional<std::string> text = files.read(file, &what);
    std::optional<Json> list = text ? Json::parse(*text, &what) : std::nullopt;
    if (!list || !list->isArray()) {
        problems.push_back({file, "", "", list ? "is no list of rows" : what});
        return false;
    }
    if (!edits.empty()) {
        std::vector<ConfigEdit> left = edits;
        list = edited(*list, left);
        for (const ConfigEdit& edit : left)
            problems.push_back({"", edit.row, edit.column, "is to be edited, but there is no such row"});
    }
    AnyTable& table = tables_[std::size_t(type)];
    if (table)
        former_.push_back(table);
    table = entry.read(*list, language == DEFAULT_LANGUAGE ? "" : language, problems);
    for (ConfigProblem& problem : problems)
        problem.file = file;
    return true;
}

bool Config::loadAll(const SearchPath& files, std::string_view language, ConfigProblems* problems)
{
    bool all = true;
    for (const Kind& entry : KINDS)
        all = load(entry.type, files, language, problems) && all;
    return all;
}
