// Groves and gold mines that come and go in the city. Idle workers gather there until nothing is left, and
// what they have is collected by hand.
#include "city/buildings/buildings.hpp"
#include "city/buildings/grove_info.hpp"
#include "city/buildings/harvest.hpp"
#include "city/buildings/on_plot.hpp"
#include "city/buildings/option_bar.hpp"
#include "city/city_view.hpp"
#include "city/crew.hpp"
#include "city/harvest_numbers.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "game/open/tasks.hpp"
#include "game/option_ids.hpp"
#include "game/sound.hpp"
#include "kit/form.hpp"
#include "kit/tips.hpp"
#include "net/msg/city.hpp"

namespace {

using Work = CityRandResource::Work;

constexpr Millis NEXT_LOAD(40'000); // until there is something to collect again

struct Kind
{
    std::string_view picture;
    std::string_view option;
    std::string_view optionIcon;
    std::string_view action; // of the workers
    std::string_view resource;
    std::string_view shownAs; // in the display
    std::string_view sound;
    std::string_view particles;
};
constexpr Kind GROVE{"building/grove", BTN_GAHTER, "icon/option-gather",      MANI_STATE_GATHER,
                     "icon/food",      "food",     MUSIC_EFFECT_FOOD_HARVEST, "collection_food"};
constexpr Kind MINE{"building/gold-mine", BTN_MINING, "icon/option-mine",        MANI_STATE_MINING,
                    "icon/gold",          "gold",     MUSIC_EFFECT_GOLD_HAVREST, "collection_gold"};

// nullptr for a place where nothing is left.
const CityRandResource* pointAt(PlotId place)
{
    const auto& points = session().user.city.cityRandResource;
    const auto point = points.find(place);
    const bool there =
        point != points.end() && (point->second.work != Work::Exhausted || point->second.outValue > 0);
    return there ? &point->second : nullptr;
}

const CityResourceRow& rowOf(const CityRandResource& point)
{
    return session().config[point.defid];
}

const Kind& kindOf(const CityRandResource& point)
{
    return rowOf(point).isFood() ? GROVE : MINE;
}

std::string pictureOf(const CityRandResource& point)
{
    return concat(kindOf(point).picture, point.work == Work::Exhausted ? "-bare" : "");
}

void showInfo(PlotId place)
{
    if (const CityRandResource* const point = pointAt(place))
        openGroveInfo(*point, pictureOf(*point), kindOf(*point).resource);
}

class Groves : public CityFeature
{
public:
    explicit Groves(CityView& theCity) : CityFeature(theCity)
    {
        on<DataChanged>([this](const DataChanged&) { refresh(); });
        every(Seconds(1), [this] { refresh(); }); // loads come with time
    }
    void build() override { refresh(); }

    // One whose load can be collected now, if there is any.
    [[nodiscard]] PlotId loaded() const
    {
        for (const auto& [place, grove] : shown_)
            if (grove.place.signs().find("gainBtn")->visible())
                return place;
        return {};
    }

private:
    struct Grove
    {
        OnPlot place;
        std::optional<Crew> crew{};
        bool seenIdle = false; // so its workers are seen coming
        Millis nextLoad{0};
    };

    void refresh();
    void show(const CityPlot& plot, const CityRandResource& point);
    void staff(Grove& grove, const CityPlot& plot, const CityRandResource& point);
    Grove& groveAt(const CityPlot& plot);

    void showOptions(PlotId place);
    void send(PlotId place);
    void collect(PlotId place);

    std::map<PlotId, Grove> shown_;
};
const InCity<Groves> groves;

void Groves::refresh()
{
    std::erase_if(shown_, [](auto& entry) {
        if (pointAt(entry.first))
            return false;
        entry.second.place.remove();
        if (entry.second.crew)
            entry.second.crew->callHome();
        return true;
    });
    for (const auto& [place, record] : session().user.city.cityRandResource)
        if (pointAt(place))
            if (const CityPlot* const plot = city().feature<Buildings>().groundAt(place))
                show(*plot, record);
}

void Groves::show(const CityPlot& plot, const CityRandResource& point)
{
    const Kind& kind = kindOf(point);
    Grove& grove = groveAt(plot);
    grove.place.show(pictureOf(point));
    staff(grove, plot, point);

    const Form signs(grove.place.signs());
    const bool working = point.work == Work::Gathering;
    const bool loaded = working && session().device.clock.elapsed() >= grove.nextLoad;
    signs.setShown("optBtn", point.work == Work::Idle);
    signs.setShown("Panel_time", working);
    signs.setShown("gainBtn", point.outValue > 0 || loaded);
    signs.setPicture("gain_img", kind.resource);
    bob(signs.the("gainBtn"));
    if (working) {
        signs.countDown("time", point.end);
        signs.countDown("timebar", point.end);
    }
}

// Whoever gathers stands around the place.
void Groves::staff(Grove& grove, const CityPlot& plot, const CityRandResource& point)
{
    constexpr float FIRST = -135, WALKERS_APART = 90, SETTLED_APART = 45; // degrees: in front, from the left
    grove.seenIdle |= point.work == Work::Idle;
    if (point.work != Work::Gathering && grove.crew) {
        grove.crew->callHome();
        grove.crew.reset();
    } else if (point.work == Work::Gathering && !grove.crew) {
        grove.crew = Crew(city().maplayer(), plot,
                          {.count = rowOf(point).worker,
                           .action = kindOf(point).action,
                           .first = FIRST,
                           .apart = grove.seenIdle ? WALKERS_APART : SETTLED_APART,
                           .isThere = !grove.seenIdle});
    }
}

Groves::Grove& Groves::groveAt(const CityPlot& plot)
{
    const PlotId place = plot.index;
    if (const auto known = shown_.find(place); known != shown_.end())
        return known->second;
    Grove& grove = shown_.emplace(place, Grove{.place = {city(), plot, "grove", "resLayer"}}).first->second;
    grove.nextLoad = session().device.clock.elapsed() + NEXT_LOAD;
    const Form signs(grove.place.signs());
    signs.onClick("optBtn", [this, place] { send(place); });
    signs.onClick("gainBtn", [this, place] { collect(place); });
    grove.place.picture().onClick([this, place, &plot] {
        city().lookAt(plot.middle(), [this, place](Arrival arrival) {
            if (arrival == Arrival::Arrived)
                showOptions(place);
        });
    });
    return grove;
}

void Groves::showOptions(PlotId place)
{
    const auto contents = [this, place]() -> BarContents {
        const CityRandResource* const point = pointAt(place);
        if (!point)
            return {};
        BarContents now{.title = tr("TID_LOGIN_CONNECT_POINT")};
        now.buttons.push_back(
            {.id = BTN_INFO, .icon = "icon/info", .caption = "IMG_BUILDMENU_DETAILS"_key, .then = [place] {
                 showInfo(place);
             }});
        if (point->work == Work::Idle)
            now.buttons.push_back({.id = kindOf(*point).option,
                                   .icon = kindOf(*point).optionIcon,
                                   .caption = "IMG_BUILDMENU_COLLECT"_key,
                                   .then = [this, place] { send(place); }});
        return now;
    };
    if (shown_.contains(place))
        city().feature<OptionBar>().show(shown_.at(place).place, contents);
}

void Groves::send(PlotId place)
{
    const CityRandResource* const point = pointAt(place);
    if (!point)
        return;
    if (session().user.wealth.idlefarmer() < rowOf(*point).worker)
        return showTips(tr("TID_FARMER_NOT_ENOUGH"));
    city().feature<OptionBar>().clearnButton();
    playEffect(MUSIC_EFFECT_WORKER_YES);
    Grove& grove = shown_.at(place);
    grove.nextLoad = session().device.clock.elapsed() + NEXT_LOAD;
    keep(session().send(msg::randResource(place),
                        {.lock = grove.place.signs().find<Widget>("optBtn")->lock()}));
}

void Groves::collect(PlotId place)
{
    const CityRandResource* const point = pointAt(place);
    if (!point)
        return;
    const Kind& kind = kindOf(*point);
    Grove& grove = shown_.at(place);
    grove.nextLoad = session().device.clock.elapsed() + NEXT_LOAD;
    const MsgCode update = rowOf(*point).isFood() ? MsgCode::ROLE_FOOD_UPDATE : MsgCode::ROLE_GOLD_UPDATE;
    city().feature<HarvestNumbers>().setActionNum(grove.place.picture(), update);
    city().display().ResUIAction(kind.shownAs);
    playEffect(kind.sound);
    scatterHarvest(*grove.place.signs().find("gainBtn"), kind.particles);
    // What the server never heard of still lies there.
    const auto ended = [this, place](Outcome outcome) {
        if (const auto emptied = shown_.find(place); emptied != shown_.end() && outcome != Outcome::Answered)
            emptied->second.nextLoad = Millis(0);
    };
    keep(session().send(msg::getRandResource(place),
                        {.lock = grove.place.signs().find<Widget>("gainBtn")->lock(), .ended = ended}));
}

// --- Where the lord's tasks about harvests and groves are done ---

void lookAtPlot(PlotId plot)
{
    if (const CityPlot* const place = cityMap().plot(plot))
        mainCity()->lookAt(place->middle());
}

// A building with something to collect, then a grove, or else any building that yields something. Whoever is
// sent there to harvest doesn't wait until it offers that by itself.
const Provides harvestTask(jumpToResourceTarget, [] {
    Harvest& harvest = mainCity()->feature<Harvest>();
    PlotId any;
    for (const auto& [plot, building] : session().user.city.building) {
        if (!yields(session().config[building.defid]))
            continue; // what the coach yard offers counts for no such task
        if (!harvest.offerAt(plot).empty())
            return lookAtPlot(plot);
        if (!any || isProducing(plot))
            any = plot;
    }
    const PlotId grove = mainCity()->feature<Groves>().loaded();
    lookAtPlot(grove ? grove : any);
    if (!grove && any)
        harvest.ripenEarly(any);
});

// One whose load can be collected, or else one that waits for gatherers.
const Provides groveTask(jumpToRandomRes, [] {
    if (const PlotId ripe = mainCity()->feature<Groves>().loaded())
        return lookAtPlot(ripe);
    for (const auto& [place, grove] : session().user.city.cityRandResource)
        if (grove.work == Work::Idle)
            return lookAtPlot(place);
    showTips(tr("USE_COLLECTION"));
});

} // namespace
