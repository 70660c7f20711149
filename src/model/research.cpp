#include "model/research.hpp"

#include "data/player/army.hpp"
#include "engine/base/find.hpp"
#include "model/city.hpp"
#include "model/plots.hpp"
#include "net/codes.hpp"
#include "rules/work.hpp"

namespace {

constexpr int FIRST_OPENED_BY_BUILDING = 5000; // technologies of ships and flags

ResearchPart& researchOf(Session& session)
{
    return session.user.get<ResearchPart>();
}

void storeLevel(Session& session, TechId id)
{
    if (const TechRow* const tech = session.config.find(id))
        researchOf(session).researched[tech->techid] = id;
}

// Whoever researches a level has the one below it and no higher one, whatever else a server lists as reached.
void storeLevelBelow(Session& session, const TechRow& running)
{
    researchOf(session).researched.erase(running.techid);
    if (const TechRow* const below =
            findTech(session.config, running.techid, running.level - 1, running.countryId))
        storeLevel(session, below->id);
}

void storeTeching(Session& session, const Json& record)
{
    const PlotId plot(record["index"].toInt());
    const TechId level(record["techDefId"].toInt());
    storeLevelBelow(session, session.config[level]);
    // Not every server says how long the whole takes.
    const Millis whole = record.has("time") ? readTime(record["time"]) : session.config[level].time1;
    researchOf(session).teching[plot] = {
        .defid = level,
        .index = plot,
        .end = EndTime(session.device.clock, readTime(record["countdown"]), whole)};
}

void initTech(Session& session, const Content& c)
{
    researchOf(session) = {};
    for (const Json id : c["old"])
        storeLevel(session, TechId(id.toInt()));
    for (const Json record : c["teching"])
        storeTeching(session, record);
}

void upLevelTechFinish(Session& session, const Content& c)
{
    const TechId id(c["defId"].toInt());
    std::erase_if(researchOf(session).teching,
                  [id](const auto& running) { return running.second.defid == id; });
    storeLevel(session, id);
}

void stopTeching(Session& session, const Content& c)
{
    researchOf(session).teching.erase(PlotId(c["bid"].toInt()));
}

const Handles researchMessages({
    {MsgCode::CITY_TECH_INIT, initTech},
    {MsgCode::CITY_TECH_UPLEVEL, [](Session& s, const Content& c) { storeTeching(s, c); }},
    {MsgCode::CITY_TECH_FINISH, upLevelTechFinish},
    {MsgCode::CITY_BUILDING_CANCEL, stopTeching},
});

EndTime* endOfResearch(Session& session, PlotId plot)
{
    auto* const running = findIn(researchOf(session).teching, plot);
    return running ? &running->end : nullptr;
}

std::optional<BuildingWork> researchAt(Session& session, PlotId plot)
{
    const EndTime* const end = endOfResearch(session, plot);
    if (!end)
        return std::nullopt;
    return BuildingWork{
        .state = BuildingState::BUILDINGSTATE_WORK_STUDY, .end = *end, .kind = WorkKind::Research};
}

const FindsWork researchWork(researchAt, endOfResearch);

bool isUnlocked(const TechRow& first)
{
    if (first.needtekId.empty() && first.techid >= FIRST_OPENED_BY_BUILDING)
        return hasBuildingsFor(session().config, standingBuildings(), first);
    return hasPrerequisites(session().config, lordsResearch().researched, first);
}

} // namespace

const ResearchPart& lordsResearch()
{
    return researchOf(session());
}

TechData techDataOf(const TechRow& firstLevel)
{
    const Config& config = session().config;
    TechData tech{.first = &firstLevel, .next = &firstLevel};
    const Researched& researched = lordsResearch().researched;
    if (const auto* const reached = findIn(researched, firstLevel.techid)) {
        tech.reached = &config[*reached];
        tech.next = config.find(tech.reached->nextid);
    }
    for (const auto& [plot, running] : lordsResearch().teching)
        if (config[running.defid].techid == firstLevel.techid)
            tech.teching = running;
    if (tech.teching)
        tech.lockStatus = TechStatus::TECH_TECHING;
    else if (tech.reached)
        tech.lockStatus = TechStatus::TECH_USED;
    else if (isUnlocked(firstLevel))
        tech.lockStatus = TechStatus::TECH_UNLOCKED;
    return tech;
}

std::vector<TechData> getTechTypeDatas(int field)
{
    std::vector<TechData> tree;
    for (const TechRow& row : session().config.all<TechRow>())
        if (row.type == field && row.level == 1 && row.countryId == session().user.lord.countryId)
            tree.push_back(techDataOf(row));
    return tree;
}

const Teching* techingIn(std::string_view buildingType)
{
    for (const auto& [plot, running] : lordsResearch().teching)
        if (const BuildingRow* const building = buildingAt(plot);
            building && schoolOf(building->type) == schoolOf(buildingType))
            return &running;
    return nullptr;
}

PlotId schoolFor(PlotId plot)
{
    const BuildingRow* const building = buildingAt(plot);
    const PlotId school = building ? plotOf(schoolOf(building->type)) : PlotId();
    return school ? school : plot;
}

Seconds getTechUpgradeTime(const TechRow& tech, PlotId plot)
{
    const PlotId school = schoolFor(plot);
    const BuildingRow* const building = buildingAt(school);
    return building ? getTechTime(tech, *building, workersAt(school).count, session().user.lord.propertyValue)
                    : Seconds(tech.time1);
}
