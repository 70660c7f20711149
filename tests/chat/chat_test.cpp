#include "data/profile.hpp"
#include "engine/ui/widgets.hpp"
#include "kit/gallery_entry.hpp"
#include "model/chat.hpp"
#include "net/codes.hpp"
#include "realm/chat/chat.hpp"
#include "rules/chat.hpp"
#include "tests/play/receive.hpp"

namespace {

using enum ChatChannel;

ChatPart& chatOf(Game& game)
{
    return game.session().user.get<ChatPart>();
}

void openChat(Game& game)
{
    game.tapThrough({"Panel_chatBoard"});
}

void say(Game& game, std::string_view words, std::string_view button = "Button_send")
{
    game.type("Input_line", words);
    game.tapThrough({button});
}

void hear(Game& game, JsonWriter line, MsgCode code = MsgCode::WORLD_CHAT_INFO)
{
    receive(game, code, line.member("date", game.session().serverClock.now().count()).text());
    session().signals.raise(DataChanged{});
    game.pass(50ms);
}

JsonWriter lineBy(int uid, std::string_view words)
{
    return JsonWriter().member("uid", uid).member("name", concat("Lord", uid)).member("content", words);
}

std::string typed(Game& game)
{
    return dynamic_cast<TextInput&>(*game.driver().find("Input_line")).text();
}

TEST(Chat, ALineArrivesAsTypedAndCountsUntilItIsRead)
{
    Game ann(NO_PRESET);
    Game bo(ann, NO_PRESET);
    openChat(ann);
    EXPECT_FALSE(ann.shows("chat_camp") || ann.shows("chat_Cross") || ann.shows("chat_trumpet"));
    ann.tapThrough({"chat_union"});
    EXPECT_TRUE(ann.says("Join an alliance first"));
    say(ann, "<b>a|b & %s שלום&");
    EXPECT_EQ(typed(ann), "");
    EXPECT_EQ(chatOf(ann).getTotalNoRead(), 0);
    EXPECT_EQ(bo.text("Text_chat"), "[World] " + ann.user().lord.name + ": <b>a|b & %s שלום&");
    EXPECT_EQ(bo.text("Panel_chatBoard/Text_count"), "1");

    bo.comeBack();
    EXPECT_EQ(chatOf(bo)[World].unread, 1);
    openChat(bo);
    EXPECT_EQ(bo.text("Button_item/Text_content"), "<b>a|b & %s שלום&");
    ann.setUp("broadcast 502 Ann|Oak");
    ann.pass(10s);
    say(ann, "second");
    EXPECT_EQ(bo.text("system_notread"), "+1");
    bo.tapThrough({"chat_System", "close"});
    bo.comeBack();
    EXPECT_EQ(chatOf(bo)[World].lines.size(), 2u);
    EXPECT_EQ(chatOf(bo).getTotalNoRead(), 0); // also what came while he looked on
}

TEST(Chat, TheWorldsChannelCoolsDownAlsoForANewWindowAndTheAlliancesDoesNot)
{
    Game game("town");
    game.setUp("alliance Oak");
    openChat(game);
    {
        Game bo(game, NO_PRESET);
        EXPECT_FALSE(
            bo.world().act(bo.lord().id(), MsgCode::WORLD_CHAT_INFO, JsonWriter().member("c", "hello")));
    }
    game.pass(1s);
    EXPECT_TRUE(chatOf(game)[World].coolDown.over(game.stage().clock()));
    say(game, "one");
    game.pass(3s);
    game.tapThrough({"close", "Panel_chatBoard"});
    EXPECT_FALSE(dynamic_cast<Button&>(*game.driver().find("Button_send")).enabled());
    EXPECT_LE(std::stoi(game.text("Text_countdown")), 5);
    game.tapThrough({"chat_union"});
    say(game, "two", "Button_send_unit");
    say(game, "three", "Button_send_unit");
    EXPECT_EQ(chatOf(game)[Alliance].lines.size(), 2u);
    EXPECT_EQ(game.text("Button_item/Text_tag"), "[Oak] Leader");
    game.pass(5s);
    game.tapThrough({"chat_world"});
    EXPECT_EQ(game.text("Text_countdown"), "Send");
}

TEST(Chat, TheNextWordsFollowAndStayWhenTheLastComeBack)
{
    Game game(NO_PRESET);
    openChat(game);
    game.relay().hold(MsgCode::WORLD_CHAT_INFO);
    say(game, "zero");
    game.type("Input_line", "one");
    EXPECT_EQ(typed(game), "one");
    game.relay().pass(MsgCode::WORLD_CHAT_INFO);
    game.pass(10s);
    EXPECT_EQ(typed(game), "one");

    dynamic_cast<TextInput&>(*game.driver().find("Input_line")).setText("");
    game.type("Input_line", "one");
    game.driver().key("Return");
    EXPECT_EQ(game.driver().type("two"), "");
    game.pass(1s);
    EXPECT_EQ(chatOf(game)[World].lines.size(), 2u);
    game.driver().tap(Vec2{1200, 360});
    EXPECT_EQ(typed(game), "two") << "beside the window one puts the keyboard away";
}

TEST(Chat, ALineThatIsTooLongStaysToBeShortened)
{
    Game game(NO_PRESET);
    openChat(game);
    std::string words;
    while (words.size() <= LONGEST_LINE)
        words += "ш";
    game.type("Input_line", words);
    game.driver().key("Return");
    game.pass(200ms);
    EXPECT_TRUE(game.says("Up to 125 characters"));
    EXPECT_EQ(game.driver().type("!"), "");
    EXPECT_EQ(typed(game), words + '!');
}

TEST(Chat, OnlyTheOwnLineLetsThePlayerSendAgain)
{
    Game game(NO_PRESET);
    openChat(game);
    game.relay().hold(MsgCode::WORLD_CHAT_INFO);
    say(game, "one");
    game.relay().say(MsgCode::WORLD_CHAT_INFO, lineBy(7, "hello").text());
    game.relay().say(MsgCode::WORLD_CHAT_INFO, R"({"sys":1,"content":"A fort has fallen"})");
    game.pass(1s);
    EXPECT_NE(game.driver().tap("Button_send"), "");
    game.relay().pass(MsgCode::WORLD_CHAT_INFO);
    game.pass(10s);
    say(game, "two");
    EXPECT_EQ(game.relay().asked(MsgCode::WORLD_CHAT_INFO).size(), 2);
}

TEST(Chat, ALateLineTakesNoWordsOfAnotherChannel)
{
    Game game("ally");
    openChat(game);
    game.relay().hold(MsgCode::WORLD_CHAT_INFO);
    say(game, "to the world");
    game.tapThrough({"chat_union"});
    game.relay().refuse(MsgCode::FAMLIY_CHAT_INFO);
    say(game, "to the allies", "Button_send_unit");
    game.relay().pass(MsgCode::WORLD_CHAT_INFO);
    game.pass(1s);
    EXPECT_EQ(typed(game), "to the allies");
    game.tapThrough({"chat_world"});
    EXPECT_EQ(typed(game), "");
}

TEST(Chat, AServersWordsComeWithoutTheSignsOfTheirColours)
{
    Game game(NO_PRESET);
    game.relay().say(MsgCode::WORLD_CHAT_INFO,
                     R"({"sys":1,"content":"Salt & <txt0019,ff0000>pepper&, <txt0019,00ff00>lords&!"})");
    game.pass(1s);
    EXPECT_TRUE(game.says("System: Salt & pepper, lords!")) << game.text("Panel_chatBoard");
    openChat(game);
    game.tapThrough({"chat_System"});
    EXPECT_TRUE(game.says("| Salt & pepper, lords!")) << game.text("chatView");
}

TEST(Chat, WordsThatDoNotGoOutStayInTheirBox)
{
    Game game(NO_PRESET);
    openChat(game);
    game.tapThrough({"Button_send"});
    EXPECT_TRUE(game.says("Write something first"));
    std::string chinese;
    for (int i = 0; i < 84; ++i)
        chinese += "字";
    say(game, chinese);
    EXPECT_EQ(typed(game), chinese);

    dynamic_cast<TextInput&>(*game.driver().find("Input_line")).setText("");
    game.relay().refuse(MsgCode::WORLD_CHAT_INFO);
    say(game, "refused");
    game.pass(1s);
    game.type("Input_line", "?");
    EXPECT_EQ(typed(game), "refused?") << "it is there to be mended";

    dynamic_cast<TextInput&>(*game.driver().find("Input_line")).setText("");
    game.network().setSilent(true);
    say(game, "lost");
    EXPECT_EQ(typed(game), "lost");
    EXPECT_EQ(game.text("Text_countdown"), "Send");
}

TEST(Chat, OverlongAndForgedLinesDoNoHarm)
{
    Game game(NO_PRESET);
    openChat(game);
    hear(game, lineBy(7, std::string(5000, '\n') + std::string(5000, 'x')));
    EXPECT_EQ(chatOf(game)[World].lines.back().rebuildChatString(), std::string(250, ' '));

    const JsonWriter land = written(SharedLand{{12, 34}});
    hear(game, JsonWriter().member("uid", 7).member("noticeId", 1103).member("content", land));
    EXPECT_EQ(game.text("Button_item#1/Text_content"), "This message can't be shown");
    game.tapThrough({"Button_item#1"});
    EXPECT_FALSE(game.shows("btn_ok"));
}

TEST(Chat, ALongRankLeavesTheNameInSight)
{
    Game game(NO_PRESET);
    openChat(game);
    hear(game, JsonWriter()
                   .member("uid", 7)
                   .member("name", "Wolfgang of Emberhill")
                   .member("familyName", "Oakwardens W")
                   .member("degree", 2)
                   .member("camp", "Emberreach")
                   .member("content", "hello"));
    const Node& name = *game.driver().find("Button_item/Text_name");
    const Node& age = *game.driver().find("Button_item/Text_time");
    EXPECT_LT(name.toStage({name.size().width, 0}).x, age.toStage({}).x);

    hear(game, JsonWriter()
                   .member("uid", 8)
                   .member("name", "Lord1001")
                   .member("familyName", "Oakwardens")
                   .member("familyFlag", 1)
                   .member("degree", 2)
                   .member("content", "hello"));
    EXPECT_TRUE(dynamic_cast<Text&>(*game.driver().find("Button_item#1/Text_tag")).isWhole())
        << "where there is room";
}

TEST(Chat, AFullRingKeepsTheLinesInSightAndATapItsSpeaker)
{
    Game game(NO_PRESET);
    openChat(game);
    for (int uid = 101; uid <= 140; ++uid)
        hear(game, lineBy(uid, "meet me at 120,340"));
    auto& list = dynamic_cast<ListView&>(*game.driver().find("List_lines"));
    EXPECT_EQ(list.count(), 31);
    EXPECT_EQ(game.text("Button_item#0/Text_name"), "Lord110");
    EXPECT_TRUE(list.atEnd());

    list.scrollToRow(10);
    const Node& inSight = *list.row(10);
    const Vec2 before = inSight.toStage({});
    game.tapThrough({"Button_item#10"});
    hear(game, lineBy(141, "later"));
    EXPECT_NEAR(inSight.toStage({}).y, before.y, 1);
    game.tapThrough({"Button_info"});
    EXPECT_EQ(game.text("Panel_Info/Text_name"), "Lord120");
    EXPECT_FALSE(game.driver().hasAppeared("Text_fight") || game.driver().hasAppeared("Text_union"));
}

TEST(Chat, ARecordAfterAReconnectRepeatsNothing)
{
    Game game(NO_PRESET);
    for (int time = 0; time < 2; ++time)
        receive(game, MsgCode::GET_CHAT_RECORD, R"({"broadList": [{"nm": "Bo", "ct": "hey", "tp": 2}],
            "worldList": [{"content": "a", "date": 5}, {"content": "b", "date": 6, "sys": 0}, {"content": "c"}]})");
    EXPECT_EQ(chatOf(game)[World].lines.size(), 2u);
    EXPECT_EQ(chatOf(game)[System].lines.size(), 1u);
    EXPECT_EQ(chatOf(game)[Trumpet].lines.size(), 1u);
    EXPECT_EQ(chatOf(game).getTotalNoRead(), 2);
    EXPECT_FALSE(game.driver().find("Rich_text")); // old trumpets aren't blown again
}

