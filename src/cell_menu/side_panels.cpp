// The ranks of a fort's trial and of the night demon and the state of the throne, which take the place of the
// usual panel, and the list of the soldiers who are stationed on a tile.
#include "cell_menu/menu.hpp"
#include "cell_menu/panels.hpp"
#include "data/map/marches.hpp"
#include "data/number_text.hpp"
#include "data/tagged_name.hpp"
#include "data/texts.hpp"
#include "game/lord_card.hpp"
#include "kit/fraction.hpp"
#include "model/cross_war.hpp"
#include "model/fort_heroes.hpp"
#include "model/kingdom.hpp"
#include "net/codes.hpp"
#include "world/world_view.hpp"

namespace cell_menu {
namespace {

constexpr int TRIAL_RANKS = 5, CROSS_RANKS = 10; // that there is room for; the others scroll

struct DemonRanks
{
    std::optional<Json> content;
    EndTime leaves;
};

void takeDemonRanks(Session& session, const Content& c)
{
    session.user.get<DemonRanks>() = {Json(c), endInMillis(c["countdown"], session.device.clock)};
}
const Handles demonRanks({{MsgCode::MSG_MUMBO_RANKINIT, takeDemonRanks}});

const TellsOfCells trials([](Tile, CellNews& news) {
    const std::optional<FortHeroRankData>& trial = session().user.get<FortHeroesPart>().fortheroRankList;
    news.trialCooling = trial && !trial->CountExperTime.over(session().device.clock);
});

void addBlood(Lines& lines, std::string_view name, std::int64_t left, std::int64_t whole, bool fullIsRound)
{
    const Form blood = lines.add("Panel_blood");
    const float percent = percentOf(left, whole);
    blood.setText("exper_hero_name", name);
    blood.the<Bar>("LoadingBar_Blood_num").setPercent(percent);
    blood.setText("hp_num", left);
    blood.setText("next_general_blood_value",
                  fullIsRound && left == whole ? percentText(100) : percentText(percent, 2));
}

struct Rank
{
    int place = 0;
    std::string name;
    std::string points;
    bool isOwn = false;
};

Rank rankOf(const FortHeroRankInfo& rank, bool isOwn = false)
{
    return {rank.Ranking, rank.name, rank.HurtPercent, isOwn};
}

void showRank(const Form& row, const Rank& rank)
{
    row.setText("exper_ranking", rank.place);
    row.setText("exper_name", rank.name);
    row.setText("exper_num", numberText(rank.points));
    for (const std::string_view text : {"exper_ranking", "exper_name", "exper_num"})
        row.the<Text>(text).setColourName(rank.isOwn ? "teal" : "ink");
}

void addRanks(Lines& lines, const std::vector<Rank>& ranks, int inSight)
{
    if (ranks.empty())
        return lines.note(tr("RANK_NOBODY_YET"));
    lines.table(int(ranks.size()), inSight,
                [ranks](Node& row, int index) { showRank(Form(row), ranks[std::size_t(index)]); });
}

// The menu comes back with what the server says then.
void askAgain(Tile tile)
{
    hideOptMenu();
    pWorldMap()->visit(tile);
}

template<class Number>
std::optional<Number> ifAny(Number number)
{
    return number > 0 ? std::optional(number) : std::nullopt;
}

std::string_view colourOf(MarchRelation occ)
{
    if (occ == MARCH_OWN)
        return "ink";
    return occ == MARCH_ALLIED ? "ours" : "bad";
}

void addProgress(Lines& lines, std::string_view picture, std::string_view name, std::int64_t part,
                 std::int64_t whole)
{
    const Form line = lines.add("Panel_progress");
    line.setPicture("icon", picture);
    line.setText("Text_info", name);
    line.the<Bar>("LoadingBar_progress").setPercent(percentOf(part, whole));
    line.setText("Text_value", fraction(part, whole));
}

void addContest(Lines& lines, const Throne_CreateData& throne)
{
    lines.note(tr("MAPOPTMENULAYER_THRONE_INFO_TEXT_11"));
    lines.heading(throne.FamilyName.empty() ? tr("MAPOPTMENULAYER_THRONE_OCCUPY_NAME")
                                            : taggedName(throne.FamilyShorName, throne.FamilyName));
    lines.fact("icon/attack", tr("MAPOPTMENULAYER_THRONE_INFO_THRONE_OCCUPY_TEXT_20"),
               throne.Thronr_type == THRONE_HELD ? tr("MAPOPTMENULAYER_THRONE_OCCUPY_TEXT_20_P2")
                                                 : tr("MAPOPTMENULAYER_THRONE_OCCUPY_TEXT_20_P1"),
               "bad");
    addProgress(lines, "icon/throne", tr("MAPOPTMENULAYER_THRONE_INFO_THRONE_OCCUPY_MARAL"),
                throne.PeopleHeart, throne.PeopleHeartM);
    lines.divide();
    for (const auto& [id, curs] : throne.Steategy)
        if (const StrategyRow* const row = session().config.find(id))
            addProgress(lines, "icon/" + row->icon, row->name, curs, row->schedule);
}

void addReign(Lines& lines, const Throne_CreateData& throne, Tile tile)
{
    lines.note(tr("MAPOPTMENULAYER_THRONE_INFO_THRONE_TEXT_20"));
    lines.heading(throne.KingName.empty() ? tr("KINGDOMVIEW_OFFICER_TEXT_KINGNAME")
                                          : taggedName(throne.FamilyShorName, throne.KingName));
    if (!throne.ThroneKingTerm.over(session().device.clock))
        lines.fact("icon/time", tr("MAPOPTMENULAYER_THRONE_INFO_TEXT_18"), "")
            .countDown("Text_value", throne.ThroneKingTerm, [tile] { askAgain(tile); });
    lines.divide();
    lines.note(tr("MAPOPTMENULAYER_THRONE_INFO_TEXT_22"));
    lines.note(throne.ThroneKingdecl.empty() ? tr("KINGDOMVIEW_OFFICER_TEXT_NOTICE") : throne.ThroneKingdecl,
               "ink");
}

} // namespace

bool ThroneInfo(Lines& lines, const Facts& facts)
{
    if (facts.type() != POINT_THRONE || facts.map != MapKind::Home)
        return false;
    const Throne_CreateData& throne = session().user.get<ThronePart>().throne_create;
    if (throne.Thronr_type == THRONE_RULED)
        addReign(lines, throne, facts.tile);
    else
        addContest(lines, throne);
    return true;
}

bool initFortHeroRank(Lines& lines, const Facts& facts)
{
    const std::optional<FortHeroRankData>& trial = session().user.get<FortHeroesPart>().fortheroRankList;
    const GodGeneralRow* const god = facts.fortRank && trial ? session().config.find(trial->heroid) : nullptr;
    if (!god)
        return false;
    addBlood(lines, god->name, trial->surplusBlood, god->hp, true);
    lines.timeLeft("icon/time", tr("MAPOPTMENULAYER_FORT_HERO_EXPER_PANEL_TEXT_20"), trial->CountTime);
    lines.fact("icon/trial", tr("FORT_TRIAL_ATTEMPTS"), numberText(trial->SurplusNum));
    if (facts.news.trialCooling)
        lines.fact("icon/speed", tr("FORT_TRIAL_NEXT"), "")
            .countDown("Text_value", trial->CountExperTime, [tile = facts.tile] { askAgain(tile); });
    lines.fact("icon/fort", tr("FORTEXPERIMENT_PILES"), fraction(trial->nowNum, trial->allNum));
    lines.fact("icon/attack", tr("FORTEXPERIMENT_DAMAGE"), shareText(trial->addHurt), "good");
    lines.divide();
    lines.heading(tr("MAPOPTMENULAYER_FORT_HERO_EXPER_PANEL_TEXT_25"));
    std::vector<Rank> ranks;
    for (const FortHeroRankInfo& rank : trial->RankList)
        ranks.push_back(rankOf(rank));
    addRanks(lines, ranks, TRIAL_RANKS);
    if (trial->meInfo)
        showRank(lines.add("exper_rank_cell"), rankOf(*trial->meInfo, true));
    return true;
}

bool initmumboRank(Lines& lines, const Facts& facts)
{
    const DemonRanks& demon = session().user.get<DemonRanks>();
    if (!demon.content || !facts.cell || !facts.cell->boss || !facts.cell->boss->newType)
        return false;
    const Json& told = *demon.content;
    addBlood(lines, session().config[BossId(told["bossId"].toInt())].name, told["curHp"].toInt(),
             told["allHp"].toInt(), false);
    lines.timeLeft("icon/time", tr("MUMBOCOMING_TIMEHAVE"), demon.leaves);
    lines.divide();
    lines.heading(tr("EVENT_HEROFIGHT_HURT_TITLE"));
    std::vector<Rank> ranks;
    for (const Json entry : told["list"])
        ranks.push_back({int(ranks.size()) + 1, entry["name"].toText(), entry["hurt"].toText()});
    addRanks(lines, ranks, TRIAL_RANKS);
    return true;
}

bool initCrossScoreRank(Lines& lines, const Facts& facts)
{
    if (facts.map != MapKind::Cross || facts.type() != POINT_THRONE)
        return false;
    lines.heading(tr("MAPOPTMENULAYER_CROSS_SCORE_RANK_TEXT_26"));
    std::vector<Rank> ranks;
    for (const CrossScoreRank& rank : session().user.get<CrossWarPart>().scoreRank)
        ranks.push_back({int(ranks.size()) + 1, tr("WITH_NOTE", rank.rname, tr("CROSS_SERVER", rank.Severid)),
                         concat(rank.score), rank.uid == session().user.lord.uid});
    if (!ranks.empty()) {
        const Form head = lines.add("exper_rank_cell");
        head.setText("exper_ranking", "");
        head.setText("exper_name", tr("MAPOPTMENULAYER_CROSS_SCORE_RANK_TEXT_23"));
        head.setText("exper_num", tr("MAPOPTMENULAYER_CROSS_SCORE_RANK_TEXT_24"));
    }
    addRanks(lines, ranks, CROSS_RANKS);
    return true;
}

void initStationInfo(const Form& menu, Tile tile)
{
    const Tile centre = buildingTileOf(gameMap(), tile);
    std::vector<TroopLineData> stationed;
    for (const auto& [id, line] : gameMap().get<MarchesPart>().troopData)
        if (line.ori == centre && (line.status == EXPED_STATE_STATIONED || line.status == THRONE_DEFEND))
            stationed.push_back(line);
    menu.setShown("stationInfo", !stationed.empty());
    TableView& list = menu.the<TableView>("stationList");
    showEach(list, stationed, [](const Form& row, const TroopLineData& line) {
        row.setText("stationText", taggedName(line.shorName, line.name));
        row.the<Text>("stationText").setColourName(colourOf(line.occ));
    });
    list.onTap([stationed](int index) {
        if (const TroopLineData* const line = findLine(gameMap(), stationed[std::size_t(index)].id);
            line && line->uid != session().user.lord.uid)
            open<LordCard>(LordFacts{.uid = line->uid,
                                     .name = line->name,
                                     .fightPower = ifAny(line->power),
                                     .familyName = line->familyName,
                                     .degree = ifAny(line->degree)});
    });
}

} // namespace cell_menu
