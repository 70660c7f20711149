// The builders that one sees: a crew at every building site for as long as it lasts. One also sees who joins
// or leaves a site, and who comes out of a new house.
#include "city/city_view.hpp"
#include "city/crew.hpp"
#include "game/sound.hpp"
#include "kit/chance.hpp"
#include "model/city.hpp"
#include "net/codes.hpp"

#include <algorithm>
#include <map>

namespace {

constexpr int MOST_WALKING = 3;                         // of a crew that sets out
constexpr float WALKERS_APART = 25, SETTLED_APART = 45; // degrees around the site
constexpr int MOST_CHANGING = 20, MOST_NEWCOMERS = 8;
constexpr float CHANGE_RADIUS = 180;

// Where the plot's way arrives, in degrees.
float nearSide(const CityPlot& plot)
{
    constexpr float SIDES[] = {-180, 0, -90, -270};
    const Vec2 from = plot.way.back();
    return std::ranges::min(SIDES, {}, [&](float at) { return distance(onRim(plot, at), from); });
}

class SiteWorkers : public CityFeature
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
        playEffect(MUSIC_EFFECT_CITY_WORKER);
        for (int i = 0; i < count; ++i) {
            Actor& worker = addWorker(city().maplayer(), onRim(*plot, -90));
            worker.setName("newcomer");
            worker.setVisible(false);
            worker.run(act::sequence(act::delay(WALKERS_GAP * i),
                                     act::call([&worker, plot] { walkHome(worker, *plot); })));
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
                crews_.emplace(index, send(*plot, job.needWorker));
        std::erase_if(crews_, [&](const auto& entry) {
            const bool done = !jobs.contains(entry.first);
            if (done)
                entry.second.callHome();
            return done;
        });
    }

    Crew send(const CityPlot& plot, bool isThere)
    {
        if (!isThere)
            playEffect(MUSIC_EFFECT_WORKER_YES);
        const int builders = staffAt(plot.index).count;
        return Crew(city().maplayer(), plot,
                    {.count = isThere ? builders : std::min(builders, MOST_WALKING),
                     .action = MANI_STATE_BUILD,
                     .first = nearSide(plot),
                     .apart = isThere ? SETTLED_APART : WALKERS_APART,
                     .isThere = isThere});
    }

    std::map<PlotId, Crew> crews_;
};
const InCity<SiteWorkers> siteWorkers;

} // namespace
