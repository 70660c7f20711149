#include "mail/reports.hpp"

#include "engine/ui/layout.hpp"
#include "game/open/mail.hpp"
#include "game/open/world.hpp"
#include "samples.hpp"
#include "world/world_view.hpp"

namespace {

// All that can be read, on one line.
std::string wordsOf(const Game& game, std::string_view name)
{
    std::string words = game.text(name);
    std::ranges::replace(words, '\n', ' ');
    return words;
}

TEST(Reports, ARowTellsWhatHappenedAndKeepsNothingOfTheLastOne)
{
    struct Case
    {
        std::string_view entry;
        std::vector<std::string_view> says;
        std::vector<std::string_view> hides;
    };
    const Case cases[] = {
        {R"("type": 3, "process": 42, "content": {"rType": 1, "ft": 1, "zm": 9, "tp": 1, "nm": "Moor", "llv": 4,)",
         {"Expedition", "Moor Lv. 4", "Occupied", "Durability -9", "Ann Lv. 3"},
         {"Land lost"}},
        {R"("type": 3, "process": 46, "content": {"rType": 1, "zm": 9, "tp": 1, "nm": "nil",)",
         {"Archaeology"},
         {"Occupied", "Durability", "nil", "Moor"}},
        {R"("type": 3, "content": {"rType": 2, "ft": 4, "tp": 1,)",
         {"Defence", "Stronghold lost"},
         {"Durability"}},
        {R"("type": 3, "content": {"rType": 3, "ft": 9, "atcNum": 77,)",
         {"God-general trial", "77", "Durability -0", "Unknown"},
         {"Lv.", "(5,6)"}},
        {R"("type": 3, "content": {"rType": 1, "ft": 5, "zm": 1, "tp": 1,)",
         {"God-general trial", "Defeated"},
         {"77"}},
        {R"("type": 4, "content": {"rType": 2,)", {"Scouted", "(5,6)"}, {"Defeated"}},
        {R"("type": 8, "content": {"rType": 1,)", {"Carriage raid", "Cy Lv. 8"}, {"Scout"}}};
    Game game(NO_PRESET);
    Node& row = game.stage().scene().add(loadLayout("mailFightcell"));
    for (const Case& each : cases) {
        const std::string entry = concat('{', each.entry, R"("x": 5, "y": 6, "attacker": "Ann", "alv": 3,)",
                                         R"("defender": "Cy", "dlv": 8}})");
        game.session();
        mail::showReportRow(row, MailData(*Json::parse(entry)));
        const std::string words = game.text("mailFightcell");
        for (const std::string_view said : each.says)
            EXPECT_NE(words.find(said), words.npos) << said << " in " << words;
        for (const std::string_view hidden : each.hides)
            EXPECT_EQ(words.find(hidden), words.npos) << hidden << " in " << words;
    }
}

TEST(Reports, AWholeRecordShowsBothSidesAndTheirTroops)
{
    Game game(NO_PRESET);
    openBattleReport(*Json::parse(R"({"share": {}, "index1": 3})"));
    EXPECT_FALSE(game.says("Battle report"));

    openBattleReport(*Json::parse(RALLY));
    game.wait("Button_m_f_Infor");
    EXPECT_EQ(game.text("m_f_p_wipe_out/Text_ours"), "45");
    EXPECT_EQ(game.text("m_f_p_death/Text_theirs"), "40");
    EXPECT_EQ(game.text("m_f_p_trap/Text_ours"), "");
    EXPECT_EQ(game.text("m_f_p_trap/Text_theirs"), "6");
    EXPECT_EQ(game.text("m_f_c_food"), "+500");
    EXPECT_EQ(game.text("mailFightBonus#0/Text_ours"), "20%");
    EXPECT_EQ(game.text("mailFightBonus#1/Text_theirs"), "300");
    EXPECT_FALSE(game.driver().find("mailFightBonus#2"));
    EXPECT_TRUE(game.says("Recruit points: 5"));
    EXPECT_FALSE(game.shows("Button_m_f_Share"));

    game.tapThrough({"Button_m_f_Infor"});
    const std::string ours = wordsOf(game, "Node_m_s_ourpar");
    EXPECT_NE(ours.find("Lv. 20"), ours.npos);
    EXPECT_EQ(ours.find("Kills"), ours.npos);
    EXPECT_TRUE(game.says("Unknown"));
}

TEST(Reports, OnlyTheOneTappedLastOpens)
{
    Game game(NO_PRESET);
    game.setUp("raid-report 111 5 First; raid-report 222 0 Second");
    game.tapThrough({"mailBtn/Button_open"});
    game.network().setSilent(true);
    game.tap("mailFightcell#0");
    game.tap("mailFightcell#1");
    game.network().setSilent(false);
    game.pass(2s);
    EXPECT_EQ(game.text("m_inves_Rival_name"), "First");
    EXPECT_EQ(game.text("m_i_resoure_cell_num"), "111");
    game.tapThrough({"mailInvestInfor/Button_cancel"});
    EXPECT_FALSE(game.driver().find("mailInvestInfor"));
    EXPECT_FALSE(game.shows("Button_fight_read"));
}

TEST(Reports, ScoutsJudgeTheEnemyAndShowOnlyWhatTheySaw)
{
    Game game(NO_PRESET);
    game.session().user.lord.grade = 120;
    const std::pair<std::string_view, std::string_view> verdicts[] = {
        {R"("fightPower": 151)", "This enemy is stronger than you"},
        {R"("fightPower": 150)", "This enemy is about as strong as you"},
        {R"("fightPower": 100)", "This enemy is about as strong as you"},
        {R"("fightPower": 99)", "This enemy is weaker than you"}};
    for (const auto& [power, verdict] : verdicts) {
        openSpyReport(*Json::parse(concat('{', power, '}')));
        EXPECT_EQ(game.text("m_inves_Rival_fight"), verdict);
    }
    openSpyReport(
        *Json::parse(R"({"trap": {"num": 0}, "army": {"num": 0}, "tower": [], "item": [[9001, 80, 20]],
        "allResource": 80, "punishment": 0.25, "property": [["Nothing", 1], ["BuildTime", 0.05]]})"));
    game.pass(1s);
    for (const char* said : {"Unknown", "/80", "Resources reduced by 25%", "5%"})
        EXPECT_TRUE(game.says(said)) << said;
    for (const char* hidden : {"Traps", "Arrow tower", "This enemy", "plunder/all"})
        EXPECT_FALSE(game.says(hidden)) << hidden;
}

TEST(Reports, OnePopsUpAtATimeAndOnlyOnTheMap)
{
    Game game("town");
    receive(game, MsgCode::BATTLE_INTERFACE, RALLY);
    game.pass(2s);
    EXPECT_FALSE(game.driver().find("mailFightInfor"));

    goToWorldMap({});
    game.waitUntil([] { return pWorldMap() && pWorldMap()->opened(); });
    for (int round = 0; round < 2; ++round) {
        receive(game, MsgCode::BATTLE_INTERFACE, RALLY);
        receive(game, MsgCode::BATTLE_INTERFACE, RALLY);
        game.pass(1s);
        EXPECT_FALSE(game.driver().find("mailFightInfor"));
        game.tapThrough({"Button_cancel"});
        EXPECT_FALSE(game.driver().find("mailFightInfor"));
    }
}

} // namespace
