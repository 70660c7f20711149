#include "model/heroes.hpp"

#include "data/config/activities.hpp"
#include "data/config/offers.hpp"
#include "data/number_text.hpp"
#include "data/player/hero_tasks.hpp"
#include "data/player/items.hpp"
#include "game/open/heroes.hpp"
#include "game/open/tasks.hpp"
#include "kit/guide.hpp"
#include "kit/screen.hpp"
#include "model/map.hpp"
#include "net/codes.hpp"
#include "realm/draws.hpp"
#include "realm/goods.hpp"
#include "realm/heroes/heroes.hpp"
#include "rules/hero_growth.hpp"
#include "tests/play/midnight.hpp"
#include "world/world_view.hpp"

namespace {

constexpr HeroId BRUNNA{101}, YRLIN{105}, LINNET{203}, MEIRIN{408};
constexpr ItemId SMALL_TALE{1401};

class Heroes : public testing::Test
{
protected:
    void hold(
        std::string_view name, Millis time, const std::function<void()>& meanwhile = [] {})
    {
        EXPECT_EQ(game.driver().hold(name,
                                     [&] {
                                         game.pass(time);
                                         meanwhile();
                                     }),
                  "");
    }
    void open(HeroId hero, std::string_view button)
    {
        openHero(hero, HeroJump::NONE);
        game.tapThrough({button});
    }
    void inRealm(const std::function<void()>& work) { EXPECT_FALSE(game.world().transact(work)); }
    std::int64_t held(ItemId item) { return owned(game.lord(), item); }

