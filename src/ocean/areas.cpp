#include "ocean/areas.hpp"

#include "data/texts.hpp"
#include "engine/ui/style_sheet.hpp"
#include "kit/dialogs.hpp"
#include "kit/motion.hpp"
#include "kit/tips.hpp"
#include "ocean/orders.hpp"

namespace ocean {
namespace {

constexpr Vec2 SWELL{0, 5};
constexpr Seconds HALF_A_SWELL = 1.5s, COLOUR_COMES = 1.3s, COLOUR_GOES = 1.5s;

Node& addBuoy(const SeaMap& map, const OceanAreaRow& area)
{
    const Vec2 place = placeOf(area.point());
    Panel& buoy = map.put("area_Sign_Node", place);
    const std::int64_t number = area.id.number();
    buoy.setName(concat("buoy_", number));
    Form(buoy).setText("Text_sign", concat(number < 10 ? "0" : "", number));
    buoy.run(act::forever(act::sequence(act::moveTo(HALF_A_SWELL, place - SWELL, ease::sineInOut),
                                        act::moveTo(HALF_A_SWELL, place + SWELL, ease::sineInOut))));
    return buoy;
}

Colour tintOf(std::string_view colour)
{
    const std::string name(colour);
    return styleSheet().colour(&name).value_or(WHITE);
}

// The fleet may have arrived or left while the player thought about it.
void sailTo(const OceanAreaRow& area)
{
    const OceanManger& war = oceanManger();
    if (!war.curOceanId)
        embark(SHIP_STATE_TRANSFERING, area.point());
    else if (war.fleet())
        command(*war.fleet(), SHIP_STATE_MOVING, area.point());
}

void tellOfDominion(const DominionChanged& change)
{
    const std::string& name = session().config[change.area].name;
    showTips(change.isGained ? tr("OCEAN_TEXT_HINT_GET_DOMINION", name)
                             : tr("OCEAN_TEXT_HINT_LOSE_DOMINION", name));
}

} // namespace

std::vector<std::string_view> coloursOf(const OceanManger& war, SeaAreaId area)
{
    if (!war.areaOccupyData.contains(area))
        return {};
    std::vector<OceanForce> forces = war.setInfoMsg(area);
    forces.resize(2);
    const auto colour = [](const OceanForce& force) { return areaColor(force.occupy > 0 ? force.color : 0); };
    if (forces[0].occupy <= 0 || forces[0].occupy >= SHARE_THAT_RULES)
        return {colour(forces[0])};
    return {colour(forces[0]), colour(forces[1])};
}

SeaAreas::SeaAreas(SeaMap& map) : map_(map)
{
    for (const OceanAreaRow& row : session().config.all<OceanAreaRow>()) {
        Image& overlay = map.overlayOf(row.id);
        areas_.push_back({row, map.waterOf(row.id), overlay, overlay.opacity(), addBuoy(map, row)});
    }
    map.onTap([this](Vec2 place) {
        for (const Area& area : areas_)
            if (area.water.hit(map_.land().convertTo(area.water, place)))
                return select(area);
    });
    on<SeaTouched>([this](const SeaTouched&) { endPulse(); });
    on<DominionChanged>(tellOfDominion);
    keepFresh([this] { show(); });
}

void SeaAreas::show()
{
    const OceanManger& war = oceanManger();
    if (std::exchange(current_, war.curOceanId) && !current_)
        endPulse();
    // The player's ship takes the buoy's place, also while it is only expected there.
    const SeaAreaId taken = !current_ && war.fleet() ? war.fleet()->tagSeaAreaId : current_;
    for (Area& area : areas_) {
        area.buoy.setVisible(area.row.id != taken);
        if (std::vector colours = coloursOf(war, area.row.id); colours != area.colours) {
            area.colours = std::move(colours);
            setAreaBox(area);
        }
    }
}

void SeaAreas::setAreaBox(const Area& area)
{
    Node& overlay = area.overlay;
    overlay.stopActions();
    overlay.setVisible(!area.colours.empty());
    if (area.colours.size() == 1) {
        overlay.setTint(tintOf(area.colours.front()));
        overlay.setOpacity(area.opacity);
    } else if (overlay.visible()) {
        std::vector<ActionPtr> turns;
        for (const std::string_view colour : area.colours)
            turns.push_back(
                act::sequence(act::call([&overlay, tint = tintOf(colour)] { overlay.setTint(tint); }),
                              act::fadeTo(COLOUR_COMES, area.opacity), act::fadeOut(COLOUR_GOES)));
        overlay.setOpacity(0);
        overlay.run(act::forever(act::sequence(std::move(turns))));
    }
}

void SeaAreas::select(const Area& area)
{
    pulsing_ = &area.water;
    clickAni(area.water);
    map_.glideTo(area.water.boundsInParent().centre());
    if (area.row.id == oceanManger().curOceanId)
        return;
    confirm(
        tr("OCEAN_WAR_MOVE_HINT", area.row.name), [&row = area.row] { sailTo(row); },
        [id = area.row.id] { return id != oceanManger().curOceanId; });
}

void SeaAreas::endPulse()
{
    if (pulsing_)
        stopClickAni(*std::exchange(pulsing_, nullptr));
}

} // namespace ocean
