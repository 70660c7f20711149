// Artifacts get holes, magic for each hole, and are broken down in the end.
#include "data/item_amounts.hpp"
#include "net/codes.hpp"
#include "realm/city/buildings.hpp"
#include "realm/deeds.hpp"
#include "realm/gear/finds.hpp"
#include "realm/properties.hpp"
#include "rules/gear.hpp"
#include "rules/needs.hpp"

#include <cmath>

namespace realm::gear {
namespace {

Find artifactNamed(const Player& player, const Json& uid)
{
    if (!bHaveLevelBuilding(rowsOf(buildingsOf(player)), BUILDING_TYPE_BLACKSMITH, SMITHY_FOR_ENCHANTING))
        throw Refusal{"EQUIP_NEEDS_SMITHY"};
    Find artifact = findNamed(player, uid);
    if (!isArtifact(*artifact.item))
        throw Refusal{"EQUIP_ADD_HOLE_DEF_NOT_FIND"};
    return artifact;
}

JsonWriter about(const Find& artifact)
{
    return JsonWriter().member("itemUid", artifact.uid);
}

void refine(Player& player, const Json& content)
{
    Find artifact = artifactNamed(player, content["itemUid"]);
    const ItemAmounts* const cost = nextHoleCost(player.config(), artifact.item->id, artifact.holes);
    if (!cost)
        throw Refusal{"EQUIP_ADD_HOLE_MAX"};
    take(player, *cost, Process::Spent);
    ++artifact.holes;
    keep(player, artifact);
    did(player, "refine");
    player.send(MsgCode::MSG_REFINED, about(artifact).member("holeNum", artifact.holes));
}

// Amounts are whole; shares go in tenths of a per cent, as screens show them.
double rollValue(World& world, const AdditionRollRow& row)
{
    const double steps = row.min == std::floor(row.min) && row.max == std::floor(row.max) ? 1 : 1000;
    const auto least = std::llround(row.min * steps), most = std::llround(row.max * steps);
    return double(least + world.random(int(most - least) + 1)) / steps;
}

// No property comes twice.
std::vector<Attribute> rollAttributes(World& world, ItemId scroll, int count)
{
    std::vector<const AdditionRollRow*> pool = rollPool(world.config(), scroll);
    std::vector<Attribute> rolled;
    while (std::ssize(rolled) < count && !pool.empty()) {
        const auto drawn = pool.begin() + world.random(int(pool.size()));
        rolled.emplace_back((*drawn)->addProperty, rollValue(world, **drawn));
        pool.erase(drawn);
    }
    return rolled;
}

// The artifact itself isn't told anew: a client would drop what was rolled.
void roll(Player& player, const Json& content)
{
    Find artifact = artifactNamed(player, content["itemUid"]);
    const ItemId scroll(content["defId"].toInt());
    const auto& levels = player.config().all<AdditionUnlockRow>();
    const auto level = std::ranges::find(levels, scroll, &AdditionUnlockRow::scroll);
    if (level == levels.end() || level->useType != artifact.item->useType || artifact.holes == 0)
        throw Refusal{"EQUIP_ITEM_NOT_MATCHING"};
    if (level->unlock > centreLevel(player))
        throw Refusal{"LEVEL_NOT_ENOUGH"};
    take(player, {{scroll, 1}}, Process::Spent);
    artifact.rolled = rollAttributes(player.world(), scroll, artifact.holes);
    keep(player, artifact);
    did(player, "enchant");
    player.send(MsgCode::MSG_EQUIPADDITION, about(artifact).member("pro", describe(artifact.rolled)));
}

void confirmRoll(Player& player, const Json& content)
{
    Find artifact = artifactNamed(player, content["itemUid"]);
    if (artifact.rolled.empty())
        throw Refusal{"EQUIP_NOTHING_ROLLED"};
    artifact.magic = std::exchange(artifact.rolled, {});
    changeProperties(player, [&] { keep(player, artifact); });
    player.send(MsgCode::MSG_DETERMINE_ADDTION, about(artifact).member("pro", describe(artifact.magic)));
}

// Half of all that went into it, rounded up.
ItemAmounts remainsOf(const Config& config, const Find& artifact)
{
    ItemAmounts remains;
    if (const BookRow* const entry = config.all<BookRow>().find(artifact.item->id))
        remains = entry->recipe;
    for (int hole = 0; hole < artifact.holes; ++hole)
        if (const ItemAmounts* const cost = nextHoleCost(config, artifact.item->id, hole))
            addTo(remains, *cost);
    for (auto& [material, count] : remains)
        count = (count + 1) / 2;
    return remains;
}

void decompose(Player& player, const Json& content)
{
    const Find artifact = artifactNamed(player, content["itemId"]);
    if (artifact.isWorn())
        throw Refusal{"EQUIP_IS_WORN"};
    const ItemAmounts remains = remainsOf(player.config(), artifact);
    discard(player, artifact, Process::Spent);
    give(player, remains, Process::Refunded);
    player.send(MsgCode::MSG_EQUIP_RESOLVE, JsonWriter().member("items", asPairs(remains)));
}

const Feature feature({
    .name = "enhancing",
    .requests = {{MsgCode::MSG_REFINED, refine},
                 {MsgCode::MSG_EQUIPADDITION, roll},
                 {MsgCode::MSG_DETERMINE_ADDTION, confirmRoll},
                 {MsgCode::MSG_EQUIP_RESOLVE, decompose}},
});

} // namespace
} // namespace realm::gear
