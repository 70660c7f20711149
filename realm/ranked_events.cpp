// The events that rank lords and pay them by mail: in stages, for plunder, for land, for the town centre and
// against the invasion. Their lists are in activities/rankings.cpp.
#include "data/config/activity_stages.hpp"
#include "data/item_amounts.hpp"
#include "net/codes.hpp"
#include "realm/activities/calendar.hpp"
#include "realm/city/buildings.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/map/cells.hpp"
#include "realm/neighbours.hpp"

namespace realm {
namespace {

using namespace calendar;

constexpr ActivityId THE_DAY{112}; // its prizes are those of a day of the election, or of the race for land
constexpr MailTemplateId MAIL_OF_A_DAY{3201};

// --- Prizes ---

std::vector<JsonWriter> bandsOf(const Config& config, ActivityId id)
{
    // One entry for each band of ranks, from `min` to `max` inclusive, in the order of the prize
    // rows.
    std::vector<JsonWriter> bands;
    for (const ActivityPrizeRow* const prize : prizesOf(config, id))
        bands.push_back(JsonWriter()
                            .member("min", prize->first)
                            .member("max", prize->last)
                            .member("rangeRewards", asPairs(prize->items)));
    return bands;
}

// Answers in one of two shapes: `award` maps ranks to items for the two daily types, and `award2`
// lists bands for any other type.
void showPrizes(Player& player, const Json& content)
{
    constexpr int OF_A_STAGE = 11, OF_THE_ELECTION = 12;
    const std::int64_t type = content["type"].toInt();
    JsonWriter reply = JsonWriter().member("type", type);
    if (type == OF_A_STAGE || type == OF_THE_ELECTION) {
        JsonWriter award;
        // The key is the last rank of the band, so a prize for ranks 4 to 10 stands under "10".
        for (const ActivityPrizeRow* const prize :
             prizesOf(player.config(), type == OF_A_STAGE ? THE_DAY : ACTIVITY_ID_LINGZHUXUANJU))
            award.member(concat(prize->last), asPairs(prize->items));
        reply.member("award", award);
    } else {
        // The request names no event, and the two take turns.
        const bool plunder = runOf(player, ACTIVITY_LUEDUO_PLUNDER).isOpen();
        reply.member("award2",
                     bandsOf(player.config(), plunder ? ACTIVITY_LUEDUO_PLUNDER : ACTIVITY_ID_TIMELIMIT));
    }
    player.send(MsgCode::ACTIVITY_LIMIT_REWARDS, reply);
}

// --- Chests: clients name them by their points, and each stage has its own ---

std::int64_t entryOf(const Run& run, const ActivityStepRow& chest)
{
    // Keeps claims of different stages apart: the chest at place 3 is entry 3 in phase 0 and entry
    // 203 in phase 2. This holds as long as places stay below 100.
    constexpr std::int64_t CHESTS_OF_A_STAGE = 100;
    return run.phase * CHESTS_OF_A_STAGE + chest.place();
}

bool hasStages(const Run& run)
{
    // For these two each day has its own points and chests; other events count over their whole
    // run.
    return run.id == ACTIVITY_ID_TIMELIMIT || run.id == ACTIVITY_ID_LINGZHUXUANJU;
}

// A stage is a day.
std::int64_t pointsForChests(const Player& player, const Run& run)
{
    // Phases count from 0, so a run that begins on day 200 has day 202 as its phase 2, and only
    // the points of that day count.
    const std::int64_t stage = dayOf(run.begins) + run.phase;
    return pointsOf(player, run.id, hasStages(run) ? Days{stage, stage} : run.days());
}

// The points are passed in, so that callers reckon them once for a whole list of chests.
ClaimState stateOfChest(const Player& player, const Run& run, const ActivityStepRow& chest,
                        std::int64_t points)
{
    return claimState(points, chest.need, isClaimed(player, run, entryOf(run, chest)));
}

void describeChests(const Player& player, const Run& run, JsonWriter& detail)
{
    const std::int64_t points = pointsForChests(player, run);
    std::vector<JsonWriter> list;
    // `key` is the number of points needed, and it comes back as `defid` when the client opens the
    // chest.
    for (const ActivityStepRow* const chest : stepsOf(player.config(), run.id))
        list.push_back(JsonWriter()
                           .member("key", chest->need)
                           .member("status", statusOf(stateOfChest(player, run, *chest, points)))
                           .member("items", asPairs(chest->items)));
    describeRun(player, run, detail);
    detail.member("number", points).member("list", list);
}

Id<ActivityStageRow> stageOf(const Run& run)
{
    // Stage rows are numbered from 1 within their event: event 7 in phase 0 has stage 7001.
    return Id<ActivityStageRow>(run.id.number() * 1000 + run.phase + 1);
}

ItemAmounts openChest(Player& player, const Run& run, const Json& asked, JsonWriter& reply)
{
    // Chests of different days can need the same points. A request from a screen that still shows
    // another stage is refused here, or it could open today's chest instead.
    if (hasStages(run) && asked["typeid"].toInt() != stageOf(run).number())
        throw Refusal{"ACTIVITY_OVER"};
    for (const ActivityStepRow* const chest : stepsOf(player.config(), run.id))
        if (chest->need == asked["defid"].toInt() && pointsForChests(player, run) >= chest->need) {
            // The reply marks the chest as claimed, and `claimOnce` records it under the entry of
            // this stage.
            reply.member("stage", chest->need).member("status", statusOf(ClaimState::Claimed));
            return claimOnce(player, run, entryOf(run, *chest), chest->items);
        }
    // Reached both when no chest needs that many points and when the player has too few.
    throw Refusal{"ACTIVITY_TASK_NOT_FINISH"};
}

bool hasChestToOpen(const Player& player, const Run& run)
{
    const std::int64_t points = pointsForChests(player, run);
    return std::ranges::any_of(stepsOf(player.config(), run.id), [&](const ActivityStepRow* chest) {
        // Comparing points first spares the look-up of claims for chests that are out of reach.
        return points >= chest->need && stateOfChest(player, run, *chest, points) == ClaimState::Claimable;
    });
}

// Gathers what was earned but never opened, over all stages, and hands it to `mailUncollected` in
// one go.
void mailChestsLeft(Player& player, const Run& run)
{
    // Both ends count: days 200 to 206 make seven stages. An event without stages passes through
    // the loop once.
    const auto stages = hasStages(run) ? run.days().last - run.days().first + 1 : 1;
    ItemAmounts left;
    // Only the phase of this copy moves. It selects the day in `pointsForChests` and the entry in
    // `entryOf`, while the mail below still gets the run as it was.
    Run stage = run;
    for (stage.phase = 0; stage.phase < stages; ++stage.phase) {
        const std::int64_t points = pointsForChests(player, stage);
        for (const ActivityStepRow* const chest : stepsOf(player.config(), run.id))
            if (stateOfChest(player, stage, *chest, points) == ClaimState::Claimable)
                addTo(left, chest->items);
    }
    mailUncollected(player, run, left);
}

// --- Stages ---

template<std::int64_t EVENT>
std::int64_t scoreOfStages(const Player& player, Days days)
{
    // The deed that a stage names counts threefold on its day: 40 points become 120, while 40
    // points for another deed stay 40.
    constexpr std::int64_t FOR_THE_DEED_OF_THE_DAY = 3;
    // The score hook gets only the player and the days, so the event comes as a template argument.
    // It must have a row in the calendar.
    const CalendarRow& row = *player.config().all<CalendarRow>().find(ActivityId(EVENT));
    std::int64_t points = 0;
    // Goes day by day because each has its own stage, and stops at today because later days have
    // no deeds yet. A day without a stage row counts singly.
    for (std::int64_t day = days.first; day <= std::min(days.last, dayOf(player.now())); ++day) {
        const Run run = runOf(row, player.world().foundedAt(), day * 24h);
        const ActivityStageRow* const stage = player.config().find(stageOf(run));
        for (const CalendarRow::Scoring& scoring : row.points)
            points += pointsFor(player, scoring, {day, day}) *
                      (stage && stage->deed == scoring.deed ? FOR_THE_DEED_OF_THE_DAY : 1);
    }
    return points;
}

std::vector<Standing> standingsOfDay(World& world, ActivityId id, Days day)
{
    // Ranks by the points of these days alone, unlike `standingsOf(world, run)`, which takes the
    // run.
    return standingsOf(world, [&](const Player& lord) { return pointsOf(lord, id, day); });
}

void describeStage(const Player& player, const Run& run, JsonWriter& detail)
{
    World& world = player.world();
    describeChests(player, run, detail);
    // Clients count stages from 1. The end of a run is exclusive, so 1ms is taken off to land in
    // its last day. Seconds are rounded up, so 1.2s left shows as 2 and the countdown doesn't
    // reach 0 early.
    detail.member("smallId", stageOf(run))
        .member("stage", run.phase + 1)
        .member("allstage", run.dayAt(run.ends - 1ms))
        .member("nm", pointsOf(player, run))
        .member("singleRanking", rankIn(standingsOfDay(world, run.id, today(player)), player))
        .member("totalRanking", rankIn(standingsOf(world, run), player))
        .member("countDown", std::chrono::ceil<std::chrono::seconds>(run.phaseEnds - player.now()).count());
}

void describeElection(const Player& player, const Run& run, JsonWriter& detail)
{
    if (run.isOpen())
        return describeStage(player, run, detail);
    // While the election isn't open, only its state, the time left and the prize for first place
    // are told.
    detail.member("open", int(run.state))
        .member("countDown", run.secondsLeft(player.now()))
        .member("list", asPairs(prizeFor(player.config(), run.id, 1)));
}

// --- The town centres: each lord has his own seven days ---

std::int64_t levelOfCentre(const Player& player, Days)
{
    // The days don't matter: it is the level that the centre has now.
    return centreLevel(player);
}

void describeTownRace(const Player& player, const Run& run, JsonWriter& detail)
{
    describeChests(player, run, detail);
    detail.member("reward", bandsOf(player.config(), run.id));
}

// A prize for rank goes only to a lord who opened at least one chest in this run, while unopened
// chests that he earned are mailed in any case. The standings are reckoned only if a chest was
// opened.
void payTownRace(Player& player, const Run& run)
{
    const auto isOpened = [&](const ActivityStepRow* chest) {
        return isClaimed(player, run, entryOf(run, *chest));
    };
    if (std::ranges::any_of(stepsOf(player.config(), run.id), isOpened)) {
        const int rank = rankIn(standingsOf(player.world(), run), player);
        mailPrize(player, run.id, rank, prizeFor(player.config(), run.id, rank));
    }
    mailChestsLeft(player, run);
}

// --- Land ---

std::int64_t levelsOfLand(const Player& player, Days)
{
    // Counts what he holds at this moment, whatever the days: lands of levels 3, 3 and 5 give 11.
    // Land lost before the end brings nothing.
    std::int64_t levels = 0;
    for (const Tile tile : landsOf(player))
        levels += cellAt(player.world(), {tile}).land->landlv;
    return levels;
}

void describeLandRace(const Player& player, const Run& run, JsonWriter& detail)
{
    constexpr std::size_t RANKS_TOLD = 100;
    // The same standings serve the list and the rank, so a lord beyond the first 100 still learns
    // his place.
    const std::vector<Standing> standings = standingsOf(player.world(), run);
    std::vector<JsonWriter> list;
    for (const auto& [lord, points] : standings)
        if (list.size() < RANKS_TOLD)
            list.push_back(JsonWriter().member(
                "item", rankItem(nameOf(lord), levelOf(lord), powerOf(lord), landsOf(lord).size(), points)));
    describeRun(player, run, detail);
    detail.member("landNum", landsOf(player).size())
        .member("landIntegral", pointsOf(player, run))
        .member("rank", rankIn(standings, player))
        .member("rankMsg", JsonWriter().member("list", list))
        .member("dayReward", bandsOf(player.config(), THE_DAY))
        .member("weekReward", bandsOf(player.config(), run.id));
}

// --- The invasion ---

void describeInvasion(const Player& player, const Run& run, JsonWriter& detail)
{
    detail.member("open", int(run.state))
        .member("countDown", run.left(player.now()).count())
        .member("record", pointsOf(player, run))
        .member("rank", rankIn(standingsOf(player.world(), run), player))
        .member("rankReward", bandsOf(player.config(), run.id));
}

// --- The end of a day ---

void payDay(World& world, const Run& day)
{
    // Each event is paid only if it was open when the day began. The amounts come from THE_DAY,
    // but the mail names the event itself.
    for (const ActivityId id : {ACTIVITY_ID_LINGZHUXUANJU, ACTIVITY_ID_COVER}) {
        if (!runOf(world, id, day.begins).isOpen())
            continue;
        // Ranks follow the order of the standings, so lords with equal points still get different
        // ranks.
        int rank = 0;
        for (const Standing& standing : standingsOfDay(world, id, day.days())) {
            ++rank;
            mailPrize(standing.lord, id, rank, prizeFor(world.config(), THE_DAY, rank), MAIL_OF_A_DAY);
        }
    }
}

// What a neighbour of that size would have done on the map in a day.
std::string raidsOfADay(int level)
{
    // The count comes first, then the subject if there is one. Level 10 gives "did event 2 2; did
    // carriageCollect 15000".
    return concat("did event ", 1 + level % 3, " 2; did carriageCollect ", level * 1500);
}

// `ends` settles with one lord and `closes` with the whole world. The town race has no `closes`
// because its seven days differ from lord to lord. THE_DAY shows nothing to players and is here
// only for its payment.
const Feature feature({
    .name = "ranked events",
    .requests = {{MsgCode::ACTIVITY_LIMIT_REWARDS, showPrizes}},
    .hooks = {Activity{.id = ACTIVITY_ID_TIMELIMIT,
                       .describe = describeStage,
                       .claim = openChest,
                       .waits = hasChestToOpen,
                       .score = scoreOfStages<ACTIVITY_ID_TIMELIMIT.number()>,
                       .ends = mailChestsLeft,
                       .closes = payRace},
              Activity{.id = ACTIVITY_ID_LINGZHUXUANJU,
                       .describe = describeElection,
                       .claim = openChest,
                       .waits = hasChestToOpen,
                       .score = scoreOfStages<ACTIVITY_ID_LINGZHUXUANJU.number()>,
                       .ends = mailChestsLeft,
                       .closes = payRace},
              Activity{.id = ACTIVITY_LUEDUO_PLUNDER,
                       .describe = describeChests,
                       .claim = openChest,
                       .ends = mailChestsLeft,
                       .closes = payRace},
              Activity{.id = ACTIVITY_ID_CITYLEVEL,
                       .describe = describeTownRace,
                       .claim = openChest,
                       .score = levelOfCentre,
                       .ends = payTownRace},
              Activity{.id = ACTIVITY_ID_COVER,
                       .describe = describeLandRace,
                       .score = levelsOfLand,
                       .closes = payRace},
              Activity{.id = ACTIVITY_ID_INVADE, .describe = describeInvasion, .closes = payRace},
              Activity{.id = THE_DAY, .closes = payDay}, Lift{raidsOfADay}},
});

} // namespace
} // namespace realm
