// Every message, damaged, while the screens are open that listen to it.
#include "engine/base/log.hpp"
#include "game/open/account.hpp"
#include "game/open/activities.hpp"
#include "game/open/alliance.hpp"
#include "game/open/archaeology.hpp"
#include "game/open/backpack.hpp"
#include "game/open/buffs.hpp"
#include "game/open/buildings.hpp"
#include "game/open/chat.hpp"
#include "game/open/heroes.hpp"
#include "game/open/land.hpp"
#include "game/open/lord.hpp"
#include "game/open/mail.hpp"
#include "game/open/marches.hpp"
#include "game/open/market.hpp"
#include "game/open/offers.hpp"
#include "game/open/profile_ways.hpp"
#include "game/open/rallies.hpp"
#include "game/open/research.hpp"
#include "game/open/tasks.hpp"
#include "game/open/troops.hpp"
#include "game/open/vip.hpp"
#include "game/open/workers.hpp"
#include "game/open/world.hpp"
#include "kit/screen.hpp"
#include "random_player.hpp"
#include "tests/any_content.hpp"
#include "tests/expected_log.hpp"

namespace {

struct Way
{
    std::string_view name;
    void (*open)(Game&);
};

template<const auto& OPENER>
constexpr auto simply = [](Game&) { OPENER(); };

const Way WAYS[] = {
    {"password", simply<openPasswordChange>},
    {"binding", simply<showBindingSelectView>},
    {"wheel", simply<openturntableview>},
    {"city levels", simply<openCityLevelRanks>},
    {"alliance", [](Game&) { openAllianceView(AllianceEntry{}); }},
    {"alliance help", [](Game&) { openAllianceHelpView(AfterHelp{}); }},
    {"bosses", simply<openLairdManageView>},
    {"alliance info", [](Game& game) { openAllianceInfo(game.user().home.familyUid); }},
    {"alliance research", simply<openAllianceTechView>},
    {"alliance forts", simply<openAllianceFortView>},
    {"alliance salary", simply<openAllianceBounsLayer>},
    {"atlas", simply<openAtlas>},
    {"bag", simply<openBackpackView>},
    {"materials", simply<openBackpackMaterials>},
    {"shops", simply<openGoldShopView>},
    {"rallies", simply<openConvergeView>},
    {"moving", simply<openMoveCityInfo>},
    {"gear", simply<openAdditionEquipView>},
    {"buffs", simply<openWholeBuffView>},
    {"taxes", simply<openTaxView>},
    {"builders", simply<openHireBuilders>},
    {"upgrade", [](Game& game) { openUpgrade(game.plotOf(BUILDING_TYPE_BARRACK)); }},
    {"training", [](Game& game) { openTraining(game.plotOf(BUILDING_TYPE_BARRACK), SoldierId()); }},
    {"workers", [](Game& game) { openWorkersOf(game.plotOf(BUILDING_TYPE_BARRACK)); }},
    {"chat", simply<showWeChat>},
    {"heroes", simply<showServantInfoView>},
    {"recruiting", simply<openDrawCard>},
    {"lord", simply<showOverlordView>},
    {"mail", simply<openMailView>},
    {"reports", simply<openMailReports>},
    {"notices", simply<openEventNotices>},
    {"march sizes", simply<openMarchSizeShop>},
    {"power", simply<openNewPowerBuyView>},
    {"online rewards", simply<openOnlineRewardsView>},
    {"packages", simply<jumpToPackageShopView>},
    {"courage", simply<openCourageExchangeView>},
    {"settings", simply<openSettingView>},
    {"help", simply<openHelpCenter>},
    {"achievements", simply<openAchieveView>},
    {"lands", simply<openLandInfoView>},
    {"alliance rallies", simply<openAllianceRallies>},
    {"tasks", simply<openTaskView>},
    {"trade", simply<openUnionCityTradeView>},
    {"forts", simply<openFortWorld>},
    {"healing", simply<openHealing>},
    {"army", simply<openArmyView>},
    {"VIP", simply<showVipView>},
    {"VIP stages", simply<openVipPremiumView>},
    {"all workers", simply<openAllotLayer>},
    {"more workers", simply<openAddFarmerLayer>},
};

// Each code once, with one of its damaged contents.
void sayEverything(Game& game, Soak& chance)
{
    static const std::vector<std::string> contents = damagedContents();
    for (const MsgInfo& message : allMessages()) {
        if (message.code == MsgCode::AUTH_SIGN_RELOGIN)
            continue; // rightly leads back to the login screen
        const std::string& content = contents[std::size_t(chance.below(std::int64_t(contents.size())))];
        SCOPED_TRACE(concat(message.name, ' ', content));
        Session& session = game.session();
        session.messages.receive(session, Content(message.code, Server::Game, *Json::parse(content)));
    }
}

// A share of the screens each, which run side by side.
constexpr int SHARES = 5;
class OpenScreens : public testing::TestWithParam<int>
{};

TEST_P(OpenScreens, OutliveDamagedMessages)
{
    const ToleratedLog refusal("there are no words for the refusal"), picture("there is no picture "),
        product("is sold as the unknown product");
    Soak chance(0s, 1);
    Game game("leader");
    RandomPlayer player(game, chance);
    do {
        for (std::size_t way = std::size_t(GetParam()); way < std::size(WAYS); way += SHARES) {
            SCOPED_TRACE(WAYS[way].name);
            player.comeBack(); // what was said to the last one is forgotten
            WAYS[way].open(game);
            game.pass(1s);
            EXPECT_FALSE(openScreens().empty());
            for (int pages = 0; pages < 3; ++pages) {
                sayEverything(game, chance);
                game.pass(300ms);
                player.tap();
            }
            ASSERT_FALSE(HasFailure()) << player.story();
        }
    } while (chance.goesOn());
}
INSTANTIATE_TEST_SUITE_P(Play, OpenScreens, testing::Range(0, SHARES));

} // namespace
