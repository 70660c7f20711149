#include "data/player/heroes.hpp"
#include "game/open/heroes.hpp"
#include "realm/goods.hpp"
#include "tests/play/game.hpp"

namespace {

constexpr HeroId TISKE{104};

TEST(Heroes, AHeroIsSummonedFedAndPromotedAndStaysSo)
{
    Game game("town");
    game.setUp("give 1504 200; give 1404 5");
    showServantInfoView();
    game.tapThrough({"Button_forge", "Button_upgrade"});
    game.wait("Item_1");
    game.tap("Item_1");
    game.pass(1s);
    const ServantData fed = *game.session().user.get<HeroesPart>().find(TISKE);
    EXPECT_GT(fed.lv, 1);

    const JsonWriter tiske = JsonWriter().member("defId", TISKE);
    EXPECT_TRUE(game.world().act(game.lord().id(), MsgCode::SERVANT_SUMMON, tiske)) << "only once";
    game.setUp("hero 104 10");
    EXPECT_FALSE(game.world().act(game.lord().id(), MsgCode::SERVANT_STAGE_UP, tiske));
    EXPECT_TRUE(game.world().act(game.lord().id(), MsgCode::SERVANT_STAGE_UP, tiske))
        << "the level is too low";
    game.comeBack();
    EXPECT_EQ(game.session().user.get<HeroesPart>().find(TISKE)->step, 2);
}

TEST(Heroes, AFreeDrawCostsNothingAndComesBack)
{
    Game game("town");
    const std::int64_t diamonds = owned(game.lord(), DIAMOND_GET);
    openDrawCard();
    game.tapThrough({"Button_normalonece", "Button_ok"});
    game.pass(1s);
    EXPECT_EQ(owned(game.lord(), DIAMOND_GET), diamonds);
    EXPECT_TRUE(game.shows("Text_countDown"));
    game.pass(601s);
    EXPECT_EQ(game.text("Text_freeTime"), "Free summons: 2/3");
}

} // namespace
