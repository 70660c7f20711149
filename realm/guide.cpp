#include "realm/guide.hpp"

#include "net/codes.hpp"
#include "realm/army/army.hpp"
#include "realm/city/harvest.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/setups.hpp"
#include "rules/guide.hpp"

#include <algorithm>

namespace realm {
namespace {

constexpr double FIRST_HARVEST = 200;
constexpr std::int64_t VOLUNTEERS = 60; // enough for a field of level 1
constexpr std::int64_t WOUNDED = 20;
constexpr std::int64_t FIRST_LOAD = 5000; // of food, as a new market's caravan carries it
constexpr ItemId HOURGLASS{1112};
constexpr std::string_view TAUGHT = "guideChain"; // a deed, by the chain's base

// Nothing for a lord who has ended or skipped the tutorial, or never had it.
std::optional<int> stepOf(const Player& player)
{
    DbRows rows = player.db().query("SELECT step FROM guide WHERE player = ?", player.id());
    return rows.first() ? std::optional(int(rows.first()->integer(0))) : std::nullopt;
}

bool awaitsChain(const Player& player, int base)
{
    return stepOf(player) && tally(player, TAUGHT, base) == 0;
}

void describeGuide(Player& player, JsonWriter& record)
{
    const std::optional<int> step = stepOf(player);
    record.member("guideIndex", step.value_or(guide_End)).member("skipGuideMark", int(step.has_value()));
}

// Of no other chain does anybody ask whether it has ended.
void countChain(const Player& player, int base)
{
    if (std::ranges::count(TASK_GUIDES, base, &TaskGuide::base) > 0)
        did(player, TAUGHT, 1, base);
}

// Most chains save no step but their end: which one has ended is known from the last step that was shown.
void saveStep(Player& player, const Json& content)
{
    const std::int64_t step = content["guideIndex"].toInt();
    if (step == guide_End)
        for (const DbRow& row : player.db().query("SELECT shown FROM guide WHERE player = ?", player.id()))
            countChain(player, chainOf(int(row.integer(0))));
    player.db().run("UPDATE guide SET step = ? WHERE player = ?", step, player.id());
}

void noteStep(Player& player, const Json& content)
{
    player.db().run("UPDATE guide SET shown = ? WHERE player = ?", content["id"].toInt(), player.id());
}

void switchOff(Player& player, const Json&)
{
    player.db().run("DELETE FROM guide WHERE player = ?", player.id());
    player.changed();
}

// Nothing of the story reaches the realm. Who skips the tutorial is spared it.
Progress measureStory(const Player& player, const Goal&)
{
    return {.value = awaitsChain(player, guideBattleStory) ? 0 : 1};
}

void setUpTutorial(Player& player, Words& words)
{
    const std::int64_t step = words.numberOr(guideBeginning);
    player.db().run("INSERT OR REPLACE INTO guide VALUES (?, ?, ?)", player.id(), step, step);
}

void fillMill(const Player& player)
{
    for (const Building& building : buildingsOf(player))
        if (building.row->type == BUILDING_TYPE_FOOD)
            return addHarvest(player, building, FIRST_HARVEST);
}

void addWounded(const Player& player)
{
    const std::int64_t count = std::min(WOUNDED, army::beds(player)) - sumOf(army::inHospital(player));
    if (count <= 0)
        return;
    const SoldierCounts hurt{{firstSoldierOf(player.config(), countryOf(player)), count}};
    army::enlist(player, hurt);
    army::wound(player, army::Place::Home, hurt);
}

const Feature guide({
    .name = "guide",
    .tables = {"CREATE TABLE guide (player INTEGER PRIMARY KEY, step INTEGER, shown INTEGER)"},
    .requests = {{MsgCode::UPLOAD_GUIDE_INDEX, saveStep},
                 {MsgCode::GUIDE_STEP_RECORD, noteStep},
                 {MsgCode::MSG_SKIP_GUIDE, switchOff}},
    .hooks = {Measure{"story", measureStory},
              Setup{"tutorial", "[STEP]", "the tutorial runs from the next sign-in on", setUpTutorial}},
    .describe = describeGuide,
});

} // namespace

bool awaitsLesson(const Player& player, TaskId task)
{
    const auto lesson = std::ranges::find(TASK_GUIDES, task, &TaskGuide::task);
    return lesson != std::end(TASK_GUIDES) && awaitsChain(player, lesson->base);
}

void prepareLesson(const Player& player, TaskId task)
{
    if (task == HARVEST_TASK)
        fillMill(player);
    else if (task == guideConquest_TaskID)
        army::enlist(player, {{firstSoldierOf(player.config(), countryOf(player)), VOLUNTEERS}});
    else if (task == guideTreat_TaskID)
        addWounded(player);
    else if (task == guideUnionCityTrade_TaskID)
        give(player, {{FOOD_GET, FIRST_LOAD}}, Process::Reward);
    else if (task == guideCenterLevelUp_TaskID)
        give(player, {{HOURGLASS, 1}}, Process::Reward);
}

} // namespace realm
