// One technology: what its next level takes and brings, or how far its research has come.
#include "data/texts.hpp"
#include "game/open/backpack.hpp"
#include "game/open/research.hpp"
#include "game/tech_needs.hpp"
#include "kit/costs.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "kit/tech_tree.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "kit/work_price.hpp"
#include "model/city.hpp"
#include "model/items.hpp"
#include "model/research.hpp"
#include "net/msg/troops.hpp"

namespace research {
namespace {

constexpr Seconds PAUSE_BEFORE_STUDY{1.3};

void showSummary(const Form& panel, const TechData& tech)
{
    const TechRow& row = tech.next ? *tech.next : *tech.reached;
    showTechSummary(panel, {.name = row.name,
                            .desc = row.desc,
                            .picture = techIcon(row),
                            .level = tech.level(),
                            .maxLevel = maxLevelOf(session().config, row),
                            .property = row.exttype,
                            .now = tech.next ? row.beforetxt : row.successtxt,
                            .next = tech.next ? row.successtxt : ""});
}

class TechDetailView : public Screen
{
public:
    TechDetailView(const TechRow& first, PlotId plot)
        : Screen("techUpgradeView", {.popIn = "bg"}), first_(first), plot_(plot)
    {
        onClick("Button_study", [this] { study(); });
        onClick("Button_now", [this] { studyAtOnce(); });
        keepFresh([this] { refresh(); });
    }

private:
    void refresh()
    {
        const TechData tech = techDataOf(first_);
        const TechRow* const next = tech.next;
        showSummary(Form(the<Node>("bg")), tech);
        setShown("Panel_needs", next);
        setShown("Panel_complete", !next);
        const bool allowed = next && !tech.teching && showTechConditions(the("Panel_conditions"), *next);
        setActive("Button_now", allowed);
        setActive("Button_study", allowed && isEnough(next->cost));
        if (!next) {
            setPrice(the<Node>("Button_now"), std::nullopt);
            return setTime(the<Node>("Button_study"), 0ms);
        }
        setPrice(the<Node>("Button_now"), priceOfResearchAtOnce(*next, plot_));
        showCosts(the("Panel_costs"), next->cost, "techNeed");
        setTime(the<Node>("Button_study"), std::chrono::round<Millis>(getTechUpgradeTime(*next, plot_)));
    }

    // Where the scholars are busy, a dialog offers the way to them.
    bool checkIdle()
    {
        const BuildingRow* const building = buildingAt(plot_);
        const Teching* const running = building ? techingIn(building->type) : nullptr;
        if (running)
            confirm(tr("TECHDETAILVIEW_TIPS_P1"),
                    [&tech = session().config[running->defid], school = buildingAt(running->index)->type] {
                        closeScreens();
                        goToScholars(tech, school);
                    });
        return !running;
    }

    void onExit() override
    {
        if (agreed_)
            order(*agreed_, false);
        Screen::onExit();
    }

    void order(const TechRow& tech, bool atOnce) const
    {
        session().send(msg::techUpLevel(TechnologyId(tech.techid), tech.level, plot_, atOnce));
    }

    void study()
    {
        if (const TechRow* const next = techDataOf(first_).next)
            confirm(tr("TECHVIEW_NORMALSTART"), [this, next] { studyShortly(*next); });
    }

    // Meanwhile the panel takes no taps, so that nothing is ordered twice. The order leaves as it closes.
    void studyShortly(const TechRow& tech)
    {
        agreed_ = &tech;
        lock(PAUSE_BEFORE_STUDY);
        after(PAUSE_BEFORE_STUDY, [this] {
            if (checkIdle())
                close();
            else
                agreed_ = nullptr;
        });
    }

    void studyAtOnce()
    {
        const TechRow* const next = techDataOf(first_).next;
        if (next && checkIdle())
            confirmPrice([this, next] { return priceOfResearchAtOnce(*next, plot_); },
                         [this, next] {
                             order(*next, true);
                             close();
                         });
    }

    const TechRow& first_;
    const PlotId plot_;
    const TechRow* agreed_ = nullptr; // to be studied after the pause
};

class TechingView : public Screen
{
public:
    explicit TechingView(const TechData& tech)
        : Screen("techingView", {.popIn = "bg"}), plot_(tech.teching->index)
    {
        showSummary(Form(the<Node>("bg")), tech);
        onClick("Button_immediately", [this] { finishForDiamonds(plot_, [this] { close(); }); });
        onClick("Button_useTools", [this] { useTools(); });
        setActive("Button_useTools", !session().user.get<ItemsPart>().pkg.empty());
        showProgress();
        every(0s, [this] { showProgress(); });
    }

private:
    void showProgress()
    {
        const BuildingWork work = workAt(plot_);
        const Clock& clock = session().device.clock;
        if (work.state != BuildingState::BUILDINGSTATE_WORK_STUDY || work.end.over(clock))
            return close();
        setText("Text_leftTime", formartSecTime(work.end.left(clock)));
        the<Bar>("Bar_time").setPercent(100 * work.end.share(clock));
        setPrice(the<Node>("Button_immediately"), getImmeCost(work));
    }

    void useTools()
    {
        if (!hasSpeedUpFor(USETYPE_STUDY))
            return showTips(tr("USE_PROP_NOT_NUMBER"));
        openSpeedUp(plot_);
        close();
    }

    const PlotId plot_; // where it runs, whichever building's tree is open
};

const Provides technology(openTechnology, [](PlotId plot, int techid) {
    const TechRow* const first = findTech(session().config, techid, 1, session().user.lord.countryId);
    if (!first)
        return showTips(tr("SECIENCE_NOT_FIND"));
    if (const TechData tech = techDataOf(*first); tech.teching && tech.next)
        open<TechingView>(tech);
    else
        open<TechDetailView>(*first, plot);
});

} // namespace
} // namespace research
