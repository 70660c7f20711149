// The battle among the activities: who fights whom, where, and when.
#include "data/config/troops.hpp"
#include "data/texts.hpp"
#include "game/activity_page.hpp"
#include "game/coordinates.hpp"
#include "god_generals/battle_page.hpp"
#include "kit/countdown.hpp"
#include "kit/help.hpp"
#include "kit/rule_and_reward.hpp"
#include "kit/time_text.hpp"

namespace god_generals {
namespace {

constexpr HelpId NOTICE{8}, REWARDS{9};

struct FortFightData : ActivityDetail
{
    FortFightData(const Json& c, const Clock& clock) { update(c, clock); }

    void update(const Json& c, const Clock& clock) override
    {
        if (!c.has("startIn") && !c.has("endIn")) {
            if (c.has("isEnd"))
                end.reset();
            return;
        }
        isComing = c.has("startIn");
        end = endInMillis(c[isComing ? "startIn" : "endIn"], clock);
    }

    bool isComing = false;
};
const KeepsDetails details({ACTIVITY_ID_FORTFIGHT}, readDetail<FortFightData>);

class EventHeroFightLayer : public ActivityPage
{
public:
    explicit EventHeroFightLayer(const PageSetup& setup) : ActivityPage("EventHeroFightLayer", setup)
    {
        const Json& told = detail().content;
        showGodGeneral("Panel_heroA", told, 'A');
        showGodGeneral("Panel_heroB", told, 'B');
        setText("Text_infos", helpText(NOTICE));
        std::vector<ItemId> items;
        for (const Json item : told["items"])
            items.emplace_back(item.toInt());
        onClick("Button_reward",
                [items] { showRuleAndReward(tr("ACTIVITYPVEVIEW_RAWARD"), REWARDS, items); });
        onClick("Button_rule", [] { showHelp(HELP_GOD_BATTLE); });
        keepShown([this] { showTime(); });
    }

private:
    void showGodGeneral(std::string_view panel, const Json& told, char letter)
    {
        const Form side(the(panel));
        const SoldierId god(told[concat("hero", letter)].toInt());
        side.setPicture("Image_sky", skyOf(god));
        side.setPicture("Image_hero", figureOf(god));
        side.setText("Text_name", session().config[god].name);
        const Tile fort = readTile(told[concat("fort", letter, 'x')], told[concat("fort", letter, 'y')]);
        const Form place(side.the("Text_pos"));
        place.setText("Text_point", coordinatesText(fort));
        place.onClick("Button_jump", [fort] { goTo(fort); });
    }

    void showTime()
    {
        const FortFightData& data = detail<FortFightData>();
        const auto words = [isOver = !data.end, isComing = data.isComing](Millis left) {
            const std::string time = formartSecTime(left);
            if (isOver)
                return tr("EVENTACTIVITYLAYER_ACTION_ISEND", time);
            return isComing ? tr("CN2_24", time) : tr("CITYVIEW_IMAGE_TIMEBOARD_TEXT_TIME_P2", time);
        };
        ::countDown(the<Node>("Text_time"), {.end = data.end.value_or(EndTime()), .format = words});
    }
};
const ActivityPages page({{.id = ACTIVITY_ID_FORTFIGHT, .make = makePage<EventHeroFightLayer>}});

} // namespace
} // namespace god_generals
