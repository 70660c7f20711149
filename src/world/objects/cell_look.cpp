/*
 * Works out which pictures, signs, names and timers one cell gets. describeCell makes a
 * CellDescriber for a single call, and its four steps add to the same CellLook: occupation,
 * marches, landStatus and building. Their order counts, since pins stay in the order they were
 * pushed, and a later step may replace the `work` or `mark` that an earlier one set. Timers are
 * checked against the device's clock at the time of the call, so a look has to be asked for again
 * once one of them runs out.
 */
#include "world/objects/cell_look.hpp"

#include "data/config/buildings.hpp"
#include "data/config/constants.hpp"
#include "data/config/cross.hpp"
#include "data/config/map.hpp"
#include "data/map/forts.hpp"
#include "data/tagged_name.hpp"
#include "engine/base/text.hpp"
#include "engine/draw/textures.hpp"
#include "game/map_pictures.hpp"
#include "model/session.hpp"

namespace {

constexpr Footing CITY_FOOTING{.side = 2};
constexpr Footing FORT_FOOTING{.side = 3, .front = 1};
constexpr Footing THRONE_FOOTING{.side = 5, .front = 2};

struct Overlay
{
    OccState state;
    std::string_view picture;
    Colour tint = WHITE;
};
constexpr Overlay OVERLAYS[]{
    {OCC_STATE_HOSTILE, "map/land-enemy"},
    {OCC_STATE_OWN, "map/land-own"},
    {OCC_STATE_ALLIED, "map/land-ally"},
    {OCC_STATE_CAPTIVE_ALLYED, "map/land-own", Colour::hex(0xFFC83C)},
    {OCC_STATE_CAPTIVE, "map/land-captive"},
    {OCC_STATE_CAPTIVE_MATSTER_FAMILY, "map/land-captive", Colour::hex(0xAABEFF)},
};

constexpr CellFigure SENTRY{"bing_shijan_bing", 1.1f, {62, -34}};

// A row that is missing, or that names a picture which is, must not leave a hole.
std::string orElse(std::string picture, std::string_view standIn)
{
    return textures().has(picture) ? std::move(picture) : std::string(standIn);
}

std::string_view shieldPin(ProtectedType type)
{
    if (type == ProtectedType::PROTECTED_TYPE_NEWPLAYER)
        return "map/pin-shield-new";
    return type == ProtectedType::PROTECTED_TYPE_CAPTIVE ? "map/pin-shield-lost" : "map/pin-shield-own";
}

std::string_view gatheringPin(int relation)
{
    // 1 is own, 0 an ally, anything above 1 somebody else, and below zero an enemy: 2 gives the
    // `other` pin, -1 the enemy's.
    if (relation >= 0)
        return relation == 1   ? "map/pin-gather-own"
               : relation == 0 ? "map/pin-gather-ally"
                               : "map/pin-gather-other";
    return "map/pin-gather-enemy";
}

Colour getCarriageColorByLevel(int level)
{
    constexpr Colour COLOURS[]{{47, 244, 84}, {42, 159, 226}, {242, 47, 244}, {235, 189, 49}, {237, 35, 35}};
    // Levels count from 1: 1 takes the first colour and 5 the last, while 0 or 6 lies outside the
    // array and gives WHITE.
    return level >= 1 && level <= std::ssize(COLOURS) ? COLOURS[level - 1] : WHITE;
}

// Good for one description. It keeps references to the config, the clock, the map and the cell, so
// it must not outlive them. describe() moves the look out and can therefore be called only on a
// temporary or a moved object. owner_ may be null, so a step has to test it before use.
class CellDescriber
{
public:
    CellDescriber(const Session& session, const MapState& map, const MapCellData& cell)
        : config_(session.config), clock_(session.device.clock), map_(map), cell_(cell),
          owner_(getOwnerData(map, cell))
    {
        look_.isOwn = cell.ownerId == session.user.lord.uid;
    }

