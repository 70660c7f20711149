#include "city/building_pictures.hpp"
#include "data/config/buildings.hpp"
#include "tests/play/game.hpp"

TEST(CityFire, APlunderedCityBurns)
{
    Game game("neighbours");
    const PlotId centre = game.plotOf(BUILDING_TYPE_CENTER);
    game.setUp("soldiers none; raid");
    game.waitUntil([centre] { return buildingPicture(centre)->find("gongji_huo_zhucheng") != nullptr; },
                   30min);
}
