#include "net/codes.hpp"
#include "realm_fixture.hpp"

#include "data/config/currencies.hpp"
#include "realm/draws.hpp"
#include "realm/offers.hpp"
#include "tests/test_folder.hpp"

namespace {

constexpr ItemId SPEED_UP{1101};

class Goods : public RealmFixture
{
protected:
    // The game's tables, but with offers and prizes that no feature changes.
    const Config& tables() override
    {
        const TestFolder folder("goods");
        EXPECT_TRUE(writeFile(folder / "config/offer.json", R"([
            {"id": 16001, "goods": "1101:2", "price": "9019:5,9008:1"},
            {"id": 16002, "goods": "1101:1", "price": "9019:1", "limit": 2, "per": "day"},
            {"id": 16003, "goods": "1101:1", "price": "9019:1", "limit": 2, "per": "run"},
            {"id": 16004, "goods": "1101:1", "price": "9019:1", "limit": 2},
            {"id": 16005, "goods": "1101:1", "price": "9019:1", "needs": "upBuilding:center|3"}])"));
        EXPECT_TRUE(writeFile(folder / "config/draw.json", R"([
            {"id": "wheel/2", "weight": 3, "goods": "1101:1"}, {"id": "wheel/10", "weight": 1, "goods": "nil"},
            {"id": "wheel/1", "weight": 0, "goods": "9008:1"}, {"id": "chest/1", "weight": 9, "goods": "9008:1"}])"));
        const SearchPath files({folder});
        EXPECT_TRUE(tables_.load(OfferRow::TABLE, files, "en") && tables_.load(DrawRow::TABLE, files, "en"));
        return tables_;
    }
    void SetUp() override
    {
        open();
        ann = newLord();
        ann.forgetHeard();
    }
    void TearDown() override { world.reset(); }

    realm::Player lord() { return inRealm(ann); }
    std::string gives(const ItemAmounts& items, Process process = Process::Reward)
    {
        return attempt([&] { give(lord(), items, process); });
    }
    std::string takes(const ItemAmounts& items, Process process = Process::Spent)
    {
        return attempt([&] { take(lord(), items, process); });
    }
    std::string buys(int offer, const realm::Purchase& purchase = {})
    {
        return attempt([&] { buy(lord(), realm::offerOf(tables_, 16, OfferId(offer)), purchase); });
    }

