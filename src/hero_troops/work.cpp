// The troop of heroes at work: exploring for its task, or digging. Both keep a log while they are open.
#include "data/item_amounts.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "engine/ui/rich_text.hpp"
#include "game/actors/battle_ani.hpp"
#include "game/exped_load_bar.hpp"
#include "game/open/hero_troops.hpp"
#include "game/open/marches.hpp"
#include "game/rewards.hpp"
#include "hero_troops/pieces.hpp"
#include "kit/countdown.hpp"
#include "kit/layers.hpp"
#include "kit/pieces.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "model/finds.hpp"
#include "model/items.hpp"
#include "net/msg/heroes.hpp"
#include "world/world_view.hpp"

namespace hero_troops {
namespace {

int stamina()
{
    return session().user.wealth.currentPower;
}

// Tells the player if there is less.
bool checkStamina(std::int64_t needed = 1)
{
    if (stamina() < needed)
        showTips(tr("PVEEXPLOREVIEW_BUYPOWER"));
    return stamina() >= needed;
}

class PveAndArchRewardsLayer : public Screen
{
public:
    explicit PveAndArchRewardsLayer(const ItemAmounts& loot)
        : Screen("PveAndArchRewardsLayer", {.popIn = "Image_frameBg"})
    {
        setShown("Text_nothing", loot.empty());
        showRewardStrip(the("Panel_Rewards"), loot);
        onClick("Button_buy", [this] { close(); });
    }
};

class WorkView : public TroopScreen
{
protected:
    using Line = std::vector<RichRun>;

    explicit WorkView(std::string_view title)
        : TroopScreen("pveExploreView", {.popIn = "bg", .backdropCloses = false}, Preferring::Humblest)
    {
        setText("Text_title", title);
        leadsTo("Button_addStrength", openNewPowerBuyView);
        keepFresh([this] { setText("Text_strength", stamina()); });
    }

    void write(Line line)
    {
        lines_.push_back(std::move(line));
        setShown("Text_emptyLog", false);
        showEach(the<ListView>("Panel_infos"), lines_,
                 [](const Form& row, const Line& shown) { row.the<RichText>("Rich_line").show(shown); });
        scrolling_ = after(0s, [this] { the<ListView>("Panel_infos").scrollToEnd(0.2s); });
    }

    static RichRun told(std::string_view text) { return rich::text(text, "text cream"); }

    static void addLoot(Line& line, std::string_view heading, const ItemAmounts& loot)
    {
        line.push_back(rich::text(tr("LABEL_AND_VALUE", heading, ""), "text light-green"));
        for (const auto& [item, count] : loot)
            line.push_back(told(concat(session().config[item].name, " x", count, "  ")));
    }

    void showIdle(std::string_view start)
    {
        stopCountDown(the<Node>("Text_precent"));
        stopCountDown(the<Node>("LoadingBar_work"));
        setText("Text_precent", "");
        the<Bar>("LoadingBar_work").setPercent(0);
        setText("Button_explore", start);
    }

    void showLoot(const ItemAmounts& loot) { openChild<PveAndArchRewardsLayer>(knownOf(loot)); }

private:
    std::vector<Line> lines_;
    Started scrolling_;
};

class ExploreView : public WorkView
{
public:
    ExploreView() : WorkView(tr("SERVANT_BUTTON_EXPLORE"))
    {
        onClick("Button_explore", [this] { toggle(); });
        onClick("Button_goods", [this] {
            ask(msg::servantPveExploreRewards(), [this](const Content& c) { showLoot(readLoot(c["list"])); });
        });
        on(MsgCode::SERVANT_PVE_EXPLORE_ACTION, [this](const Content& c) { showEncounter(c); });
        keepFresh([this] { follow(); });
        if (troopDoes(HERO_TROOP_ACTION_EXPLORE))
            writeExploring();
    }

private:
    static ItemAmounts readLoot(const Json& list)
    {
        ItemAmounts loot;
        for (const Json& entry : list)
            loot.emplace_back(ItemId(entry["id"].toInt()), entry["num"].toInt());
        return loot;
    }

