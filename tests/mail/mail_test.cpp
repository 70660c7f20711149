#include "data/config/buildings.hpp"
#include "data/config/map.hpp"
#include "data/settings_keys.hpp"
#include "engine/io/native_bridge.hpp"
#include "game/open/mail.hpp"
#include "game/open/world.hpp"
#include "game/share_text.hpp"
#include "mail/letters.hpp"
#include "mail/notices.hpp"
#include "net/codes.hpp"
#include "realm/deeds.hpp"
#include "realm/map/cells.hpp"
#include "realm/map/homes.hpp"
#include "samples.hpp"
#include "world/world_view.hpp"

namespace {

bool isDotLit(Game& game)
{
    return game.driver().find("mailBtn/Image_mark")->visible();
}

void writeTo(Game& game, const std::string& name, std::string_view title, std::string_view text)
{
    game.session();
    popupMailView(name);
    game.wait("Button_send");
    if (!title.empty())
        game.type("TextField_title", title);
    game.type("TextField_balabla", text);
    game.tapThrough({"Button_send"});
}

TEST(Mail, AttachmentsAreCollectedOnceAndOnlyThoseOfTheMailThatWasNamed)
{
    Game game(NO_PRESET);
    EXPECT_FALSE(isDotLit(game));
    game.setUp("mail 1 9008:7; skip 1m; mail 2 9008:40; skip 1m; mail 2 9008:100");
    EXPECT_TRUE(isDotLit(game));
    const std::int64_t before = game.user().wealth.diamond;
    openTab(game, "Button_system");

    game.setUp("skip 1m; mail 2 9008:5"); // while he looks at the one before
    game.tapThrough({"Button_goods"});
    EXPECT_EQ(game.user().wealth.diamond, before + 100);
    EXPECT_FALSE(game.shows("Button_goods"));
    EXPECT_TRUE(game.says("Collected"));

    game.tapThrough({"mailIncell#3"});
    EXPECT_EQ(game.text("In_Title_label"), "Welcome to Cairnhold");
    receive(game, MsgCode::ROLE_MAIL_GET_ITEM, R"({"uid": 3})"); // late, and of another one
    EXPECT_TRUE(game.shows("Button_goods"));

    game.tapThrough({"Button_system_read"});
    EXPECT_EQ(game.user().wealth.diamond, before + 152);
    EXPECT_FALSE(game.shows("Button_system_read"));
    game.tapThrough({"Button_cancel"});
    EXPECT_FALSE(isDotLit(game));

    game.comeBack();
    game.tapThrough({"mailBtn/Button_open"}); // on the tab that was open last
    EXPECT_TRUE(game.says("Collected"));
    EXPECT_FALSE(game.shows("Button_system_read"));
}

TEST(Mail, ATabKeepsItsMarkForTheLettersThatWereNotRead)
{
    Game game("neighbours");
    game.setUp("letter Hello one; letter Hello two");
    openTab(game, "Button_personal"); // which shows the newer one
    game.tapThrough({"Button_system"});
    EXPECT_TRUE(game.driver().find("mail_personal_hint")->visible());
}

TEST(Mail, ALetterArrivesAsTypedAndIsAnswered)
{
    const std::string text = "<txt0118,ff0000>a|b;c & %s %d\\ שלום&";
    Game ann(NO_PRESET);
    Game bo(ann, NO_PRESET);
    bo.relay().hold(MsgCode::ROLE_MAIL_INFO);
    openTab(bo, "Button_personal");
    EXPECT_FALSE(bo.says("No mail yet")) << "nobody knows";
    bo.relay().pass(MsgCode::ROLE_MAIL_INFO);
    bo.pass(1s);
    EXPECT_TRUE(bo.says("No mail yet"));

    writeTo(ann, "Nobody", "", text);
    EXPECT_TRUE(ann.says("There is no lord with this name"));
    writeTo(ann, ann.user().lord.name, "", text);
    EXPECT_TRUE(ann.says("You can't write to yourself"));
    writeTo(ann, "A,B", "", text);
    EXPECT_TRUE(ann.says("Only the leader"));
    writeTo(ann, bo.user().lord.name, "", std::string(201, 'x'));
    EXPECT_TRUE(ann.says("Up to 200 characters"));
    writeTo(ann, bo.user().lord.name, "一二三四五六七八九十一二三", text);
    EXPECT_TRUE(ann.says("The title can have up to 12 characters"));
    writeTo(ann, ' ' + bo.user().lord.name + ", ", "x|y", text);
    EXPECT_FALSE(ann.shows("Button_send"));

    bo.pass(1s);
    EXPECT_EQ(bo.text("In_Title_label"), "x|y");
    EXPECT_EQ(bo.text("Text_mailContent"), text);
    bo.tapThrough({"Button_pople_info"});
    EXPECT_EQ(bo.text("Panel_Info/Text_name"), ann.user().lord.name);
    ASSERT_FALSE(
        ann.world().act(ann.lord().id(), MsgCode::LORD_RENAME, JsonWriter().member("name", "Maren")));
    bo.tapThrough({"Panel_Info/Button_close", "Button_goods"});
    bo.type("TextField_balabla", "я"); // too short to be measured, but not empty
    bo.tapThrough({"Button_send"});
    EXPECT_EQ(bo.text("In_Title_label"), "To " + ann.user().lord.name);

    ann.comeBack();
    openTab(ann, "Button_personal");
    EXPECT_EQ(ann.text("In_Title_label"), "Mail from " + bo.user().lord.name);
    ann.tapThrough({"mailIncell#1"});
    EXPECT_EQ(ann.text("Text_mailContent"), text);
    EXPECT_FALSE(ann.shows("Button_goods"));
}

TEST(Mail, OnlyALeaderWritesToAllMembers)
{
    Game ann("town");
    Game bo(ann, "town");
    Game cy(ann, "town");
    for (Game* lord : {&ann, &bo, &cy})
        lord->setUp("alliance Oak");
    bo.session();
    popupMailView("");
    bo.tapThrough({"Button_list"});
    bo.tapThrough({"cbox_member#0", "cbox_member#1", "btn_quick_select", "Button_listDone"});
    EXPECT_EQ(bo.text("TextField_name"), ann.user().lord.name);

    const std::string members = bo.user().lord.name + ',' + cy.user().lord.name;
    const std::string stranger = "罗、文"; // another server may let him be called so
    ann.session();
    popupMailView(stranger);
    ann.tapThrough({"Button_list"});
    receive(ann, MsgCode::MSG_FAMILY_INIT_MEMBER_LIST,
            concat(R"({"list": [{"uid": )", cy.user().lord.uid.number(), R"(, "name": ")",
                   cy.user().lord.name, "\"}]}"));
    ann.tapThrough({"btn_quick_select", "Button_listDone"});
    EXPECT_EQ(ann.text("TextField_name"), stranger + ',' + members);
    ann.tapThrough({"Button_list", "btn_quick_select", "Button_listDone"});
    EXPECT_EQ(ann.text("TextField_name"), stranger);

