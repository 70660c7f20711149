// Where the player meets archaeology: at the blacksmith's, on the map's display, and in the menu of a tile.
#include "city/city_feature.hpp"
#include "city/custom_button.hpp"
#include "data/config/map.hpp"
#include "data/map/floor.hpp"
#include "data/texts.hpp"
#include "display/unlock.hpp"
#include "game/building_options.hpp"
#include "game/cell_actions.hpp"
#include "game/open/archaeology.hpp"
#include "game/open/backpack.hpp"
#include "kit/icons.hpp"
#include "model/city.hpp"
#include "model/feature_buttons.hpp"
#include "model/finds.hpp"
#include "model/map.hpp"

namespace archaeology {
namespace {

// The blacksmith shows what he could make.
class ForgeHint : public CityFeature
{
public:
    using CityFeature::CityFeature;

    void build() override { keepFresh(archHint); }

private:
    static void archHint()
    {
        const ItemId item = isFeatureOpen(OpenButtonID_Arch) ? haveArchItemsToForge() : ItemId();
        for (const auto& [plot, record] : session().user.city.building) {
            if (session().config[record.defid].type != BUILDING_TYPE_BLACKSMITH)
                continue;
            if (item)
                showCustomBtnAction(plot, getItemIcon(item), [item] { goToForgeArchItem(item); });
            else
                hideCustomBtnAction(plot);
        }
    }
};
const InCity<ForgeHint> forgeHint;

const BuildingOptions options({
    {.id = BTN_FORGE,
     .icon = "icon/option-forge",
     .caption = "IMG_CITY_ARCH"_key,
     .open = [](PlotId) { openAtlas(); },
     .shows = [](PlotId) { return isFeatureOpen(OpenButtonID_Arch); }},
    {.id = BTN_ADDITION,
     .icon = "icon/option-enchant",
     .caption = "IMG_ADDITION"_key,
     .open = [](PlotId) { openAdditionEquipView(); },
     .shows =
         [](PlotId) {
             return bHaveLevelBuilding(standingBuildings(), BUILDING_TYPE_BLACKSMITH, SMITHY_FOR_ENCHANTING);
         }},
});

const DisplayButtons button({{.name = "Button_Arch",
                              .place = DisplayPlace::Tools,
                              .order = 10,
                              .scenes = ON_WORLD_MAP,
                              .icon = "dig",
                              .caption = "IMG_CITY_ARCH"_key,
                              .feature = OpenButtonID_Arch,
                              .open = [] { openAtlas(); }}});
const DisplayHints dot({{"Button_Arch", [] { return Hint::dot(bool(haveArchItemsToForge())); }}});
const PresentsFeature inCity({.feature = OpenButtonID_Arch, .scenes = IN_CITY});

bool hasToolFor(Tile tile)
{
    const ItemId tool = getMapConfigData(session().config, gameMap().get<MapFloor>(), tile).toolId;
    return !tool || betterThan(tool);
}

const TellsOfCells tools([](Tile tile, CellNews& news) { news.hasTool = hasToolFor(tile); });

} // namespace
} // namespace archaeology
