// For the gallery: an army that falls upon a camp, and the marches that only later battles show.
#include "game/exped_load_bar.hpp"
#include "game/exped_path.hpp"
#include "kit/chance.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/screen.hpp"
#include "march_lines/attack_view.hpp"

namespace march_lines {
namespace {

constexpr HeroId HERO{101};

// A meadow whose origin is its middle.
class Field : public Screen
{
public:
    Field() : Screen("SoliderAttackView"), field_(the("Panel_field")) {}

protected:
    Node& field_;
};

class Assault : public Field
{
public:
    Assault()
    {
        constexpr Vec2 START{-560, -200};
        constexpr Vec2 CAMP{220, 20};
        Sprite& camp = field_.make<Sprite>("map/bandits-2");
        camp.setAnchor({0.5f, 0.35f});
        camp.setPosition(CAMP);
        field_.make<ExpedPath>(std::vector{START, CAMP}, PathStyle{}).setZOrder(-1);

        auto& formation = field_.make<TroopsAniNode>(
            HERO, std::vector{SoldierId(101), SoldierId(201), SoldierId(301), SoldierId(401)});
        formation.setScale(0.75f);
        formation.setPosition(START);
        formation.setAniPosition(START, CAMP);
        formation.doAction(MANI_STATE_MOVE, getDirPTP(START, CAMP));
        auto& attack = field_.make<SoliderAttackView>(formation, START, CAMP);
        formation.run(act::sequence(act::moveTo(4s, attack.position()),
                                    act::call([&attack] { attack.playActtack(); }), act::hide()));
    }
};
const GalleryEntry assault("Soldiers attack", [] { open<Assault>(); });

class Columns : public Field
{
public:
    Columns()
    {
        showBattleColumn({-40, -130}, {600, -330});
        showExplorers({330, 40});
    }

private:
    void showBattleColumn(Vec2 place, Vec2 enemy)
    {
        field_.make<ExpedPath>(std::vector{place, enemy}, PathStyle{.occ = MARCH_GOD_BATTLE});
        auto& column = field_.make<HeroTroopsAniNode>(SoldierId(), place, enemy);
        column.setPosition(place);
        column.heroNode().make<Actor>("god_modal_1").doAction(MANI_STATE_MOVE, getDirPTP(place, enemy));
        column.addArmys(
            {{{SoldierId(101), SoldierId(301)}, "[OAK]Rowan", FlagId(1)}, {{SoldierId(401)}, "Bertha"}});
        column.armyMoveEffect();
        column.doAction(MANI_STATE_MOVE, getDirPTP(place, enemy));
        column.heroOutAni();
        after(3s, [&column, angle = getAngle(place, enemy)] { column.armyMove(2s, angle); });
    }

    void showExplorers(Vec2 place)
    {
        HeroTroopLineData troop;
        troop.uid = PlayerId(-1);
        troop.name = "Tamsin";
        troop.shorName = "OAK";
        troop.flag = FlagId(2);
        troop.hero = {HERO, HeroId(102), HeroId(103), HeroId(104)};
        troop.status = HERO_TROOP_ACTION_EXPLORE;
        troop.countdown = 200s;
        troop.revTime = session().device.clock.elapsed();
        auto& hero = field_.make<TroopsAniNode>(HERO, std::nullopt);
        hero.setPosition(place);
        hero.doAction(MANI_STATE_IDLE, DIR_LEFT_BOTTOM);
        field_.make<ExpedLoadBar>(troop, ItemId()).setPosition(place + Vec2{0, 100});
    }
};
const GalleryEntry columns("Column and heroes", [] { open<Columns>(); });

} // namespace
} // namespace march_lines
