// Policies: a national one works for all lords, a military one for the rulers. They end with the reign.
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/kingdom/kingdom.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"

namespace realm::kingdom {
namespace {

constexpr std::string_view EXPIRED = "policy over";

struct Published
{
    Millis ends{0}; // 0 unless it is in force
    Millis coolsUntil{0};
};

Published publishedOf(const World& world, PolicyId id)
{
    for (const DbRow& row :
         world.db().query("SELECT ends, cools_until FROM kingdom_policy WHERE id = ?", id.number()))
        return {Millis(row.integer(0)), Millis(row.integer(1))};
    return {};
}

void changeForAll(World& world, const std::function<void()>& change)
{
    changeProperties(allLords(world), change);
}

void writePolicies(const World& world, PolicyRow::Kind kind, JsonWriter& reply)
{
    std::vector<JsonWriter> list;
    for (const PolicyRow& row : world.config().all<PolicyRow>())
        if (const Published published = publishedOf(world, row.id); row.type == kind)
            list.push_back(JsonWriter()
                               .member("defId", row.id)
                               .member("dTime", secondsTo(world, published.ends))
                               .member("countdown", secondsTo(world, published.coolsUntil)));
    reply.member("crystal", crystalsOf(world)).member("list", list);
}

void enact(World& world, const PolicyRow& row)
{
    const Millis ends = row.lasttime > 0s ? world.now() + row.lasttime : 0ms;
    changeForAll(world, [&] {
        world.db().run("INSERT OR REPLACE INTO kingdom_policy VALUES (?, ?, ?)", row.id.number(),
                       ends.count(), (world.now() + row.coldtime).count());
    });
    if (ends > 0ms)
        world.setTimer(EXPIRED, row.id.number(), ends);
}

void publish(Player& player, const Json& content)
{
    World& world = player.world();
    requireReign(world);
    const PolicyRow* const row = world.config().find(PolicyId(content["defId"].toInt()));
    if (!row || std::ranges::count(row->office, postOf(player)) == 0)
        throw Refusal{"NO_RIGHT_PUBLISH_POLICY"};
    if (publishedOf(world, row->id).coolsUntil > world.now())
        throw Refusal{"POLICY_IS_COLDING"};
    addCrystals(world, -row->coinExpend);
    JsonWriter reply;
    if (row->id == POLICY_OF_LEVY)
        levyTaxes(player);
    if (row->id == POLICY_WITH_NAME) {
        const Tile city = homeOf(lordNamed(world, content["name"]));
        reply.member("x", city.x).member("y", city.y);
    }
    enact(world, *row);
    writePolicies(world, row->type, reply);
    player.send(MsgCode::KINGDOM_NATIONAL_POLICY_PUBLISH, reply);
    tellPages(courtOf(world));
}

void expire(World& world, std::int64_t id)
{
    changeForAll(world, [&] { world.db().run("UPDATE kingdom_policy SET ends = 0 WHERE id = ?", id); });
}

void repealAll(World& world)
{
    for (const PolicyRow& row : world.config().all<PolicyRow>())
        world.stopTimer(EXPIRED, row.id.number());
    changeForAll(world, [&] { world.db().run("DELETE FROM kingdom_policy"); });
}

void grantEffects(Player& lord, Properties& properties)
{
    for (const DbRow& kept : lord.db().query("SELECT id FROM kingdom_policy WHERE ends > 0")) {
        const PolicyRow& row = lord.config()[PolicyId(kept.integer(0))];
        if (row.type == PolicyRow::National || alliance::idOf(lord) == rulersOf(lord.world()))
            addTo(properties, row.effect);
    }
}

template<KingdomDetail PAGE>
void writePage(const Player& player, JsonWriter& page)
{
    writePolicies(player.world(), policiesOn(PAGE), page);
}

const Feature feature({
    .name = "policies",
    .tables = {"CREATE TABLE kingdom_policy (id INTEGER PRIMARY KEY, ends INTEGER, cools_until INTEGER)"},
    .requests = {{MsgCode::KINGDOM_NATIONAL_POLICY_PUBLISH, publish}},
    .realmTimers = {{EXPIRED, expire}},
    .hooks = {DetailPage{type_nationalPolicy, writePage<type_nationalPolicy>},
              DetailPage{type_militaryPolicy, writePage<type_militaryPolicy>}, ReignEnds{repealAll}},
    .grant = grantEffects,
});

} // namespace
} // namespace realm::kingdom
