// What defends the neighbours' cities: each day it is whole again, and as good as their buildings allow.
#include "realm/neighbours.hpp"

namespace realm::army {
namespace {

std::string garrison(int level)
{
    constexpr int LEVELS_A_TIER = 3;
    constexpr std::pair<int, int> LINES[] = {{100, 4}, {200, 2}, {300, 2}}; // and how many a level squared
    const int tier = std::max(1, level / LEVELS_A_TIER);
    std::string commands = "soldiers none";
    for (const auto& [line, share] : LINES)
        commands += concat("; soldiers ", line + tier, ' ', share * level * level);
    return commands;
}

const Feature feature({.name = "neighbours' armies", .hooks = {Lift{garrison}}});

} // namespace
} // namespace realm::army
