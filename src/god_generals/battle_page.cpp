#include "god_generals/battle_page.hpp"

#include "data/config/troops.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/actors/effects.hpp"
#include "game/open/marches.hpp"
#include "game/open/rank_rewards.hpp"
#include "kit/fraction.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/help.hpp"
#include "kit/rank_table.hpp"
#include "kit/tier_list.hpp"
#include "kit/tips.hpp"
#include "model/alliance.hpp"
#include "model/god_battle.hpp"
#include "net/msg/forts.hpp"

namespace god_generals {
namespace {

constexpr std::int64_t FULL_FORCE = 500'000;
constexpr Colour BEATEN{95, 95, 95};
constexpr std::string_view SIDES[]{"Panel_left", "Panel_right"};

std::string stateLine(MarchStatus status)
{
    switch (status) {
    case GODGENERAL_WAIT:
        return tr("TID_ASSEMBLE");
    case GODGENERAL_FIGHT:
        return tr("TCN1_HRMOVE");
    case GODGENERAL_REST:
        return tr("EVENTHEROFIGHLAYER_TRUCE");
    default:
        return tr("ACTIVITY_END");
    }
}

// The steps of merit.
class GodGeneralRewaredView : public Screen
{
public:
    explicit GodGeneralRewaredView(const Json& reply)
        : Screen("godGeneralRewards", {.popIn = "bg"}), merit_(reply["sc"].toInt())
    {
        constexpr ClaimState STATES[]{ClaimState::BelowTarget, ClaimState::Claimed, ClaimState::Claimable};
        for (const Json entry : reply["list"])
            if (const GodRewardRow* const row = session().config.find(GodRewardId(entry["defId"].toInt())))
                steps_.push_back({row, STATES[std::clamp<std::int64_t>(entry["st"].toInt(), 0, 2)]});
        std::ranges::stable_sort(steps_, {}, [](const Step& step) { return step.row->awardCondition; });
        setText("Text_score", tr("EVENTHEROFIGHTRANK_EXPLOITS", numberText(merit_)));
        on(MsgCode::GOD_GENERAL_BATTLE_RECEIVE, [this](const Content& c) {
            for (Step& step : steps_)
                if (step.row->id.number() == c["defId"].toInt())
                    step.state = ClaimState::Claimed;
            show();
        });
        show();
    }

private:
    struct Step
    {
        const GodRewardRow* row;
        ClaimState state;
    };

    void show()
    {
        std::vector<Tier> tiers;
        for (const auto& [row, state] : steps_)
            tiers.push_back(
                {.title = tr("HERO_FIGHT_NEED_EXPLOITS", numberText(row->awardCondition)),
                 .have = merit_,
                 .need = row->awardCondition,
                 .rewards = row->award,
                 .state = state,
                 .claim = [this, id = int(row->id.number())] { send(msg::godGeneralReceive(id)); }});
        showTiers(the("Panel_table"), std::move(tiers));
    }

    const std::int64_t merit_;
    std::vector<Step> steps_;
};

// Each record of the reply lists who has struck at its god-general, so a camp's lords stand in the other's.
class EventHeroFightRank : public Screen
{
public:
    explicit EventHeroFightRank(const Json& reply)
        : Screen("EventHeroFightRank", {.popIn = "bg_frame"}), camps_(reply["list"])
    {
        if (const GodFightRow* const fight = session().user.get<GodBattlePart>().fight)
            for (std::size_t tab = 0; tab < 2; ++tab)
                if (const auto side = fight->sideOf(SoldierId(camps_.at(tab)["heroId"].toInt())))
                    setText(tab == 0 ? "Button_hurt" : "Button_score", fight->sides[*side].name);
        the<Tabs>("Tabs").onChoose([this](int tab) { initInfoTab(tab); });
        the<Tabs>("Tabs").choose(0);
        initInfoTab(0);
        on(MsgCode::ACTIVITY_LIMIT_REWARDS, [](const Content& c) { openTimeLimitRewards(c); });
    }

private:
    void initInfoTab(int tab)
    {
        constexpr std::size_t MOST = 100;
        const Json rows = camps_.at(tab == 0 ? 1 : 0)["list"];
        Ranks ranks{.count = int(std::min(MOST, rows.size())),
                    .fill = [rows](const Form& row,
                                   int index) { setData(row, rows.at(std::size_t(index)), index + 1); },
                    .isAnother = true};
        for (int index = ranks.count; index-- > 0;)
            if (PlayerId(rows.at(std::size_t(index))["id"].toInt()) == session().user.lord.uid)
                ranks.own = index;
        showRanks(the("next_bg"), std::move(ranks));
    }

    static void setData(const Form& row, const Json& lord, int rank)
    {
        const GodRewardRow* const prize = session().config.find(GodRewardId(rank));
        row.setText("cell_name", taggedName(lord["sfname"].toText(), lord["dm"].toText()));
        row.setText("cell_lv", lord["lv"].toInt());
        row.setText("cell_hurt", lord["nm"].toInt());
        showRewardStrip(row.the("cell_reward"), prize ? prize->awards : ItemAmounts());
    }

