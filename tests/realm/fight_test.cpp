#include "realm/war/fight.hpp"

#include "realm/war/battle.hpp"
#include "tests/realm/realm_fixture.hpp"

namespace {

using namespace realm::war;

constexpr SoldierId MILITIA{101}, PIKEMEN{103}, RIDERS{201}, POACHERS{301}, RAMS{401}, SPIKE_PITS{902};

Party army(SoldierId kind = MILITIA, std::int64_t count = 1000)
{
    return {.soldiers = {{kind, count}}, .woundedPercent = 50};
}

realm::war::Outcome duel(const Party& attacker, const Party& defender)
{
    return fight(config(), {&attacker, 1}, {&defender, 1});
}

std::int64_t alive(const PartyOutcome& party)
{
    return sumOf(party.count(&Fate::alive));
}

TEST(Fight, EachAdvantageTurnsAnEvenBattle)
{
    ASSERT_FALSE(duel(army(), army()).attackersWin);
    const std::pair<const char*, void (*)(Party&)> advantages[] = {
        {"numbers", [](Party& party) { party = army(MILITIA, 1050); }},
        {"tiers", [](Party& party) { party = army(PIKEMEN, 750); }},
        {"research", [](Party& party) { party.properties["AtkBigType1"] = 0.05; }},
        {"health", [](Party& party) { party.properties["HpBigType5"] = 0.05; }},
        {"a hero", [](Party& party) { party.heroes.emplace_back().id = HeroId(101); }},
        {"traps", [](Party& party) { party.soldiers[SPIKE_PITS] = 20; }},
        {"a tower",
         [](Party& party) {
             party.tower = {BuildingId(11101), 24, 2};
         }},
        {"a wall", [](Party& party) { party.wall = 10; }}};
    for (const auto& [name, grant] : advantages) {
        Party better = army();
        grant(better);
        EXPECT_TRUE(duel(better, army()).attackersWin) << name;
    }
    Party hungry = army(MILITIA, 1100);
    hungry.isHungry = true;
    EXPECT_TRUE(duel(army(), hungry).attackersWin);
}

// Also the highest tiers, and whole hosts. Engines are for walls: in the open every line beats them.
TEST(Fight, EachLineHasItsUse)
{
    constexpr std::int64_t INFANTRY = 100, CAVALRY = 200, ARCHERS = 300, ENGINES = 400;
    constexpr std::pair<std::int64_t, std::int64_t> DUELS[]{{INFANTRY, CAVALRY}, {CAVALRY, ARCHERS},
                                                            {ARCHERS, INFANTRY}, {INFANTRY, ENGINES},
                                                            {CAVALRY, ENGINES},  {ARCHERS, ENGINES}};
    for (const std::int64_t count : {50, 1'000, 200'000})
        for (const int tier : {1, 5, 10}) {
            SCOPED_TRACE(concat(count, " of tier ", tier));
            for (const auto& [winner, loser] : DUELS)
                EXPECT_TRUE(duel(army(SoldierId(winner + tier), count), army(SoldierId(loser + tier), count))
                                .attackersWin)
                    << winner << " against " << loser;
            const auto lossesOnAWall = [&](std::int64_t line) {
                Party walled = army(SoldierId(INFANTRY + tier), count);
                walled.wall = 90;
                const auto outcome = duel(army(SoldierId(line + tier), count), walled);
                return count - alive(outcome.defenders[0]);
            };
            EXPECT_GT(lossesOnAWall(ENGINES), lossesOnAWall(CAVALRY));
        }
}

TEST(Fight, AWallHindersAllButSiegeEngines)
{
    Party walled = army();
    walled.wall = 60;
    EXPECT_EQ(alive(duel(army(RAMS), walled).defenders[0]), alive(duel(army(RAMS), army()).defenders[0]));
    EXPECT_GT(alive(duel(army(RIDERS), walled).defenders[0]), alive(duel(army(RIDERS), army()).defenders[0]));
}

TEST(Fight, EverySoldierAndEveryKillIsAccountedFor)
{
    for (const std::int64_t count : {1, 7, 333, 100'000'000}) {
        Party mixed{.soldiers = {{MILITIA, count}, {POACHERS, count / 2}, {RAMS, 3}}, .woundedPercent = 90};
        mixed.heroes.emplace_back().id = HeroId(102);
        const std::vector<Party> attackers{mixed, army(RIDERS, count)};
        const std::vector<Party> defenders{army(PIKEMEN, count), army(SPIKE_PITS, 5)};
        const auto outcome = fight(config(), attackers, defenders);
        const auto fallenOf = [](const std::vector<Party>& side, const std::vector<PartyOutcome>& after) {
            std::int64_t fallen = 0;
            for (std::size_t i = 0; i < side.size(); ++i)
                for (const auto& [kind, fate] : after[i].stacks) {
                    EXPECT_EQ(fate.alive + fate.wounded + fate.dead, side[i].soldiers.at(kind));
                    EXPECT_GE(std::min({fate.alive, fate.wounded, fate.dead, fate.kills}), 0);
                    fallen += fate.wounded + fate.dead;
                }
            return fallen;
        };
        EXPECT_EQ(fallenOf(defenders, outcome.defenders),
                  outcome.attackers[0].kills() + outcome.attackers[1].kills());
        EXPECT_EQ(fallenOf(attackers, outcome.attackers),
                  outcome.defenders[0].kills() + outcome.defenders[1].kills());
        EXPECT_EQ(outcome.defenders[1].stacks.at(SPIKE_PITS).wounded, 0);
        const Fate& militia = outcome.attackers[0].stacks.at(MILITIA);
        if (militia.wounded + militia.dead > 10) {
            EXPECT_GT(militia.wounded, 5 * militia.dead);
        }
    }
}

TEST(Fight, WhoStrikeTogetherShareTheKillsHoweverFewTheEnemiesAre)
{
    const std::vector<Party> rally{army(POACHERS), army(POACHERS)}, few{army(MILITIA, 10)};
    const auto outcome = fight(config(), rally, few);
    EXPECT_EQ(outcome.attackers[0].kills(), 5);
    EXPECT_EQ(outcome.attackers[1].kills(), 5);
}

// A newcomer has sixty militia and finds land of both first levels at his gate; the highest lord has some
// 42,000 of the best in a march, and all research.
TEST(Fight, TheWildGivesWayToWhomItIsMeantFor)
{
    const auto land = [](int level) { return wildParty("", {}, level, config()[LandId(100 + level)].npc); };
    const auto camp = [](int level) {
        return wildParty("", {}, level, config()[MapEventId(500 + level)].npc);
    };
    Party veterans = wildParty("", {}, 10, 42'000);
    veterans.properties = {{"AtkBigType5", 0.45}, {"DefBigType5", 0.45}, {"HpBigType5", 0.2}};
    const Party recruits = army(MILITIA, 60);
    const std::tuple<const char*, Party, Party, std::int64_t> victories[] = {
        {"first land", recruits, land(1), 55}, // and how many are left at least
        {"first camp", recruits, camp(1), 50},
        {"second land", recruits, land(2), 40},
        {"last land", veterans, land(10), 1},
        {"last camp", veterans, camp(10), 1}};
    for (const auto& [name, attacker, wild, left] : victories) {
        const auto outcome = duel(attacker, wild);
        EXPECT_TRUE(outcome.attackersWin) << name;
        EXPECT_GE(alive(outcome.attackers[0]), left) << name;
    }
    EXPECT_FALSE(duel(recruits, camp(3)).attackersWin);
    EXPECT_FALSE(duel(army(MILITIA, 5), land(1)).attackersWin);
}

TEST(Fight, ATowerAloneHoldsNothing)
{
    const auto outcome = duel(army(MILITIA, 1), {.tower = {BuildingId(11110), 500, 20}});
    EXPECT_TRUE(outcome.attackersWin);
    EXPECT_EQ(alive(outcome.attackers[0]), 1);
}

} // namespace
