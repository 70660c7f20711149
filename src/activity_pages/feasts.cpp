// The two feasts, which give energy: one at its hours, one some times a day.
#include "data/config/currencies.hpp"
#include "data/texts.hpp"
#include "game/activity_page.hpp"
#include "kit/activity_head.hpp"
#include "kit/motion.hpp"
#include "kit/time_text.hpp"
#include "net/msg/activities.hpp"

namespace activity_pages {
namespace {

struct Feast : ActivityDetail
{
    [[nodiscard]] bool hasClaim() const override { return served; }

    std::int64_t power = 0;
    bool served = false;
};

class FeastPage : public ActivityPage
{
protected:
    FeastPage(std::string_view layout, const PageSetup& setup) : ActivityPage(layout, setup)
    {
        onClick("Button_eat", [this] { eat(); });
        keepShown([this] {
            setText("strengthNum", concat("× ", detail<Feast>().power));
            setActive("Button_eat", detail<Feast>().served);
        });
    }

private:
    void eat()
    {
        ask(msg::updateActivityDetail(activityId()), [this, power = detail<Feast>().power](const Content&) {
            GoodsSpecific(the<Node>("Button_eat"), ENERGY, power);
        });
    }
};

// --- At its hours ---

// Its `end` is the next opening, or the end of the one under way.
struct FreshMeatData : Feast
{
    FreshMeatData(const Json& c, const Clock& clock)
    {
        power = c["power"].toInt();
        served = c["open"].toInt() != 0;
        readTimes(c, clock);
    }
    void update(const Json& c, const Clock& clock) override
    {
        served = false;
        readTimes(c, clock);
    }
    void readTimes(const Json& c, const Clock& clock)
    {
        isToCome = c["startTime"].toInt() > 0;
        end = endInMillis(c[isToCome ? "startTime" : "endTime"], clock);
    }

    bool isToCome = false;
};

class freshMeatSubcell : public FeastPage
{
public:
    explicit freshMeatSubcell(const PageSetup& setup) : FeastPage("freshMeatCell", setup)
    {
        keepShown([this] { updateTime(detail<FreshMeatData>()); });
    }

private:
    void updateTime(const FreshMeatData& feast)
    {
        const bool opens = feast.isToCome;
        const auto words = [opens](Millis left) {
            if (left > 0ms)
                return opens ? tr("CN2_24", formartSecTime(left))
                             : tr("ACTIVITY_COUNT_DOWN", formartSecTime(left));
            return opens ? tr("CN2_10", "") : tr("ACTIVITY_TIME_END");
        };
        showHeadClock(
            head(),
            {.end = *feast.end, .then = [this, opens] { setActive("Button_eat", opens); }, .format = words});
    }
};

// --- Some times a day ---

// Its `end` is the next helping, if one is to come.
struct Helpings : Feast
{
    static constexpr std::int64_t ALL_EATEN = -1;

    Helpings(const Json& c, const Clock& clock) { Helpings::update(c, clock); }
    void update(const Json& c, const Clock& clock) override
    {
        take(c["power"], power);
        served = c["state"].toInt() == 1;
        if (c.has("num"))
            num = c["num"].toInt();
        const std::int64_t time = c["time"].toInt();
        allEaten = time == ALL_EATEN;
        end = time > 0 ? std::optional(EndTime(clock, Millis(time))) : std::nullopt;
    }

    std::optional<std::int64_t> num;
    bool allEaten = false;
};

class NewfreshMeatCell : public FeastPage
{
public:
    explicit NewfreshMeatCell(const PageSetup& setup) : FeastPage("NewfreshMeatCell", setup)
    {
        keepShown([this] { updateData(detail<Helpings>()); });
    }

private:
    void updateData(const Helpings& feast) const
    {
        if (feast.num)
            showHeadFigure(head(), concat(tr("EVENT_FREENUM"), *feast.num));
        if (!feast.end)
            return showHeadState(head(), feast.allEaten ? tr("MONTHLYSIGNINREWARDVIEW_GOT_TOTAL_REWARD")
                                                        : tr("PVEEXPLOREVIEW_TASKGET"));
        showHeadClock(head(), {.end = *feast.end, .format = [](Millis left) {
                                   return tr("NEWFRESHMEATCELL_TIMES", formartSecTime(left));
                               }});
    }
};

const KeepsDetails meals({ACTIVITY_ID_FRESHMEAT}, readDetail<FreshMeatData>);
const KeepsDetails helpings({ACTIVITY_ID_NEWFRESHMEAT}, readDetail<Helpings>);
const ActivityPages pages({{.id = ACTIVITY_ID_FRESHMEAT, .make = makePage<freshMeatSubcell>},
                           {.id = ACTIVITY_ID_NEWFRESHMEAT, .make = makePage<NewfreshMeatCell>}});

} // namespace
} // namespace activity_pages
