// Fallen cities on the cross-server map. After so many lost battles a city belongs to the victor's server for
// the rest of the round, unless another one takes it or its own people drive the occupiers out. Its lord may
// go home for good.
#include "net/codes.hpp"
#include "realm/city/buildings.hpp"
#include "realm/cross/round.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"
#include "realm/map/view.hpp"
#include "realm/setups.hpp"

namespace realm::cross {
namespace {

constexpr int MOST_BREACHES = 3;
constexpr std::int64_t DEFENCE = 100; // for each level of the town centre
constexpr std::int64_t POINTS_FOR_A_CITY = 200;
constexpr MailTemplateId MAIL_OF_FALL{3403};

struct Siege
{
    int breaches = 0;
    std::int64_t captor = 0;
    ServerId server{}; // his
};

Siege siegeOf(const Player& lord)
{
    for (const DbRow& row :
         lord.db().query("SELECT breaches, captor, server FROM cross_siege WHERE lord = ?", lord.id()))
        return {int(row.integer(0)), row.integer(1), ServerId(row.integer(2))};
    return {};
}

void keepAndTell(const Player& lord, const Siege& siege)
{
    World& world = lord.world();
    world.db().run("INSERT OR REPLACE INTO cross_siege VALUES (?, ?, ?, ?)", lord.id(), siege.breaches,
                   siege.captor, siege.server.number());
    for (const std::int64_t viewer : world.signedIn(Link::Cross))
        showView({world, viewer, Link::Cross});
}

// There is no revolt over there: the captivity ends with the round.
void tellCaptivity(const Player& lord)
{
    const Player there = lord.on(Link::Cross);
    if (siegeOf(lord).captor == 0)
        return there.send(MsgCode::FAMILY_CAPTIVE_REVERT_SUCCESS);
    there.send(MsgCode::FAMILY_CAPTIVE, JsonWriter()
                                            .member("time", roundOf(lord.world()).left(lord.now()).count())
                                            .member("resource", 0)
                                            .member("maxResource", 0));
}

void capture(const Player& victor, const Player& lord)
{
    const ServerRow& masters = lord.config()[serverOf(victor)];
    keepAndTell(lord, {MOST_BREACHES, victor.id(), masters.id});
    addScore(victor, POINTS_FOR_A_CITY);
    tellCaptivity(lord);
    mail(lord, MAIL_OF_FALL, {}, {realm::nameOf(victor), nameOf(lord, masters)});
}

void describeCity(const Player& lord, JsonWriter& entry)
{
    if (mapOf(lord) != CROSS_MAP || !serverOf(lord))
        return;
    const Siege siege = siegeOf(lord);
    const ServerRow* const masters = lord.config().find(siege.server);
    const std::int64_t whole = DEFENCE * centreLevel(lord);
    entry.member("camp", lord.config()[serverOf(lord)].shortName)
        .member("cityDefense", whole * (MOST_BREACHES - siege.breaches) / MOST_BREACHES)
        .member("cityMaxDefense", whole)
        .member("cityMasterName", masters ? realm::nameOf({lord.world(), siege.captor}) : "")
        .member("masterCamp", masters ? masters->shortName : "");
}

// By the lord of the first city of another server.
void setUpCapture(Player& player, Words&)
{
    for (const Fighter& fighter : fightersOf(player.world()))
        if (fighter.isThere && fighter.server != serverOf(player))
            return capture(fighter.lord, player);
    throw SetupMistake{"nobody is there who could take the city"};
}

const Feature feature({
    .name = "cross captives",
    .tables = {"CREATE TABLE cross_siege (lord INTEGER PRIMARY KEY, breaches INTEGER, captor INTEGER,"
               " server INTEGER)"},
    .hooks = {LordOnMap{describeCity}, Tells{[](Player& player) { tellCaptivity(player); }},
              Setup{"cross-captive", "", "the lord's city on the cross-server map falls", setUpCapture}},
});

} // namespace

std::int64_t captorOf(const Player& lord)
{
    return siegeOf(lord).captor;
}

ServerId captorsOf(const Player& lord)
{
    return siegeOf(lord).server;
}

void breach(const Player& victor, const Player& lord)
{
    const int breaches = siegeOf(lord).breaches + 1;
    if (breaches >= MOST_BREACHES)
        capture(victor, lord);
    else
        keepAndTell(lord, {breaches});
}

void liberate(const Player& captive)
{
    keepAndTell(captive, Siege());
    tellCaptivity(captive);
}

void endSiege(const Player& lord)
{
    lord.db().run("DELETE FROM cross_siege WHERE lord = ?", lord.id());
}

} // namespace realm::cross
