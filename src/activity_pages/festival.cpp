// The festival's tasks, and what their tokens are exchanged for.
#include "data/config/activity_tasks.hpp"
#include "data/item_amounts.hpp"
#include "game/activity_page.hpp"
#include "kit/activity_head.hpp"
#include "kit/exchange_list.hpp"
#include "kit/tier_list.hpp"
#include "net/msg/activities.hpp"

namespace activity_pages {
namespace {

// --- Tasks ---

struct FestivalTasks : ActivityDetail
{
    struct Task
    {
        std::int64_t defId = 0;
        std::int64_t value = 0;
        std::int64_t maxValue = 0;
        bool claimed = false;
        ItemAmounts reward;

        [[nodiscard]] ClaimState state() const { return claimState(value, maxValue, claimed); }
    };

    FestivalTasks(const Json& c, const Clock& clock)
    {
        end = endInSeconds(c["time"], clock);
        for (const Json task : c["list"])
            list.push_back({task["defId"].toInt(), task["value"].toInt(), task["maxValue"].toInt(),
                            task["state"].toInt() != 0, readItemAmounts(task["reward"])});
    }
    void update(const Json& c, const Clock&) override
    {
        for (Task& task : list)
            if (task.defId == c["id"].toInt())
                task.claimed = c["status"].toInt() != 0;
    }

    std::vector<Task> list;
};

class ActivityChristmasTask : public ActivityPage
{
public:
    explicit ActivityChristmasTask(const PageSetup& setup) : ActivityPage("ActivityChristmasTask", setup)
    {
        showTimeToEnd(head(), *detail().end);
        keepShown([this] { initActivityListView(); });
    }

private:
    void initActivityListView()
    {
        std::vector<Tier> tiers;
        for (const FestivalTasks::Task& task : detail<FestivalTasks>().list)
            tiers.push_back({.title = session().config[Id<ActivityTaskRow>(task.defId)].describe,
                             .have = task.value,
                             .need = task.maxValue,
                             .rewards = task.reward,
                             .state = task.state(),
                             .claim = [this, id = ActivityEntryId(task.defId)] {
                                 send(msg::activityTaskFinish(activityId(), id));
                             }});
        showTiers(the("Panel_tiers"), std::move(tiers));
    }
};

// --- Exchanges ---

struct FestivalExchanges : ActivityDetail
{
    FestivalExchanges(const Json& c, const Clock& clock)
    {
        end = endInSeconds(c["time"], clock);
        for (const Json row : c["list"])
            list.emplace_back(ActivityEntryId(row["defId"].toInt()),
                              Exchange{.use = readItemAmounts(row["use"]),
                                       .reward = readItemAmounts(row["reward"]),
                                       .left = int(row["num"].toInt()),
                                       .allowed = int(row["maxNum"].toInt())});
    }
    void update(const Json& c, const Clock&) override
    {
        for (auto& [defId, exchange] : list)
            if (defId.number() == c["id"].toInt())
                take(c["num"], exchange.left);
    }

    std::vector<std::pair<ActivityEntryId, Exchange>> list;
};

// In the centre, and in the festival's window.
class ActivityChristmasConvert : public ActivityPage
{
public:
    explicit ActivityChristmasConvert(const PageSetup& setup)
        : ActivityPage("ActivityChristmasConvert", setup)
    {
        showTimeToEnd(head(), *detail().end);
        keepFresh([this] { initActivityListView(); }); // the bag counts too
    }

private:
    void initActivityListView()
    {
        std::vector<Exchange> exchanges;
        for (const auto& row : detail<FestivalExchanges>().list)
            exchanges.emplace_back(row.second).make = [this, id = row.first](int times) {
                send(msg::activityExchangeGift(activityId(), id, times), {.locks = "Panel_exchanges"});
            };
        showExchanges(the("Panel_exchanges"), std::move(exchanges),
                      [this](const AmountStyle& question) { openChild<ChooseAmountView>(question); });
    }
};

const KeepsDetails tasks({ACTIVITY_CHRISTMAS_TASK}, readDetail<FestivalTasks>);
const KeepsDetails convert({ACTIVITY_CHRISTMAS_CONVERT}, readDetail<FestivalExchanges>);
const ActivityPages pages({{.id = ACTIVITY_CHRISTMAS_TASK, .make = makePage<ActivityChristmasTask>},
                           {.id = ACTIVITY_CHRISTMAS_CONVERT, .make = makePage<ActivityChristmasConvert>}});

} // namespace
} // namespace activity_pages
