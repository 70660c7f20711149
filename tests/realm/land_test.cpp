#include "data/config/currencies.hpp"
#include "data/map/floor.hpp"
#include "realm/army/army.hpp"
#include "realm/goods.hpp"
#include "realm/land/strongholds.hpp"
#include "realm/map/homes.hpp"
#include "realm/war/orders.hpp"
#include "tests/realm/realm_fixture.hpp"

namespace {

using namespace realm;
using enum MsgCode;

constexpr SoldierId MILITIA{101};
constexpr ItemId NORMAL_MOVE{69}, ADVANCED_MOVE{98};

JsonWriter at(Tile tile)
{
    return JsonWriter().member("x", tile.x).member("y", tile.y);
}

class Lands : public RealmFixture
{
protected:
    TestPlayer warlord(std::string_view more = "")
    {
        return newLord(
            concat("city 10; level 8; shield 0s; stock 100000; give 9008 1000; soldiers 101 1000; ", more));
    }
    Tile takeLand(const TestPlayer& lord)
    {
        const Tile tile = freeLandBeside(inRealm(lord)).front();
        hold(lord, tile);
        return tile;
    }
    void hold(const TestPlayer& lord, Tile tile)
    {
        EXPECT_EQ(attempt([&] {
                      endEvent(*world, {tile});
                      holdLand(inRealm(lord), {tile});
                  }),
                  "");
    }
    std::string build(TestPlayer& lord, Tile tile, std::string_view name)
    {
        return lord.refusal(WORLD_STRONG_HOLD_STRUCT, at(tile).member("name", name));
    }
    std::string march(TestPlayer& lord, MarchStatus status, Tile from, Tile to, std::int64_t militia)
    {
        JsonWriter order = at(to).member("ox", from.x).member("oy", from.y).member("status", int(status));
        order.member("army", std::vector{JsonWriter().member("id", MILITIA).member("num", militia)});
        for (const char* unused : {"archtime", "petDefId", "waitTime", "teamId", "teamType"})
            order.member(unused, 0);
        return lord.refusal(WORLD_ARMY_DP, order.member("captiveCancel", true));
    }
    void finishStep(const TestPlayer& lord) { pass(war::marchesOf(inRealm(lord)).at(0).ends - world->now()); }
    Tile garrisoned(TestPlayer& lord, std::int64_t militia)
    {
        const Tile tile = takeLand(lord);
        EXPECT_EQ(build(lord, tile, "Oakhold"), "");
        pass(config()[FIRST_BASTION].time);
        EXPECT_EQ(march(lord, EXPED_STATE_MOBILIZE, home(lord), tile, militia), "");
        finishStep(lord);
        return tile;
    }
    // The front of four tiles on which a city could stand, some way from this one.
    Tile siteNear(Tile from)
    {
        const auto isFit = [this](Tile tile) {
            const Cell cell = cellAt(*world, {tile});
            return cell.isBare() && cell.land->isTaken && !cell.land->highLand;
        };
        for (int dx = -8; dx <= 8; ++dx)
            for (int dy = -8; dy <= 8; ++dy)
                if (const Tile front{from.x + dx, from.y + dy};
                    isWallState(MapFloor(), front) && std::ranges::all_of(tilesOfCity(front), isFit))
                    return front;
        ADD_FAILURE() << "no site";
        return from;
    }
    Tile home(const TestPlayer& lord) { return homeOf(inRealm(lord)); }
    std::int64_t inside(Tile tile) { return sumOf(land::strongholdAt(*world, {tile}).value().soldiers); }
    std::int64_t count(const TestPlayer& lord, army::Place place)
    {
        return sumOf(army::at(inRealm(lord), place));
    }
    std::int64_t stackOf(const TestPlayer& lord)
    {
        return lord.last(ROLE_BACKPACK_ITEM_ADD)["iteminfo"]["uid"].toInt();
    }
    bool hasMailAbout(const TestPlayer& lord, std::string_view words)
    {
        return world->db()
                   .query("SELECT 1 FROM mail WHERE player = ? AND instr(content, ?)", lord.id(), words)
                   .first() != nullptr;
    }
};

TEST_F(Lands, LandGoesAfterItsTimeUnlessTheLordThinksAgainAndItsSoldiersGoHome)
{
    TestPlayer lord = warlord();
    const Tile kept = takeLand(lord), lost = takeLand(lord);
    ASSERT_EQ(march(lord, EXPED_STATE_STATION, home(lord), lost, 100), "");
    finishStep(lord);
    for (const Tile tile : {kept, lost})
        EXPECT_EQ(lord.refusal(WORLD_MAP_DROP_POINT, at(tile)), "");
    EXPECT_EQ(lord.ask(RAND_LANDINFO)["x"].toInt(), -1);
    pass(9min);
    EXPECT_EQ(lord.refusal(WORLD_MAP_DROP_POINT_CANCEL, at(kept)), "");
    EXPECT_EQ(landsOf(inRealm(lord)).size(), 2u);

    pass(1min);
    EXPECT_EQ(landsOf(inRealm(lord)), std::vector{kept});
    pass(1min);
    EXPECT_EQ(count(lord, army::Place::Home), 1000);
    EXPECT_EQ(lord.ask(RAND_LANDINFO)["x"].toInt(), kept.x);
    EXPECT_EQ(lord.refusal(GIVEUP_LANDNOW, at(lost)), "NOT_MINE_LAND");
    EXPECT_EQ(lord.refusal(GIVEUP_LANDNOW, at(home(lord))), "CAN_NOT_GIVE_UP");
}

TEST_F(Lands, LandThatChangesHandsWhileItIsGivenUpStaysWithItsNewLord)
{
    TestPlayer lord = warlord(), victor = warlord();
    const Tile tile = takeLand(lord);
    EXPECT_EQ(lord.refusal(WORLD_MAP_DROP_POINT, at(tile)), "");
    hold(victor, tile);
    pass(1h);
    EXPECT_EQ(cellAt(*world, {tile}).lord, victor.id());
}

TEST_F(Lands, StrongholdsKeepToOwnLandFitNamesAndTheirLimit)
{
    TestPlayer lord = warlord();
    const Tile first = takeLand(lord), second = takeLand(lord), third = takeLand(lord);
    EXPECT_EQ(build(lord, freeLandBeside(inRealm(lord)).front(), "Wild"), "NOT_MINE_LAND");
    EXPECT_EQ(build(lord, home(lord), "Home"), "NOT_MINE_LAND");
    EXPECT_EQ(build(lord, first, "Oakhold"), "");
    for (const std::string& name : std::vector<std::string>{"Oakhold", " ", "a\nb", std::string(40, 'x')})
        EXPECT_EQ(build(lord, second, name), "STRONG_HOLD_NAME_NOT_VAILD") << name;
    EXPECT_EQ(build(lord, second, "Fenwatch"), "");
    EXPECT_EQ(build(lord, third, "Third"), "STRONG_HOLD_THAN_MAX");
    EXPECT_EQ(march(lord, EXPED_STATE_MOBILIZE, home(lord), first, 10), "STRONG_HOLD_NOT_FOUND"); // a site
    EXPECT_EQ(lord.refusal(WORLD_STRONG_HOLD_UPlEVEL, at(first)), "STRONG_HOLD_NOT_UP_LEVEL");
    const std::int64_t left = owned(inRealm(lord), WOOD_GET);
    EXPECT_EQ(lord.refusal(GIVEUP_LANDNOW, at(second)), "");
    EXPECT_EQ(owned(inRealm(lord), WOOD_GET), left + config()[FIRST_BASTION].wood / 2);

    pass(1h);
    const std::int64_t wood = owned(inRealm(lord), WOOD_GET), price = config()[BastionId(2)].wood;
    EXPECT_EQ(warlord().refusal(WORLD_STRONG_HOLD_UPlEVEL, at(first)), "STRONG_HOLD_NOT_FOUND");
    EXPECT_EQ(lord.refusal(WORLD_STRONG_HOLD_UPlEVEL, at(first)), "");
    EXPECT_EQ(lord.refusal(WORLD_STRONG_HOLD_CANCELUP, at(first)), "");
    EXPECT_EQ(lord.refusal(WORLD_STRONG_HOLD_CANCELUP, at(first)), "STRONG_HOLD_IDLE");
    EXPECT_EQ(owned(inRealm(lord), WOOD_GET), wood - price + price / 2);
    pass(1h);
    EXPECT_EQ(land::strongholdAt(*world, {first})->level, FIRST_BASTION);
}

TEST_F(Lands, SoldiersMarchFromAStrongholdAndReturnToItOrToTheCityWhenItIsGone)
{
    TestPlayer lord = warlord();
    const Tile hold = garrisoned(lord, 300);
    EXPECT_EQ(inside(hold), 300);
    const Tile field = takeLand(lord);
    EXPECT_EQ(march(lord, EXPED_STATE_STATION, hold, field, 301), "SOLDIER_NOT_ENOUGH");
    EXPECT_EQ(march(lord, EXPED_STATE_STATION, field, hold, 1), "NOT_VAILD_POINT");
    ASSERT_EQ(march(lord, EXPED_STATE_MOBILIZE, hold, home(lord), 100), "");
    finishStep(lord);
    EXPECT_EQ(inside(hold), 200);
    EXPECT_EQ(count(lord, army::Place::Home), 800);

    ASSERT_EQ(march(lord, EXPED_STATE_STATION, hold, field, 50), "");
    finishStep(lord);
    EXPECT_EQ(lord.refusal(GIVEUP_LANDNOW, at(hold)), "");
    EXPECT_TRUE(hasMailAbout(lord, "Oakhold"));
    EXPECT_TRUE(cellAt(*world, {hold}).isFree());
    EXPECT_EQ(count(lord, army::Place::Home), 950);
    EXPECT_EQ(lord.refusal(GIVEUP_LANDNOW, at(field)), "");
    finishStep(lord);
    EXPECT_EQ(count(lord, army::Place::Home), 1000);
    EXPECT_EQ(count(lord, army::Place::Away), 0);
}

TEST_F(Lands, AGarrisonTakesTheLossesAndTwoDefeatsRazeItsStrongholdUnlessItIsMended)
{
    TestPlayer lord = warlord(), foe = warlord();
    const Tile hold = garrisoned(lord, 100);
    const auto attack = [&] {
        EXPECT_EQ(march(foe, EXPED_STATE_OCC, home(foe), hold, 600), "");
        finishStep(foe);
        finishStep(foe);
    };
    attack();
    EXPECT_EQ(count(lord, army::Place::Home), 900);
    EXPECT_LT(inside(hold), 100);
    EXPECT_EQ(count(lord, army::Place::Away), inside(hold));
    EXPECT_EQ(lord.last(WORLD_STRONG_HOLD_UPDATE)["defense"].toInt(), config()[FIRST_BASTION].defense / 2);
    pass(4h);
    attack();
    ASSERT_TRUE(land::strongholdAt(*world, {hold}));
    attack();
    EXPECT_TRUE(cellAt(*world, {hold}).isFree());
    EXPECT_TRUE(lord.has(WORLD_STRONG_HOLD_REMOVE));
    EXPECT_TRUE(hasMailAbout(lord, "Oakhold"));
    EXPECT_EQ(count(lord, army::Place::Away), 0);
}

TEST_F(Lands, ACityMovesOntoOwnLandAndTradesItButNotWhileMarchesAreOut)
{
    TestPlayer lord = warlord("give 69 1");
    const Tile before = home(lord), site = siteNear(before);
    EXPECT_EQ(lord.refusal(WORLD_MAP_MOVE_CITY, at(site)), "MOVE_CITY_LIMIT");
    for (const Tile tile : tilesOfCity(site))
        hold(lord, tile);
    ASSERT_EQ(march(lord, EXPED_STATE_STATION, before, site, 10), "");
    EXPECT_EQ(lord.refusal(WORLD_MAP_MOVE_CITY, at(site)), "ARMY_RUNNING");
    finishStep(lord);
    lord.ask(WORLD_MAP_ARMY_CALL_BACK, JsonWriter().member("auid", war::marchesOf(inRealm(lord)).at(0).id));
    finishStep(lord);

    EXPECT_EQ(lord.refusal(WORLD_MAP_MOVE_CITY, at(site)), "");
    EXPECT_EQ(home(lord), site);
    EXPECT_EQ(owned(inRealm(lord), NORMAL_MOVE), 0);
    EXPECT_TRUE(std::ranges::is_permutation(landsOf(inRealm(lord)), tilesOfCity(before)));
}

TEST_F(Lands, WhoHasMovedHisCityAwayIsNoLongerUnderAttackAndTheAttackerFindsNothing)
{
    TestPlayer lord = warlord("give 69 1; give 99 1"), raider = warlord();
    const std::int64_t item = stackOf(lord);
    const auto expectEscape = [&](MsgCode way, const JsonWriter& content) {
        const Tile before = home(lord);
        ASSERT_EQ(march(raider, EXPED_STATE_OCC, home(raider), before, 1000), "");
        ASSERT_TRUE(lord.has(ROLE_BE_ATTACK_ALERT));
        ASSERT_EQ(lord.refusal(way, content), "");
        EXPECT_EQ(lord.last(ROLE_BE_ATTACK_ALERT_REMOVE)["uid"].toInt(),
                  war::marchesOf(inRealm(raider)).at(0).id.number());
        lord.disconnect();
        lord.enter();
        EXPECT_FALSE(lord.has(ROLE_BE_ATTACK_ALERT));

        finishStep(raider);
        EXPECT_EQ(raider.last(WORLD_ARMY_DP)["status"].toInt(), EXPED_STATE_BACKHOME);
        EXPECT_NE(cellAt(*world, {before}).lord, raider.id());
        finishStep(raider);
        EXPECT_EQ(count(raider, army::Place::Home) + count(lord, army::Place::Home), 2000);
    };
    const Tile site = siteNear(home(lord));
    for (const Tile tile : tilesOfCity(site))
        hold(lord, tile);
    hold(raider, {home(lord).x + 1, home(lord).y}); // from where he could take plain land
    expectEscape(WORLD_MAP_MOVE_CITY, at(site));
    expectEscape(RAND_PLACE_MOVECITY, JsonWriter().member("itemUid", item));
}

TEST_F(Lands, WhereLandIsGivenUpOrAStrongholdRazedItsLordHearsNoMoreAlarm)
{
    TestPlayer lord = warlord(), foe = warlord();
    const auto expectCalmAfter = [&](Tile tile, const std::function<void()>& end) {
        ASSERT_EQ(march(foe, EXPED_STATE_OCC, home(foe), tile, 10), "");
        ASSERT_TRUE(lord.has(ROLE_BE_ATTACK_ALERT));
        lord.forgetHeard();
        end();
        EXPECT_TRUE(lord.has(ROLE_BE_ATTACK_ALERT_REMOVE));
        pass(10min);
        lord.forgetHeard();
    };
    const Tile field = takeLand(lord), site = takeLand(lord);
    hold(foe, {field.x + 1, field.y});
    expectCalmAfter(field, [&] { EXPECT_EQ(lord.refusal(GIVEUP_LANDNOW, at(field)), ""); });
    ASSERT_EQ(build(lord, site, "Oakhold"), "");
    pass(config()[FIRST_BASTION].time);
    expectCalmAfter(site, [&] {
        EXPECT_EQ(attempt([&] { land::remove(*world, land::strongholdAt(*world, {site}).value(), true); }),
                  "");
    });
}

TEST_F(Lands, AnAllianceFollowsItsLeaderForADayAndOnlyIntoHisSquare)
{
    TestPlayer leader = warlord("alliance Wardens"), member = warlord("alliance Wardens; give 69 2");
    const Tile site = siteNear({home(leader).x, home(leader).y - 60});
    EXPECT_EQ(member.refusal(ALLIANCE_PEOPLEMOVE, at(site)), "FAMILY_BIG_REMOVE_IS_OPEN_LEADER");

    setUp(leader, "give 98 1");
    const std::int64_t item = stackOf(leader);
    const auto moveHigh = [&](Tile tile) {
        return leader.refusal(MSG_CITYMOVE_HIGH, at(tile).member("itemUid", item));
    };
    EXPECT_EQ(moveHigh(home(member)), "MOVE_CITY_LIMIT");
    EXPECT_EQ(moveHigh({520, 520}), "FAMILY_BIG_REMOVE_HUAN");
    EXPECT_EQ(moveHigh(site), "");
    EXPECT_EQ(owned(inRealm(leader), ADVANCED_MOVE), 0);
    EXPECT_EQ(member.last(ALLIANCE_MOVECITY)["x"].toInt(), site.x);

    EXPECT_EQ(member.refusal(ALLIANCE_PEOPLEMOVE, at(siteNear(home(member)))), "MOVE_CITY_LIMIT");
    EXPECT_EQ(member.refusal(ALLIANCE_PEOPLEMOVE, at(siteNear(site))), "");
    pass(24h);
    EXPECT_EQ(member.refusal(ALLIANCE_PEOPLEMOVE, at(siteNear(site))), "FAMILY_BIG_REMOVE_IS_OPEN_LEADER");
}

TEST_F(Lands, AlliesGatherOnlyWhereTheLordShares)
{
    TestPlayer lord = warlord("alliance Wardens; event 101 1"), ally = warlord("alliance Wardens");
    const Tile tile{home(lord).x + 1, home(lord).y - 1};
    ASSERT_EQ(attempt([&] { holdLand(inRealm(lord), {tile}); }), "");
    const auto share = [&](int state) {
        lord.ask(
            COACHTURNOFF,
            JsonWriter().member("landDatas", std::vector{at(tile)}).member("box", 1).member("state", state));
        return march(ally, EXPED_STATE_PILLAGE, home(ally), tile, 100);
    };
    const auto stateOnMap = [&] {
        ally.ask(WORLD_MAP_VIEW, at(tile).member("opt", 1));
        for (const Json group : ally.last(WORLD_MAP_VIEW)["list"])
            for (const Json cell : group["list"])
                if (cell["x"].toInt() == tile.x && cell["y"].toInt() == tile.y)
                    return cell["carriageState"].toInt(-1);
        return std::int64_t(-1);
    };
    EXPECT_EQ(share(0), "LAND_NOT_SHARED");
    EXPECT_EQ(stateOnMap(), 1);
    EXPECT_EQ(share(1), "");
    EXPECT_EQ(stateOnMap(), 0);
}

} // namespace
