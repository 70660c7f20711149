#include "model/city_marks.hpp"

#include <algorithm>

void flushNewBuildings(Session& session)
{
    Settings& settings = session.device.settings;
    const auto stands = [&](BuildingId level) {
        return std::ranges::any_of(session.user.city.building,
                                   [level](const auto& entry) { return entry.second.defid == level; });
    };
    for (const BuildingShopRow& offer : session.config.all<BuildingShopRow>()) {
        const BuildingRow& building = session.config[offer.buildingId];
        if (offer.countryId != session.user.lord.countryId || !building.openLevel ||
            settings.get(keys::userNewBuilding, building.id.number()) != 0 || !stands(building.openLevel))
            continue;
        settings.set(keys::userNewBuilding, building.id.number(), MARK_NEW);
        for (const int page : {offer.shopType, PAGE_OF_BUILD_BUTTON})
            settings.set(keys::userNewBuildingPage, page, MARK_NEW);
    }
}
