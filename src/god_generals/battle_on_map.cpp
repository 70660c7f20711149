// The battle on the world map: the flag on its field, the god-generals by their forts, their columns; and the
// ways in which the lord's own army joins and follows it.
#include "data/config/troops.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/actors/formation.hpp"
#include "game/cell_actions.hpp"
#include "game/exped_path.hpp"
#include "game/open/god_generals.hpp"
#include "game/open/marches.hpp"
#include "kit/countdown.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "kit/soldier_cell.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "kit/unfolding_list.hpp"
#include "model/alliance.hpp"
#include "model/god_battle.hpp"
#include "net/msg/forts.hpp"
#include "world/map_effects.hpp"
#include "world/world_view.hpp"

#include <numbers>

namespace god_generals {
namespace {

constexpr float END_DISTANCE = 90; // from the field's middle, where the columns face each other
constexpr Seconds CLOSING_IN{1.5};
constexpr Millis FALLING_IN = 1s;   // before a column sets out
constexpr Millis AHEAD_ENOUGH = 3s; // for one that marches to leap to where its server has it

const GodBattlePart& battle()
{
    return session().user.get<GodBattlePart>();
}

// One side: its armies wait behind the place of its god-general, and then march with him.
class HeroFightTroopMatrix
{
public:
    HeroFightTroopMatrix(WorldMapView& world, SoldierId god, Vec2 start, Vec2 field)
        : world_(world), god_(god), start_(start), field_(field),
          figures_(world.skyLayer().make<HeroTroopsAniNode>(god, start, field)), shown_(keptOnMap(figures_))
    {
        figures_.setName(concat("column_", god.number()));
        figures_.setPosition(start);
    }

    void addArmy(const GodGeneralHost& host)
    {
        if (host.num == std::exchange(num_, host.num))
            return;
        std::vector<HeroTroopsAniNode::Army> armies;
        for (const GodGeneralHost::Army& told : host.list) {
            HeroTroopsAniNode::Army& army = armies.emplace_back();
            army.name = told.taggedName();
            army.flag = told.flag;
            for (const auto& [kind, count] : told.ls)
                army.soldiers.push_back(kind);
        }
        figures_.addArmys(armies);
        figures_.doAction(march_ ? MANI_STATE_MOVE : MANI_STATE_IDLE, getDirPTP(start_, field_));
    }

    void initTroops(const HeroFightTroopLineData& line)
    {
        const Clock& clock = session().device.clock;
        const Millis left = line.end.left(clock);
        if (march_ && march_->left(clock) - left < AHEAD_ENOUGH)
            return;
        const bool marched = std::exchange(march_, line.end).has_value();
        const bool setsOut = line.end.whole() - left < FALLING_IN;
        arrives_ = clock.elapsed() + left + (setsOut ? FALLING_IN : 0ms);
        if (marched)
            return;
        figures_.armyMoveEffect();
        figures_.doAction(MANI_STATE_MOVE, getDirPTP(start_, field_));
        if (Actor* const god = figures_.heroAni())
            god->setVisible(true);
        if (setsOut)
            figures_.heroOutAni();
        Node& tag = figures_.heroNode().add(loadLayout("Node_HeroFightIcon"));
        Form(tag).setText("Text_1", session().config[god_].name);
        tag.setAnchor({0.5f, 0});
        tag.setPosition({0, 190});
        path_ = keptOnMap(world_.groundLayer().make<ExpedPath>(std::vector{start_, field_},
                                                               PathStyle{.occ = MARCH_GOD_BATTLE}));
    }

