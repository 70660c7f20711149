#include "game/open/chat.hpp"
#include "model/ranks.hpp"
#include "net/codes.hpp"
#include "realm/ranks/ranks.hpp"
#include "tests/kit/kit_test.hpp"
#include "tests/mail/samples.hpp"

namespace {

using realm::rankItem;

class RankWindow : public KitTest
{
protected:
    void SetUp() override
    {
        connect();
        session().user.lord.uid = PlayerId(320);
    }
    void answer(int kind, const std::vector<realm::RankItem>& items, int duid = 0)
    {
        std::vector<JsonWriter> list;
        for (const realm::RankItem& item : items)
            list.push_back(JsonWriter().member("item", item));
        say(MsgCode::WORLD_RANK_LIST,
            JsonWriter().member("typeId", kind).member("duid", duid).member("list", list));
        pass(500ms);
    }
    void openOn(int kind, const std::vector<realm::RankItem>& items, int duid = 0)
    {
        openRankOf(kind, PlayerId(duid));
        answer(kind, items, duid);
    }
    static std::vector<realm::RankItem> lords(int count)
    {
        std::vector<realm::RankItem> items;
        for (int uid = 1; uid <= count; ++uid)
            items.push_back(rankItem(uid, 1000 - uid, concat("Lord", uid), 5, "Oak", 3));
        return items;
    }
    TableView& table(std::string_view panel) { return *find(panel)->find<TableView>("Table_ranks"); }
    bool says(std::string_view words) { return text("").find(words) != std::string::npos; }
};

TEST_F(RankWindow, ThreeHundredRowsShowAndTheOwnRankBehindThem)
{
    openOn(rankView::PVPSCORE, lords(350), 320);
    EXPECT_TRUE(says("no longer in the ranking"));
    EXPECT_FALSE(driver_.shows("Button_personal_create")); // the town centre is too small
    EXPECT_EQ(table("score_bg").count(), 300);
    EXPECT_EQ(text("score_bg/rank_onself_Btn/Text_rank"), "320");
    EXPECT_EQ(tap("score_bg/rank_onself_Btn"), "");
    pass(1s);
    EXPECT_TRUE(table("score_bg").atEnd());

    answer(rankView::PVPSCORE, lords(2)); // nothing is left of the longer list
    EXPECT_EQ(table("score_bg").count(), 2);
    EXPECT_TRUE(says("not in the ranking yet"));
    EXPECT_FALSE(find("Panel_winner3")->visible());
}

TEST_F(RankWindow, ASharedLordIsPointedAtOnce)
{
    openOn(rankView::PLUNDER, lords(50), 30);
    EXPECT_EQ(table("plunder_bg").marked(), 29);
    EXPECT_TRUE(table("plunder_bg").cellAt(29));
    answer(rankView::PLUNDER, lords(50), 30);
    EXPECT_EQ(table("plunder_bg").marked(), -1);
}

TEST_F(RankWindow, ATabAsksOnceAndALateAnswerStaysUnderItsOwnHead)
{
    openOn(rankView::PVPSCORE, lords(3));
    tap("Button_alliance_list");
    tap("Button_alliance_plunder");
    answer(rankView::ALLIANCE, {rankItem(1, 900, "Oak", 2, 7, 1)});
    EXPECT_EQ(table("plunder_bg").count(), 0);
    answer(rankView::PLUNDER, {rankItem(1, 0, "Bo", 5, 2, 1500000, 9999, 0, 0, 70, 3, 4)});
    EXPECT_EQ(text("plunder_bg/Table_ranks/P_cell_food"), "1.5 M");
    EXPECT_EQ(text("plunder_bg/Table_ranks/P_cell_distance"), "Distance: 5.0");
    EXPECT_FALSE(says("not in the ranking yet"));

    tap("Button_alliance_list");
    EXPECT_EQ(text("alliance_bg/Table_ranks/R_cell_times"), "7");
    EXPECT_TRUE(says("not in an alliance yet"));
    pass(100ms);
    EXPECT_EQ(asked(MsgCode::WORLD_RANK_LIST), 3);
}

TEST_F(RankWindow, ATapOnTheChosenTabAsksAgainOnlyAfterARefusal)
{
    openOn(rankView::PVPSCORE, lords(3));
    tap("Button_alliance_list");
    pass(100ms);
    EXPECT_TRUE(find("alliance_bg/netLoadingLayer"));
    say(MsgCode::ERROR_ALERT, JsonWriter().member("alert", "SYSTEM_BUSY"));
    pass(100ms);
    tap("Button_alliance_list");
    answer(rankView::ALLIANCE, {rankItem(1, 900, "Oak", 2, 7, 1)});
    tap("Button_alliance_list");
    pass(100ms);
    EXPECT_EQ(asked(MsgCode::WORLD_RANK_LIST), 3);
    EXPECT_EQ(table("alliance_bg").count(), 1);
}

TEST_F(RankWindow, AnActivitysRankingHasATitleOfItsOwnAndNoTabs)
{
    openOn(rankView::PROMITION_SINGLE, lords(5));
    EXPECT_EQ(text("Text_title"), "Stage ranking");
    EXPECT_FALSE(driver_.shows("Button_PVP_Score"));
    EXPECT_EQ(text("activity_bg/Table_ranks/R_cell_unit"), "Oak");
}

TEST(Ranks, NobodyLeadsWithoutADeed)
{
    Game game("neighbours");
    game.tapThrough({"rank_Btn/Button_open", "Button_PVP_Score", "Button_alliance_plunder"});
    const RanksPart& ranks = game.session().user.get<RanksPart>();
    EXPECT_GT(ranks.scoreData.at(0).score, ranks.scoreData.back().score);
    EXPECT_GT(ranks.plunderData.at(0).loot.gold, 0);
}

TEST(Ranks, ARaidCountsForPlunderAndBattles)
{
    Game ann("town");
    Game bo(ann, "town");
    bo.setUp("shield 0s; soldiers none; soldiers 101 5");
    ann.setUp(concat("shield 0s; soldiers 101 900; march attack ", bo.user().home.x - ann.user().home.x, ' ',
                     bo.user().home.y - ann.user().home.y, " 900; skip 1h"));
    bo.tapThrough({"rank_Btn/Button_open", "Button_PVP_Score", "Button_alliance_plunder"});
    const RanksPart& ranks = bo.session().user.get<RanksPart>();
    ASSERT_EQ(ranks.plunderData.size(), 2u);
    EXPECT_EQ(ranks.plunderData[0].uid, ann.user().lord.uid);
    EXPECT_EQ(ranks.plunderData[0].num, 1);
    EXPECT_GT(ranks.plunderData[0].loot.food, 0);
    EXPECT_EQ(ranks.scoreData[0].score,
              realm::tally({ann.world(), ranks.scoreData[0].uid.number()}, "pvpKillNum"));
    EXPECT_GT(ranks.scoreData[0].score, ranks.scoreData[1].score);
    EXPECT_EQ(ranks.scoreData[1].fighttime, 1);

    bo.tapThrough(
        {"plunder_bg/Table_ranks/P_cell_name", "Button_share", "Button_shareToWorldChat", "btn_ok"});
    EXPECT_TRUE(ann.text("Text_chat").starts_with("[World] ")); // it is he who speaks, not the herald
    ann.tapThrough({"Panel_chatBoard", "Button_item", "btn_ok"});
    ann.wait("plunder_bg/Table_ranks/Button_point");
    EXPECT_FALSE(ann.driver().find("chatView"));
    ann.tapThrough({"plunder_bg/Table_ranks/P_cell_name"});
    EXPECT_FALSE(ann.shows("Button_mail")); // her own card
}

} // namespace
