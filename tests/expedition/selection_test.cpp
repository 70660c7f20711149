#include "expedition/selection.hpp"

#include "tests/play/game.hpp"

namespace {

using expedition::Selection;
using Counts = std::array<std::int64_t, 3>;

constexpr SoldierId MILITIA{101}, RIDERS{201}, RAMS{401}, CALTROPS{901}; // they carry 60, 84 and 120

TEST(Selection, EveryWayOfChoosingKeepsTheLimitAndWhoStaysAtHome)
{
    struct Case
    {
        const char* what;
        std::set<SoldierId> atHome;
        void (*choose)(Selection&);
        Counts chosen;
    };
    const Case cases[] = {
        {"all, from the highest id", {}, [](Selection& s) { s.fill(500); }, {100, 300, 100}},
        {"all who go", {RIDERS}, [](Selection& s) { s.fill(500); }, {400, 0, 100}},
        {"for a load", {}, [](Selection& s) { s.fill(500, 12100); }, {0, 2, 100}},
        {"for a load beyond the limit", {RAMS}, [](Selection& s) { s.fill(50, 9000); }, {0, 50, 0}},
        {"a third", {}, [](Selection& s) { s.split(500, 3); }, {200, 100, 33}},
        {"a share of the limit", {RAMS}, [](Selection& s) { s.split(333, 2); }, {199, 99, 0}},
        {"no split without a slot", {}, [](Selection& s) { s.split(500, 0); }, {0, 0, 0}},
        {"a preset before the others",
         {RIDERS},
         [](Selection& s) {
             s.fill(500), s.apply({{RIDERS, 9999}, {SoldierId(305), 5}}, 500);
         },
         {100, 300, 100}},
        {"a preset beyond the limit",
         {},
         [](Selection& s) {
             s.apply({{MILITIA, 600}, {RIDERS, 300}}, 500);
         },
         {200, 300, 0}},
        {"back into what room there is",
         {RIDERS},
         [](Selection& s) { s.choose(MILITIA, 450), s.toggle(RIDERS, 500); },
         {450, 50, 0}},
        {"back into no room",
         {RIDERS},
         [](Selection& s) { s.choose(MILITIA, 600), s.toggle(RIDERS, 500); },
         {600, 0, 0}}};
    for (const Case& test : cases) {
        Selection selection(realmConfig(), {{MILITIA, 600}, {RIDERS, 300}, {RAMS, 100}, {CALTROPS, 50}},
                            test.atHome);
        test.choose(selection);
        EXPECT_EQ(
            selection.chosen(),
            (SoldierCounts{{MILITIA, test.chosen[0]}, {RIDERS, test.chosen[1]}, {RAMS, test.chosen[2]}}))
            << test.what;
    }
}

} // namespace
