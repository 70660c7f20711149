// The figures that make the city alive: idle workers about the fire on the square, soldiers on patrol, sheep
// and eagles. They come one a frame, while the clouds open.
#include "city/city_view.hpp"
#include "city/figures.hpp"
#include "data/config/troops.hpp"
#include "game/actors/behaviour.hpp"
#include "kit/chance.hpp"

#include <algorithm>

namespace {

constexpr int MAX_SHOW_FARMER = 8;
constexpr Vec2 FIRESIDE{78, 52};                    // how far from the fire they stand
constexpr float FIRST_SEAT = -25, SEATS_APART = 25; // degrees: behind it, since the way passes in front
constexpr int PATROLMEN = 4;
constexpr float COLUMN_GAP = 60; // between them
constexpr float SHEEP_SPEED = 10;
constexpr float EAGLE_SPEED = 88;
constexpr Vec2 EAGLE_SHADOW{100, -100};

const std::vector<int> PATROL{33, 31, 27, 28, 32, 35, 15, 9, 18, 19, 20, 18, 30, 31, 33};
const std::vector<int> PASTURES{20, 14, 15, 16, 19, 17, 18, 20, 21, 22, 23, 24, 10, 6, 5, 25, 20, 27};

class CityLife : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        start(populate());
        keepFresh([this] { showIdleWorkers(); });
    }

private:
    void showIdleWorkers();
    void addPatrolman(const std::string& armature, int number);
    void addEagle();
    Job populate();

    std::vector<Actor*> idle_;
};
const InCity<CityLife> cityLife;

// Whom the barracks can spare: infantry of a level that they train. Empty without barracks.
std::string guardArmature()
{
    const Config& config = session().config;
    std::vector<std::string_view> icons;
    for (const auto& [index, record] : session().user.city.building)
        if (const BuildingRow& row = config[record.defid]; row.type == BUILDING_TYPE_BARRACK)
            for (const auto& [soldier, opens] : row.show)
                if (opens <= 0)
                    icons.push_back(config[soldier].icon);
    return icons.empty() ? "" : concat("bing_", oneOf(icons));
}

// Flies to ever new places, and sometimes glides.
void soar(Actor& eagle, Actor& shadow)
{
    const bool glides = getRandom(10) < 4;
    const std::string_view flight = glides ? "dhh" : "dh";
    const Vec2 next = randInRect({CITY_LAND.width / 2, CITY_LAND.height / 2}, CITY_LAND);
    eagle.moveToPoint(
        next, [&eagle, &shadow] { soar(eagle, shadow); }, flight);
    // The shadow is mirrored with the eagle already.
    shadow.play(concat(flight, drawingOf(eagle.direction())));
}

void CityLife::showIdleWorkers()
{
    const Vec2 fire = cityMap().point("crowds");
    const int count = std::clamp(session().user.wealth.idlefarmer(), 0, MAX_SHOW_FARMER);
    while (int(idle_.size()) < count) {
        const int seat =
            int(idle_.size()) * 3 % MAX_SHOW_FARMER; // not side by side, as long as there are few
        Actor& worker =
            addWorker(city().maplayer(), oval(fire, FIRESIDE, FIRST_SEAT + SEATS_APART * float(seat)));
        worker.dirToPoint(fire);
        worker.doAction(MANI_STATE_IDLE);
        idle_.push_back(&worker);
    }
    for (int i = 0; i < int(idle_.size()); ++i)
        idle_[std::size_t(i)]->setVisible(i < count);
}

void CityLife::addPatrolman(const std::string& armature, int number)
{
    const Actor::Path way = cityMap().path(PATROL);
    const Vec2 gate = way.front();
    Actor& soldier = addFigure(city().maplayer(), armature, gate + Vec2{0, COLUMN_GAP * float(number)});
    // Unseen until it has come to the gate, so that they walk in a column.
    soldier.setVisible(false);
    soldier.moveToPoint(gate, [&soldier, way] {
        soldier.setVisible(true);
        patrol(soldier, way);
    });
}

void CityLife::addEagle()
{
    Node& sky = city().maplayer().skyLayer();
    Actor& eagle = sky.make<Actor>("ying_fx");
    Actor& shadow = eagle.make<Actor>("ying_fxy");
    shadow.setPosition(EAGLE_SHADOW);
    eagle.setPosition(randInRect({CITY_LAND.width / 2, CITY_LAND.height / 2}, CITY_LAND));
    eagle.setWalkingSpeed(EAGLE_SPEED);
    soar(eagle, shadow);
}

Job CityLife::populate()
{
    const int sheep = 1 + getRandom(3);
    for (int i = 0; i < sheep; ++i) {
        const Actor::Path pastures = cityMap().path(PASTURES);
        const Vec2 pasture = oneOf(pastures);
        Actor& added = addFigure(city().maplayer(), "yang_3634", pasture);
        added.setWalkingSpeed(SHEEP_SPEED);
        graze(added, pasture);
        co_await nextFrame();
    }
    const int eagles = getRandom(2);
    for (int i = 0; i < eagles; ++i) {
        addEagle();
        co_await nextFrame();
    }

    const std::string guard = guardArmature();
    for (int i = 0; i < PATROLMEN && !guard.empty(); ++i) {
        addPatrolman(guard, i);
        co_await nextFrame();
    }
    co_return true;
}

} // namespace