    void follow()
    {
        const PveTaskData* const task = ownTask();
        if (!task || task->state || !ownTroop())
            return close();
        const HeroTaskRow& row = session().config[task->id];
        setText("Text_98", row.name);
        showGoals(the("Text_goals"), row, &task->list, Counting::UpToTheGoal);
        if (!troopDoes(HERO_TROOP_ACTION_EXPLORE))
            return showIdle(tr("SERVANT_BUTTON_EXPLORE"));
        setText("Button_explore", tr("IMG_BUILDMENU_STOP"));
        showExploreTime(*this, "Text_precent", "LoadingBar_work", *ownTroop());
    }

    void writeExploring() { write({told(tr("PVEEXPLOREVIEW_YOUAREEXPLORE"))}); }

    void toggle()
    {
        // Tapped twice, it would take the order back.
        const auto rest = [this](Outcome) { widget("Button_explore").lock(1s); };
        if (troopDoes(HERO_TROOP_ACTION_EXPLORE))
            send(msg::pveExproleStop(), {.ended = rest});
        else if (troopDoes(HERO_TROOP_ACTION_WAIT) && checkStamina(energyForARound(session().config)))
            ask(moveTo(ownTask()->place, HERO_TROOP_ACTION_EXPLORE),
                [this](const Content&) { writeExploring(); }, {.ended = rest});
    }

    void showEncounter(const Content& c)
    {
        constexpr Seconds OF_A_FIGHT = 1.3s;
        if (!c.has("type"))
            return;
        const bool isFight = c["type"].toInt() == PveEventRow::FIGHT;
        const bool isSu = c["isSu"].toBool();
        if (isFight) {
            Node& scene = session().device.stage.scene(); // the last fight closes this screen
            Node& battle = scene.make<BattleAni>();
            battle.setPosition(scene.bounds().centre());
            battle.setZOrder(MAXZORDER);
            showBattleResult(isSu);
        }
        Line line;
        if (const PveEventRow* const event = session().config.find(PveEventId(c["eventId"].toInt())))
            line.push_back(told(concat(event->desc, ' ',
                                       !isFight ? ""
                                       : isSu   ? event->winText
                                                : event->failText,
                                       ' ')));
        const ItemAmounts loot = knownOf(readItemAmounts(c["rewards"]));
        if (!loot.empty())
            addLoot(line, tr("PVEEXPLOREVIEW_GETLOOT"), loot);
        after(OF_A_FIGHT, [this, line, loot, isSu] {
            write(line);
            if (isSu)
                playPackMoveToBackAni(loot);
            if (troopDoes(HERO_TROOP_ACTION_EXPLORE))
                writeExploring();
            else if (stamina() < energyForARound(session().config))
                write({rich::text(tr("PVEEXPLOREVIEW_BUYPOWER"), "text light-orange")});
        });
    }
};

// How many digs: as many as there is energy for.
class DigCount : public Screen
{
public:
    DigCount(const HeroSlots& company, Tile tile, std::function<void(int)> chosen)
        : Screen("ArchSelectbg", {.popIn = "bg"})
    {
        setText("Text_maxTime", concat('/', stamina()));
        showAmountSlider(the("Slider_time"), {.lowest = 0, .highest = std::max(1, stamina())},
                         [this](int count) {
                             count_ = count;
                             show();
                         });
        onClick("Button_selectArchBtn", [this, then = std::move(chosen)] {
            if (checkStamina())
                then(count_);
        });
        ask(msg::msgsendoncepvetime(msg::heroSlots(company), tile),
            [this](const Content& c) {
                oneTime_ = Millis(c["oneTime"].toInt());
                show();
            },
            {.locks = "Button_selectArchBtn"});
    }

private:
    void show()
    {
        setText("Text_curTime", count_);
        setText("Text_expect",
                oneTime_ ? tr("PVEEXPLORE_ARCHONCETIMER", formartSecTime(*oneTime_ * count_)) : "");
        setActive("Button_selectArchBtn", count_ > 0);
    }