TEST(Chat, CampAndCrossShowOnTheCrossServer)
{
    Game game(NO_PRESET);
    receive(game, MsgCode::CROSS_SEVER_STATUS, R"({"status": 1})");
    receive(game, MsgCode::CROSS_CHAT_RECORD, R"({"campList": [{"content": "a", "date": 5}]})",
            Server::Cross);
    openChat(game);
    hear(game, lineBy(7, "hold 120,340").member("camp", "S2"), MsgCode::CROSS_CHAT_INFO);
    EXPECT_EQ(game.text("camp_notread"), "+1");
    game.tapThrough({"chat_Cross", "Button_item"});
    EXPECT_EQ(game.text("Button_item/Text_tag"), "S2 ");
    EXPECT_EQ(game.driver().find("Button_item/Text_content")->children().size(), 1u) << "a link stands alone";
    EXPECT_FALSE(game.driver().find("Panel_Info"));
    EXPECT_EQ(chatOf(game).getTotalNoRead(), 1);
    receive(game, MsgCode::CROSS_SEVER_ONEXIT, "{}");
    EXPECT_EQ(chatOf(game).getTotalNoRead(), 0) << "nobody could read them at home";
}

TEST(Chat, ALineIsTranslatedOnceWhereTheBuildNamesAService)
{
    Game game(NO_PRESET);
    openChat(game);
    hear(game, lineBy(7, "你好"));
    EXPECT_FALSE(game.shows("Button_item#0/Button_translate"));

    std::vector<std::string> asked;
    const Scoped service = game.network().serve(
        "127.0.0.1:5000", {.get =
                               [&asked](std::string_view target) {
                                   asked.emplace_back(target);
                                   return HttpReply{200, asked.size() == 1
                                                             ? R"({"rs": 0})"
                                                             : R"({"rs": 1, "cn": {"source": "Hi"}})"};
                               },
                           .accept = {}});
    const_cast<BuildProfile&>(game.session().device.profile).translateUrl =
        "http://127.0.0.1:5000/g-fanyi/translate?";
    hear(game, lineBy(8, "你好 &"));
    game.tapThrough({"Button_item#1/Button_translate"});
    EXPECT_TRUE(game.says("Can't reach the server"));
    game.tapThrough({"btn_ok", "Button_item#1/Button_translate"});
    EXPECT_EQ(game.text("Button_item#1/Text_content"), "Hi");
    game.tapThrough({"Button_item#1/Button_translate"});
    EXPECT_EQ(game.text("Button_item#1/Text_content"), "你好 &");
    ASSERT_EQ(asked.size(), 2u);
    EXPECT_TRUE(asked[0].starts_with("/g-fanyi/translate?source=%E4%BD%A0%E5%A5%BD%20%26&target=en&uid=8"))
        << asked[0];
}

