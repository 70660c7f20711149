// The pages of what is fought on the world map: the hunt, the festival's beast and the night demon.
#include "data/texts.hpp"
#include "engine/anim/armature.hpp"
#include "engine/ui/lists.hpp"
#include "game/activity_page.hpp"
#include "game/coordinates.hpp"
#include "game/map_pictures.hpp"
#include "game/reward_table.hpp"
#include "kit/activity_head.hpp"
#include "kit/pieces.hpp"
#include "kit/time_text.hpp"

namespace activity_pages {
namespace {

constexpr float LARGER_THAN_ON_THE_MAP = 1.9f;

// --- The hunt and the beast ---

struct ActivityBossData : ActivityDetail
{
    ActivityBossData(const Json& c, const Clock& clock) : open(c["open"].toInt())
    {
        end = endInSeconds(c["countDown"], clock);
        for (const Json item : c["items"])
            list.emplace_back(item.toInt());
    }

    std::int64_t open;
    std::vector<ItemId> list;
};

class BossPage : public ActivityPage
{
protected:
    BossPage(std::string_view layout, const PageSetup& setup) : ActivityPage(layout, setup)
    {
        if (record().open == ACTIVITY_OPEN_STATE_WILL_OPEN)
            showTimeToStart(head(), *record().end);
        the<TableView>("ScrollView_items").show(int(record().list.size()), [this](Node& cell, int index) {
            showItem(cell, record().list[std::size_t(index)]);
        });
    }

    [[nodiscard]] const ActivityBossData& record() const { return detail<ActivityBossData>(); }
};

class bossSubcell : public BossPage
{
public:
    explicit bossSubcell(const PageSetup& setup) : BossPage("bossCell", setup)
    {
        if (record().open == ACTIVITY_OPEN_STATE_OPENING)
            showHeadState(head(), tr("BOSSSUBCELL_ACTIVEOPEN"));
        onClick("Button_reward", [] { showRewardTable(BOSSSUBBCELL_REWARDS); });
    }
};

class springFestivalSubcell : public BossPage
{
public:
    explicit springFestivalSubcell(const PageSetup& setup) : BossPage("springFestivalSubcell", setup)
    {
        if (record().open == ACTIVITY_OPEN_STATE_OPENING)
            showHeadClock(head(), {.end = *record().end, .format = [](Millis left) {
                                       return tr("CN2_10", concat("· ", formartSecTime(left)));
                                   }});
    }
};

// --- The night demon ---

struct NightDemon : ActivityDetail
{
    NightDemon(const Json& c, const Clock& clock)
        : isThere(c["state"].toInt() == 1), bossId(c["bossId"].toInt()),
          place(readTile(c["mumbx"], c["mumby"]))
    {
        end = endInMillis(c["countdown"], clock);
    }

    bool isThere;
    BossId bossId;
    Tile place;
};

class mumboComingLayer : public ActivityPage
{
public:
    explicit mumboComingLayer(const PageSetup& setup) : ActivityPage("mumboComingLayer", setup)
    {
        const auto& demon = detail<NightDemon>();
        if (demon.isThere)
            showTimeToEnd(head(), *demon.end);
        else
            showTimeToStart(head(), *demon.end);
        setText("Text_state", demon.isThere ? tr("BOSSSUBCELL_ACTIVEOPEN") : tr("KINGDOMVIEW_CROSS_TIPS_P1"));
        setText("Text_place", coordinatesText(demon.place));
        if (const BossRow* const row = session().config.find(demon.bossId))
            showBoss(*row);
        onClick("Button_reward", [id = demon.bossId] { showRewardTable(MUMBOCOMINGREWARDS, id.number()); });
        onClick("Button_goto", [place = demon.place] { goTo(place); });
    }

private:
    void showBoss(const BossRow& row) const
    {
        setText("Text_bossName", row.name);
        setText("Text_about", row.desc);
        const CellFigure figure = getBossFigure(row);
        if (figure.name.empty())
            return;
        Armature& model = the("Node_heroAni").make<Armature>(figure.name);
        model.play("idle1", Armature::Repeat::Loop);
        model.setScale(figure.scale * LARGER_THAN_ON_THE_MAP);
    }
};

const KeepsDetails hunts({ACTIVITY_ID_BOSS, ACTIVITY_ID_FESTIVAL}, readDetail<ActivityBossData>);
const KeepsDetails night({ACTIVITY_ID_MUMBO}, readDetail<NightDemon>);
const ActivityPages pages({{.id = ACTIVITY_ID_BOSS, .make = makePage<bossSubcell>},
                           {.id = ACTIVITY_ID_FESTIVAL, .make = makePage<springFestivalSubcell>},
                           {.id = ACTIVITY_ID_MUMBO, .make = makePage<mumboComingLayer>}});

} // namespace
} // namespace activity_pages