    ann.session();
    popupMailView(replaced(members, ",", "、"));
    ann.pass(1s);
    ann.type("TextField_balabla", "To arms");
    ann.tapThrough({"Button_send"});
    openTab(cy, "Button_personal");
    EXPECT_EQ(cy.text("Text_mailContent"), "To arms");
}

TEST(Mail, TheDeviceKeepsTheLastTwentyLettersAndNotices)
{
    Game game(NO_PRESET);
    for (int i = 1; i <= 21; ++i) {
        setWroteMail(game.session(), MAILPERSONAL, "Bo", concat(i), "");
        receive(game, MsgCode::ROLE_NOTICE, concat(R"({"id": 32, "txt": ["", "a|;)", i, R"("]})"));
    }
    for (const int other : {97, 98, 99, 10001})
        receive(game, MsgCode::ROLE_NOTICE, concat(R"({"id": )", other, '}'));
    const std::vector<MailData> sent = getWroteMail(game.session());
    ASSERT_EQ(sent.size(), 20u);
    EXPECT_EQ(sent.front().title, "2");
    EXPECT_EQ(sent.back().title, "21");
    const std::vector<EventNotice> notices = getNoticeInfo(game.session());
    ASSERT_EQ(notices.size(), 20u);
    EXPECT_EQ(notices.front().text, (std::vector<std::string>{"", "a|;21"}));

    game.comeBack(6h + 1min);
    EXPECT_TRUE(getNoticeInfo(game.session()).empty());
}

