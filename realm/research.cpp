// Research: one level at a time in each school. What is researched improves the lord for good.
#include "rules/research.hpp"

#include "data/item_amounts.hpp"
#include "net/codes.hpp"
#include "realm/city/prices.hpp"
#include "realm/city/work.hpp"
#include "realm/deeds.hpp"
#include "realm/properties.hpp"
#include "realm/setups.hpp"
#include "rules/work.hpp"

namespace realm {
namespace {

Researched researchedBy(const Player& player)
{
    Researched researched;
    for (const DbRow& row :
         player.db().query("SELECT tech, reached FROM research WHERE player = ?", player.id()))
        researched[int(row.integer(0))] = TechId(row.integer(1));
    return researched;
}

void keep(const Player& player, const TechRow& tech)
{
    player.db().run("INSERT OR REPLACE INTO research VALUES (?, ?, ?)", player.id(), tech.techid,
                    tech.id.number());
}

std::vector<Work> runningResearch(const Player& player)
{
    std::vector<Work> running = workOf(player);
    std::erase_if(running, [](const Work& work) { return work.kind != WorkKind::Research; });
    return running;
}

JsonWriter describe(const Player& player, const Work& work)
{
    return JsonWriter()
        .member("techDefId", work.subject)
        .member("index", work.plot)
        .member("countdown", work.left(player.now()).count())
        .member("time", work.whole.count());
}

void tellResearch(Player& player)
{
    std::vector<std::int64_t> old;
    for (const auto& [techid, reached] : researchedBy(player))
        old.push_back(reached.number());
    std::vector<JsonWriter> teching;
    for (const Work& work : runningResearch(player))
        teching.push_back(describe(player, work));
    player.send(MsgCode::CITY_TECH_INIT, JsonWriter().member("old", old).member("teching", teching));
}

void requireAllowed(const Player& player, const TechRow& tech, const Building& building)
{
    const Config& config = player.config();
    const TechTypeRow* const field = config.all<TechTypeRow>().find(tech.type);
    if (!field || field->type != schoolOf(building.row->type))
        throw Refusal{"BUILDING_NOT_MATCH"};
    for (const Work& work : runningResearch(player))
        if (schoolOf(buildingAt(player, work.plot).row->type) == field->type)
            throw Refusal{"BUILDING_TECH_UPLEVEL_ING"};
    const Researched researched = researchedBy(player);
    const int reached = levelOf(config, researched, tech.techid);
    if (tech.level <= reached)
        throw Refusal{"TECH_EXISTING"};
    if (tech.level > reached + 1 || !hasPrerequisites(config, researched, tech))
        throw Refusal{"TECH_UNLOCK"};
    if (!hasBuildingsFor(config, rowsOf(buildingsOf(player)), tech))
        throw Refusal{"BUILD_LEVEL_NOT_ENOUGH"};
}

// Where its scholars are: for a lord who has no such school yet, in the building itself.
Building scholarsOf(const Player& player, const Building& building)
{
    for (const Building& school : buildingsOf(player))
        if (school.row->type == schoolOf(building.row->type))
            return school;
    return building;
}

void study(Player& player, const Json& content)
{
    const Building building = buildingAt(player, PlotId(content["bid"].toInt()));
    const TechRow* const tech =
        findTech(player.config(), int(content["tid"].toInt()), int(content["lv"].toInt()), countryOf(player));
    if (!tech)
        throw Refusal{"TECH_UNLOCK"};
    requireAllowed(player, *tech, building);
    const Building school = scholarsOf(player, building);
    const Seconds time = getTechTime(*tech, *school.row, school.workers, propertiesOf(player));
    beginWork(player, {.plot = building.plot,
                       .kind = WorkKind::Research,
                       .subject = tech->id.number(),
                       .ends = player.now() + std::chrono::round<Millis>(time)});
    take(player, tech->item, Process::Spent);
    const bool atOnce = content["quick"].toBool();
    if (atOnce)
        payAtOnce(player, asItems(tech->cost),
                  getGemCost(player.config(), {WorkKind::Research, tech->cost, time}, stockOf(player)));
    else
        pay(player, tech->cost);
    player.send(MsgCode::CITY_TECH_UPLEVEL, describe(player, *workAt(player, building.plot)));
    if (atOnce)
        finishWork(player, building.plot);
}

void finish(Player& player, const Work& work)
{
    const TechRow& tech = player.config()[TechId(work.subject)];
    changeProperties(player, [&] { keep(player, tech); });
    did(player, "dailyTech", 1, tech.techid);
    player.send(MsgCode::CITY_TECH_FINISH, JsonWriter().member("defId", work.subject));
}

void callOff(Player& player, const Work& work)
{
    const TechRow& tech = player.config()[TechId(work.subject)];
    ItemAmounts price = asItems(tech.cost);
    addTo(price, tech.item);
    refundCalledOff(player, price);
}

void grantEffects(Player& player, Properties& properties)
{
    for (const auto& [techid, reached] : researchedBy(player))
        if (const TechRow* const tech = player.config().find(reached))
            properties[tech->exttype] += tech->ext;
}

std::int64_t powerOfResearch(const Player& player)
{
    std::int64_t power = 0;
    for (const auto& [techid, reached] : researchedBy(player))
        power += player.config()[reached].power;
    return power;
}

// "studyTech:TYPE|COUNTRY,ROW|…"
Progress measureRow(const Player& player, const Goal& goal)
{
    const TechRow* const tech = player.config().find(TechId(goal.numberFor(countryOf(player))));
    return tech ? Progress{levelOf(player.config(), researchedBy(player), tech->techid), tech->level}
                : Progress();
}

// "upTech:TYPE|COUNTRY,TECHNOLOGY|…|LEVEL"
Progress measureLevel(const Player& player, const Goal& goal)
{
    return {levelOf(player.config(), researchedBy(player), int(goal.numberFor(countryOf(player)))),
            goal.number(goal.parts.size() - 1, 1)};
}

void setLevel(Player& player, Words& words)
{
    const int techid = int(words.number());
    const TechRow* const tech = findTech(player.config(), techid, int(words.number()), countryOf(player));
    if (!tech)
        throw SetupMistake{"no technology has that number and level"};
    changeProperties(player, [&] { keep(player, *tech); });
    tellResearch(player);
}

void setAllLevels(Player& player, Words& words)
{
    const std::int64_t level = words.number();
    const CountryId country = countryOf(player);
    changeProperties(player, [&] {
        for (const TechRow& tech : player.config().all<TechRow>())
            if (tech.countryId == country && (tech.level == level || (tech.level < level && !tech.nextid)))
                keep(player, tech);
    });
    tellResearch(player);
}

const Feature researching({
    .name = "research",
    .tables = {"CREATE TABLE research (player INTEGER, tech INTEGER, reached INTEGER,"
               " PRIMARY KEY (player, tech)) WITHOUT ROWID"},
    .requests = {{MsgCode::CITY_TECH_UPLEVEL, study}},
    .hooks = {WorkRules{WorkKind::Research, finish, callOff},
              Measure{"studyTech", measureRow, {"TECH_UNLOCK"}},
              Measure{"upTech", measureLevel, {"TECH_UNLOCK"}},
              Setup{"tech", "TECHNOLOGY LEVEL", "sets the level of a technology", setLevel},
              Setup{"techs", "LEVEL", "sets all technologies to that level, or their last", setAllLevels}},
    .tell = tellResearch,
    .grant = grantEffects,
    .power = powerOfResearch,
});

} // namespace
} // namespace realm