    CellLook describe() &&
    {
        occupation();
        marches();
        landStatus();
        building();
        return std::move(look_);
    }

private:
    void occupation()
    {
        const auto* const overlay = std::ranges::find(OVERLAYS, getOccState(map_, cell_), &Overlay::state);
        // Forts get no overlay, whatever their state. The picture is a view of a literal in
        // OVERLAYS, so the look may be kept after this object is gone.
        if (overlay == std::end(OVERLAYS) || cell_.pointType == POINT_FORT)
            return;
        look_.overlay = overlay->picture;
        look_.overlayTint = overlay->tint;
    }

    void marches()
    {
        if (const StayingMarch* const march = bHaveCollecting(map_, cell_.crood)) {
            look_.pins.push_back(gatheringPin(march->occ));
            look_.mark = march->isLight ? "waicheng_machecaiji_texiao" : "";
        } else if (cell_.carriageState == 0) {
            look_.pins.emplace_back("map/pin-gather-other");
        }
        if (bHaveStation(map_, cell_.crood))
            look_.pins.emplace_back(cell_.pointType == POINT_THRONE ? "map/pin-crown" : "map/pin-camp");
        if (const StayingMarch* const march = bHaveArch(map_, cell_.crood); march && march->occ == 1)
            digging(*march);
    }

    // The bar shows the dig that is under way.
    void digging(const StayingMarch& march)
    {
        look_.pins.emplace_back("map/pin-dig");
        // The march's end covers all its digs, each archBookTime long, and the remainder is what
        // is left of the present one. With 60 s a dig and 150 s left, the bar has 30 s to go.
        // Taking off 1 ms and adding it again makes exactly 120 s left count as a full 60 s and
        // not as 0. The test for a positive length also keeps the modulo from dividing by zero.
        if (march.archBookTime > 0ms && !march.end.over(clock_))
            look_.work = EndTime(clock_, (march.end.left(clock_) - 1ms) % march.archBookTime + 1ms,
                                 march.archBookTime);
    }

    void landStatus()
    {
        if (cell_.bHaveProtect(clock_))
            look_.pins.emplace_back("map/pin-truce");
        // Giving up land is shown only on the player's own cells. It takes the bar from a dig that
        // marches() set.
        if (cell_.bHaveDroping() && look_.isOwn && !cell_.gtime.over(clock_)) {
            const Millis whole(std::int64_t(constant(config_, ConstKey::CK_GIVEUP_LAND_TOTAL_TIME)));
            look_.work = EndTime(clock_, cell_.gtime.left(clock_), whole);
        }
    }

    void building()
    {
        switch (cell_.pointType) {
        case POINT_NORMAL:
            return cell_.boss ? boss(config_[cell_.boss->bossId]) : event();
        case POINT_CITY:
            return city();
        case POINT_POST:
            return post();
        case POINT_FORT:
            return fort();
        case POINT_THRONE:
            return throne();
        case POINT_STRONG_HOLD:
            return stronghold();
        case POINT_UNIONCITY:
            return cityState();
        case POINT_STORY_UNIONCITY:
            return stand("event_building_5", CITY_FOOTING);
        case POINT_HERO_TASK_SET:
            return heroTask();
        default:
            return;
        }
    }

    void stand(std::string picture, Footing footing = {})
    {
        look_.icon = std::move(picture);
        look_.footing = footing;
    }

    void event()
    {
        const MapEventRow* const row = getEventDataById(config_, cell_.eventId);
        if (!row)
            return;
        stand(getMapRandEventIcon(*row));
        // The row's colour number serves as the carriage's level. A carriage gets the halo and
        // never the sentry, as its test comes first.
        if (row->isCarriage())
            look_.halo = getCarriageColorByLevel(row->color);
        else if (row->type == EVENTSKIPLAYER_LIUKOU)
            look_.figure = SENTRY;
    }

    void boss(const BossRow& row)
    {
        stand(getBossIcon(row));
        look_.figure = getBossFigure(row);
    }

    void city()
    {
        if (!owner_)
            return;
        if (owner_->origin) {
            stand("map/ruin-1", CITY_FOOTING);
            look_.name = "none";
            return;
        }
        const BuildingRow& centre = config_[owner_->centerId];
        stand(getCityIcon(centre), CITY_FOOTING);
        look_.name = owner_->taggedName();
        look_.flag = flagOf(owner_->familyFlag);
        // There are two grounds for a shield: protection that still runs, or an owner who
        // isInCross. Only the first has an end to count down, and for a new player's protection
        // that time is left out.
        const bool shielded = owner_->isProtected() && !owner_->protectedTime.over(clock_);
        look_.shield = shielded || owner_->isInCross;
        if (shielded && owner_->protectedType != ProtectedType::PROTECTED_TYPE_NEWPLAYER)
            look_.protection = owner_->protectedTime;
        ownerPins(owner_->isProtected());
    }

