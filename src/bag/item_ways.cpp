/*
 * Leads from an item to the place where it is put to use. A table pairs use types with a screen,
 * the scenes that allow it, and a building that may have to stand first. wayOf() finds the row for
 * an item, and isUsableIn() puts the scene to that row after settling the few types with
 * conditions of their own. follow() comes last: it opens the row's screen, or shows a tip if the
 * building is lacking.
 */
#include "bag/item_ways.hpp"

#include "data/player/guide.hpp"
#include "data/texts.hpp"
#include "game/open/archaeology.hpp"
#include "game/open/backpack.hpp"
#include "game/open/buffs.hpp"
#include "game/open/heroes.hpp"
#include "game/open/lord.hpp"
#include "game/open/offers.hpp"
#include "game/open/vip.hpp"
#include "kit/tips.hpp"
#include "model/city.hpp"
#include "rules/gear.hpp"

namespace bag {
namespace {

using enum ItemWay::Reach;

// The first row that lists a use type wins, so a type belongs in one row only. A row without
// .reach is open everywhere, and one without .screen must not be given to follow().
const ItemWay WAYS[]{
    {.uses = {ITEM_USE_TYPE_SERVANTEXP},
     .screen = &showServantInfoView,
     .reach = HomeServer,
     .closesBag = true},
    {.uses = {RAND_PLACE_CITYMOVE}, .reach = HomeServer},
    {.uses = {ITEM_USE_TYPE_SUMMONSSCROLL},
     .screen = &openDrawCard,
     .reach = HomeServer,
     .closesBag = true,
     .building = BUILDING_TYPE_CASTLE,
     .lacking = "SUMMONSSCROLL_TEXT"_key},
    {.uses = {ITEM_USE_TYPE_RENAME}, .reach = HomeServer},
    {.uses = {ITEM_HEROFIGHTCOINS}, .screen = &openGoldShopView, .reach = HomeServer},
    {.uses = {ITEM_HEROBLOOD}, .screen = &openCourageExchangeView, .reach = HomeServer},
    {.uses = {ITEM_WARHORN},
     .screen = &openConvergeView,
     .reach = City,
     .building = BUILDING_TYPE_TOWER,
     .lacking = "CN2_10075"_key},
    {.uses = {ITEM_BOOST}, .screen = &openWholeBuffView},
    {.uses = {ITEM_TRIBUTE}, .screen = &openTaxView, .reach = City},
    {.uses = {ITEM_USE_TYPE_ARTIFACT1, ITEM_USE_TYPE_ARTIFACT2, ITEM_USE_TYPE_ARTIFACT3,
              ITEM_USE_TYPE_ARTIFACT4, ITEM_USE_TYPE_ARTIFACT5},
     .screen = &showOverlordView,
     .reach = City},
    {.uses = {ITEM_USE_TYPE_HERO}, .screen = &openArchDress, .reach = HomeServer, .closesBag = true},
    {.uses = {ITEM_USE_TYPE_MOVECITY, ITEM_MOVECITYHIGH}, .screen = &openMoveCityInfo},
    {.uses = {ITEM_ISMAGIC1, ITEM_ISMAGIC2, ITEM_ISMAGIC3, ITEM_ISMAGIC4, ITEM_ISMAGIC5},
     .screen = &openAdditionEquipView,
     .reach = City,
     .building = BUILDING_TYPE_BLACKSMITH,
     .level = SMITHY_FOR_ENCHANTING,
     .lacking = "FORTLAYER_NEWADDDESC20"_key},
};

} // namespace

bool ItemWay::isOpenIn(GameState scene) const
{
    // The row holds the opener's address, so this sees whether the opener is filled at the time of
    // the call. A row without a screen passes on to the scene test.
    if (screen && !*screen)
        return false;
    // City admits a single scene, while HomeServer below shuts out a single one.
    if (reach == City)
        return scene == GameState::GAME_STATE_CITY;
    return reach == Everywhere || scene != GameState::GAME_STATE_WORLDMAP_NETBATTLE;
}

void ItemWay::follow() const
{
    // Without a building there is no condition. The screen is dereferenced unchecked, so callers
    // must have made sure that the row has one.
    if (building.empty() || bHaveLevelBuilding(standingBuildings(), building, level))
        (*screen)();
    else
        showTips(tr(lacking));
}

const ItemWay* wayOf(const ItemRow& item)
{
    for (const ItemWay& way : WAYS)
        if (std::ranges::find(way.uses, item.useType) != way.uses.end())
            return &way;
    // No row is a normal answer, and isUsableIn() takes it as no limit on the scene.
    return nullptr;
}

bool isUsableIn(GameState scene, const ItemRow& item)
{
    // The row for renaming has no screen, so isOpenIn() could not notice a missing feature; it is
    // asked for here. An item that passes still goes through the scene test below.
    if (item.useType == ITEM_USE_TYPE_RENAME &&
        !(openLordChangeName && session().user.get<GuidePart>().isAllGuideFinished))
        return false;
    // These types have no row, so the VIP screen alone decides, in whatever scene.
    if (item.useType == ITEM_USE_TYPE_VIPEXP || item.useType == ITEM_USE_TYPE_VIPTIME)
        return bool(showVipView);
    const ItemWay* const way = wayOf(item);
    return !way || way->isOpenIn(scene);
}

} // namespace bag
