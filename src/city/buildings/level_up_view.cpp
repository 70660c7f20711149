// What a new building or a higher level takes, and the buttons that begin it: in its time, or at once for
// diamonds. What is missing stands first, with a way to it.
#include "city/buildings/build_screen.hpp"
#include "city/buildings/harvest.hpp"
#include "city/city_view.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/open/buildings.hpp"
#include "kit/guide.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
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

class BuildLevelUpView : public BuildScreen
{
public:
    explicit BuildLevelUpView(const Plan& plan)
        : BuildScreen("buildLevelUpLayer", {.popIn = "bg"}), plan_(plan),
          target_(session().config[plan.target])
    {
        askForHarvest(plan_.plot);
        onClick("optBtn_lvup", [this] { begin(); });
        onClick("optBtn_imme", [this] {
            collectFirst();
            confirmPrice([this] { return priceOf(target_); }, [this] { order(true); });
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
        setPicture("Image_ground", buildingGround(target_));
        setText("desc", target_.desc);
        const std::string opens = whatOpens();
        setText("levelupDesc", opens.empty() ? target_.nextlvdes : tr("BUILD_OPENS", opens));
        setShown("Panel_levelNow", now != nullptr);
        setText("Text_level", now ? now->level : 0);
        setText("nextLevel", target_.level);
        setText("optBtn_lvup/Text_title", tr(now ? "TID_COMMON_UPGRADE"_key : "IMG_BUILDMENU_BUILD"_key));
        showGains();
    }

    // The kinds of buildings that wait for this very level.
    [[nodiscard]] std::string whatOpens() const
    {
        const Config& config = session().config;
        std::vector<std::string_view> names;
        for (const BuildingShopRow& offer : config.all<BuildingShopRow>())
            if (const BuildingRow& row = config[offer.buildingId]; row.openLevel == target_.id)
                names.push_back(row.name);
        return joined(names, tr("LIST_SEPARATOR"));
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
        const auto value = [](const BuildingRow* level, std::size_t column) {
            const bool has = level && column < level->info.size();
            return has ? parseInt(level->info[column]).value_or(0) : 0;
        };
        for (std::size_t i = 1; i < titles->title.size(); ++i) {
            const std::int64_t now = value(standing(), i), next = value(&target_, i);
            if (next == 0)
                continue; // it comes with a higher level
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
        Needs needs;
        addCosts(needs, target_);
        addBuildings(needs, target_);
        addBuilders(needs);
        std::ranges::stable_sort(needs, {}, &Need::met);
        showNeeds("nlist_1", needs);
        const bool allowed = areNeedsMet(session().config, standingBuildings(), target_);
        setActive("optBtn_lvup", allowed);
        setActive("optBtn_imme", allowed);
        setPrice(the<Node>("optBtn_imme"), priceOf(target_));
        if (const BuildingQueue* const queue = nextBuilders(plan_.queue))
            setTime(the<Node>("optBtn_lvup"), getBuildTime(target_, *queue));
    }

    // --- What it does ---
    void begin()
    {
        if (!checkReady(target_, plan_.queue))
            return;
        collectFirst();
        order(false);
    }

    // An upgrade stops the harvest.
    void collectFirst() const
    {
        if (CityView* const city = mainCity(); city && standing())
            city->feature<Harvest>().collectOnly(plan_.plot);
    }

    // Once it is under way, the screen closes.
    void order(bool atOnce)
    {
        const BuildingQueue* const queue = nextBuilders(plan_.queue);
        send(standing() ? msg::buildingUpLevel(plan_.plot, 0, atOnce)
                        : msg::buildingStruct(plan_.offer, plan_.plot, 0, atOnce,
                                              queue ? queue->queueType : BQ_BUILDING_QUEUE_FIRST),
             {.locks = "Panel_buttons", .waits = atOnce});
    }

    const Plan plan_;
    const BuildingRow& target_;
};

const Provides upgrade(openUpgrade, [](PlotId plot) {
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
});
const Provides construction(openConstruction, [](const BuildingShopId& offer, PlotId plot, int queue) {
    open<BuildLevelUpView>(
        Plan{.plot = plot, .target = session().config[offer].buildingId, .offer = offer, .queue = queue});
});

} // namespace
