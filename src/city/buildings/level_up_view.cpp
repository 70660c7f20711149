// What a new building or a higher level takes, and the buttons that begin it: in its time, or at once for
// diamonds. What is missing stands first, with a way to it.
#include "city/buildings/harvest.hpp"
#include "city/city_view.hpp"
#include "data/texts.hpp"
#include "game/open/buildings.hpp"
#include "kit/costs.hpp"
#include "kit/guide.hpp"
#include "kit/icons.hpp"
#include "kit/number_text.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "model/city.hpp"
#include "net/msg/city.hpp"
#include "rules/shield.hpp"

#include <algorithm>

namespace {

struct Plan
{
    PlotId plot;
    BuildingId target;      // the level to be reached
    BuildingShopId offer{}; // of a new building
    int queue = 0;          // whose builders are wanted; 0 for any
};

class BuildLevelUpView : public Screen
{
public:
    explicit BuildLevelUpView(const Plan& plan)
        : Screen("buildLevelUpLayer", {.popIn = "bg"}), plan_(plan), target_(session().config[plan.target])
    {
        askForHarvest(plan_.plot);
        onClick("optBtn_lvup", [this] { begin(); });
        onClick("optBtn_imme", [this] {
            collectFirst();
            confirmDiamonds(price(), [this] { order(true); });
        });
        showBuilding();
        keepFresh([this] { refresh(); });
        announce(GuideEvent::BuildScreenOpened, &the<Node>("optBtn_lvup"));
    }

private:
    [[nodiscard]] const BuildingRow* standing() const { return buildingAt(plan_.plot); }

    // Or done already.
    [[nodiscard]] bool isUnderWay() const
    {
        const BuildingRow* const now = standing();
        return session().user.city.buildingDateLine.contains(plan_.plot) ||
               (now && now->nextlvid != plan_.target);
    }

    // --- What it shows ---
    void showBuilding()
    {
        const BuildingRow* const now = standing();
        setText("name", target_.name);
        setPicture("icon", buildIcon(target_));
        setText("desc", target_.desc);
        setText("levelupDesc", target_.nextlvdes);
        setShown("Panel_levelNow", now != nullptr);
        setText("Text_level", now ? now->level : 0);
        setText("nextLevel", target_.level);
        setText("optBtn_lvup/Text_title", tr(now ? "TID_COMMON_UPGRADE"_key : "BUILDING_BUILD"_key));
        showGains();
    }

    // The columns of the building's table of levels; the first one is the level itself.
    void showGains()
    {
        const auto& tables = session().config.all<BuildingTitleRow>();
        const auto titles = std::ranges::find(tables, target_.type, &BuildingTitleRow::type);
        Panel& gains = the("Panel_gains");
        gains.removeChildren();
        if (titles == tables.end())
            return;
        for (std::size_t i = 1; i < std::min(titles->title.size(), target_.info.size()); ++i) {
            const std::int64_t next = parseInt(target_.info[i]).value_or(0);
            const std::int64_t now = standing() ? parseInt(standing()->info[i]).value_or(0) : 0;
            const Form line(gains.add(loadLayout("buildingGain")));
            line.setText("Text_name", titles->title[i]);
            line.setText("Text_now", shortNumber(now));
            line.setShown("Text_now", now > 0);
            line.setText("Text_more", concat("+", shortNumber(next - now)));
            line.setShown("Text_more", next > now);
        }
    }

    void refresh()
    {
        if (isUnderWay())
            return close();
        showNeeds();
        const bool allowed = areNeedsMet(session().config, standingBuildings(), target_);
        setActive("optBtn_lvup", allowed);
        setActive("optBtn_imme", allowed);
        setPrice(the<Node>("optBtn_imme"), price());
        if (const BuildingQueue* const queue = nextBuilders(plan_.queue))
            setTime(the<Node>("optBtn_lvup"), getBuildTime(target_, *queue));
    }

    struct Need
    {
        bool met;
        std::function<void(Node&)> show;
    };
    void showNeeds()
    {
        std::vector<Need> needs;
        addCosts(needs);
        addBuildings(needs);
        addBuilders(needs);
        std::ranges::stable_sort(needs, {}, &Need::met);
        the<ListView>("nlist_1").show(int(needs.size()),
                                      [&](Node& line, int i) { needs[std::size_t(i)].show(line); });
    }

    void addCosts(std::vector<Need>& needs) const
    {
        for (const Cost& cost : costsOf(target_.cost))
            needs.push_back({cost.have >= cost.need, [cost](Node& line) { showCost(line, cost); }});
    }