    Game game{"town"};
};

TEST_F(Heroes, TheStatuesMarkLeadsToASummonsThatEndsInTheList)
{
    const HeroId foreign = game.user().lord.countryId == CountryId(1) ? HeroId(201) : HeroId(101);
    game.setUp(concat("give ", realmConfig()[foreign].materials.first.number(), " 80"));
    EXPECT_FALSE(game.driver().find("Button_servantMark")->visible()) << "another people's hero";
    EXPECT_TRUE(
        game.world().act(game.lord().id(), MsgCode::SERVANT_SUMMON, JsonWriter().member("defId", foreign)));

    std::vector<GuideEvent> heard;
    const Scoped hearing = game.session().signals.on<GuideAnnounced>(
        [&](const GuideAnnounced& news) { heard.push_back(news.event); });
    game.setUp("give 1504 12");
    ASSERT_TRUE(game.driver().find("Button_servantMark")->asWidget()->click());
    game.tapThrough({"Button_forge"});
    EXPECT_FALSE(game.shows("Button_close")) << "the show has the screen";
    game.wait("Button_upgrade");
    EXPECT_EQ(game.text("Text_heroName"), "Tiske");
    EXPECT_EQ(game.driver().find("Panel_own/servant_cell_104")->opacity(), 1);
    EXPECT_EQ(held(ItemId(1504)), 2);
    EXPECT_EQ(heard, (std::vector{GuideEvent::HeroesOpened, GuideEvent::HeroSummonShown}));
}

TEST_F(Heroes, AHeldTaleFeedsEverFasterAndTheRealmGrantsWhatWasShown)
{
    open(MEIRIN, "Button_upgrade");
    game.tap("Panel_ExpCell");
    game.pass(1s);
    EXPECT_EQ(held(SMALL_TALE), 199);

    std::string foretold;
    hold("Panel_ExpCell", 3450ms, [&] {
        foretold = game.text("Panel_Exp");
        EXPECT_EQ(held(SMALL_TALE), 199) << "nothing is sent before the finger lifts";
    });
    game.pass(1s);
    EXPECT_EQ(held(SMALL_TALE), 199 - 6 - 4 * 5 - 10);
    EXPECT_GT(ownHero(MEIRIN)->lv, 4);
    EXPECT_EQ(game.text("Panel_Exp"), foretold);
}

TEST_F(Heroes, FeedingStopsAtTheHighestLevelAndARefusalBlocksNothing)
{
    open(MEIRIN, "Button_upgrade");
    hold("Panel_ExpCell", 700ms, [&] { game.setUp("hero 408 100"); });
    game.pass(1s);
    EXPECT_EQ(held(SMALL_TALE), 200) << "refused";

    game.setUp("hero 408 99; give 1404 200");
    hold("Panel_ExpCell#3", 6s);
    game.pass(1s);
    EXPECT_EQ(ownHero(MEIRIN)->lv, 100);
    EXPECT_EQ(200 - held(ItemId(1404)), (getNextLevelExp(realmConfig(), 99) + 19999) / 20000);
    EXPECT_EQ(game.text("Text_Hint"), "This is the highest level");
}

TEST_F(Heroes, APromotionNeedsMaterialsAndLevelAndOpensASkill)
{
    open(LINNET, "Button_stageUp");
    game.tapThrough({"Btn_upgrade"});
    EXPECT_TRUE(game.says("You don't have all materials yet"));
    game.setUp("give 1507 20");
    game.tapThrough({"Btn_upgrade"});
    EXPECT_TRUE(game.says("must reach Lv. 20"));
    game.setUp("hero 203 20 2");
    game.tapThrough({"Btn_upgrade"});
    EXPECT_TRUE(game.says("New skill: Swift march"));
    const Node* const notice = game.driver().find("Text_notice");
    ASSERT_TRUE(notice);
    EXPECT_NEAR(notice->convertTo(game.stage().scene(), notice->bounds().centre()).x,
                game.stage().size().width / 2, 2);
    game.comeBack();
    EXPECT_EQ(heroAsShown(LINNET).step, 3);
    EXPECT_EQ(held(ItemId(1507)), 0);
}

TEST_F(Heroes, AMaterialLeadsToWhereItIsMadeOrDugUp)
{
    game.setUp("hero 101 60 5; build center 21");
    open(BRUNNA, "Button_stageUp");
    game.tapThrough({"Cell#2", "Button_point"});
    game.waitUntil([&] { return game.says("Rolls one magic attribute"); });
    closeScreens();
    open(BRUNNA, "Button_stageUp");
    game.tapThrough({"Cell#1", "Button_point", "msgBox/btn_ok", "msgBox/btn_ok"});
    game.waitUntil([] { return pWorldMap() && pWorldMap()->opened(); });
}

TEST_F(Heroes, ALockedSkillTellsWhenItOpensWhileItIsHeld)
{
    openHero(LINNET, HeroJump::NONE);
    game.pass(1s);
    hold("Image_cellBg#1", 100ms, [&] { EXPECT_TRUE(game.says("Unlocks at 2 stars")); });
    game.pass(100ms);
    EXPECT_FALSE(game.says("Unlocks at"));
}

TEST_F(Heroes, WhoIsAwayStandsLastAndCantBeSentAgain)
{
    inRealm([&] { realm::heroes::sendOut(game.lord(), {YRLIN}, ServantState::SERVANT_STATE_EXPED); });
    EXPECT_THROW(realm::heroes::sendOut(game.lord(), {YRLIN}, ServantState::SERVANT_STATE_MOVE),
                 realm::Refusal);
    game.pass(1s);
    showServantInfoView();
    game.pass(1s);
    EXPECT_EQ(game.text("Text_heroName"), "Corvan +2");
    EXPECT_EQ(game.driver().find("Panel_own")->children().back()->name(), "servant_cell_105");
}

TEST_F(Heroes, AJumpBringsItsHeroIntoView)
{
    openHero(HeroId(508), HeroJump::SUMMON);
    game.pass(1s);
    EXPECT_EQ(game.text("Text_heroName"), "Abner");
    EXPECT_TRUE(game.shows("servant_cell_508"));
}

TEST_F(Heroes, ATaskFindsAHeroWhoCanDoWhatItAsks)
{
    constexpr TaskId SUMMON_ANY{2014};
    const auto shown = [&] {
        game.pass(3s);
        std::string words = game.text("Text_heroName");
        const Node* const hand = game.driver().find("pointer/Panel_highlight");
        for (const std::string_view button : {"Button_forge", "Button_stageUp", "Button_upgrade"})
            if (hand && game.shows(button) &&
                game.driver().find(button)->boundsOnStage().contains(hand->position()))
                words += concat(' ', button);
        return words;
    };
    const auto nameOfHero = [](HeroId hero) { return realmConfig()[hero].name; };

    game.setUp(concat("give ", realmConfig()[MEIRIN].materials.first.number(), " 10"));
    openHero({}, HeroJump::SERVANTSTAGEUP);
    EXPECT_EQ(shown(), nameOfHero(MEIRIN) + " Button_upgrade") << "only the level is lacking";
    game.setUp("hero 105 100; hero 408 10; give 1504 10");
    taskJump(SUMMON_ANY);
    EXPECT_EQ(shown(), nameOfHero(HeroId(104)) + " Button_forge");
    openHero({}, HeroJump::SERVANTSTAGEUP);
    EXPECT_EQ(shown(), nameOfHero(MEIRIN) + " Button_stageUp");
    openHero({}, HeroJump::SERVANTLEVELUP);
    EXPECT_EQ(shown(), nameOfHero(HeroId(202)) + " +2 Button_upgrade") << "the first is at the highest level";
}

TEST_F(Heroes, ThePickerOffersTheStrongestFirstAndAnswersOnlyItsButton)
{
    HeroId picked;
    showSelectView({MEIRIN, YRLIN, LINNET}, [&](HeroId hero) { picked = hero; });
    game.tapThrough({"servant_cell_408", "Button_close"});
    EXPECT_FALSE(picked);
    showSelectView({MEIRIN, YRLIN, LINNET}, [&](HeroId hero) { picked = hero; });
    game.tapThrough({"Button_forge"});
    EXPECT_EQ(picked, YRLIN);
}

TEST_F(Heroes, AFreeDrawCostsNothingBringsAFirstHeroAndComesBack)
{

    const std::int64_t diamonds = held(DIAMOND_GET);
    game.openOption(BUILDING_TYPE_CASTLE, "DrawCard");
    game.tapThrough({"Button_normalonece", "Button_ok"});
    EXPECT_EQ(held(DIAMOND_GET), diamonds);
    EXPECT_TRUE(getServantWhoCanSummon());
    EXPECT_TRUE(game.text("Text_freeTime").starts_with("Free in 00:09:5"));
    EXPECT_EQ(game.text("Button_normalonece/Text_detail"), "100");
    game.pass(601s);
    EXPECT_EQ(game.text("Text_freeTime"), "Free summons: 2/3");
}

TEST_F(Heroes, TheLastFreeDrawBeforeMidnightIsRestedFromBeforeTheNext)
{
    const auto drawForNothing = [this] {
        openDrawCard();
        game.tapThrough({"Button_normalonece", "Button_ok"});
    };
    drawForNothing();
    game.setUp("skip 10m");
    drawForNothing();
    skipToLateEvening(game);
    drawForNothing();
    game.pass(30s);
    EXPECT_TRUE(game.text("Text_freeTime").starts_with("Free in 00:09:")) << game.text("Text_freeTime");
    closeScreens();
    game.setUp("skip 10m");
    EXPECT_TRUE(game.user().get<HeroesPart>().drawCardData.isFree) << "the hall shows it, unasked";
}

TEST_F(Heroes, DrawsCostWhatTheirButtonsSayAndScrollsGoFirst)
{
    struct Case
    {
        std::string_view button;
        ItemId currency;
        std::int64_t price;
        std::size_t prizes;
    };
    game.setUp("give 9008 20000");
    openDrawCard();
    for (const Case& each :
         {Case{"Button_normaltence", DIAMOND_GET, 900, 10}, Case{"Button_senioronece", SUMMON_TICKET, 1, 1},
          Case{"Button_seniortence", DIAMOND_GET, 10000, 10}}) {
        const std::int64_t before = held(each.currency);
        game.wait(each.button);
        EXPECT_TRUE(game.text(each.button).ends_with(numberText(each.price)));
        game.tapThrough({each.button, "btn_ok"});
        EXPECT_EQ(before - held(each.currency), each.price);
        EXPECT_EQ(game.driver().find("Panel_awards")->children().size(), each.prizes);
        EXPECT_EQ(game.driver().find("Panel_awards")->size().width > 800, each.prizes > 1) << "side by side";
        game.tapThrough({"Button_ok"});
    }
    game.tapThrough({"Button_senioronece", "btn_ok", "Button_cometence", "btn_ok"});
    EXPECT_EQ(held(SUMMON_TICKET), 0);
    EXPECT_EQ(game.text("Button_cometence/Text_detail"), "x1,000");
    game.driver().tap(Vec2{640, 360}); // on what was won, to have a closer look
    EXPECT_TRUE(game.shows("Panel_awards"));
    game.relay().hold(MsgCode::DRAWCARD_SENDMESSAGE);
    game.tapThrough({"Button_cometence", "btn_ok"});
    game.driver().key("Escape");
    game.relay().pass(MsgCode::DRAWCARD_SENDMESSAGE);
    game.pass(1s);
    EXPECT_TRUE(game.shows("Panel_awards")) << "it can't be closed before it has shown what was paid for";
    game.driver().key("Escape");
    game.setUp("give 2019 3");
    EXPECT_EQ(game.text("Text_roll"), "3");
    game.tapThrough({"Button_tujian"});
    EXPECT_EQ(game.driver().find("Panel_own")->children().size(), 36u)
        << "all but those of four other peoples";
}

TEST_F(Heroes, ATaskMarksItsCityStateAndTheMarkOutlastsIt)
{
    const auto hear = [&](std::int64_t left) {
        inRealm([&] {
            game.lord().send(
                MsgCode::SERVANT_UPDATE_TASK,
                JsonWriter().member("id", 7).member("cx", 310).member("cy", 420).member("countDown", left));
        });
        game.pass(100ms);
    };
    const HeroTasksPart& tasks = game.session().user.get<HeroTasksPart>();
    hear(60000);
    EXPECT_TRUE(tasks.curPveTaskData);
    EXPECT_TRUE(getUnionCityData(gameMap(), {310, 420}));
    hear(0);
    EXPECT_FALSE(tasks.curPveTaskData);
    EXPECT_EQ(tasks.unionCitysMark, std::set{HOME_GRID.tile(310, 420)});
}

TEST(HeroTables, EveryHeroCanBeDrawnAndServesInEveryOffice)
{
    const Config& config = realmConfig();
    std::set<ItemId> prizes;
    for (const DrawRow& row : config.all<DrawRow>())
        prizes.insert(row.goods.front().first);
    for (const HeroRow& hero : config.all<HeroRow>()) {
        EXPECT_TRUE(prizes.contains(hero.materials.first)) << hero.name;
        std::set<std::string> offices;
        for (const OfficeBonus& bonus : hero.attribute) {
            EXPECT_TRUE(config.all<LordInfoRow>().find(bonus.property)) << bonus.property;
            offices.insert(bonus.buildType);
        }
        EXPECT_EQ(offices.size(), config.all<HeroOfficeRow>().size()) << hero.name;
    }
}

TEST(HeroTables, TokensThatEverybodyCanGetAreOfHeroesWhomEverybodyCanSummon)
{
    const Config& config = realmConfig();
    std::set<ItemId> ofOnePeople;
    for (const HeroRow& hero : config.all<HeroRow>())
        if (hero.featureHero)
            ofOnePeople.insert(hero.materials.first);
    const auto check = [&ofOnePeople](std::int64_t row, const ItemAmounts& items) {
        for (const auto& [item, count] : items)
            EXPECT_FALSE(ofOnePeople.contains(item)) << row << ": " << item.number();
    };
    for (const OfferRow& offer : config.all<OfferRow>())
        check(offer.id.number(), offer.goods);
    for (const ActivityStepRow& step : config.all<ActivityStepRow>())
        check(step.id.number(), step.items);
    for (const ActivityPrizeRow& prize : config.all<ActivityPrizeRow>())
        check(prize.id.number(), prize.items);
    for (const ItemRow& box : config.all<ItemRow>())
        check(box.id.number(), box.contents);
}

} // namespace
