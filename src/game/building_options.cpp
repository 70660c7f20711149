#include "game/building_options.hpp"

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
    all().insert(all().end(), options);
}

const BuildingOption* buildingOption(std::string_view id)
{
    const auto found = std::ranges::find(all(), id, &BuildingOption::id);
    return found == all().end() ? nullptr : &*found;
}
