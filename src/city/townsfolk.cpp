// Somebody of each house is about in the streets: from one building to another, with a rest at each door.
#include "city/city_view.hpp"
#include "city/figures.hpp"
#include "kit/chance.hpp"

#include <algorithm>

namespace {

constexpr float STROLLING_SPEED = 36;
constexpr int LONGEST_REST = 8; // seconds
constexpr float ASIDE = 14;     // from the middle of the road

const CityPlot& anyBuilding()
{
    std::vector<const CityPlot*> plots;
    for (const CityPlot& plot : cityMap().plots())
        if (session().user.city.building.contains(plot.index))
            plots.push_back(&plot);
    return plots.empty() ? cityMap().plots().front() : *oneOf(plots);
}

// All ways begin at the square: back along one as far as they part, and on along the other.
Actor::Path wayBetween(const CityPlot& from, const CityPlot& to)
{
    const auto [back, onward] = std::ranges::mismatch(from.way, to.way);
    Actor::Path way(from.way.rbegin(), std::make_reverse_iterator(back));
    way.insert(way.end(), onward == to.way.begin() ? onward : std::prev(onward), to.way.end());
    const Vec2 lane = randInCircle({}, ASIDE);
    for (Vec2& point : way)
        point += lane;
    return way;
}

void stroll(Actor& walker, Actor::Path way, const CityPlot& goal)
{
    const auto goOn = [&walker, &goal] {
        const CityPlot& next = anyBuilding();
        stroll(walker, wayBetween(goal, next), next);
    };
    walker.setSpeed(1);
    walker.moveOnPaths(std::move(way), [&walker, &goal, goOn] {
        walker.setSpeed(0.5f);
        walker.dirToPoint(goal.middle());
        walker.doAction(MANI_STATE_IDLE);
        walker.run(act::sequence(act::delay(Seconds(getRandom(LONGEST_REST))), act::call(goOn)));
    });
}

class Townsfolk : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        keepFresh([this] {
            const Session& now = session();
            for (; walkers_ < now.user.city.buildingTypeNum(now.config, BUILDING_TYPE_HOUSE); ++walkers_)
                addWalker();
        });
    }

private:
    // He is found somewhere on his way.
    void addWalker()
    {
        const CityPlot& goal = anyBuilding();
        Actor::Path way = wayBetween(anyBuilding(), goal);
        if (way.empty())
            return;
        way.erase(way.begin(), way.begin() + getRandom(int(way.size())) - 1);
        Actor& walker = addWorker(city().maplayer(), way.front());
        walker.setName("stroller");
        walker.setWalkingSpeed(STROLLING_SPEED);
        walker.setOpacity(0);
        walker.run(act::fadeIn(1s));
        stroll(walker, std::move(way), goal);
    }

    int walkers_ = 0;
};
const InCity<Townsfolk> townsfolk;

} // namespace
