#include "city/buildings/options.hpp"

#include "game/option_ids.hpp"

#include <algorithm>

namespace {

using enum BuildingState;
using Ids = std::vector<std::string_view>;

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
        {.type = BUILDING_TYPE_FOOD, .first = {BTN_FOODSPEED}, .duringUpgrade = {BTN_FOODSPEED}},
        {.type = BUILDING_TYPE_LUMBER, .first = {BTN_WOODSPEED}, .duringUpgrade = {BTN_WOODSPEED}},
        {.type = BUILDING_TYPE_STONE, .first = {BTN_STONESPEED}, .duringUpgrade = {BTN_STONESPEED}},
        {.type = BUILDING_TYPE_COACH, .first = {BTN_BUFFCOACH}, .always = {BTN_DETAILS}, .staffed = false},
        {.type = BUILDING_TYPE_HOUSE, .first = {BTN_BUFFFARMER}, .staffed = false},
        {.type = BUILDING_TYPE_CENTER, .duringUpgrade = {BTN_TAX, BTN_GUARD}, .staffed = false},
        {.type = BUILDING_TYPE_MARKET,
         .duringUpgrade = {BTN_HORSE},
         .always = {BTN_GOLDTRADE},
         .staffed = false},
        {.type = BUILDING_TYPE_TOWER, .duringUpgrade = {BTN_WAR}, .staffed = false},
        {.type = BUILDING_TYPE_BLACKSMITH, .always = {BTN_FORGE, BTN_ADDITION}, .staffed = false},
        {.type = BUILDING_TYPE_CASTLE, .always = {BTN_HEROENTER, BTN_DRAWCARD}, .staffed = false},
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
        return dock ? BTN_REFORM : BTN_STUDY;
    case BUILDINGSTATE_WORK_TRAIN:
        return dock ? BTN_BUILDINGSHIP : BTN_TRAIN;
    case BUILDINGSTATE_WORK_TREAT:
        return dock ? BTN_REPAIR : BTN_TREAT;
    default:
        return dock ? BTN_BUILDINGSHIP : BTN_BUILD;
    }
}

Ids atWork(std::string_view type, BuildingState state)
{
    if (type == BUILDING_TYPE_CENTER && state == BUILDINGSTATE_WORK_TRAIN)
        return {BTN_INFO, BTN_FARMER};
    Ids ids{BTN_INFO, BTN_FASTER_ITEM, BTN_FASTER};
    if (type == BUILDING_TYPE_TOWER)
        append(ids, {BTN_LOG, BTN_WAR});
    else if (type != BUILDING_TYPE_CENTER)
        ids.push_back(beginnerOf(state, type));
    return ids;
}

Ids idle(const BuildingRow& building)
{
    Ids ids = of(building.type).first;
    for (const std::string& id : building.button)
        if (id != std::string_view(BTN_UPGRADE) || building.nextlvid)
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
        ids = {BTN_INFO};
        if (state == BUILDINGSTATE_LEVEUP)
            append(ids, kind.duringUpgrade);
        if (!free)
            append(ids, {BTN_FASTER_ITEM, BTN_FASTER});
    } else {
        ids = state == BUILDINGSTATE_NORMAL ? idle(building) : atWork(building.type, state);
    }
    if (kind.staffed ? building.infarmer > 0 : builders && state != BUILDINGSTATE_CHANGE)
        ids.push_back(BTN_INBUILDING);
    append(ids, kind.always);
    return ids;
}

bool needsWorkers(std::string_view option)
{
    static const Ids IDS{BTN_UPGRADE,     BTN_STUDY,  BTN_TRAIN,  BTN_BUILD, BTN_BUILDINGSHIP,
                         BTN_FASTER_ITEM, BTN_REPAIR, BTN_REFORM, BTN_CHANGE};
    return std::ranges::find(IDS, option) != IDS.end();
}
