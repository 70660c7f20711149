#include "data/config/items.hpp"
#include "data/config/mail.hpp"
#include "data/config/map.hpp"
#include "game/notice_text.hpp"
#include "game/row_names.hpp"
#include "net/codes.hpp"
#include "tests/kit/kit_test.hpp"

namespace {

class Broadcasts : public KitTest
{
protected:
    void useRows(const TableKind& table, const std::string& rows)
    {
        addFile(concat("config/", table.name(), ".json"), rows);
        ASSERT_TRUE(session().config.load(table, resources(), "en"));
    }
    void tell(int id, const std::vector<std::string>& values)
    {
        say(MsgCode::ROLE_NOTICE, JsonWriter().member("id", id).member("txt", values));
    }
};

TEST_F(Broadcasts, EachIdFillsItsSlotsByItsOwnRule)
{
    const NamesRows sides(CfgType::GODGENERAL_FIGHT,
                          [](std::int64_t id, std::string_view side) { return RowName(concat(side, id)); });
    const FortRow& fort = *session().config.all<FortRow>().begin();
    const BossRow& boss = *session().config.all<BossRow>().begin();
    const std::string food = session().config[ItemId(9001)].name;
    const struct
    {
        int id;
        std::vector<std::string> values;
        std::string text;
    } cases[] = {{501, {"x", "y", concat(fort.id.number())}, "1x2y3" + fort.name + "4"},
                 {503, {"x", "y"}, "1x234"},
                 {510, {"<img0000,0>a&", "77777", "%s|"}, "1<img0000,0>a&2777773%s|4"},
                 {519, {"x", "y", "z"}, "1No alliance2x3y4z"},
                 {519, {"w", "x", "y", "z"}, "1w2x3y4z"},
                 {520, {"a", "b", "c", "d", "e", "f"}, "1a2b3c4d"},
                 {600, {"", "", "9001"}, "1No alliance23" + food + "4"},
                 {602, {"x"}, "1234"},
                 {806, {"B", "", "12"}, "1B122A123124"},
                 {806, {"C", "", "12"}, "123124"},
                 {2005, {concat(boss.id.number()), "x"}, "1x2" + boss.name + "34"}};
    addFile("config/sysNotice/god_generals.json", "[]"); // has a row 806 of its own
    for (const auto& [id, values, text] : cases) {
        useRows(SysNoticeRow::TABLE, concat(R"([{"pri": 1, "data": "1|2|3|4", "id": )", id, "}]"));
        EXPECT_EQ(plainText(getNoticeWithCfg(NoticeId(id), values)), text) << id;
    }
    const ExpectedLog missing("id = 777 is nil");
    EXPECT_TRUE(getNoticeWithCfg(NoticeId(777), {}).empty());
}

TEST_F(Broadcasts, OnlyThoseForEverybodyBecomeBanners)
{
    connect();
    for (const int id : {98, 99, 499, 534, 10001})
        tell(id, {"x"});
    EXPECT_FALSE(find("Rich_text"));
    tell(10000, {"#38 Feast#n#38 day"});
    tell(502, {"Ann", "Oak"});
    EXPECT_EQ(text("Rich_text"), "Feast day");
    pass(20s);
    EXPECT_TRUE(text("Rich_text").starts_with("Ann")) << text("Rich_text");
}

TEST_F(Broadcasts, TheThronesChronicleEndsALineWhereAValueIsMissing)
{
    const std::vector<ThroneRecord> records =
        ThroneInit(Json::parse(R"(["1506,60,3,", "1506,61,44", "9,62,x", ""])").value());
    ASSERT_EQ(records.size(), 2u);
    EXPECT_EQ(plainText(records[0].str), "The strategy Fire pots of No alliance has struck the throne.");
    EXPECT_EQ(plainText(records[1].str), "The strategy 44 of ");
    EXPECT_EQ(records[1].time, 61s);
}

} // namespace