    int count_ = 1;
    std::optional<Millis> oneTime_;
};

class DigView : public WorkView
{
public:
    explicit DigView(std::optional<Tile> tile)
        : WorkView(tr("SERVANT_BUTTON_ARCH")), tile_(tile), watches_(troopDoes(HERO_TROOP_ACTION_ARCHAEOLOGY))
    {
        setShown("Image_goals", false);
        setShown("Panel_dig", true);
        setShown("Panel_power", false);
        onClick("Button_explore", [this] { toggle(); });
        onClick("Button_goods", [this] {
            ask(msg::servantPveArchRewards(ownTroop() ? ownTroop()->id : MarchId()),
                [this](const Content& c) { showLoot(readItemAmounts(c["iteams"])); });
        });
        on(MsgCode::SERVANT_PVE_GET_ARCHREWARDS, [this](const Content& c) { writeFind(c); });
        keepFresh([this] { follow(); });
        if (watches_)
            writeDigging();
    }

private:
    void follow()
    {
        if (watches_ != troopDoes(HERO_TROOP_ACTION_ARCHAEOLOGY))
            return close();
        if (!watches_)
            return showIdle(tr("SERVANT_BUTTON_ARCH"));
        const double efficiency = session().user.get<AtlasPart>().asdefficiency;
        const auto seconds = std::chrono::ceil<std::chrono::seconds>(ownTroop()->archTime).count();
        setShown("Text_speedadd", efficiency > 0);
        setText("Text_speedadd", tr("PVEEXPLORE_ARCHSPEENDPRODUCT", seconds, decimalText(efficiency * 100)));
        setText("Button_explore", tr("IMG_BUILDMENU_STOP"));
        countThisDig();
    }

    void countThisDig()
    {
        const Clock& clock = session().device.clock;
        if (!ownTroop() || ownTroop()->end.over(clock))
            return;
        const HeroTroopLineData& troop = *ownTroop();
        const Millis spent = (troop.end.whole() - troop.end.left(clock)) % troop.archTime;
        const EndTime end(clock, troop.archTime - spent, troop.archTime);
        countDown("Text_precent", end);
        countDown("LoadingBar_work", end, [this] { countThisDig(); });
    }

    void writeDigging() { write({told(concat(tr("SERVANT_TEXT_ARCH"), "…"))}); }

    void writeFind(const Content& c)
    {
        Line line;
        addLoot(line, tr("PVEEXPLOREVIEW_ARCHGETREWARDS"), knownOf(readItemAmounts(c["iteams"])));
        write(line);
        if (const PveEventRow* const event = session().config.find(PveEventId(c["evenId"].toInt())))
            write({told(event->desc)});
        if (ownTroop() && ownTroop()->end.left(session().device.clock) + 1s >= ownTroop()->archTime)
            writeDigging();
    }

    void toggle()
    {
        if (watches_)
            return confirm(tr("PVEEXPROEVIEW_GIVEUPTITLE"),
                           [id = ownTroop()->id] { session().send(msg::servantPveArchaeologyStop(id)); });
        if (!tile_ || (ownTroop() && !troopDoes(HERO_TROOP_ACTION_WAIT)) || !checkStamina())
            return;
        if (!canMarch())
            return showTips(tr("PVEECPLORE_ARCHNOHERO"));
        openChild<DigCount>(company(), *tile_, [this](int count) { send(orderOf(count), {.closes = true}); });
    }

    [[nodiscard]] Request orderOf(int count) const
    {
        if (!ownTroop())
            return orderTo(msg::heroSlots(company()), *tile_, majorCityCrood(), HERO_TROOP_ACTION_MARCH,
                           HERO_TROOP_ACTION_ARCHAEOLOGY, count);
        if (ownTroop()->tag == *tile_)
            return msg::servantPveArchaeologyAction(ownTroop()->id, count);
        return orderTo(msg::heroList(ownTroop()->hero), *tile_, ownTroop()->tag, HERO_TROOP_ACTION_MOVE,
                       HERO_TROOP_ACTION_ARCHAEOLOGY, count);
    }

    const std::optional<Tile> tile_;
    const bool watches_; // digs that are under way; else it orders some
};

const Provides views(openPveExploreView, [](PveExploreView view) {
    if (view == PveExploreView::VIEW_TYPE_ARCHAEOLOGY)
        openDigging({});
    else if (ownTask() && ownTask()->state)
        showTips(tr("SERVANTADVENTVIEW_THISPVETASKINFO"));
    else if (ownTask() && ownTroop() && !isWorkShown())
        open<ExploreView>();
});

} // namespace

void openDigging(std::optional<Tile> tile)
{
    if (!isWorkShown())
        open<DigView>(tile);
}

bool isWorkShown()
{
    return openScreen<WorkView>() != nullptr;
}

} // namespace hero_troops
