#include "net/codes.hpp"
#include "tests/mail/samples.hpp"
#include "world/world_view.hpp"

namespace {

TEST(Play, TwoLordsChatWriteShareABattleAndFindThemselvesInTheRanks)
{
    Game ann("town");
    Game bo(ann, "town");
    ann.setUp("alliance Oak; event 501 5; soldiers 101 200; march explore 5 -1 200; skip 1h");
    bo.setUp("alliance Elm");

    ann.tapThrough({"mailBtn/Button_open", "mailFightcell"});
    const std::string figures = ann.text("m_f_Panel_type");
    ann.tapThrough({"Button_m_f_Share", "Button_shareToWorldChat", "btn_ok", "mailFightInfor/Button_cancel",
                    "mailview/Button_cancel", "Panel_chatBoard"});
    ann.type("Input_line", "Meet me at 120,340");
    ann.tapThrough({"Button_send", "close"});

    bo.tapThrough({"Panel_chatBoard", "Button_item#0", "btn_ok"});
    EXPECT_EQ(bo.text("m_f_Panel_type"), figures);
    ASSERT_FALSE(
        ann.world().act(ann.lord().id(), MsgCode::LORD_RENAME, JsonWriter().member("name", "Maren")));
    bo.tapThrough({"mailFightInfor/Button_cancel", "Button_item#1", "Button_info"});
    EXPECT_EQ(bo.text("Panel_Info/Text_name"), "Maren") << "not as the line has it";
    bo.tapThrough({"Button_mail"});
    bo.type("TextField_balabla", "Well fought");
    bo.tapThrough({"sendMailCell/Button_send"});
    openTab(ann, "Button_personal");
    EXPECT_TRUE(ann.says("Well fought"));

    bo.tapThrough({"Button_item#1", "Button_jump", "btn_ok"});
    bo.waitUntil([] { return pWorldMap() && pWorldMap()->opened(); });
    EXPECT_EQ(pWorldMap()->centre(), (Tile{120, 340}));

    const std::string name = bo.user().lord.name;
    const std::array<std::string, 3> ranks[] = {{"Button_personal_create", "personal_bg", name},
                                                {"Button_alliance_list", "alliance_bg", "Elm"},
                                                {"Button_PVP_Score", "score_bg", name}};
    bo.tapThrough({"rank_Btn/Button_open"});
    for (const auto& [tab, panel, own] : ranks) {
        bo.tapThrough({tab});
        EXPECT_NE(bo.text(panel + "/rank_onself_Btn").find(own), std::string::npos) << tab;
    }
}

} // namespace
