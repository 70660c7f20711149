// The builders that one sees: a crew walks from the square to every building site, on a way that is marked
// until they arrive, works there for as long as the site does, and goes home.
#include "city/city_view.hpp"
#include "city/figures.hpp"
#include "engine/draw/sprite.hpp"

#include <algorithm>
#include <map>

namespace {

constexpr int CREW = 3;
// Along the two sides of a plot that can be seen, in shares of its half size.
constexpr Vec2 PLACES[CREW] = {{-0.62f, -0.46f}, {0.55f, -0.52f}, {-0.2f, -0.92f}};
constexpr Seconds GAP(0.9); // they set out one after the other
constexpr float STEP = 26;  // between the marks of their way

struct Crew
{
    std::vector<Actor*> workers;
    Weak<Node> marks;
};

Vec2 placeAtSite(const CityPlot& plot, int number)
{
    const Size size = plot.size();
    return plot.middle() + Vec2{PLACES[number].x * size.width / 2, PLACES[number].y * size.height / 2};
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
    worker.setSpeed(WORKER_HURRIES);
    worker.setVisible(number == 0);
    worker.run(act::sequence(act::delay(GAP * number), act::show(),
                             act::call([&worker, way, arrived] { worker.moveOnPaths(way, arrived); })));
}

// Back along the same way, from wherever the worker is on it.
void walkHome(Actor& worker, const CityPlot& plot)
{
    const auto nearest = std::ranges::min_element(
        plot.way, {}, [&worker](Vec2 point) { return distance(point, worker.position()); });
    Actor::Path way(std::make_reverse_iterator(std::next(nearest)), plot.way.rend());
    way.push_back(cityMap().point("crowds"));
    worker.stopActions();
    worker.setVisible(true);
    worker.setSpeed(WORKER_HURRIES);
    worker.moveOnPaths(way, [&worker] { worker.remove(); });
}

void markWay(Node& marks, const Actor::Path& way)
{
    for (std::size_t i = 1; i < way.size(); ++i) {
        const float length = distance(way[i - 1], way[i]);
        for (float gone = 0; gone < length; gone += STEP) {
            Sprite& mark = marks.make<Sprite>("ui/footstep");
            mark.setAnchor({0.5f, 0.5f});
            mark.setPosition(mix(way[i - 1], way[i], gone / length));
        }
    }
}

class Crews : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        keepFresh([this] { refresh(); });
    }

private:
    void refresh()
    {
        const auto& jobs = session().user.city.buildingDateLine;
        for (const auto& [index, job] : jobs)
            if (const CityPlot* const plot = cityMap().plot(index); plot && !crews_.contains(index))
                crews_[index] = send(*plot, job.needWorker);
        std::erase_if(crews_, [&](const auto& entry) {
            const bool done = !jobs.contains(entry.first);
            if (done)
                callHome(entry.second, *cityMap().plot(entry.first));
            return done;
        });
    }

    Crew send(const CityPlot& plot, bool isThere)
    {
        Crew crew;
        if (!isThere) {
            crew.marks = &city().maplayer().floor().make<Node>("footsteps");
            markWay(*crew.marks, plot.way);
        }
        for (int i = 0; i < CREW; ++i) {
            Actor& worker =
                addWorker(city().maplayer(), isThere ? placeAtSite(plot, i) : cityMap().point("crowds"));
            crew.workers.push_back(&worker);
            if (isThere)
                workAtSite(worker, plot);
            else
                walkToSite(worker, plot, i, crew.marks);
        }
        return crew;
    }

    static void callHome(const Crew& crew, const CityPlot& plot)
    {
        if (crew.marks)
            crew.marks->remove();
        for (Actor* const worker : crew.workers)
            walkHome(*worker, plot);
    }

    std::map<PlotId, Crew> crews_;
};
const InCity<Crews> crews;

} // namespace
