#include "city/buildings/options.hpp"

#include <algorithm>

namespace {

using enum BuildingState;
using Ids = std::vector<std::string_view>;

constexpr std::string_view INFO = "info";
constexpr std::string_view ASSIGN = "inbuilding"; // workers

// What a kind has besides the list in its table.
struct KindOptions
{
    std::string_view type;
    Ids first{};         // before that list
    Ids duringUpgrade{}; // goes on while builders are at it
    Ids always{};        // at the end, whatever it does
    bool staffed = true; // its workers can always be changed, not only its builders
};

const KindOptions& of(std::string_view type)
{
    static const KindOptions KINDS[] = {
        {.type = BUILDING_TYPE_FOOD, .first = {"foodspeed"}, .duringUpgrade = {"foodspeed"}},
        {.type = BUILDING_TYPE_LUMBER, .first = {"woodspeed"}, .duringUpgrade = {"woodspeed"}},
        {.type = BUILDING_TYPE_STONE, .first = {"stonespeed"}, .duringUpgrade = {"stonespeed"}},
        {.type = BUILDING_TYPE_COACH, .first = {"buffCoach"}, .always = {"details"}, .staffed = false},
        {.type = BUILDING_TYPE_HOUSE, .first = {"bufffarmer"}, .staffed = false},
        {.type = BUILDING_TYPE_CENTER, .duringUpgrade = {"tax", "guard"}, .staffed = false},
        {.type = BUILDING_TYPE_MARKET, .duringUpgrade = {"horse"}, .always = {"goldTrade"}, .staffed = false},
        {.type = BUILDING_TYPE_TOWER, .duringUpgrade = {"war"}, .staffed = false},
        {.type = BUILDING_TYPE_BLACKSMITH, .always = {"forge", "addition"}, .staffed = false},
        {.type = BUILDING_TYPE_CASTLE, .always = {"HeroEnter", "DrawCard"}, .staffed = false},
        {.type = BUILDING_TYPE_ABBEY, .staffed = false},
        {.type = ""}, // all others
    };
    const auto found = std::ranges::find(KINDS, type, &KindOptions::type);
    return found == std::end(KINDS) ? *std::prev(std::end(KINDS)) : *found;
}

void append(Ids& ids, const Ids& more)
{
    ids.insert(ids.end(), more.begin(), more.end());
}

// The option that has begun the work, for a look at it.
std::string_view beginnerOf(BuildingState state, std::string_view type)
{
    const bool dock = type == BUILDING_TYPE_DOCK;
    switch (state) {
    case BUILDINGSTATE_WORK_STUDY:
        return dock ? "reform" : "study";
    case BUILDINGSTATE_WORK_TRAIN:
        return dock ? "buildingship" : "train";
    case BUILDINGSTATE_WORK_TREAT:
        return dock ? "repair" : "treat";
    default:
        return dock ? "buildingship" : "build";
    }
}

Ids atWork(std::string_view type, BuildingState state)
{
    if (type == BUILDING_TYPE_CENTER && state == BUILDINGSTATE_WORK_TRAIN)
        return {INFO, "farmer"};
    Ids ids{INFO, "faster_item", "faster"};
    if (type == BUILDING_TYPE_TOWER)
        append(ids, {"log", "war"});
    else if (type != BUILDING_TYPE_CENTER)
        ids.push_back(beginnerOf(state, type));
    return ids;
}

Ids idle(const BuildingRow& building)
{
    Ids ids = of(building.type).first;
    for (const std::string& id : building.button)
        if (id != "upgrade" || building.nextlvid)
            ids.push_back(id);
    return ids;
}

} // namespace

std::vector<std::string_view> optionsOf(const BuildingRow& building, BuildingState state, bool free)
{
    const KindOptions& kind = of(building.type);
    const bool builders = state != BUILDINGSTATE_NORMAL && state <= BUILDINGSTATE_CHANGE;
    Ids ids;
    if (builders) {
        ids = {INFO};
        if (state == BUILDINGSTATE_LEVEUP)
            append(ids, kind.duringUpgrade);
        if (!free)
            append(ids, {"faster_item", "faster"});
    } else {
        ids = state == BUILDINGSTATE_NORMAL ? idle(building) : atWork(building.type, state);
    }
    if (kind.staffed ? building.infarmer > 0 : builders && state != BUILDINGSTATE_CHANGE)
        ids.push_back(ASSIGN);
    append(ids, kind.always);
    return ids;
}