    // For every frame. True once, when it has arrived.
    bool move()
    {
        if (!march_ || arrived_)
            return false;
        const Vec2 way = field_ - start_;
        const Millis left = arrives_ - session().device.clock.elapsed();
        const Millis whole = std::max(march_->whole(), 1ms);
        const float share = std::clamp(1 - float(left.count()) / float(whole.count()), 0.f, 1.f);
        figures_.setPosition(start_ + way * (share * (1 - END_DISTANCE / way.length())));
        figures_.setZOrder(-int(figures_.position().y));
        arrived_ = share >= 1;
        if (arrived_)
            figures_.armyMove(CLOSING_IN, std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
        return arrived_;
    }

    [[nodiscard]] bool marches() const { return march_.has_value(); }

private:
    WorldMapView& world_;
    const SoldierId god_;
    const Vec2 start_;
    const Vec2 field_;
    HeroTroopsAniNode& figures_;
    Scoped shown_;
    Scoped path_;
    std::int64_t num_ = 0;
    std::optional<EndTime> march_; // by its server
    Millis arrives_{0};            // its figures
    bool arrived_ = false;
};

class GodBattleOnMap : public MapFeature
{
public:
    explicit GodBattleOnMap(WorldMapView& view) : MapFeature(view)
    {
        keepFresh([this] { followRecords(); });
        every(0s, [this] { moveColumns(); });
    }

private:
    [[nodiscard]] Vec2 startOf(std::size_t side) const { return world().placeOf(fight_->sides[side].pos); }
    [[nodiscard]] Vec2 field() const { return mix(startOf(0), startOf(1), 0.5f); }

    void followRecords()
    {
        if (const GodFightRow* const fight = battle().runs() ? battle().fight : nullptr; fight != fight_)
            setUp(fight);
        if (!fight_)
            return;
        for (Node* const god : standing_)
            god->setVisible(true); // a host that marches hides its own
        std::erase_if(columns_, [](const auto& column) {
            return std::ranges::count(battle().hosts, column.first, &GodGeneralHost::tid) == 0;
        });
        for (const GodGeneralHost& host : battle().hosts)
            if (const std::optional<std::size_t> side = fight_->sideOf(host.hid))
                follow(host, *side);
    }

    void follow(const GodGeneralHost& host, std::size_t side)
    {
        const auto& lines = world().state().get<MarchesPart>().heroFightTroopData;
        const auto line = lines.find(host.tid);
        std::unique_ptr<HeroFightTroopMatrix>& column = columns_[host.tid];
        if (!column || (column->marches() && line == lines.end()))
            column = std::make_unique<HeroFightTroopMatrix>(world(), host.hid, startOf(side), field());
        column->addArmy(host);
        if (line != lines.end())
            column->initTroops(line->second);
        standing_[side]->setVisible(line == lines.end());
    }

    void setUp(const GodFightRow* fight)
    {
        fight_ = fight;
        columns_.clear();
        scenery_.clear();
        if (!fight)
            return;
        Armature& flag = world().skyLayer().make<Armature>("qizi_1");
        flag.setName("fightIcon");
        flag.play(sideOf(MARCH_AGAINST_PLAYER));
        flag.setScale(1.6f);
        flag.setPosition(field());
        flag.setZOrder(-int(field().y));
        scenery_.push_back(keptOnMap(flag));
        for (std::size_t side = 0; side < standing_.size(); ++side) {
            auto& god =
                world().skyLayer().make<TroopsAniNode>(HeroId(), std::nullopt, fight->sides[side].heroId);
            god.setName(concat("name_", fight->sides[side].buildId.number()));
            god.setPosition(startOf(side));
            god.doAction(MANI_STATE_IDLE, getDirPTP(startOf(side), field()));
            standing_[side] = &god;
            scenery_.push_back(keptOnMap(god));
        }
    }

    void moveColumns()
    {
        bool haveMet = false;
        for (auto& [id, column] : columns_)
            haveMet = column->move() || haveMet;
        if (haveMet)
            addFightAnimation(world().skyLayer(), field());
    }