    void ownerPins(bool shield)
    {
        // Callers have made sure that owner_ is set. The captive pin is pushed first and so stands
        // to the left of the shield.
        if (owner_->isCaptived())
            look_.pins.emplace_back("map/pin-captive");
        if (shield)
            look_.pins.push_back(shieldPin(owner_->protectedType));
    }

    [[nodiscard]] std::string flagOf(FlagId flag) const
    {
        // A number of 0 or below means no flag, and the test comes first so that config_ is not
        // asked for such a row.
        return flag.number() > 0 ? orElse(concat("map/flag-", config_[flag].icon), "map/flag-white") : "";
    }

    void post()
    {
        if (!owner_)
            return;
        stand(getPostIcon(config_[owner_->centerId]));
        look_.name = taggedName(owner_->familyName, owner_->name);
    }

    void fort()
    {
        const FortRow* const known = GFortData(config_, cell_.getFortId());
        const FortRow& row = known ? *known : config_[cell_.getFortId()];
        stand(getFortIcon(row), FORT_FOOTING);
        const FortData* const record = getFortData(map_, cell_);
        if (!record)
            return;
        look_.flag = flagOf(record->familyFlag);
        // There is one mark at most: the first condition wins, and only the second mark surrounds
        // a picture.
        if (record->fortState && record->godState && record->godState != GODGENERAL_OVER) {
            look_.mark = "godFortMark";
        } else if (record->famdata && record->start) {
            look_.mark = "shenjiang_texiao_shilian";
            look_.markPicture = orElse(concat("shengjiang_tou_", row.herotype), "");
        }
        if (record->abandonTime && !record->abandonTime->over(clock_))
            look_.abandonment = record->abandonTime;
        if (record->oType == FORT_PROTECTED && !record->dtime.over(clock_))
            look_.protection = record->dtime;
    }

    // Those of the cross-server map bear their servers' names.
    void throne()
    {
        stand("map/throne", THRONE_FOOTING);
        if (const OverLordData* const server = getCrossThroneData(map_, cell_);
            server && map_.grid == CROSS_GRID) {
            look_.name = server->name;
            look_.flag = flagOf(server->familyFlag);
            if (server->isCaptived())
                look_.pins.emplace_back("map/pin-captive");
        }
    }

    void stronghold()
    {
        if (!owner_ || !cell_.stronghold)
            return;
        const CellStronghold& hold = *cell_.stronghold;
        stand(hold.strongHoldNew ? "map/stronghold-site" : "map/stronghold");
        look_.name = hold.strongHoldName;
        // The bar's full length comes from row 1 for every stronghold. This bar replaces one that
        // an earlier step set.
        if (hold.strongHoldNew && !hold.strongHoldtime.over(clock_))
            look_.work = EndTime(clock_, hold.strongHoldtime.left(clock_), config_[BastionId(1)].time);
        // Protection of type MINE gets no shield pin; the captive pin does not depend on it.
        ownerPins(owner_->isProtected() && owner_->protectedType != ProtectedType::PROTECTED_TYPE_MINE);
    }

    void cityState() { stand(getCityStateIcon(config_[UnionCityId(cell_.buildingId)]), CITY_FOOTING); }

    void heroTask()
    {
        constexpr int FULL_SIZE_MODEL = 5;
        const PveBuildRow& row = config_[PveBuildId(cell_.buildingId)];
        stand(getHeroTaskIcon(row));
        look_.iconScale = row.model == FULL_SIZE_MODEL ? 1 : 0.8f;
    }

    const Config& config_;
    const Clock& clock_;
    const MapState& map_;
    const MapCellData& cell_;
    const OverLordData* const owner_;
    CellLook look_;
};

} // namespace

CellLook describeCell(const Session& session, const MapState& map, const MapCellData& cell)
{
    return CellDescriber(session, map, cell).describe();
}