    const Json camps_;
};

const GalleryEntry battle("God-generals: battle", [] {
    open<GodGeneralBattle>(Json::parse(R"({"status":169,"time":600000,"list":[
        {"id":6007,"num":5200,"power":48000,"hp":1200000},{"id":6005,"num":3900,"power":31000,"hp":640000}]})")
                               .value(),
                           FortId());
});

} // namespace

std::string figureOf(SoldierId godGeneral)
{
    return "shengjiang_quansheng_" + session().config[godGeneral].icon;
}

std::string skyOf(SoldierId godGeneral)
{
    return "god-sky/" + session().config[godGeneral].icon;
}

GodGeneralBattle::GodGeneralBattle(const Json& reply, FortId fort) : Screen("godGeneralBattle")
{
    onClick("Button_rank", [this, fort] {
        ask(msg::godGeneralRank(fort), [this](const Content& c) { openChild<EventHeroFightRank>(c); });
    });
    onClick("Button_reward", [this] {
        ask(msg::godGeneralReward(), [this](const Content& c) { openChild<GodGeneralRewaredView>(c); });
    });
    onClick("Button_about", [] { showHelp(HELP_GOD_BATTLE); });
    for (const MsgCode news : {MsgCode::HERO_FIGHT_WAR, MsgCode::HERO_FIGHT_ADD})
        on(news, [this](const Content&) { send(msg::godGeneralBattle()); });
    on(MsgCode::GOD_GENERAL_BATTLE, [this](const Content& c) { show(c); });
    Armature& fire = the("Node_Ani").add(createAnimation("godTroopsEffect", playHeroTroopLine));
    fire.setSpeed(0.8f);
    show(reply);
}

void GodGeneralBattle::show(const Json& reply)
{
    status_ = MarchStatus(reply["status"].toInt());
    setText("Text_State", stateLine(status_));
    setShown("Image_EndTime", status_ != GODGENERAL_FIGHT && reply.has("time"));
    countDown("Text_endTime", endInMillis(reply["time"], session().device.clock),
              [this] { setShown("Image_EndTime", false); });
    for (std::size_t side = 0; side < std::size(SIDES); ++side)
        showSide(side, reply["list"]);
    if (status_ == GODGENERAL_OVER)
        showResult(reply["list"]);
}

void GodGeneralBattle::showSide(std::size_t side, const Json& sides)
{
    const Form form(the(SIDES[side]));
    const Json told = sides.at(side);
    const SoldierId god(told["id"].toInt());
    const std::int64_t hp = told["hp"].toInt();
    const float percent = percentOf(hp, fullHealthOf(session().config, god));
    form.setPicture("Image_sky", skyOf(god));
    form.setPicture("bg_icon", figureOf(god));
    form.the<Node>("bg_icon").setTint(WHITE);
    form.setShown("Image_vectory", false);
    form.setText("Text_name", session().config[god].name);
    form.setText("Text_num", told["num"].toInt());
    form.setText("Text_attack", tr("LABEL_AND_VALUE", tr("GODGENERALBATTLE_CURRENTFORCE"),
                                   fraction(told["power"].toInt(), FULL_FORCE)));
    form.the<Bar>("LoadingBar_blood").setPercent(percent);
    form.setText("Text_blood_value", hp);
    form.setText("Text_Percent", percentText(percent, 2));

    const bool isOurs = told["state"].toInt() == 1, isTheirs = sides.at(1 - side)["state"].toInt() == 1;
    const Tile target = readTile(told);
    form.setShown("Button_open", status_ != GODGENERAL_OVER && (isOurs || !isTheirs));
    form.setText("Button_open", isOurs ? tr("GODGENERALBATTLE_JOINBATTLE") : tr("GODGENERALBATTLE_SIGNUP"));
    form.onClick("Button_open", [this, isOurs, god, target] {
        if (!hasAlliance())
            return showTips(tr("GODGENERALBATTLE_JOINALLIANCE"));
        isOurs ? join(target) : signUp(god);
    });
}

void GodGeneralBattle::showResult(const Json& sides)
{
    const bool leftWins = sides.at(0)["hp"].toInt() > sides.at(1)["hp"].toInt();
    for (const bool won : {true, false}) {
        const Form side(the(SIDES[won == leftWins ? 0 : 1]));
        side.setShown("Image_vectory", true);
        side.setPicture("Image_result", won ? "icon/trophy" : "icon/flag-white");
        side.setText("Text_result", won ? tr("GOD_BATTLE_WON") : tr("GOD_BATTLE_LOST"));
        if (!won)
            side.the<Node>("bg_icon").setTint(BEATEN);
    }
}

void GodGeneralBattle::signUp(SoldierId godGeneral)
{
    if (ownDegree() != DEGREE_LEADER && ownDegree() != DEGREE_DEPUTY)
        return showTips(tr("GODGENERALBATTLE_LEADERSIGNUP"));
    confirm(tr("GODGENERALBATTLE_CONFIRMJOIN"),
            [this, godGeneral] { send(msg::heroFightAdd(int(godGeneral.number()))); });
}

void GodGeneralBattle::join(Tile target)
{
    if (status_ != GODGENERAL_WAIT)
        return showTips(status_ == GODGENERAL_FIGHT ? tr("FIGHTING_NOT_TROOP") : tr("TRUCEING_NOT_TROOP"));
    closeScreens();
    startMarch(target, GODGENERAL_BATTLE_MASS);
}

} // namespace god_generals
