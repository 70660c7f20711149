#include "game/building_options.hpp"

#include "engine/base/log.hpp"

#include <algorithm>
#include <vector>

// Filled before main() by every BuildingOptions of the program.
static std::vector<BuildingOption>& all()
{
    static std::vector<BuildingOption> options;
    return options;
}

BuildingOptions::BuildingOptions(std::initializer_list<BuildingOption> options)
{
    for (const BuildingOption& option : options) {
        if (buildingOption(option.id))
            declaredTwice(concat("the building option ", std::string_view(option.id)));
        all().push_back(option);
    }
}

const BuildingOption* buildingOption(std::string_view id)
{
    const auto found =
        std::ranges::find_if(all(), [id](const BuildingOption& option) { return option.id == id; });
    return found == all().end() ? nullptr : &*found;
}
