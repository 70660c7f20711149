// The hall's first page: all god-generals, the forts of the chosen one, and his trial.
#include "data/config/map.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/actors/effects.hpp"
#include "game/coordinates.hpp"
#include "game/map_pictures.hpp"
#include "game/open/marches.hpp"
#include "game/rewards.hpp"
#include "god_generals/hall.hpp"
#include "kit/copies.hpp"
#include "kit/countdown.hpp"
#include "kit/fraction.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/help.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "kit/rank_table.hpp"
#include "kit/selection_grid.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "kit/tooltip.hpp"
#include "model/fort_overview.hpp"
#include "net/msg/forts.hpp"

namespace god_generals {
namespace {

const GodGeneralRow& currentRow(const FortHeroData& god)
{
    return session().config[god.heroDefid];
}

// A trial stays at the level at which it began.
const GodGeneralRow& shownRow(const FortHeroData& god)
{
    return god.open ? session().config[GodGeneralId(god.startId)] : currentRow(god);
}

// 1 the lord's alliance, 0 another, -1 none.
int holderOf(const FortRow& fort)
{
    return session().user.get<FortOverviewPart>().holderOf(fort.id).mine;
}

// Ours, another alliance's, nobody's; one that is fought over counts as nobody's.
int occTypeOf(const FortRow& fort)
{
    const int type = session().user.get<FortOverviewPart>().holderOf(fort.id).vType;
    if (type == FORT_NORMAL || type == FORT_CONTESTED)
        return 3;
    return holderOf(fort) == 1 ? 1 : 2;
}

class FortHeroInfo : public Screen
{
public:
    explicit FortHeroInfo(const GodGeneralRow& god, FortId fort = {})
        : Screen("fortheroInfoLayer", {.popIn = "bg"})
    {
        setText("Text_title", god.name);
        setPicture("Image_sky", concat("god-sky/", god.icon));
        setPicture("Image_bust", concat("shengjiang_bansheng_", god.icon));
        showStars(the("Panel_index"), god.bookstar);
        onClick("Button_about", [] { showHelp(HELP_FORTS); });
        setShown("Panel_ofFort", bool(fort));
        if (const FortRow* const row = session().config.find(fort))
            setText("newFortName", row->name);
    }
};

const GalleryEntry cardOfFort("God-generals: a fort's card", [] {
    const FortRow& fort = *session().config.all<FortRow>().begin();
    if (const GodGeneralRow* const god = godGeneralOf(session().config, fort.herotype))
        open<FortHeroInfo>(*god, fort.id);
});

class FortRankView : public Screen
{
public:
    FortRankView() : Screen("fortRankview", {.popIn = "bg"})
    {
        const FortHeroHistoryRankData& past = heroes().fortheroHistoryRankList;
        const GodGeneralRow* const god = session().config.find(past.heroid);
        setShown("Node_up", god != nullptr);
        setShown("not_exper_rank", !god);
        if (!god)
            return;
        setPicture("Image_head", heroSmallHeadIcon(god->icon));
        setText("exper_name", session().config[past.heroName].name);
        setText("Rank_time", GetSecRankTime(past.time));
        setText("kill_num", fraction(past.killNum, god->bossnum));
        setText("pile_num", fraction(past.nowNum, past.allNum));
        showRanks(the("Panel_ranks"),
                  {.count = int(past.RankList.size()),
                   .fill = [god, rows = past.RankList](
                               const Form& row, int index) { showRank(row, *god, rows[std::size_t(index)]); },
                   .hasOwnRow = false});
    }

private:
    static void showRank(const Form& row, const GodGeneralRow& god, const FortHeroHistoryRankInfo& rank)
    {
        constexpr std::size_t MOST_REWARDS = 3;
        ItemAmounts rewards = trialRewardOf(session().config, god, rank.Ranking);
        rewards.resize(std::min(MOST_REWARDS, rewards.size()));
        row.setText("Text_name", rank.name);
        row.setText("Text_level", rank.level);
        row.setText("Text_hurt", numberText(rank.HurtPercent));
        row.setText("Text_points", numberText(rank.Integal));
        showRewardStrip(row.the("Panel_reward"), rewards);
    }
};

class FortExperiment : public Screen
{
public:
    explicit FortExperiment(FortId fort)
        : Screen("fortExperiment"), hallsFort_(session().config[fort]), cp_(&hallsFort_)
    {
        onClick("Button_friend",
                [this] { showTooltip(the<Node>("Button_friend"), tr("FORTEXPERIMENT_TIPS_AMICABLE")); });
        onClick("Button_portrait", [this] { openChild<FortHeroInfo>(currentRow(mPitchHero_)); });
        onClick("Button_open", [this] { mPitchHero_.open ? attack() : openTrial(); });
        onClick("Button_rank", [this] {
            ask(msg::worldfortherohoistoryrankgeneral(shownRow(mPitchHero_).herotype),
                [this](const Content&) { openChild<FortRankView>(); });
        });
        on(MsgCode::WORLD_FORT_HERO_OPEN, [this](const Content&) {
            showCommonAnimation(ALL_COMMON_OPEN_EXPER);
            send(msg::worldfortherogeneral({cp_->x, cp_->y}), {.locks = "Button_open"});
        });
        on(MsgCode::WORLD_FORTRESS_FAMILY_INIT, [this](const Content&) { initInfo(); });
        initInfo();
    }

private:
    void initInfo()
    {
        allHeroData_ = heroes().fortheroData;
        std::ranges::stable_sort(allHeroData_, {}, [this](const FortHeroData& god) {
            return std::pair(currentRow(god).herotype != hallsFort_.herotype, !god.owner);
        });
        std::vector<int> types;
        for (const FortHeroData& god : allHeroData_)
            types.push_back(currentRow(god).herotype);
        setShown("Panel_card", !types.empty());
        gods_.show(types);
    }

