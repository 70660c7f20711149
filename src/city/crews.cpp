// The builders that one sees: a crew walks from the square to every building site, on a way that is marked
// until they arrive, works there for as long as the site does, and goes home. One also sees who joins or
// leaves a site, and who comes out of a new house.
#include "city/city_view.hpp"
#include "city/figures.hpp"
#include "engine/draw/sprite.hpp"
#include "game/sound.hpp"
#include "kit/chance.hpp"
#include "model/city.hpp"

#include <algorithm>
#include <map>

namespace {

constexpr int MOST_WALKING = 3, MOST_AT_SITE = 8; // of a crew that sets out, and of one that is there already
constexpr float WALKERS_APART = 25, SETTLED_APART = 45; // degrees around the site
constexpr int MOST_CHANGING = 20, MOST_NEWCOMERS = 8;
constexpr float CHANGE_RADIUS = 180;
constexpr Seconds GAP(0.9); // they set out one after the other
constexpr float STEP = 26;  // between the marks of their way

struct Crew
{
    std::vector<Actor*> workers;
    Weak<Node> marks;
};

Vec2 onRim(const CityPlot& plot, float degrees)
{
    return oval(plot.middle(), {plot.size().width / 2, plot.size().height / 2}, degrees);
}

// Around the plot, beginning at the side where its way arrives.
Vec2 workPoint(const CityPlot& plot, int number, float apart)
{
    constexpr float SIDES[] = {-180, 0, -90, -270};
    const Vec2 from = plot.way.empty() ? cityMap().point("crowds") : plot.way.back();
    const float side = std::ranges::min(SIDES, {}, [&](float at) { return distance(onRim(plot, at), from); });
    return onRim(plot, side + apart * float(number));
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
    way.push_back(workPoint(plot, number, WALKERS_APART));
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
        on(MsgCode::BUILDING_QUEUE_ASSIGN_BUILDER, [this](const Content& c) { showFarmerChange(c); });
        on(MsgCode::CITY_BUILDING_FARMERCHANGE, [this](const Content& c) {
            for (const Json entry : c["list"])
                if (entry["build"].toInt(1) != 0)
                    showFarmerChange(entry);
        });
        for (const MsgCode finished :
             {MsgCode::CITY_BUILDING_STRUCT_FINISH, MsgCode::CITY_BUILDING_UPLEVEL_FINISH})
            on(finished, [this](const Content& c) { showProduceFarmer(c); });
    }

private:
    // Those who have moved into a finished house go to the square, one after the other.
    void showProduceFarmer(const Content& finish)
    {
        const CityPlot* const plot = cityMap().plot(PlotId(finish["index"].toInt()));
        const BuildingRow* const row = plot ? buildingAt(plot->index) : nullptr;
        const auto count = std::min<std::int64_t>(finish["addFarmer"].toInt(), MOST_NEWCOMERS);
        if (!row || row->type != BUILDING_TYPE_HOUSE || count <= 0)
            return;
        playEffect(MUSIC_EFFECT_WORKER_YES);
        for (int i = 0; i < count; ++i) {
            Actor& worker = addWorker(city().maplayer(), onRim(*plot, -90));
            worker.setName("newcomer");
            worker.setVisible(false);
            worker.run(
                act::sequence(act::delay(GAP * i), act::call([&worker, plot] { walkHome(worker, *plot); })));
        }
    }

    void showFarmerChange(const Json& change)
    {
        const PlotId site(change["index"].toInt());
        const auto count =
            std::clamp<std::int64_t>(change["addFarmer"].toInt(), -MOST_CHANGING, MOST_CHANGING);
        if (count == 0 || !crews_.contains(site))
            return;
        playEffect(MUSIC_EFFECT_WORKER_YES);
        const CityPlot& plot = *cityMap().plot(site);
        for (int i = 0; i < std::abs(count); ++i) {
            const Vec2 outside = randInCircle2(onRim(plot, 180), CHANGE_RADIUS);
            Actor& worker = addWorker(city().maplayer(), count > 0 ? outside : plot.middle());
            worker.setName("changing_builder");
            worker.setSpeed(WORKER_HURRIES);
            worker.moveToPoint(count > 0 ? plot.middle() : outside, [&worker] { worker.remove(); });
        }
    }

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
            playEffect(MUSIC_EFFECT_WORKER_YES);
            crew.marks = &city().maplayer().floor().make<Node>("footsteps");
            markWay(*crew.marks, plot.way);
        }
        const int count = std::min(staffAt(plot.index).count, isThere ? MOST_AT_SITE : MOST_WALKING);
        for (int i = 0; i < count; ++i) {
            Actor& worker = addWorker(city().maplayer(), isThere ? workPoint(plot, i, SETTLED_APART)
                                                                 : cityMap().point("crowds"));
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