TEST(Mail, ANoticeKeepsTheMapOfItsPlaces)
{
    Game game(NO_PRESET);
    receive(game, MsgCode::ROLE_NOTICE, R"({"id": 32, "txt": []})");
    game.pass(1ms);
    receive(game, MsgCode::ROLE_NOTICE, R"({"id": 32, "txt": ["", "Bo"]})", Server::Cross);
    const std::vector<EventNotice> notices = getNoticeInfo(game.session());
    ASSERT_EQ(notices.size(), 2u);
    EXPECT_EQ(notices[0].map, MapKind::Cross);
    EXPECT_EQ(notices[0].id, EventNoticeId(32));
    EXPECT_EQ(notices[1].map, MapKind::Home);
}

TEST(Mail, GainsThatAreToldTogetherAreOneTip)
{
    Game game(NO_PRESET);
    for (const char* const items : {"[[9002,10]]", "[[9003,5],[9002,20]]", "[]"})
        receive(game, MsgCode::ROLE_NOTICE,
                concat(R"({"id": 13, "txt": ["", "1", "1:1", "3@)", items, R"("]})"));
    game.pass(1s);
    EXPECT_TRUE(game.says("Received Wood\u00A0x\u00A030, Stone\u00A0x\u00A05"));
    receive(game, MsgCode::ROLE_NOTICE, R"({"id": 102, "txt": ["", "1", "1:1", "3@[[9004,1]]"]})");
    game.pass(1s);
    EXPECT_TRUE(game.says("Received Gold\u00A0x\u00A01"));
}

TEST(Mail, EachServerHasItsOwnMailboxAndCounts)
{
    Game game(NO_PRESET);
    receive(game, MsgCode::ROLE_MAIL_NEW, R"({"list": [[1,2],[6,1],[3,4],[2,1],[7,2],[5,9]]})");
    receive(game, MsgCode::ROLE_MAIL_NEW, R"({"tp": 1, "list": [[8,1],[1,1000000],[1,9223372036854775807]]})",
            Server::Cross);
    receive(game, MsgCode::ROLE_MAIL_INFO, R"({"list": [{"uid": 1, "type": 2, "item": [[9008,1]]}]})");
    receive(game, MsgCode::ROLE_MAIL_INFO, R"({"list": [{"uid": 1, "type": 3}]})", Server::Cross);
    receive(game, MsgCode::SYSTEM_READALL, R"({"uisd": [1, 2]})", Server::Cross);

    using Counts = std::map<MailType, int>;
    const Mailbox& home = mailboxOf(game.session(), Server::Game);
    EXPECT_EQ(home.newMail, (Counts{{MAILPERSONAL, 3}, {MAILSYSTEM, 3}, {MAILFIGHT, 4}}));
    EXPECT_EQ(mailboxOf(game.session(), Server::Cross).newMail,
              (Counts{{MAILPERSONAL, 1'000'000}, {MAILFIGHT, 1}}));
    EXPECT_TRUE(home.getMailSystemHintRed());
    EXPECT_FALSE(home.has(MAILFIGHT));
}

TEST(Mail, TemplatesAreFilledByTheirRules)
{
    Game game(NO_PRESET);
    const FortRow& fort = *game.session().config.all<FortRow>().begin();
    const std::pair<std::string, std::string> cases[] = {
        {R"(11, "param": ["A|%s", "3", "4", "", "more"])",
         "A|%s has marked a place for you: (3,4). Tap here to go there."},
        {R"(11, "param": [])", " has marked a place for you: (,). Tap here to go there."},
        {R"(16, "param": ["901", "", ""])", "Yours was the blow that felled Caltrops. This is your prize."},
        {R"(16, "param": ["901"])", ""},
        {concat(R"(22, "param": [)", fort.id.number(), ']'),
         concat("Your alliance has taken ", fort.name, '(', fort.x, ',', fort.y, "). This is your share.")},
        {R"(25, "param": ["1"])", ""},
        {"9999", ""}};
    for (const auto& [content, text] : cases)
        EXPECT_EQ(mail::textOf(MailData(*Json::parse(R"({"type": 7, "content": {"id": )" + content + "}}"))),
                  text);
}

