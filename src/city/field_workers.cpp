// At the common fields, the stone field and the edge of the wood somebody is always busy, once the lord has a
// building at work that takes what they gather. Now and then they stroll, or carry a load there.
#include "city/city_view.hpp"
#include "city/figures.hpp"
#include "kit/chance.hpp"
#include "model/city.hpp"

#include <algorithm>
#include <map>
#include <utility>

namespace {

struct Trade
{
    std::string_view building;
    std::string_view action;
    std::string_view place; // a point of the land; none for woodcutters, who have a tree each
    int most;
    float spread;
};
constexpr Trade TRADES[] = {{BUILDING_TYPE_FOOD, MANI_STATE_PLANT, "floor_food", 4, 100},
                            {BUILDING_TYPE_STONE, MANI_STATE_MINING, "floor_stone", 3, 80},
                            {BUILDING_TYPE_LUMBER, MANI_STATE_WOOD, "", 4, 0}};
// From where they stand, "wood_1" to "wood_4".
constexpr Facing TOWARDS_TREE[] = {DIR_RIGHT, DIR_LEFT, DIR_RIGHT_TOP, DIR_TOP};

struct Post
{
    const Trade* trade;
    Vec2 place;
    int tree = 0;
};

void work(Actor& worker, const Post& post)
{
    worker.setSpeed(1);
    if (post.tree > 0)
        worker.doAction(post.trade->action, TOWARDS_TREE[post.tree - 1]);
    else
        worker.doAction(post.trade->action);
}

// nullptr while none is finished.
const CityPlot* whereToCarry(const Trade& trade)
{
    std::vector<const CityPlot*> plots;
    for (const auto& [index, building] : session().user.city.building)
        if (session().config[building.defid].type == trade.building && cityMap().plot(index))
            plots.push_back(cityMap().plot(index));
    return plots.empty() ? nullptr : oneOf(plots);
}

void carry(Actor& worker, const Post& post, const CityPlot& plot)
{
    Vec2 road = post.place;
    if (post.tree > 0) // the mills lie behind each other, each at a road of its own
        road += cityMap().point(concat("woodPath", post.tree, '_', plot.index.number() % 10));
    const float yard = std::min(plot.size().width, distance(road, plot.middle()));
    worker.setSpeed(WORKER_HURRIES);
    worker.carryToBuilding({road, getNewOriPoint(road, plot.middle(), yard)}, {road, post.place},
                           [&worker, post] { work(worker, post); });
}

void leaveWork(Actor& worker, const Post& post)
{
    constexpr Size FIELD{100, 100};
    if (worker.state() != post.trade->action)
        return;
    const bool strolls = getRandom(2) == 1;
    if (!strolls) {
        if (const CityPlot* const plot = whereToCarry(*post.trade))
            carry(worker, post, *plot);
    } else if (post.tree == 0) {
        worker.setSpeed(WORKER_HURRIES);
        worker.moveToPoint(randInRect(post.place, FIELD), [&worker, post] { work(worker, post); });
    }
}

class FieldWorkers : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        keepFresh([this] { refresh(); });
    }

private:
    // Each building that gets its first workers brings more of them, except for the woodcutters, whose trees
    // are taken.
    void refresh()
    {
        for (const Trade& trade : TRADES) {
            const auto works = [&trade](const auto& entry) {
                return session().config[entry.second.defid].type == trade.building &&
                       !workersAt(entry.first).tooFew();
            };
            const auto now = int(std::ranges::count_if(session().user.city.building, works));
            const int before =
                std::exchange(working_[trade.building], std::max(now, working_[trade.building]));
            if (now > before && (before == 0 || !trade.place.empty()))
                employ(trade);
        }
    }

    void employ(const Trade& trade)
    {
        const std::vector<int> trees = randomArray(trade.most);
        const int count = getRandom(trade.most);
        for (int i = 0; i < count; ++i) {
            if (!trade.place.empty())
                employ({&trade, randInCircle(cityMap().point(trade.place), trade.spread)});
            else
                employ({&trade, cityMap().point(numbered("wood_", trees[std::size_t(i)])),
                        trees[std::size_t(i)]});
        }
    }

    void employ(const Post& post)
    {
        Actor& worker = addWorker(city().maplayer(), post.place);
        worker.dirToPoint(randInCircle2(post.place, 10));
        work(worker, post);
        const Seconds pause(10 + getRandom(10));
        const auto leave = [&worker, post] { leaveWork(worker, post); };
        worker.run(act::forever(act::sequence(act::delay(pause), act::call(leave))));
    }

    std::map<std::string_view, int> working_; // the most so far
};
const InCity<FieldWorkers> fieldWorkers;

} // namespace
