// Soldiers and heroes in the streets. A few of each kind stand at their ground, recruits walk there from
// their building, and a summoned hero comes in over the bridge.
#include "city/city_view.hpp"
#include "city/crew.hpp"
#include "data/player/army.hpp"
#include "game/actors/behaviour.hpp"
#include "kit/chance.hpp"
#include "model/heroes.hpp"
#include "net/codes.hpp"

#include <algorithm>

namespace {

constexpr float SPREAD = 100; // around a gathering place
constexpr Seconds ROLL_CALL(1);

// The land is seen at a slant, so a round place is half as high as wide.
Vec2 spotAround(Vec2 place)
{
    const Vec2 aside = randInCircle({}, SPREAD);
    return place + Vec2{aside.x, aside.y / 2};
}

// --- Soldiers ---

constexpr std::size_t SOLDIER_SHOW_NUM = 20; // beyond so many at one ground, each recruit replaces the oldest
constexpr int KINDS_OF_A_LINE = 3;
constexpr std::int64_t MOST_OF_A_KIND = 2;

bool hasGround(const SoldierRow& soldier)
{
    return soldier.bigType >= SoldierKind::Infantry && soldier.bigType <= SoldierKind::Siege;
}

Vec2 groundOf(const SoldierRow& soldier)
{
    return cityMap().point(numbered("crowds_army", int(soldier.bigType)));
}

class Soldiers : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        initSoldier();
        // Not with every change: a recruit is counted a moment before he is told of, and would stand twice.
        every(ROLL_CALL, [this] {
            dismissSurplus();
            initSoldier();
        });
        on(MsgCode::CITY_P_SOLDIER_FINISH, [this](const Content& c) {
            trainArmy(PlotId(c["buildIndex"].toInt()), SoldierId(c["defId"].toInt()));
        });
    }

private:
    struct Figure
    {
        SoldierId kind;
        Actor* actor;
    };

    // The highest kinds of each line.
    void initSoldier()
    {
        const auto& owned = session().user.get<ArmyPart>().soldierData;
        std::map<SoldierKind, int> kinds;
        for (auto entry = owned.rbegin(); entry != owned.rend(); ++entry) {
            const SoldierRow* const row = session().config.find(entry->first);
            if (row && hasGround(*row) && entry->second > 0 && ++kinds[row->bigType] <= KINDS_OF_A_LINE)
                initArmy(*row, std::min(entry->second, MOST_OF_A_KIND));
        }
    }

    void initArmy(const SoldierRow& row, std::int64_t wanted)
    {
        const auto& queue = armyShowQueues_[row.bigType];
        while (std::ranges::count(queue, row.id, &Figure::kind) < wanted && queue.size() <= SOLDIER_SHOW_NUM)
            standby(enlist(row, spotAround(groundOf(row))), groundOf(row));
    }

    void trainArmy(PlotId building, SoldierId kind)
    {
        const SoldierRow* const row = session().config.find(kind);
        const CityPlot* const plot = cityMap().plot(building);
        if (!row || !plot || !hasGround(*row))
            return;
        const Vec2 ground = groundOf(*row);
        Actor& recruit = enlist(*row, onRim(*plot, 180));
        recruit.moveToPoint(spotAround(ground), [&recruit, ground] { standby(recruit, ground); });
    }

    Actor& enlist(const SoldierRow& row, Vec2 place)
    {
        auto& queue = armyShowQueues_[row.bigType];
        if (queue.size() > SOLDIER_SHOW_NUM) {
            queue.front().actor->remove();
            queue.pop_front();
        }
        Actor& soldier = addFigure(city().maplayer(), concat("bing_", row.icon), place);
        soldier.setName(concat("soldier_", row.id.number()));
        queue.push_back({row.id, &soldier});
        return soldier;
    }

    // Nobody is seen who has marched out or been sent away.
    void dismissSurplus()
    {
        std::map<SoldierId, std::int64_t> seen;
        for (auto& [line, queue] : armyShowQueues_)
            std::erase_if(queue, [&seen](const Figure& figure) {
                const bool gone = ++seen[figure.kind] > session().user.get<ArmyPart>().countOf(figure.kind);
                if (gone)
                    figure.actor->remove();
                return gone;
            });
    }

    std::map<SoldierKind, std::deque<Figure>> armyShowQueues_;
};
const InCity<Soldiers> soldiers;

// --- Heroes ---

constexpr std::size_t LOITERING = 2;
constexpr float HERO_SCALE = 0.95f; // a head above the others
constexpr Vec2 APART{56, 24};
const std::vector<int> HERO_ENTRY{10, 9, 36, 37};

Vec2 heroesPlace()
{
    return cityMap().point("crowds_army6");
}

class Heroes : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        initHeroModals();
        every(ROLL_CALL, [this] { initHeroModals(); });
        on(MsgCode::SERVANT_SUMMON, [this](const Content& c) { newHeroModal(HeroId(c["id"].toInt())); });
    }

private:
    // Who has work leaves, and the strongest of the others takes the place.
    void initHeroModals()
    {
        std::vector<HeroId> free = freeHeroes();
        std::erase_if(free, [](HeroId id) { return !session().config.find(id); });
        std::ranges::stable_sort(free, std::greater(), powerOfHero);
        std::erase_if(heroMoudles_, [&free](const auto& entry) {
            const bool gone = std::ranges::count(free, entry.first) == 0;
            if (gone)
                entry.second->remove();
            return gone;
        });
        for (const HeroId id : free)
            if (heroMoudles_.size() < LOITERING && !heroMoudles_.contains(id))
                loiter(addHero(id, oval(heroesPlace(), APART, -100 + 110 * float(heroMoudles_.size()))));
    }

    void newHeroModal(HeroId id)
    {
        if (!session().config.find(id) || heroMoudles_.contains(id))
            return;
        Actor::Path way = cityMap().path(HERO_ENTRY);
        way.push_back(spotAround(heroesPlace()));
        Actor& hero = addHero(id, way.front());
        hero.moveOnPaths(
            way, [&hero] { loiter(hero); }, MANI_STATE_MOVE_HERO);
    }

    Actor& addHero(HeroId id, Vec2 place)
    {
        Actor& hero =
            addFigure(city().maplayer(), numbered("servant_modal_", session().config[id].modal), place);
        hero.setScale(HERO_SCALE);
        hero.setName(concat("loiterer_", id.number()));
        heroMoudles_[id] = &hero;
        return hero;
    }

    static void loiter(Actor& hero) { standby(hero, heroesPlace(), MANI_STATE_MOVE_HERO); }

    std::map<HeroId, Actor*> heroMoudles_;
};
const InCity<Heroes> heroes;

} // namespace