TEST(Chat, ATrumpetCostsItsItemOrDiamondsAndRunsAcrossEveryScreen)
{
    Game ann(NO_PRESET);
    Game bo(ann, NO_PRESET);
    ann.setUp("give 893 1; diamonds 15");
    ann.session();
    GalleryEntry::all().at("Chat with trumpets")();
    ann.tapThrough({"chat_trumpet", "Panel_pending"});
    EXPECT_EQ(ann.text("Text_trumpetType"), "Purple trumpet");
    ann.type("Image_71", "Hear & obey");
    ann.tapThrough({"Button_trumpet", "Button_sendTur"});
    EXPECT_EQ(ann.text("Button_purple"), "x0");
    EXPECT_EQ(ann.text("Button_item/Text_content"), "Hear & obey");
    EXPECT_NE(bo.text("Rich_text").find("Hear & obey"), std::string::npos);

    ann.tapThrough({"Button_yellow"});
    ann.type("Image_71", "Again");
    ann.tapThrough({"Button_trumpet", "Button_sendTur", "btn_ok"});
    EXPECT_TRUE(ann.says("enough diamonds"));
    ann.pass(1min);
    ann.tapThrough({"Button_blue", "Button_trumpet", "Button_sendTur", "btn_ok"});
    EXPECT_EQ(ann.user().wealth.diamond, 5);
    EXPECT_EQ(chatOf(bo)[Trumpet].lines.back().rebuildChatString(), "Again");
}

TEST(Chat, ACallToARallyLeadsToItsPlaceWhateverTheEnemyIsCalled)
{
    Game game("town");
    game.setUp("alliance Oak");
    ASSERT_FALSE(game.world().transact([&] {
        realm::chat::tellAlliance(game.lord(), NoticeId(1002), {"", "1,2", "120,340"});
    }));
    game.pass(1s);
    EXPECT_NE(game.text("Text_chat").find("[No alliance]"), std::string::npos);
    game.tapThrough({"Panel_chatBoard", "chat_union", "Button_item"});
    EXPECT_TRUE(game.says("Go to (120,340)"));
}

} // namespace