    const GodFightRow* fight_ = nullptr;
    std::vector<Scoped> scenery_;
    std::array<Node*, 2> standing_{};
    std::map<MarchId, std::unique_ptr<HeroFightTroopMatrix>> columns_;
};
const OnMap<GodBattleOnMap> onMap(ON_WORLD_MAP);

// The windows over the cross-server map tell of it, too.
class AsksForBattle : public MapFeature
{
public:
    explicit AsksForBattle(WorldMapView& view) : MapFeature(view) { session().send(msg::heroFightFortIds()); }
};
const OnMap<AsksForBattle> asksForBattle(ON_SERVED_MAPS);

// --- Joining it ---

bool mayRallyForGodGeneral(Tile)
{
    std::string obstacle;
    if (!hasAlliance())
        obstacle = tr("CN2_10297");
    else if (!battle().heroId)
        obstacle = tr("CN2_10327");
    else if (!battle().runs())
        obstacle = tr("CN2_10337");
    if (!obstacle.empty()) {
        showTips(obstacle, Tip::Red);
        return false;
    }
    return true;
}

void rallyForGodGeneral(Tile tile)
{
    // Armies gather at their own god-general's fort, whichever of the two was tapped.
    const std::optional<std::size_t> side = battle().fight->sideOf(battle().heroId);
    startMarch(side ? getCoordByFortId(battle().fight->sides[*side].buildId) : tile, GODGENERAL_BATTLE_MASS);
}
const CellActions actions(
    {{.button = CellButton::FortAction, .run = rallyForGodGeneral, .attempt = mayRallyForGodGeneral}});

// The host that the lord's army is in, as it was when he asked.
class GodGeneralTeam : public Screen
{
public:
    GodGeneralTeam(GodGeneralHost host, const TroopLineData& line)
        : Screen("godGeneralTeam", {.popIn = "bg"}), host_(std::move(host))
    {
        const Config& config = session().config;
        const bool waits = line.status == HERO_FIGHT_LINE_WAIT;
        const EndTime end = line.teamTime.value_or(line.end);
        setText("Text_title", waits ? tr("HERO_FIGHT_BUTTON_RALLY") : tr("TID_MARCH"));
        setShown("Text_TimeShow", !end.over(session().device.clock));
        countDown("LoadingBar_TimeShow", end);
        ::countDown(
            the<Node>("Text_TimeShow"),
            {.end = end, .format = [label = waits ? tr("TID_ASSEMBLE") : tr("TCN1_HRMOVE")](Millis left) {
                 return concat(label, ' ', formartSecTime(left));
             }});
        for (const GodFightRow::Side& side : battle().fight->sides) {
            const bool isOwn = side.heroId == host_.hid;
            setPicture(isOwn ? "Image_TeamLear" : "ImageView_godGeneralShow",
                       soldierIcon(config[side.heroId]));
            setText(isOwn ? "Text_TeamLear" : "Text_godGeneralName", config[side.heroId].name);
        }
        setText("Text_ArmyNumber", host_.list.size());
        setText("Text_ArmySumNum", troops(host_.num));
        showUnfolding(
            the<ListView>("ListView_content"),
            {.count = int(host_.list.size()),
             .fill = [this](const Form& row, int index) { showArmy(row, armyAt(index)); },
             .fillDetails = [this](Node& details, int index) { showSoldiers(details, armyAt(index).ls); }});
    }

private:
    [[nodiscard]] const GodGeneralHost::Army& armyAt(int index) const
    {
        return host_.list[std::size_t(index)];
    }
    static std::string troops(std::int64_t count)
    {
        return tr("LABEL_AND_VALUE", tr("TID_TROOPS"), numberText(count));
    }

    static void showArmy(const Form& row, const GodGeneralHost::Army& army)
    {
        row.setText("n_r_army_name", army.taggedName());
        row.setText("Text_16", troops(sumOf({army.ls.begin(), army.ls.end()})));
    }

    const GodGeneralHost host_;
};

const Provides team(openGodGeneralTeam, [](MarchId march) {
    const TroopLineData* const line = findLine(gameMap(), march);
    if (const GodGeneralHost* const host = battle().godGeneralArmyList(); host && line && battle().fight)
        open<GodGeneralTeam>(*host, *line);
});

} // namespace
} // namespace god_generals
