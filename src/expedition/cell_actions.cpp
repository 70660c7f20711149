// The buttons of a tile that send soldiers there, or call them back.
#include "game/cell_actions.hpp"
#include "model/strongholds.hpp"

#include "data/config/constants.hpp"
#include "data/config/map.hpp"
#include "data/map/building_type.hpp"
#include "data/map/marches.hpp"
#include "data/texts.hpp"
#include "expedition/panels.hpp"
#include "expedition/starts.hpp"
#include "game/open/buffs.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "model/god_battle.hpp"
#include "net/msg/marches.hpp"
#include "world/world_view.hpp"

#include <algorithm>

namespace expedition {
namespace {

constexpr Seconds GLIDE{0.25};

bool canAnybodyMarch()
{
    return getCityArmyNum() > 0 ||
           std::ranges::any_of(strongholds(), [](const auto& each) { return each.second.getArmyNum() > 0; });
}

// Offers to show soldiers who could be called home; false where none are stationed.
bool offerStationed(std::string_view question)
{
    for (const TroopLineData* line : linesOf(gameMap(), session().user.lord.uid))
        if (line->status == EXPED_STATE_STATIONED) {
            confirm(
                tr(question),
                [place = line->ori] {
                    closeScreens();
                    pWorldMap()->lookMapAt(place, GLIDE);
                    pWorldMap()->showPositionMark(place);
                },
                [id = line->id] {
                    const TroopLineData* const now = findLine(gameMap(), id);
                    return now && now->status == EXPED_STATE_STATIONED;
                });
            return true;
        }
    return false;
}

// The guards tell the player what is missing.
bool hasSoldiers()
{
    if (canAnybodyMarch())
        return true;
    if (!offerStationed("MAPOPTMENULAYER_TIPS_P6"_key))
        showTipsMessageDialog(tr("WORLD_TRAIN_ARMY"));
    return false;
}

// Goes on if a slot is free. False where the menu stays, behind the question.
bool withFreeSlot(const std::function<void()>& then)
{
    if (freeMarchSlots() > 0)
        then();
    else if (offerStationed("MAPOPTMENULAYER_TIPS_P7"_key))
        return false;
    else
        showSlotsAreFull();
    return true;
}

bool choosePoint(Tile tile, MarchStatus status)
{
    return withFreeSlot([&] {
        const MarchPlan plan{.tag = buildingTileOf(gameMap(), tile), .status = status};
        strongholds().empty() ? leaveFrom(cityStart(), plan) : openStartPicker(plan);
    });
}

template<MarchStatus STATUS>
bool march(Tile tile)
{
    return hasSoldiers() && choosePoint(tile, STATUS);
}

bool attack(Tile tile)
{
    if (!hasSoldiers())
        return false;
    const MapCellData* const cell = getMapCellData(gameMap(), tile);
    if (!cell)
        return choosePoint(tile, EXPED_STATE_OCC);
    if (cell->bHaveProtect(session().device.clock)) {
        showTips(tr("WORLD_LAND_USED"));
        return false;
    }
    const OverLordData* const holder = getOwnerData(gameMap(), *cell);
    if (holder && holder->isProtected() && buildingType(cell->pointType) == POINT_CITY) {
        showTips(tr("WORLD_LAND_PEOPLEUSED"));
        return true;
    }
    if (cell->boss && cell->boss->bossType == 1)
        return choosePoint(tile, SPRING_FESTIVAL_ATTACK);
    return choosePoint(tile, cell->boss && cell->boss->newType ? MUMBO_ATTACK : EXPED_STATE_OCC);
}

bool attackFort(Tile tile)
{
    if (gameMapKind() == MapKind::Home && session().user.get<GodBattlePart>().runs()) {
        showTips(tr("GODGENERALBATTLE_NO_BATTLEING"));
        return false;
    }
    return march<EXPED_STATE_OCC>(tile);
}

bool scout(Tile tile)
{
    // Marches of others are told with the code of its answer.
    const PlayerId lord = session().user.lord.uid;
    return withFreeSlot(
        [tile, lord] { askInScene(msg::worldMapSpy(tile).answerNames("uid", lord), [](const Content&) {}); });
}

// --- Strongholds ---

void mobilize(Tile tile)
{
    if (const BastionData* const stronghold = strongholdAt(tile))
        openStartPicker({.tag = tile, .status = EXPED_STATE_MOBILIZE, .stronghold = *stronghold});
}

void bringHome(Tile tile)
{
    if (const BastionData* const stronghold = strongholdAt(tile))
        showExpedLayer({.ori = tile,
                        .tag = majorCityCrood(),
                        .status = STRONG_ARMY_RETURN,
                        .armyType = ARMYTYPEPVEANDPVP,
                        .stronghold = *stronghold});
}

// --- Gatherers ---

const TroopLineData* ownGatherers(Tile tile)
{
    const TroopLineData* const line = findLineAt(gameMap(), tile, EXPED_STATE_COLLECTING);
    return line && line->uid == session().user.lord.uid ? line : nullptr;
}

bool recallGatherers(Tile tile)
{
    if (const TroopLineData* const line = ownGatherers(tile))
        confirm(
            tr("ARMY_COMFIRM_RECALL"),
            [id = line->id] {
                session().send(msg::callbackArmy(id));
                closeScreens();
            },
            [tile] { return ownGatherers(tile) != nullptr; });
    return false;
}

bool speedUpGatherers(Tile tile)
{
    const Config& config = session().config;
    const TroopLineData* const line = ownGatherers(tile);
    const MapCellData* const cell = getMapCellData(gameMap(), tile);
    const MapEventRow* const carriage = cell ? config.find(cell->eventId) : nullptr;
    if (!line || !carriage || line->gatherSpeedUpState != 0) {
        showTips(tr("MAPOPTMENULAYER_TIPS_P2"));
        return false;
    }
    openGatheringSpeedUp(
        line->id,
        wholePart(constantFor(config, ConstKey::CK_COLLECTING_SPEED_UP_DIAMOND_SPEND, carriage->carriageLv)),
        constant(config, ConstKey::CK_COLLECTING_SPEED_UP_PERCENT));
    return true;
}

class GatheringNews : public MapFeature
{
public:
    explicit GatheringNews(WorldMapView& view) : MapFeature(view)
    {
        on(MsgCode::COLLECTING_SPEED_UP, [](const Content&) { showTips(tr("MAPOPTMENULAYER_TIPS_P1")); });
    }
};
const OnMap<GatheringNews> gatheringNews(ON_SERVED_MAPS);

// --- A fort's trial ---

bool tellTrialCooling(Tile)
{
    showTips(tr("USE_COOLING_IN"));
    return false;
}

// Once its wait is lifted, the trial of the fort that was chosen last begins.
class TrialNews : public MapFeature
{
public:
    explicit TrialNews(WorldMapView& view) : MapFeature(view)
    {
        on<CellSelected>([this](const CellSelected& selected) { chosen_ = selected.tile; });
        on(MsgCode::WORLD_FORT_CLEAR_TIME, [this](const Content&) {
            if (isPointInFortArea(gameMap(), chosen_))
                march<HERO_EXPER>(chosen_);
        });
    }

private:
    Tile chosen_;
};
const OnMap<TrialNews> trialNews(ON_SERVED_MAPS);

const CellActions actions({{.button = CellButton::Battle, .attempt = attack},
                           {.button = CellButton::BattleFort, .attempt = attackFort},
                           {.button = CellButton::Occupy, .attempt = march<THRONE_SINGLE_BATTLE>},
                           {.button = CellButton::OccupyCross, .attempt = march<THRONE_SINGLE_BATTLE>},
                           {.button = CellButton::Spy, .attempt = scout},
                           {.button = CellButton::Station, .attempt = march<EXPED_STATE_STATION>},
                           {.button = CellButton::Eexplore, .attempt = march<EXPED_STATE_PILLAGE>},
                           {.button = CellButton::FortTrial, .attempt = march<HERO_EXPER>},
                           {.button = CellButton::FortTrialCooling, .attempt = tellTrialCooling},
                           {.button = CellButton::Mobilize, .run = mobilize},
                           {.button = CellButton::Recall, .run = bringHome},
                           {.button = CellButton::SpeedCallback, .attempt = recallGatherers},
                           {.button = CellButton::SpeedUp, .attempt = speedUpGatherers}});

const Provides anyMarch(startMarch, [](Tile tile, MarchStatus status) {
    if (hasSoldiers())
        choosePoint(tile, status);
});

} // namespace
} // namespace expedition
