// The lord's workers: who is idle stands about on the square, crews walk to every building site and back, and at the
// fields, the quarry and the edge of the wood others are always busy. All follow from the player's record.
#include "city/city_view.hpp"
#include "engine/draw/sprite.hpp"
#include "game/actors/actor.hpp"
#include "kit/chance.hpp"

#include <algorithm>
#include <map>
#include <set>

namespace {

constexpr float FIGURE_SCALE = 0.72f;
constexpr float WALKING = 2; // how fast their movements are played on the way; working is 1
constexpr int LOOKS = 5;     // workers differ in clothes
constexpr int MOST_IDLE = 9;
constexpr Vec2 FIRESIDE{64, 52}; // how far from the fire they stand
constexpr int CREW = 3;          // at each building site
constexpr Seconds CREW_GAP(0.9); // so that they walk behind each other
constexpr float STEP = 26;       // between the marks of their way
constexpr Size FIELD{100, 100};

// --- Work that never ends ---

struct Trade
{
    std::string_view building; // without one there is nobody
    std::string_view action;
    std::string_view place; // a point of the land; numbered ones are for one worker each
    int most;
    float spread;
};
constexpr Trade TRADES[] = {{BUILDING_TYPE_FOOD, MANI_STATE_PLANT, "floor_food", 4, 100},
                            {BUILDING_TYPE_STONE, MANI_STATE_MINING, "floor_stone", 3, 80},
                            {BUILDING_TYPE_LUMBER, MANI_STATE_WOOD, "", 4, 0}};
constexpr Facing TOWARDS_TREE[] = {DIR_RIGHT, DIR_LEFT, DIR_RIGHT_TOP, DIR_TOP}; // from "wood_1" to "wood_4"

struct Post
{
    const Trade* trade;
    Vec2 place;
    int tree = 0; // of a woodcutter, who doesn't leave it to stroll
};

void work(Actor& worker, const Post& post)
{
    worker.setSpeed(1);
    worker.doAction(post.trade->action,
                    post.tree > 0 ? std::optional(TOWARDS_TREE[post.tree - 1]) : std::nullopt);
}

// A building that takes what they have gathered; nullptr while none is finished.
const CityPlot* whereToCarry(const Trade& trade)
{
    std::vector<const CityPlot*> plots;
    for (const auto& [index, building] : session().user.city.building)
        if (const CityPlot* const plot = cityMap().plot(index);
            plot && session().config[building.defid].type == trade.building)
            plots.push_back(plot);
    return plots.empty() ? nullptr : plots[std::size_t(getRandom(int(plots.size()))) - 1];
}

void carry(Actor& worker, const Post& post, const CityPlot& plot)
{
    // Woodcutters take the road that leads to the mill.
    const Vec2 road = post.place + (post.tree > 0 ? cityMap().point(concat("woodPath", post.tree, '_',
                                                                           plot.index.number() % 10))
                                                  : Vec2{});
    const float yard = std::min(plot.size().width, distance(road, plot.middle()));
    worker.setSpeed(WALKING);
    worker.carryToBuilding({road, getNewOriPoint(road, plot.middle(), yard)}, {road, post.place},
                           [&worker, post] { work(worker, post); });
}

void leaveWork(Actor& worker, const Post& post)
{
    if (worker.state() != post.trade->action)
        return;
    const bool strolls = getRandom(2) == 1;
    if (strolls && post.tree == 0) {
        worker.setSpeed(WALKING);
        worker.moveToPoint(randInRect(post.place, FIELD), [&worker, post] { work(worker, post); });
    } else if (const CityPlot* const plot = strolls ? nullptr : whereToCarry(*post.trade)) {
        carry(worker, post, *plot);
    }
}

// --- Building sites ---

struct Crew
{
    std::vector<Actor*> workers;
    Weak<Node> marks; // of their way there
};

// At the two sides of a plot that can be seen.
Vec2 placeAtSite(const CityPlot& plot, int number)
{
    constexpr Vec2 PLACES[CREW] = {{-0.62f, -0.46f}, {0.55f, -0.52f}, {-0.2f, -0.92f}};
    return plot.middle() + Vec2{PLACES[number].x * plot.size().width / 2, PLACES[number].y * plot.size().height / 2};
}

void workAtSite(Actor& worker, const CityPlot& plot)
{
    worker.setSpeed(1);
    worker.dirToPoint(plot.middle());
    worker.doAction(MANI_STATE_BUILD);
}

void walkToSite(Actor& worker, const CityPlot& plot, int number, const Weak<Node>& marks)
{
    Actor::Path way = plot.way;
    way.push_back(placeAtSite(plot, number));
    const auto arrived = [&worker, &plot, marks] {
        if (marks)
            marks->remove();
        workAtSite(worker, plot);
    };
    worker.setSpeed(WALKING);
    worker.setVisible(number == 0);
    worker.run(act::sequence(act::delay(CREW_GAP * number), act::show(),
                             act::call([&worker, way, arrived] { worker.moveOnPaths(way, arrived); })));
}

// Back along the same way, from wherever the worker is on it.
void walkHome(Actor& worker, const CityPlot& plot)
{
    const auto isNearer = [&](Vec2 a, Vec2 b) { return distance(a, worker.position()) < distance(b, worker.position()); };
    const auto nearest = std::ranges::min_element(plot.way, isNearer);
    Actor::Path way;
    for (auto point = plot.way.begin(); point != plot.way.end() && point <= nearest; ++point)
        way.push_front(*point);
    way.push_back(cityMap().point("crowds"));
    worker.stopActions();
    worker.setVisible(true);
    worker.setSpeed(WALKING);
    worker.moveOnPaths(way, [&worker] { worker.remove(); });
}

void markWay(Node& marks, Actor::Path way)
{
    for (Vec2 from = way.front(); !way.empty(); way.pop_front()) {
        const float length = distance(from, way.front());
        for (float gone = 0; gone < length; gone += STEP) {
            Sprite& mark = marks.make<Sprite>("ui/footstep");
            mark.setAnchor({0.5f, 0.5f});
            mark.setPosition(mix(from, way.front(), gone / length));
        }
        from = way.front();
    }
}

// --- All of them ---

class Workers : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        if (!std::exchange(built_, true))
            keepFresh([this] { refresh(); });
    }