TEST(Mail, NoticesNameRowsItemsAndOnePlace)
{
    Game game(NO_PRESET);
    const LandRow& land = *std::ranges::find_if(game.session().config.all<LandRow>(), &LandRow::isTaken);
    const std::string row = concat("18@", land.id.number()), level = concat(land.landlv);
    const std::pair<EventNotice, std::string> cases[] = {
        {{EventNoticeId(12), {}, {row, "1", "163:14", "3@[[9001,2],[9002,5]]"}},
         "From " + land.name +
             " Lv. 1 at (163,14) your army has taken: Food\u00A0x\u00A02, Wood\u00A0x\u00A05"},
        {{EventNoticeId(12), {}, {concat("npc_point:", land.id.number()), "1", "163:14", "3@[[9001,2]]"}},
         "From " + land.name + " Lv. 1 at (163,14) your army has taken: Food\u00A0x\u00A02"},
        {{EventNoticeId(3), {}, {"", "", "163:14", concat(land.id.number())}},
         "You no longer hold " + land.name + " Lv. " + level + " at (163,14)."},
        {{EventNoticeId(37), {}, {row, "1", "<&1,2", "163:14"}},
         land.name + " Lv. 1 has fallen to [No alliance]<&1,\u20602 at (163,14)."}};
    for (const auto& [notice, line] : cases) {
        std::string text;
        std::vector<Tile> links;
        for (const MarkupRun& run : mail::lineOf(notice)) {
            text += run.text;
            if (run.link)
                links.push_back(run.place.value());
        }
        EXPECT_EQ(text, line);
        EXPECT_EQ(links, (std::vector<Tile>{{163, 14}}));
    }
}

TEST(Mail, NewsOfAFieldThatWasTakenNameItForEveryClient)
{
    Game game("town");
    const Tile field = realm::freeLandBeside(game.lord()).front();
    game.setUp(concat("march attack ", field.x - game.user().home.x, ' ', field.y - game.user().home.y,
                      "; skip 1h"));
    const std::vector<EventNotice> notices = getNoticeInfo(game.session());
    const auto spoils = std::ranges::find(notices, EventNoticeId(12), &EventNotice::id);
    ASSERT_NE(spoils, notices.end());
    const LandRow& land = *realm::cellAt(game.world(), {field}).land;
    EXPECT_EQ(spoils->text.front(), concat("18@", land.id.number()));
    EXPECT_TRUE(plainText(mail::lineOf(*spoils)).starts_with("From " + land.name + " Lv."));
}

TEST(Mail, ThePlaceInAMailLeadsOntoTheMap)
{
    Game game("town");
    game.setUp("notice 32 Cy; mail 11 - Bo 640 410");
    game.openOption(BUILDING_TYPE_TOWER, "log");
    game.pass(1s);
    EXPECT_TRUE(game.says("Your city was attacked"));
    game.tapThrough({"Button_cancel"});
    openTab(game, "Button_system");
    game.tapThrough({"Text_mailContent", "btn_ok"});
    game.waitUntil([] { return pWorldMap() && pWorldMap()->opened(); });
    EXPECT_EQ(pWorldMap()->centre(), (Tile{640, 410}));
}

TEST(Sharing, EveryKindComesBackAsItWentAndDamageHasNoWords)
{
    Game game(NO_PRESET);
    const std::pair<Share, std::string_view> cases[] = {
        {SharedActivity{7, 4}, "Join in! [Harvest feast]"},
        {SharedActivity{9999, 4}, "Join in! "},
        {SharedEvent{{5, 6}, 70, FOOD_GET, MapEventId(101)}, "[70], come to (5,6)"},
        {SharedReport{"<&Ann", "npc_fort:1", MailId(3)}, "[<&Ann vs npc_fort:1]"},
        {SharedRank{PlayerId(2), "%s", SharedRank::PLUNDER}, "[No alliance] %s in the plunder ranking"},
        {SharedLand{{640, 410}}, " (640,410)"},
        {SharedLand{{5, 9999}}, "land: "},
        {SharedCity{{5, 6}, "Ann", "OAK", FlagId(2)}, "city: [OAK]Ann, come to (5,6)"}};
    for (const auto& [share, ending] : cases) {
        const Share back = parseShare(written(share).text()).value();
        EXPECT_EQ(written(back).text(), written(share).text());
        EXPECT_TRUE(plainShareText(back).ends_with(ending)) << plainShareText(back);
    }
    for (const char* damaged :
         {"", "[1]", "\"x\"", R"({"shareId": 1107})", R"({"shareId": 1105, "position": 3})"})
        EXPECT_FALSE(parseShare(damaged)) << damaged;
}

