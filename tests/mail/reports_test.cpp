#include "mail/reports.hpp"

#include "data/config/map.hpp"
#include "engine/ui/layout.hpp"
#include "game/open/mail.hpp"
#include "game/open/world.hpp"
#include "net/codes.hpp"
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
         {"God-general battle", "77", "Durability -0", "Unknown"},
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
    EXPECT_NE(ours.find("Brunna Lv. 20"), ours.npos) << ours;
    EXPECT_NE(ours.find("Ivo Lv. 9"), ours.npos) << ours;
    EXPECT_EQ(ours.find("Kills: "), ours.npos);
    EXPECT_TRUE(game.says("Unknown"));
}

TEST(Reports, ADefenderWhoDidNotFightHasWordsInPlaceOfFigures)
{
    Game game(NO_PRESET);
    openBattleReport(*Json::parse(R"({"share": {"rType": 2, "pt": 1}, "index2": {},
        "index1": {"food": 500, "attacker": {"alive": 70}, "defender": {"alive": 9}}})"));
    game.pass(1s);
    EXPECT_EQ(game.text("Panel_ourState"), "Under a peace shield");
    EXPECT_FALSE(game.driver().find("Text_outcome")->visible());
    EXPECT_EQ(game.text("Panel_theirState"), "");
    EXPECT_EQ(game.text("m_f_p_surplus/Text_ours"), "");
    EXPECT_EQ(game.text("m_f_p_surplus/Text_theirs"), "70");
    EXPECT_EQ(game.text("m_f_c_food"), "-500");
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
        {R"("fightPower": 151)", "Enemy power: greater than yours"},
        {R"("fightPower": 150)", "Enemy power: about the same as yours"},
        {R"("fightPower": 100)", "Enemy power: about the same as yours"},
        {R"("fightPower": 99)", "Enemy power: less than yours"}};
    for (const auto& [power, verdict] : verdicts) {
        openSpyReport(*Json::parse(concat('{', power, '}')));
        EXPECT_EQ(game.text("m_inves_Rival_fight"), verdict);
    }
    openSpyReport(
        *Json::parse(R"({"trap": {"num": 0}, "army": [[101, 7]], "tower": [], "item": [[9001, 80, 20]],
        "allResource": 80, "punishment": 0.25, "property": [["Nothing", 1], ["BuildTime", 0.05]]})"));
    game.pass(1s);
    for (const char* said : {"7", "/80", "Resources reduced by 25%", "5%"})
        EXPECT_TRUE(game.says(said)) << said;
    EXPECT_FALSE(game.shows("Image_spUnitMark")) << "they aren't the soldiers of the reader's people";
    for (const char* hidden : {"Traps", "Watchtower", "Enemy power", "plunder/all"})
        EXPECT_FALSE(game.says(hidden)) << hidden;
}

TEST(Reports, ABattleIsReportedAndOpensForWhomItIsSharedWith)
{
    Game ann("town");
    Game bo(ann, "town");
    ann.setUp("event 501 5; soldiers 101 200; march explore 5 -1 200; skip 1h");
    ann.tapThrough({"mailBtn/Button_open"});
    EXPECT_EQ(ann.text("Fight_attack"), "Explore");
    const std::string foe = ann.session().config[MapEventId(501)].name;
    EXPECT_TRUE(ann.text("Fight_match_name").starts_with(foe));
    ann.tapThrough({"mailFightcell"});
    const auto figure = [&ann](std::string_view line) {
        return std::stoi(ann.text(concat(line, "/Text_ours")));
    };
    EXPECT_EQ(figure("m_f_p_death") + figure("m_f_p_bruised") + figure("m_f_p_surplus"), 200);
    EXPECT_GT(figure("m_f_p_wipe_out"), 0);
    const std::string figures = ann.text("m_f_Panel_type");
    ann.tapThrough({"Button_m_f_Share", "Button_shareToMail"});
    ann.type("TextField_name", bo.user().lord.name);
    ann.tapThrough({"Button_send"});

    openTab(bo, "Button_personal");
    bo.tapThrough({"Text_mailContent", "btn_ok"});
    EXPECT_EQ(bo.text("m_f_Panel_type"), figures);
    EXPECT_EQ(bo.text("Panel_theirs/m_f_p_name"), foe);
    bo.tapThrough({"Button_m_f_Infor"});
    EXPECT_NE(bo.text("Node_m_s_ourpar/m_s_i_name"), "");

    ann.tapThrough({"mailFightInfor/Button_cancel"});
    ann.tapThrough({"Button_personal", "Text_mailContent", "btn_ok"}); // her own copy
    EXPECT_EQ(ann.text("m_f_Panel_type"), figures);
}

TEST(Reports, BothLordsHearOfScoutsAndOfABattleEachFromHisSide)
{
    Game ann("town");
    Game bo(ann, "town");
    const std::string way =
        concat(bo.user().home.x - ann.user().home.x, ' ', bo.user().home.y - ann.user().home.y);
    bo.setUp("shield 0s");
    ann.setUp(concat("shield 0s; march scout ", way, "; skip 1h; march attack ", way, " 10; skip 1h"));

    ann.tapThrough({"mailBtn/Button_open"});
    ann.tapThrough({"mailFightcell#1"});
    EXPECT_EQ(ann.text("m_inves_Rival_name"), bo.user().lord.name);
    EXPECT_TRUE(ann.says("Defenders"));

    bo.tapThrough({"mailBtn/Button_open"});
    EXPECT_EQ(bo.text("mailFightcell#0/Fight_attack"), "Defence");
    bo.tapThrough({"mailFightcell#1"});
    EXPECT_TRUE(bo.says(ann.user().lord.name + " has scouted you"));
    bo.tapThrough({"mailFightcell#0"});
    EXPECT_EQ(bo.text("Panel_ours/m_f_p_name"), bo.user().lord.name);
    EXPECT_EQ(bo.text("m_f_p_wipe_out/Text_ours"), "10");
    EXPECT_EQ(getNoticeInfo(bo.session()).at(0).text, std::vector{ann.user().lord.name});
}

TEST(Reports, InARallyWhoHasKilledMostStandsFirst)
{
    Game game("town");
    game.setUp("battle-report Cy 2");
    game.tapThrough({"mailBtn/Button_open"});
    game.tapThrough({"mailFightcell", "Button_m_f_Infor"});
    const std::string troops = Json::parse(RALLY).value()["index2"].dump().substr(1);
    receive(game, MsgCode::ROLE_MAIL_BATTTLE_REPORT, R"({"uid": 7, "index": 2,)" + troops); // of another one
    EXPECT_EQ(game.text("Node_m_s_ourpar/converge_name"), game.user().lord.name);
    receive(game, MsgCode::ROLE_MAIL_BATTTLE_REPORT, R"({"uid": 1, "index": 2,)" + troops);
    const std::string ours = wordsOf(game, "Node_m_s_ourpar");
    EXPECT_LT(ours.find("Kills: 30"), ours.find("Kills: 15"));
    EXPECT_NE(ours.find("Kills: 15"), ours.npos);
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