private:
    void refresh();
    Actor& add(Vec2 place);
    void showIdle();
    void employ(const Trade& trade);
    void send(const BuildIngStructData& job);

    bool built_ = false;
    int made_ = 0;
    std::vector<Actor*> idle_;
    std::set<std::string_view> employed_;
    std::map<PlotId, Crew> crews_;
};
const InCity<Workers> workers;

void Workers::refresh()
{
    const CityPart& record = session().user.city;
    showIdle();
    for (const Trade& trade : TRADES)
        if (record.buildingTypeNum(session().config, trade.building) > 0 && employed_.insert(trade.building).second)
            employ(trade);
    for (const auto& [index, job] : record.buildingDateLine)
        if (!crews_.contains(index) && cityMap().plot(index))
            send(job);
    std::erase_if(crews_, [&](const auto& entry) {
        const auto& [index, crew] = entry;
        if (record.buildingDateLine.contains(index))
            return false;
        if (crew.marks)
            crew.marks->remove();
        for (Actor* const worker : crew.workers)
            walkHome(*worker, *cityMap().plot(index));
        return true;
    });
}

Actor& Workers::add(Vec2 place)
{
    const int look = made_++ % LOOKS + 1;
    Actor& worker = city().maplayer().buildLayer().make<Actor>(look == 1 ? "nongminAni" : numbered("worker-", look));
    worker.setScale(FIGURE_SCALE);
    worker.setPosition(place);
    return worker;
}

void Workers::showIdle()
{
    const Vec2 fire = cityMap().point("crowds");
    const int count = std::clamp(session().user.wealth.idlefarmer(), 0, MOST_IDLE);
    while (int(idle_.size()) < count) {
        const int seat = int(idle_.size()) * 2 % MOST_IDLE; // not one beside the other, as long as there are few
        Actor& worker = add(oval(fire, FIRESIDE, 30 + 360.f / MOST_IDLE * float(seat)));
        worker.dirToPoint(fire);
        worker.doAction(MANI_STATE_IDLE);
        idle_.push_back(&worker);
    }
    for (int i = 0; i < int(idle_.size()); ++i)
        idle_[std::size_t(i)]->setVisible(i < count);
}

void Workers::employ(const Trade& trade)
{
    const std::vector<int> trees = randomArray(trade.most);
    const int count = getRandom(trade.most);
    for (int i = 0; i < count; ++i) {
        const int tree = trade.place.empty() ? trees[std::size_t(i)] : 0;
        const Vec2 place = tree > 0 ? cityMap().point(numbered("wood_", tree))
                                    : randInCircle(cityMap().point(trade.place), trade.spread);
        const Post post{&trade, place, tree};
        Actor& worker = add(place);
        worker.dirToPoint(randInCircle2(place, 10));
        work(worker, post);
        const Seconds pause(10 + getRandom(10));
        worker.run(act::forever(
            act::sequence(act::delay(pause), act::call([&worker, post] { leaveWork(worker, post); }))));
    }
}

void Workers::send(const BuildIngStructData& job)
{
    const CityPlot& plot = *cityMap().plot(job.index);
    Crew& crew = crews_[job.index];
    if (!job.needWorker) {
        Node& marks = city().maplayer().floor().make<Node>("footsteps");
        markWay(marks, plot.way);
        crew.marks = Weak<Node>(&marks);
    }
    for (int i = 0; i < CREW; ++i) {
        Actor& worker = add(job.needWorker ? placeAtSite(plot, i) : cityMap().point("crowds"));
        crew.workers.push_back(&worker);
        if (job.needWorker)
            workAtSite(worker, plot);
        else
            walkToSite(worker, plot, i, crew.marks);
    }
}

} // namespace