TEST(Sharing, TheMenuOfATileSharesWhatStandsThere)
{
    Game game("town");
    game.setUp("event 101 5");
    game.session().device.settings.set(keys::FirstClickEvent, true); // or they would be explained first
    goToWorldMap({});
    game.waitUntil([] { return pWorldMap() && pWorldMap()->opened(); });
    const Tile home{game.user().home.x, game.user().home.y};
    const std::pair<Tile, std::string> cases[] = {
        {home, "[No alliance]" + game.user().lord.name},
        {{home.x + 5, home.y - 1}, game.session().config[MapEventId(101)].name + '['}};
    for (const auto& [tile, words] : cases) {
        pWorldMap()->doClickEvent(tile);
        game.tapThrough({"Button_shareEvents", "Button_shareToMail"});
        EXPECT_NE(game.text("Text_shared").find(words), std::string::npos) << game.text("Text_shared");
        game.tapThrough({"close", "Layer_shareSelect/Button_close"});
    }
}

TEST(Sharing, WhatIsForAlliesStaysAmongThem)
{
    Game game("ally");
    openShareSelect(SharedLand{{640, 410}});
    game.tapThrough({"Button_shareToAllianceChat", "btn_ok"});
    game.pass(1s);
    const auto isIn = [&game](std::string_view channel) {
        return game.lord().db().has("SELECT 1 FROM chat_line WHERE channel = ? AND line LIKE '%640%410%'",
                                    channel);
    };
    EXPECT_TRUE(isIn("alliance"));
    EXPECT_FALSE(isIn("world"));
}

TEST(Sharing, RanksAskForALevelAndThePhoneTellsHowItWent)
{
    Game game(NO_PRESET);
    shareJump(SharedRank{PlayerId(1), "Bo"});
    game.pass(1s);
    EXPECT_TRUE(game.says("Raise your Town Centre"));

    requestShareAction("Play with me"); // a desktop has no share sheet
    game.pass(1s);
    EXPECT_TRUE(game.says("Sharing failed"));
    game.session().device.bridge.results.raise(ShareResult{true});
    game.pass(1s);
    EXPECT_EQ(realm::tally(game.lord(), "socialShare"), 1);
}

TEST(Sharing, ATileGoesByMailAndTheNextShareMustWait)
{
    Game ann("town");
    Game bo(ann, "town");
    const auto share = [&ann] {
        ann.session();
        openShareSelect(SharedLand{{640, 410}});
        ann.tapThrough({"Button_shareToMail"});
    };
    share();
    ann.tapThrough({"Button_send"}); // to nobody
    EXPECT_TRUE(getWroteMail(ann.session()).empty());
    ann.type("TextField_name", bo.user().lord.name);
    ann.relay().hold(MsgCode::SEND_SHARE_INFO);
    ann.tapThrough({"Button_send"});
    ann.driver().key("Escape");
    ann.relay().pass(MsgCode::SEND_SHARE_INFO);
    ann.pass(1s);
    EXPECT_EQ(getWroteMail(ann.session()).size(), 1u) << "its window stays for the answer";
    EXPECT_TRUE(ann.says("Shared"));
    share();
    EXPECT_FALSE(ann.shows("Button_send"));
    ann.pass(10s);
    ann.tapThrough({"Button_shareToMail"});
    EXPECT_TRUE(ann.shows("Button_send"));

    openTab(bo, "Button_personal");
    EXPECT_EQ(bo.text("In_Title_label"), ann.user().lord.name + " shares something with you");
    bo.tapThrough({"Text_mailContent", "btn_ok"});
    bo.waitUntil([] { return pWorldMap() && pWorldMap()->opened(); });
    EXPECT_EQ(pWorldMap()->centre(), (Tile{640, 410}));
}

} // namespace
