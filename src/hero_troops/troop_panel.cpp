// The panel on which the troop of heroes is formed, and then sent to its task, its city-state or home.
#include "data/texts.hpp"
#include "game/map_pictures.hpp"
#include "game/open/hero_troops.hpp"
#include "hero_troops/pieces.hpp"
#include "kit/pieces.hpp"
#include "net/msg/heroes.hpp"
#include "world/world_view.hpp"

namespace hero_troops {
namespace {

// What follows belongs to the map: the panel has closed by then.
void lookAtTroop(std::function<void()> then = {})
{
    pWorldMap()->lookMapAt(ownTroop()->tag, GLIDE, [arrived = std::move(then)] {
        if (arrived && ownTroop())
            arrived();
    });
}

std::optional<Tile> cityStateAtTroop()
{
    return ownTroop() ? getUnionCityData(gameMap(), ownTroop()->tag) : std::nullopt;
}

class ServantAdventureView : public TroopScreen
{
public:
    explicit ServantAdventureView(Tile target)
        : TroopScreen("servantAdventureView", {.popIn = "bg"}, Preferring::Best), target_(target),
          forms_(!ownTroop())
    {
        onClick("Button_march", [this] { march(); });
        onClick("Button_goTo", [this] { goOn(); });
        onClick("Button_return", [this] {
            askThenSend(tr("SERVANTADVENTVIEW_TACKHEROGOHOME"),
                        [] { return returnHome(msg::heroSlots(companyOf())); });
        });
        onClick("Button_giveUpTask", [this] { giveUp(); });
        on(MsgCode::SERVANT_GIVEUP_TASK, [this](const Content&) { close(); });
        keepFresh([this] {
            if (forms_ == bool(ownTroop())) // it has set out, or come home
                return close();
            showTask();
            showButtons();
        });
    }

private:
    void companyChanged() override { showButtons(); }

    void showButtons()
    {
        const bool waits = troopDoes(HERO_TROOP_ACTION_WAIT);
        setShown("Button_march", forms_);
        setActive("Button_march", canMarch());
        setShown("Button_goTo", !forms_);
        setActive("Button_goTo", waits && (ownTask() || cityStateAtTroop()));
        setShown("Button_return", !forms_);
        setActive("Button_return", waits);
    }

    void showTask()
    {
        const PveTaskData* const task = ownTask();
        setShown("Image_infos", !task);
        setShown("Image_taskInfo", task);
        setShown("Button_giveUpTask", task);
        if (!task)
            return;
        const HeroTaskRow& row = session().config[task->id];
        setPicture("Image_place", getHeroTaskIcon(session().config[row.buildId]));
        setText("Text_7", row.name);
        countDown("Text_timeLeft", task->end);
        setShown("Text_8", task->state);
        setShown("Panel_goals", !task->state);
        showGoals(the("Panel_goals"), row, &task->list);
        showRewardStrip(the("Node_Goods"), row.rewards);
    }

    void march()
    {
        send(orderTo(msg::heroSlots(company()), target_, majorCityCrood(), HERO_TROOP_ACTION_MARCH,
                     HERO_TROOP_ACTION_EXPLORE));
    }

    void goOn()
    {
        if (!troopDoes(HERO_TROOP_ACTION_WAIT))
            return;
        const PveTaskData* const task = ownTask();
        const std::optional<Tile> cityState = cityStateAtTroop();
        if (cityState && (!task || (task->state && task->cityState == *cityState))) {
            lookAtTroop([centre = *cityState] { openTaskBoard(centre); });
            close();
        } else if (task && task->state) {
            askThenSend(
                tr("SERVANTADVENTVIEW_COMMINTTASKJOD", concat(task->cityState.x), concat(task->cityState.y)),
                [centre = task->cityState] {
                    lookAtTroop();
                    return moveTo(centre);
                });
        } else if (task && task->place == ownTroop()->tag) {
            lookAtTroop([] { openPveExploreView(PveExploreView::VIEW_TYPE_EXPLORE); });
            close();
        } else if (task) {
            askThenSend(tr("SERVANTADVENTVIEW_POSITION", concat(task->place.x), concat(task->place.y)),
                        [place = task->place] { return moveTo(place, HERO_TROOP_ACTION_EXPLORE); });
        }
    }

    void askThenSend(std::string_view question, const std::function<Request()>& order)
    {
        confirm(question, [this, order] {
            if (troopDoes(HERO_TROOP_ACTION_WAIT))
                session().send(order());
            close();
        });
    }

    // What the question warns of is the progress; once the task is done, a reward would be lost.
    void giveUp()
    {
        confirm(
            tr("PVEADVENTUREVIEW_EXITTASK"), [this] { send(msg::servantGiveTask(), {.waits = true}); },
            [wasDone = ownTask()->state] { return ownTask() && ownTask()->state == wasDone; });
    }

    const Tile target_;
    const bool forms_;
};

const Provides panel(openServantAdventureView, [](Tile target) { openOnce<ServantAdventureView>(target); });

} // namespace
} // namespace hero_troops
