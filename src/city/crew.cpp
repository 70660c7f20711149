#include "city/crew.hpp"

#include "game/exped_path.hpp"
#include "kit/chance.hpp"

#include <algorithm>

namespace {

constexpr int STANDBY_FARMERS = 8;
constexpr std::string_view ON_DUTY = "crewman"; // the name of a figure until it is called home

// nullptr while all are out.
Actor* getIdleFarmer(MapLayer& map, Vec2 place)
{
    const auto isOut = [](const NodePtr& node) { return node->name() == ON_DUTY; };
    if (std::ranges::count_if(map.buildLayer().children(), isOut) >= STANDBY_FARMERS)
        return nullptr;
    Actor& worker = addWorker(map, place);
    worker.setName(ON_DUTY);
    return &worker;
}

void work(Actor& worker, const CityPlot& plot, std::string_view action)
{
    worker.setSpeed(1);
    worker.dirToPoint(plot.middle());
    worker.doAction(action);
}

void setOut(Actor& worker, Actor::Path way, int number, const Actor::Arrived& arrived)
{
    worker.setSpeed(WORKER_HURRIES);
    worker.setVisible(number == 0);
    worker.run(act::sequence(act::delay(WALKERS_GAP * number), act::show(),
                             act::call([&worker, way, arrived] { worker.moveOnPaths(way, arrived); })));
}

Node& markWay(MapLayer& map, const Actor::Path& way)
{
    return map.floor().make<ExpedPath>(std::vector(way.begin(), way.end()),
                                       PathStyle{.drawing = PathStyle::Workers});
}

} // namespace

Crew::Crew(MapLayer& map, const CityPlot& plot, const Order& order) : plot_(&plot)
{
    for (int i = 0; i < order.count; ++i) {
        Actor* const worker = getIdleFarmer(map, plot.way.front());
        if (!worker)
            return;
        workers_.push_back(worker);
        const Vec2 place = onRim(plot, order.first + order.apart * float(i));
        if (order.isThere) {
            worker->setPosition(place);
            work(*worker, plot, order.action);
            continue;
        }
        if (!marks_)
            marks_ = &markWay(map, plot.way);
        Actor::Path way = plot.way;
        way.push_back(place);
        setOut(*worker, std::move(way), i, [worker, &plot, action = order.action, marks = marks_] {
            if (marks)
                marks->remove();
            work(*worker, plot, action);
        });
    }
}

void Crew::callHome() const
{
    if (marks_)
        marks_->remove();
    for (Actor* const worker : workers_) {
        worker->setName("");
        walkHome(*worker, *plot_);
    }
}

Vec2 onRim(const CityPlot& plot, float degrees)
{
    return oval(plot.middle(), {plot.size().width / 2, plot.size().height / 2}, degrees);
}

void walkHome(Actor& worker, const CityPlot& plot)
{
    const auto nearest = std::ranges::min_element(
        plot.way, {}, [&worker](Vec2 point) { return distance(point, worker.position()); });
    const Actor::Path way(std::make_reverse_iterator(std::next(nearest)), plot.way.rend());
    worker.stopActions();
    worker.setVisible(true);
    worker.setSpeed(WORKER_HURRIES);
    worker.moveOnPaths(way, [&worker] { worker.remove(); });
}