    [[nodiscard]] const FortHeroData& godOf(int herotype) const
    {
        return *std::ranges::find(allHeroData_, herotype,
                                  [](const FortHeroData& god) { return currentRow(god).herotype; });
    }

    static void showHead(const Form& cell, const FortHeroData& god)
    {
        cell.setPicture("Image_head", heroSmallHeadIcon(currentRow(god).icon));
        cell.the<Image>("Image_head").setGrey(!god.cur && !god.owner);
        cell.setText("Text_headName", shownRow(god).name);
        cell.setShown("Panel_friendship", true);
        cell.setText("Text_friendship", currentRow(god).leveltxt);
        cell.setShown("left_open", god.open);
        cell.setShown("Image_this", god.cur);
        showStars(cell.the("Panel_headStars"), shownRow(god).bookstar);
    }

    void setHeroInfo(const FortHeroData& god)
    {
        mPitchHero_ = god;
        const GodGeneralRow& current = currentRow(god);
        showGodGeneral(*this, current.icon);
        setText("Text_name", shownRow(god).name);
        showStars(the("Panel_stars"), shownRow(god).bookstar);
        showHealth();
        showFriendship();
        showCopies(
            the("Panel_rewards"), "itemCell", current.pilesRewards.size(),
            [&current](Node& cell, std::size_t index) { showItem(cell, current.pilesRewards[index]); });
        setShown("Button_rank", god.owner);
        setText("Button_open",
                god.open ? tr("MAPOPTMENULAYER_TEXT_EXPERTITLE") : tr("FORTEXPERIMENT_BUTTON_OPEN_P1"));
        const std::string counter =
            god.open ? tr("LABEL_AND_VALUE", tr("FORTEXPERIMENT_NEXT_SURPLUS_VALUE_P1"), god.CurNum)
                     : tr("LABEL_AND_VALUE", tr("FORTEXPERIMENT_ACTIVITY"), numberText(god.active));
        setText("Text_attempts", god.owner ? counter : tr("FORTLAYER_NEWADDDESC31"));
        the<Text>("Text_attempts").setColourName(god.owner ? "ink" : "bad");
        showTimes();
        getFortFort(current.herotype);
    }

    void showHealth()
    {
        const FortHeroData& god = mPitchHero_;
        const std::int64_t whole = shownRow(god).hp, left = god.open ? god.surplusBlood : whole;
        const float percent = percentOf(left, whole);
        the<Bar>("LoadingBar_hp").setPercent(percent);
        setText("Text_hp", god.owner ? concat(numberText(left), "  ·  ",
                                              left == whole ? percentText(100) : percentText(percent, 2))
                                     : numberText(left));
        setShown("Panel_details", god.owner);
        setText("Text_piles",
                tr("LABEL_AND_VALUE", tr("FORTEXPERIMENT_PILES"), fraction(god.nowNum, god.allNum)));
        setText("Text_damage",
                tr("LABEL_AND_VALUE", tr("FORTEXPERIMENT_DAMAGE"), percentText(god.addHurt * 100)));
    }

    void showFriendship()
    {
        const GodGeneralRow& current = currentRow(mPitchHero_);
        const GodGeneralRow* const next = session().config.find(current.nextid);
        setText("Text_amity",
                tr("LABEL_AND_VALUE", tr("FORTEXPERIMENT_NEXT_GENERAL_AMICABLE_VALUE"), current.leveltxt));
        the<Bar>("LoadingBar_friend").setPercent(next ? percentOf(mPitchHero_.amityExp, next->exp) : 0);
        setText("Text_amityExp", next ? fraction(mPitchHero_.amityExp, next->exp) : "-/-");
    }