    TestPlayer ann;

private:
    Config tables_ = config();
};

TEST_F(Goods, EachGoesWhereItBelongsAndIsRefusedInItsOwnWords)
{
    const struct
    {
        ItemId item;
        MsgCode news;
        const char* shortage;
    } cases[] = {
        {STONE_GET, MsgCode::ROLE_STONE_UPDATE, "STONE_NOT_ENOUGH"},
        {DIAMOND_GET, MsgCode::ROLE_GEM_UPDATE, "GEM_NOT_ENOUGH"},
        {ENERGY, MsgCode::ROLE_POWER_UPDATE, "ARCH_POWER_NOT_ENOUGH"},
        {PRESTIGE, MsgCode::CITYSTATE_RLFALSHPRESTIGE, "PRESTIGE_NOT_ENOUGH"},
        {SPEED_UP, MsgCode::ROLE_BACKPACK_ITEM_ADD, "ITEM_NOT_ENOUGH"},
    };
    for (const auto& [item, news, shortage] : cases) {
        SCOPED_TRACE(item.number());
        const std::int64_t all = owned(lord(), item) + 5;
        ann.forgetHeard();
        EXPECT_EQ(gives({{item, 2}, {item, 3}}), "");
        EXPECT_EQ(ann.has(MsgCode::ROLE_BACKPACK_ITEM_ADD), item == SPEED_UP);
        EXPECT_EQ((item == SPEED_UP ? ann.last(news)["iteminfo"]["count"] : ann.last(news)["value"]).toInt(),
                  all);
        EXPECT_EQ(takes({{item, all}, {item, 1}}), shortage) << "a price may name an item twice";
        EXPECT_EQ(takes({{item, all}}), "");
        EXPECT_EQ(owned(lord(), item), 0);
    }
    EXPECT_TRUE(ann.has(MsgCode::ROLE_BACKPACK_ITEM_REMOVE));
}

TEST_F(Goods, NobodyGainsByPayingLessThanNothing)
{
    const std::int64_t before = owned(lord(), DIAMOND_GET);
    EXPECT_THROW(payDiamonds(lord(), -5), std::invalid_argument);
    EXPECT_THROW(give(lord(), {{DIAMOND_GET, 1}, {ItemId(4), 1}}, Process::Reward), std::invalid_argument);
    EXPECT_EQ(owned(lord(), DIAMOND_GET), before);
}

TEST_F(Goods, GainsAndSpendingAreTalliedByItemAndDay)
{
    gives({{DIAMOND_GET, 50}, {SPEED_UP, 2}});
    gives({{DIAMOND_GET, 7}}, Process::Refunded);
    takes({{DIAMOND_GET, 30}});
    takes({{DIAMOND_GET, 9}}, Process::Lost);
    pass(24h);
    takes({{DIAMOND_GET, 4}});
    takes({{DIAMOND_GET, 1}, {SPEED_UP, 3}}); // refused
    setUp(newLord(), "take 9008 100");

    EXPECT_EQ(tally(lord(), realm::GAINED), 52);
    EXPECT_EQ(tally(lord(), realm::GAINED, SPEED_UP.number()), 2);
    EXPECT_EQ(tally(lord(), realm::SPENT, DIAMOND_GET.number()), 34);
    EXPECT_EQ(tally(lord(), realm::SPENT, realm::ANY_SUBJECT, today(lord())), 4);
    EXPECT_EQ(tally(lord(), realm::SPENT, realm::ANY_SUBJECT, {.last = today(lord()).first - 1}), 30);
}

TEST_F(Goods, ATaskHearsOfItsDeedsUpToItsGoal)
{
    const auto progressAfter = [&](std::string_view commands) {
        ann.forgetHeard();
        setUp(ann, commands);
        return ann.last(MsgCode::TASK_UPDATE)["list"].at(0)["value"].toInt(-1);
    };
    EXPECT_EQ(progressAfter("did gather 3"), 3);
    EXPECT_EQ(progressAfter("did dance 3"), -1);
    EXPECT_EQ(progressAfter("did gather 100"), 20);
    EXPECT_EQ(progressAfter("did gather"), -1);
}

TEST_F(Goods, EnergyComesBackPointByPointAndWhileTheLordIsAway)
{
    const auto told = [&] { return ann.last(MsgCode::ROLE_POWER_UPDATE)["value"].toInt(); };
    pass(1h); // a full lord saves nothing up
    takes({{ENERGY, 10}});
    pass(5min);
    takes({{ENERGY, 10}}); // and the point under way isn't lost
    EXPECT_EQ(told(), 80);
    pass(1min);
    EXPECT_EQ(told(), 81);

    ann.disconnect();
    pass(20min);
    ann.enter();
    EXPECT_EQ(ann.last(MsgCode::ROLE_INFO)["power"].toInt(), 84);
    EXPECT_EQ(ann.last(MsgCode::ROLE_INFO)["updatePowerTime"].toInt(), 240);
    pass(4min);
    EXPECT_EQ(told(), 85);
    pass(24h);
    EXPECT_EQ(told(), 100);
    gives({{ENERGY, 50}});
    pass(1h);
    EXPECT_EQ(owned(lord(), ENERGY), 150);
}

TEST_F(Goods, AnOfferIsPaidInFullOrNotAtAll)
{
    setUp(ann, "own 9019 20; diamonds 10");
    EXPECT_EQ(buys(16001, {.amount = 5}), "ITEM_NOT_ENOUGH");
    for (const std::int64_t amount : {0L, -1L, std::numeric_limits<std::int64_t>::max()})
        EXPECT_EQ(buys(16001, {.amount = amount}), "THAN_LIMIT_SHOP");
    EXPECT_EQ(attempt([&] { static_cast<void>(realm::offerOf(world->config(), 4, OfferId(16001))); }),
              "MIRACLE_SHOP_NOT_FOUND");
    EXPECT_EQ(buys(16005), "LEVEL_NOT_ENOUGH");

    EXPECT_EQ(buys(16001, {.amount = 3, .priceFactor = 0.5}), "");
    EXPECT_EQ(owned(lord(), SILVER_COIN), 20 - 3 * 3);
    EXPECT_EQ(owned(lord(), DIAMOND_GET), 10 - 3);
    EXPECT_EQ(owned(lord(), SPEED_UP), 6);
    setUp(ann, "build center 3");
    EXPECT_EQ(buys(16005), "");

    setUp(ann, "own 9019 20000000; diamonds 20000000");
    EXPECT_EQ(buys(16001, {.amount = 2'000'000}), "") << "whoever can pay for them";
}

TEST_F(Goods, ALimitHoldsForADayARunOrALife)
{
    constexpr int DAILY = 16002, EACH_RUN = 16003, ONCE = 16004;
    setUp(ann, "own 9019 100");
    for (const int offer : {DAILY, EACH_RUN, ONCE}) {
        EXPECT_EQ(buys(offer), "");
        EXPECT_EQ(buys(offer, {.amount = 2}), "THAN_LIMIT_SHOP");
        EXPECT_EQ(buys(offer), "");
        EXPECT_EQ(buys(offer), "THAN_LIMIT_SHOP");
    }
    EXPECT_NE(buys(DAILY, {.run = 1}), "");
    pass(24h);
    EXPECT_EQ(buys(DAILY, {.amount = 2}), "");
    EXPECT_NE(buys(EACH_RUN), "");
    EXPECT_EQ(buys(EACH_RUN, {.amount = 2, .run = 1}), "");
    EXPECT_NE(buys(ONCE, {.run = 1}), "");
}

TEST_F(Goods, DrawsFollowTheWeightsAndARefusalDrawsNothingAnew)
{
    std::map<int, int> places;
    for (int i = 0; i < 400; ++i) {
        int refused = 0;
        attempt([&] {
            refused = draw(lord(), "wheel").place;
            throw realm::Refusal{"SYSTEM_BUSY"};
        });
        ASSERT_EQ(draw(lord(), "wheel").place, refused);
        ++places[refused];
    }
    EXPECT_EQ(places.size(), 2U);
    EXPECT_NEAR(places[2], 300, 45);
    EXPECT_EQ(timesDrawn(lord(), "wheel"), 400);

    for (int i = 0; i < 20; ++i)
        EXPECT_EQ(draw(lord(), "wheel", [](const DrawRow& row) { return row.place != 2; }).place, 10);
    EXPECT_EQ(draw(lord(), "chest").goods, (ItemAmounts{{DIAMOND_GET, 1}}));
    EXPECT_THROW(static_cast<void>(draw(lord(), "whel")), std::invalid_argument);
}

TEST(GoodsTables, OffersAndPrizesNameItemsThatExist)
{
    const auto check = [](const auto& row, const ItemAmounts& items) {
        for (const auto& [item, count] : items)
            EXPECT_TRUE(config().find(item) && count > 0) << row << ": " << item.number() << ':' << count;
    };
    for (const OfferRow& offer : config().all<OfferRow>()) {
        check(offer.id.number(), offer.goods);
        check(offer.id.number(), offer.price);
        EXPECT_TRUE(offer.needs.empty() || realm::findHook<realm::Measure>(realm::Goal(offer.needs).kind))
            << offer.needs;
    }
    for (const DrawRow& prize : config().all<DrawRow>())
        check(prize.id, prize.goods);
    for (const realm::Purse& purse : realm::hooks<realm::Purse>())
        check("a purse", {{purse.item, 1}});
}

} // namespace
