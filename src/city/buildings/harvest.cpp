#include "city/buildings/harvest.hpp"

#include "city/buildings/buildings.hpp"
#include "city/city_view.hpp"
#include "city/harvest_numbers.hpp"
#include "data/player/deliveries.hpp"
#include "data/player/guide.hpp"
#include "data/resources.hpp"
#include "display/display.hpp"
#include "engine/base/find.hpp"
#include "engine/draw/particles.hpp"
#include "game/open/harvest.hpp"
#include "game/sound.hpp"
#include "kit/costs.hpp"
#include "model/city.hpp"
#include "net/msg/city.hpp"

#include <algorithm>

namespace {

const InCity<Harvest> harvest;
const Provides ripening(gainAction, [](PlotId plot) {
    if (CityView* const city = mainCity())
        city->feature<Harvest>().ripen(plot);
});

constexpr Millis GROWS(60'000);
constexpr Millis RIPE(0); // whatever the hour

struct Crop
{
    std::string_view building;
    const Resource* resource;
    std::string_view shownAs; // in the display
    std::string_view particles;
    std::string_view sound;
};
const Crop CROPS[] = {
    {BUILDING_TYPE_FOOD, findResource(&Resource::key, "food"), "food", "collection_food",
     MUSIC_EFFECT_FOOD_HARVEST},
    {BUILDING_TYPE_LUMBER, findResource(&Resource::key, "wood"), "lumber", "collection_wood",
     MUSIC_EFFECT_WOOD_HARVEST},
    {BUILDING_TYPE_STONE, findResource(&Resource::key, "stone"), "stone", "collection_stone",
     MUSIC_EFFECT_STONE_HAVREST},
};

const Crop* cropOf(const BuildingRow& building)
{
    const auto crop = std::ranges::find(CROPS, building.type, &Crop::building);
    return crop == std::end(CROPS) ? nullptr : crop;
}

// nullptr for what yields nothing, or isn't built yet.
const Crop* cropAt(PlotId plot)
{
    const BuildingRow* const building = buildingAt(plot);
    return building ? cropOf(*building) : nullptr;
}

bool isCoach(PlotId plot)
{
    const BuildingRow* const building = buildingAt(plot);
    return building && building->type == BUILDING_TYPE_COACH;
}

Millis growthAt(PlotId plot)
{
    constexpr int QUICK_COACH = 3; // from this level on
    return isCoach(plot) && buildingAt(plot)->level >= QUICK_COACH ? GROWS / 2 : GROWS;
}

Millis now()
{
    return session().device.clock.elapsed();
}

// What grows at a new lord's first mill waits for the lesson that shows its harvest.
bool waitsForLesson(PlotId plot)
{
    const BuildingRow* const building = buildingAt(plot);
    return building && building->type == BUILDING_TYPE_FOOD && building->level == 1 &&
           session().user.get<GuidePart>().isCurrentInGuideState;
}

} // namespace

bool yields(const BuildingRow& building)
{
    return cropOf(building) != nullptr;
}

bool isProducing(PlotId plot)
{
    return workAt(plot).state == BuildingState::BUILDINGSTATE_NORMAL && !isInStopState(plot);
}

void askForHarvest(PlotId plot)
{
    if (cropAt(plot) || isCoach(plot))
        session().send(msg::resourceBuildingInfo(plot));
    if (isCoach(plot))
        session().send(msg::newresourceBuildingInfo(plot));
}

void scatterHarvest(const Node& picture, std::string_view particles)
{
    Node& sky = mainCity()->maplayer().skyLayer();
    sky.make<Particles>(particles).setPosition(picture.convertTo(sky, picture.bounds().centre()));
}

Harvest::Harvest(CityView& theCity) : CityFeature(theCity)
{
    on(MsgCode::CITY_BUILDING_UPLEVEL_FINISH, [this](const Content& c) {
        const PlotId plot(c["index"].toInt());
        ripe_[plot] = now() + growthAt(plot);
    });
    on<ResourceLacking>([this](const ResourceLacking& lacking) {
        lacking.waits |= std::ranges::any_of(
            ripe_, [&](const auto& entry) { return offerAt(entry.first) == lacking.resource.picture; });
    });
}

void Harvest::build()
{
    keepFresh([this] {
        for (const auto& [plot, building] : session().user.city.building)
            ripe_.try_emplace(plot, building.data > 0 ? RIPE : now() + growthAt(plot));
    });
}

std::string_view Harvest::offerAt(PlotId plot) const
{
    const Crop* const crop = cropAt(plot);
    const auto ripe = ripe_.find(plot);
    const bool offered = (crop || isCoach(plot)) && ripe != ripe_.end() &&
                         ripe->second <= (waitsForLesson(plot) ? RIPE : now()) && isProducing(plot);
    if (!offered)
        return "";
    return crop ? crop->resource->picture : "icon/goods";
}

void Harvest::collect(PlotId plot)
{
    const std::string_view picture = offerAt(plot);
    if (picture.empty())
        return;
    if (isCoach(plot))
        return unloadCoach(plot);
    playEffect(cropAt(plot)->sound);
    for (const auto& [other, ripe] : ripe_)
        if (offerAt(other) == picture)
            gather(other);
}

void Harvest::collectOnly(PlotId plot)
{
    const bool waits = !session().user.get<DeliveriesPart>().resInfo.empty();
    if (isCoach(plot) && (waits || !offerAt(plot).empty()))
        return unloadCoach(plot);
    const auto building = session().user.city.building.find(plot);
    if (!cropAt(plot) || (offerAt(plot).empty() && building->second.data == 0))
        return;
    playEffect(cropAt(plot)->sound);
    gather(plot);
}

void Harvest::ripen(PlotId plot)
{
    ripe_[plot] = RIPE;
    session().changed();
}

void Harvest::ripenEarly(PlotId plot)
{
    const auto ended = [this, plot](Outcome) {
        const auto* const building = findIn(session().user.city.building, plot);
        if (building && building->data > 0)
            ripen(plot);
    };
    keep(session().send(msg::resourceBuildingInfo(plot), {.ended = ended}));
}

void Harvest::gather(PlotId plot)
{
    const Crop& crop = *cropAt(plot);
    ripe_[plot] = now() + GROWS;
    session().user.city.building.at(plot).data = 0;
    if (Node* const picture = city().feature<Buildings>().pictureAt(plot)) {
        city().feature<HarvestNumbers>().setActionNum(*picture, crop.resource->update);
        scatterHarvest(*picture, crop.particles);
    }
    city().display().ResUIAction(crop.shownAs);
    askServer(plot, msg::getResource(plot));
}

void Harvest::unloadCoach(PlotId plot)
{
    ripe_[plot] = now() + growthAt(plot);
    playEffect(MUSIC_EFFECT_BUTTON); // no crop, and no sound of one
    if (Node* const picture = city().feature<Buildings>().pictureAt(plot)) {
        city().feature<HarvestNumbers>().setActionNum(*picture, MsgCode::GET_NEWCOACHRES);
        scatterHarvest(*picture, "collection_food");
        scatterHarvest(*picture, "collection_stone");
    }
    city().display().ResUIAction("food");
    askServer(plot, msg::getnewResource(plot));
}

void Harvest::askServer(PlotId plot, const Request& request)
{
    // What the server never heard of still lies there.
    const auto ended = [this, plot](Outcome outcome) {
        if (outcome != Outcome::Answered)
            ripen(plot);
    };
    keep(session().send(request, {.ended = ended}));
}