    void showTimes()
    {
        const FortHeroData& god = mPitchHero_;
        const bool cools = god.open && !god.cooling.over(session().device.clock);
        for (const std::string_view line : {"Text_time", "Text_cooling"})
            stopCountDown(the<Node>(line));
        setText("Text_time", tr("FORTEXPERIMENT_TIPS_OPEN_TIME_P1"));
        if (god.open)
            ::countDown(
                the<Node>("Text_time"),
                {.end = god.countdown, .format = labelledTime(tr("FORTEXPERIMENT_TIPS_OPEN_TIME_P2"))});
        if (cools)
            ::countDown(the<Node>("Text_cooling"),
                        {.end = god.cooling,
                         .then = [this] { showTimes(); },
                         .format = labelledTime(tr("FORTEXPERIMENT_COOLINGTIMES"))});
        setShown("Text_cooling", cools);
        setActive("Button_open", god.owner && !cools);
        for (const std::string_view holder : {"Panel_times", "Panel_card"}) // one line more or less
            the(holder).arrange();
    }

    // Our own first, then those of others. The hall's fort stays chosen unless only another one is ours.
    void getFortFort(int herotype)
    {
        mFortHero_.clear();
        for (const FortRow& fort : session().config.all<FortRow>())
            if (fort.herotype == herotype)
                mFortHero_.push_back(&fort);
        std::ranges::sort(mFortHero_, {},
                          [](const FortRow* fort) { return std::pair(occTypeOf(*fort), fort->x); });
        if (cp_->herotype != herotype && hallsFort_.herotype == herotype)
            cp_ = &hallsFort_; // back from a look at another god-general
        const auto best =
            std::ranges::max_element(mFortHero_, {}, [](const FortRow* fort) { return holderOf(*fort); });
        if (best != mFortHero_.end() &&
            (cp_->herotype != herotype || (holderOf(**best) == 1 && holderOf(*cp_) != 1)))
            cp_ = *best;
        showForts();
    }

    void showForts()
    {
        showCopies(the("Panel_forts"), "godFort", mFortHero_.size(),
                   [this](Node& cell, std::size_t index) { showFort(Form(cell), *mFortHero_[index]); });
    }

    void showFort(const Form& cell, const FortRow& fort)
    {
        constexpr std::string_view COLOURS[]{"light-grey", "light-red", "light-blue"};
        const Tile place{fort.x, fort.y};
        const int holder = std::clamp(holderOf(fort), -1, 1);
        cell.setPicture("Image_icon", getFortIcon(fort));
        cell.setText("Text_fortName", fort.name);
        cell.setText("Text_point", coordinatesText(place));
        for (const std::string_view text : {"Text_fortName", "Text_point"})
            cell.the<Text>(text).setColourName(COLOURS[holder + 1]);
        cell.setShown("Image_chosen", &fort == cp_);
        cell.setShown("Panel_inTrial", mPitchHero_.open && mPitchHero_.place == place);
        cell.onClick("Button_point", [place] { jumpToPlace({place, MapKind::Home}); });
        cell.onClick("Button_choose", [this, &fort, holder] {
            if (holder != 1)
                return showTips(holder == 0 ? tr("FORTEXPERIMENT_TIPS_ENERMY_OCCUPY")
                                            : tr("FORTEXPERIMENT_TIPS_NO_OCCUPY"));
            cp_ = &fort;
            showForts();
        });
    }

    void openTrial() { send(msg::worldfortheroopengeneral({cp_->x, cp_->y})); }

    void attack()
    {
        if (mPitchHero_.CurNum == 0)
            return showTips(tr("FORTEXPERIMENT_CHALLENGETIMES"));
        const Tile place = mPitchHero_.place;
        closeHall();
        startMarch(place, HERO_EXPER);
    }

    const FortRow& hallsFort_; // from which the hall was opened
    const FortRow* cp_;        // where a trial would open; never null
    std::vector<FortHeroData> allHeroData_;
    FortHeroData mPitchHero_;
    std::vector<const FortRow*> mFortHero_;
    SelectionGrid<int> gods_{
        the<TableView>("Table_heroes"),
        {.fill = [this](Node& cell, int herotype) { showHead(Form(cell), godOf(herotype)); },
         .selected =
             [this](std::optional<int> herotype) {
                 if (herotype)
                     setHeroInfo(godOf(*herotype));
             }}};
};

} // namespace

std::unique_ptr<Screen> makeTrialPage(FortId fort)
{
    return std::make_unique<FortExperiment>(fort);
}

} // namespace god_generals