    void addBuildings(std::vector<Need>& needs)
    {
        const Config& config = session().config;
        for (const BuildingNeed& need : target_.buildLevel) {
            const BuildingRow& row = config[need.building];
            const bool met = isMet(config, standingBuildings(), need);
            needs.push_back({met, [this, &row, count = need.count, met](Node& line) {
                                 const std::string level = tr("USE_LEVEL", row.level);
                                 showCondition(line, buildSmallIcon(row), row.name,
                                               count > 1 ? concat(count, " × ", level) : level, met,
                                               [this, &row] { goTo(row); });
                             }});
        }
    }

    void addBuilders(std::vector<Need>& needs)
    {
        const bool free = getFreeBuildingQueue() != nullptr;
        needs.push_back({free, [this, free](Node& line) {
                             showCondition(line, "icon/build",
                                           tr("BUILDLEVELUPLAYER_BLEVELUPNEEDITEM_DESC_P1"), "1", free,
                                           [this] { freeBuilders(); });
                         }});
    }

    // --- What it does ---
    [[nodiscard]] std::int64_t price() const
    {
        const Session& now = session();
        return getGemCost(now.config, {.needed = target_.cost, .time = target_.time2}, now.user.wealth.stock,
                          now.user.lord.propertyValue);
    }

    void begin()
    {
        if (!checkEnough(target_.cost))
            return;
        if (!getFreeBuildingQueue())
            return findBuilders();
        collectFirst();
        order(false);
    }

    // Offers the second crew, or shows what keeps the first one busy.
    void findBuilders()
    {
        if (isSecondBuildingQueueLocked())
            return openHireBuilders();
        const BuildingQueue* const queue = nextBuilders(plan_.queue);
        closeScreens();
        if (queue)
            goToBuilding(queue->buildId);
    }

    // Ends what keeps a crew busy; the screen stays.
    void freeBuilders()
    {
        for (const auto& [number, queue] : session().user.city.buildingQueue) {
            const PlotId site = queue.buildId;
            const BuildingWork work = workAt(site);
            if (!work.building() || !queue.hired(session().device.clock))
                continue;
            if (canFree(work))
                return send(msg::buildQuickFree(site));
            return confirmDiamonds(getImmeCost(work), [this, site] { send(msg::buildQuickGem(site)); });
        }
    }

    void goTo(const BuildingRow& needed)
    {
        closeScreens();
        goToKind({.type = needed.type, .choice = BuildingWanted::Choice::ToRaise, .level = needed.level});
    }

    // An upgrade stops the harvest.
    void collectFirst() const
    {
        if (CityView* const city = mainCity(); city && standing())
            city->feature<Harvest>()->collectOnly(plan_.plot);
    }

    // Once it is under way, the screen closes.
    void order(bool atOnce)
    {
        const BuildingQueue* const queue = nextBuilders(plan_.queue);
        send(standing() ? msg::buildingUpLevel(plan_.plot, 0, atOnce)
                        : msg::buildingStruct(plan_.offer, plan_.plot, 0, atOnce,
                                              queue ? queue->queueType : BQ_BUILDING_QUEUE_FIRST),
             {.locks = "Panel_buttons"});
    }

    const Plan plan_;
    const BuildingRow& target_;
};

void openNextLevel(PlotId plot)
{
    const BuildingRow* const now = buildingAt(plot);
    const BuildingRow* const next = now ? session().config.find(now->nextlvid) : nullptr;
    if (!now)
        return;
    if (!next)
        return showTips(tr("TID_BUILDINGOBJ_BUILDMAXLV"));
    const auto openView = [plan = Plan{.plot = plot, .target = next->id}] { open<BuildLevelUpView>(plan); };
    const bool endsShield =
        next->type == BUILDING_TYPE_CENTER && next->level == NEWCOMER_ENDS_AT &&
        session().user.protection.protectedType == ProtectedType::PROTECTED_TYPE_NEWPLAYER;
    if (endsShield)
        showMessageDialog(tr("BUILDINGOBJ_TIPS_PLEVELUP"), [openView](Choice) { openView(); },
                          {.oneButton = true});
    else
        openView();
}

const Provides upgrade(openUpgrade, [](PlotId plot) { openNextLevel(plot); });
const Provides construction(openConstruction, [](const BuildingShopId& offer, PlotId plot, int queue) {
    open<BuildLevelUpView>(
        Plan{.plot = plot, .target = session().config[offer].buildingId, .offer = offer, .queue = queue});
});

} // namespace
