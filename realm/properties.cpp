#include "realm/properties.hpp"

#include "data/income_kinds.hpp"
#include "net/codes.hpp"
#include "rules/troops.hpp"

#include <algorithm>

namespace realm {
namespace {

// Research, heroes, rank and buffs add up to more than the whole time, and no work may take none.
void leaveSomeTime(Properties& properties)
{
    for (const std::string_view time :
         {PROPERTYVALUE_BUILDTIME, PROPERTYVALUE_TECHTIME, PROPERTYVALUE_TRAINTIME, PROPERTYVALUE_TREATTIME,
          PROPERTYVALUE_TRAPTIME})
        if (const auto saved = properties.find(time); saved != properties.end())
            saved->second = std::min(saved->second, MOST_TIME_SAVED);
}

// Research, heroes, gear and boosts add their shares to what land brings in an hour, which stays whole.
void raiseYield(Properties& properties)
{
    for (const IncomeKind& kind : RESOURCE_TYPE_KEYS)
        if (const auto hourly = properties.find(kind.key);
            kind.way == IncomeKind::Collect && hourly != properties.end())
            hourly->second =
                double(wholePart(hourly->second * (1 + propertyOf(properties, concat(kind.key, "Pct")))));
}

void tell(const Player& player, const Properties& properties)
{
    std::vector<JsonWriter> list;
    for (const auto& [name, value] : properties)
        list.push_back(JsonWriter().member("name", name).member("value", value));
    player.send(MsgCode::ROLE_PROPERTY_UPDATE, JsonWriter().member("list", list));
}

void tellChange(const Player& player, const Properties& before)
{
    Properties after = propertiesOf(player);
    if (after == before)
        return;
    for (const auto& [name, value] : before)
        after.emplace(name, 0); // a client keeps what isn't named
    const Player atHome = player.on(Link::Game);
    tell(atHome, after);
    for (const GrowsByProperties& growth : hooks<GrowsByProperties>())
        growth.tell(atHome);
}

const Feature lordProperties({
    .name = "properties",
    .tell = [](Player& player) { tell(player, propertiesOf(player)); },
});

} // namespace

Properties propertiesOf(const Player& player)
{
    Properties sum;
    Player grantee = player;
    for (const FeatureParts& feature : Feature::all())
        if (feature.grant)
            feature.grant(grantee, sum);
    leaveSomeTime(sum);
    raiseYield(sum);
    return sum;
}

void changeProperties(const Player& player, const std::function<void()>& change)
{
    changeProperties(std::span(&player, 1), change);
}

void changeProperties(std::span<const Player> lords, const std::function<void()>& change)
{
    std::vector<Properties> before;
    for (const Player& lord : lords) {
        before.push_back(propertiesOf(lord));
        for (const GrowsByProperties& growth : hooks<GrowsByProperties>())
            growth.bank(lord);
    }
    change();
    for (std::size_t i = 0; i < lords.size(); ++i) {
        lords[i].changed();
        tellChange(lords[i], before[i]);
    }
}

} // namespace realm
