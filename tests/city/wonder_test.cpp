// One wonder becomes another, played through the screens against the realm.
#include "data/number_text.hpp"
#include "game/option_ids.hpp"
#include "kit/time_text.hpp"
#include "model/city.hpp"
#include "net/msg/city.hpp"
#include "tests/play/game.hpp"

namespace {

using enum BuildingState;

constexpr PlotId WONDER(40002001);

const BuildingRow& wonderNamed(std::string_view name)
{
    const BuildingRow& own = *buildingAt(WONDER);
    for (const BuildingRow& row : session().config.all<BuildingRow>())
        if (row.name == name && row.countryId == own.countryId && row.level == own.level)
            return row;
    throw std::logic_error("no such wonder");
}

TEST(Wonder, BecomesAnotherForHalfItsPriceInTheTimeThatWasPromised)
{
    Game game("town");
    game.setUp("build wonder 3");
    const BuildingRow& garden = wonderNamed("Sun Garden");
    const Stock before = game.user().wealth.stock;
    game.openOption(WONDER, BTN_CHANGE);
    game.wait("btn_change");
    game.pass(1s);
    EXPECT_TRUE(game.says(wonderNamed("Sky Beacon").desc));
    game.tapThrough({buildingKey(garden), buildingKey(*buildingAt(WONDER))}); // his own can't be chosen
    EXPECT_TRUE(game.says(garden.desc));
    const std::string promised = game.text("btn_change/Text_detail");
    game.tapThrough({"btn_change"});

    EXPECT_FALSE(game.shows("btn_change"));
    EXPECT_EQ(before.stone - game.user().wealth.stock.stone, (garden.cost.stone + 1) / 2);
    const EndTime end = workAt(WONDER).end;
    EXPECT_EQ(formartSecTime(end.whole()), promised);
    EXPECT_LT(end.whole() - end.left(game.session().device.clock), 2s);
    EXPECT_LE(end.whole(), garden.time / 2 + 1s);

    game.comeBack(1min);
    EXPECT_EQ(workAt(WONDER).state, BUILDINGSTATE_CHANGE);
    EXPECT_TRUE(game.stage().scene().find("building_40002001/scaffold"));
    game.pass(workAt(WONDER).end.left(game.session().device.clock) + 1s);
    game.waitUntil([&] { return game.says("Rebuilt as Sun Garden"); });
    EXPECT_FALSE(game.stage().scene().find("scaffold"));
    game.comeBack();
    EXPECT_EQ(buildingAt(WONDER)->name, "Sun Garden");
    EXPECT_EQ(buildingAt(WONDER)->level, 3);
}

TEST(Wonder, ACalledOffChangeGivesHalfOfWhatItCostAndAnInstantOneCostsWhatItSays)
{
    Game game("town");
    const std::int64_t before = game.user().wealth.stock.stone;
    game.openOption(WONDER, BTN_CHANGE);
    game.tapThrough({"btn_change"});
    const std::int64_t paid = before - game.user().wealth.stock.stone;
    game.openOption(WONDER, BTN_INFO);
    game.tapThrough({"Button_cancel", "btn_ok"});
    EXPECT_EQ(game.user().wealth.stock.stone, before - paid + paid / 2);
    EXPECT_EQ(buildingAt(WONDER)->name, "Great Cairn");

    game.setUp("stock 1000; diamonds 9000000");
    game.openOption(WONDER, BTN_CHANGE);
    game.tapThrough({"btn_change", "btn_cancel"}); // too poor for that
    EXPECT_EQ(workAt(WONDER).state, BUILDINGSTATE_NORMAL);
    const std::string price = game.text("btn_imme/Text_detail");
    game.tapThrough({"btn_imme", "btn_ok"});
    EXPECT_EQ(numberText(9000000 - game.user().wealth.diamond), price);
    EXPECT_EQ(buildingAt(WONDER)->name, "Sky Beacon");
    EXPECT_FALSE(game.shows("btn_change"));
}

TEST(Wonder, TheRealmTakesNoOtherLevelAndNoOtherBuilding)
{
    Game game("town");
    const BuildingId own = buildingAt(WONDER)->id;
    const PlotId house = game.plotOf(BUILDING_TYPE_HOUSE);
    const BuildingRow& beacon = wonderNamed("Sky Beacon");
    const Stock before = game.user().wealth.stock;
    const std::pair<PlotId, BuildingId> cases[] = {{WONDER, own},
                                                   {WONDER, BuildingId(beacon.id.number() - 1)},
                                                   {WONDER, buildingAt(house)->id},
                                                   {WONDER, BuildingId(7)},
                                                   {house, beacon.id}};
    for (const auto& [plot, target] : cases) {
        game.session().send(msg::changeWonder(0, false, plot, target));
        game.pass(1s);
        EXPECT_EQ(workAt(plot).state, BUILDINGSTATE_NORMAL) << target.number();
        EXPECT_EQ(game.user().wealth.stock.stone, before.stone);
    }
}

TEST(Wonder, ItsRebuildingTakesTheSpeedUpsThatAreMadeForIt)
{
    Game game("town");
    game.setUp("give 1174 1");
    game.openOption(WONDER, BTN_CHANGE);
    game.tapThrough({buildingKey(wonderNamed("Sun Garden")), "btn_change"});
    const auto left = [&] { return Seconds(workAt(WONDER).end.left(game.session().device.clock)); };
    const Seconds before = left();
    game.openOption(WONDER, BTN_FASTER_ITEM);
    game.tapThrough({"Button_use", "btn_ok"});
    EXPECT_NEAR((before - left()).count(), Seconds(session().config[ItemId(1174)].seeEffect).count(), 10);
}

} // namespace
