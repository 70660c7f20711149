// The activities' lists in the window of ranks.
#include "realm/activities/calendar.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/city/buildings.hpp"
#include "realm/lord.hpp"

namespace realm::calendar {
namespace {

std::vector<RankItem> itemsOf(const std::vector<Standing>& standings)
{
    std::vector<RankItem> items;
    for (const auto& [lord, points] : standings)
        items.push_back(rankItem(lord.id(), points, nameOf(lord), levelOf(lord),
                                 alliance::of(lord).value_or(Alliance()).name));
    return items;
}

// The last that has begun.
Run latestRun(const Player& player, ActivityId id)
{
    const Run run = runOf(player, id);
    return run.begins > player.now() && run.number > 0 ? runNumbered(player, id, run.number - 1) : run;
}

// The three events with chests and ranks share their lists, and take turns.
Run stagedRun(const Player& player)
{
    Run latest;
    for (const ActivityId id : {ACTIVITY_ID_LINGZHUXUANJU, ACTIVITY_ID_TIMELIMIT, ACTIVITY_LUEDUO_PLUNDER})
        if (const Run run = latestRun(player, id); run.begins <= player.now() && run.begins > latest.begins)
            latest = run;
    return latest;
}

std::vector<RankItem> rankInvasion(const Player& asker)
{
    return itemsOf(standingsOf(asker.world(), latestRun(asker, ACTIVITY_ID_INVADE)));
}

// A stage is a day.
std::vector<RankItem> rankStage(const Player& asker)
{
    const Run run = stagedRun(asker);
    const std::int64_t day = std::min(dayOf(asker.now()), run.days().last);
    return itemsOf(standingsOf(asker.world(), [&](const Player& lord) {
        return pointsOf(lord, run.id, {day, day});
    }));
}

std::vector<RankItem> rankAllStages(const Player& asker)
{
    return itemsOf(standingsOf(asker.world(), stagedRun(asker)));
}

// The same event, the last time. The election's page is there while another event still has its turn.
std::vector<RankItem> rankHistory(const Player& asker)
{
    const ActivityId page = lastPageOf(asker);
    const Run run = page == ACTIVITY_ID_LINGZHUXUANJU ? runOf(asker, page) : stagedRun(asker);
    if (run.number == 0)
        return {};
    return itemsOf(standingsOf(asker.world(), runNumbered(asker, run.id, run.number - 1)));
}

std::vector<RankItem> rankCentres(const Player& asker)
{
    std::vector<RankItem> items;
    for (const auto& [lord, level] : standingsOf(asker.world(), centreLevel))
        items.push_back(rankItem(nameOf(lord), levelOf(lord), powerOf(lord), level, lord.id()));
    return items;
}

const Feature feature({
    .name = "activityRanks",
    .hooks = {RankKind{rankView::CITY_LEVEL, rankCentres}, RankKind{rankView::INVADE_SCORE, rankInvasion},
              RankKind{rankView::PROMITION_SINGLE, rankStage},
              RankKind{rankView::PROMITION_TOTAL, rankAllStages},
              RankKind{rankView::PROMITION_HISTORY, rankHistory}},
});

} // namespace
} // namespace realm::calendar
