#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"

#include "data/config/currencies.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/neighbours.hpp"
#include "realm_fixture.hpp"

namespace {

namespace alliance = realm::alliance;
using enum MsgCode;

JsonWriter uid(std::int64_t id)
{
    return JsonWriter().member("uid", id);
}
JsonWriter founding(std::string_view name, std::string_view notice = "", int flag = 2)
{
    return JsonWriter().member("name", name).member("notice", notice).member("familyFlag", flag);
}
JsonWriter text(int type, std::string_view content)
{
    return JsonWriter().member("type", type).member("content", content);
}
JsonWriter limits(int level, std::int64_t power, int pack = 0)
{
    return JsonWriter().member("minLevel", level).member("minPower", power).member("needBuyPackage", pack);
}

class RealmAlliance : public RealmFixture
{
protected:
    void SetUp() override
    {
        RealmFixture::SetUp();
        leader = newLord("diamonds 1000; alliance Oaks");
        oaks = alliance::idOf(inRealm(leader));
    }
    TestPlayer member(int degree) { return newLord(concat("alliance Oaks; alliance-rank ", degree)); }
    Degree degreeOf(const TestPlayer& client) { return alliance::degreeOf(inRealm(client)); }
    std::int64_t diamondsOf(const TestPlayer& client) { return realm::owned(inRealm(client), DIAMOND_GET); }

    TestPlayer leader;
    std::int64_t oaks = 0;
};

TEST_F(RealmAlliance, FoundingCostsItsPriceAndNeedsANameOfItsOwn)
{
    TestPlayer ann = newLord();
    EXPECT_NE(ann.refusal(FAMILY_CREATE, founding("Oak Hill")), "");
    setUp(ann, "stock 600");
    const std::pair<JsonWriter, std::string> refused[] = {
        {founding("oaks "), "FAMILY_EXITS"},
        {founding(" ab "), "FAMILY_NAME_NOT_MATCH"},
        {founding("thirteen long"), "FAMILY_NAME_NOT_MATCH"},
        {founding("[Oak]"), "FAMILY_NAME_NOT_MATCH"},
        {founding("Oak Hill", std::string(161, 'a')), "FAMILY_NOTICE_NOT_MATCH"},
        {founding("Oak Hill", "", 999), "FAMILY_NO_SUCH_FLAG"}};
    for (const auto& [content, refusal] : refused)
        EXPECT_EQ(ann.refusal(FAMILY_CREATE, content), refusal) << content.text();

    EXPECT_EQ(ann.ask(FAMILY_CREATE, founding("Oak Hill"))["shorName"].toText(), "OA2"); // OAK is taken
    EXPECT_EQ(ann.last(FAMILY_MEMBER)["degree"].toInt(), 1);
    EXPECT_EQ(realm::stockOf(inRealm(ann)).gold, 100);
    EXPECT_EQ(ann.refusal(FAMILY_CREATE, founding("Elms")), "HAVE_FAMILY");
    EXPECT_EQ(ann.refusal(FAMILY_NOTICE_EDIT, text(3, std::string(500, 'a'))), "") << "a notice may be long";
}

TEST_F(RealmAlliance, RanksAreGivenAndTakenOnlyFromAbove)
{
    // Hand over, make deputy, make officer, make member, expel; "+" is granted.
    const std::tuple<int, int, std::string_view> rights[] = {
        {1, 2, "+-+++"}, {1, 3, "++-++"}, {1, 4, "+++-+"}, {2, 1, "-----"}, {2, 2, "-----"},
        {2, 3, "---++"}, {2, 4, "--+-+"}, {3, 4, "-----"}, {4, 4, "-----"}};
    for (const auto& [own, other, granted] : rights) {
        const TestPlayer asker = own == 1 ? leader : member(own);
        const TestPlayer target = other == 1 ? leader : member(other);
        std::string got;
        for (int to = 1; to <= 5; ++to)
            attempt([&, id = asker.id(), whom = target.id()] {
                const auto refusal = to == 5
                                         ? world->act(id, FAMILY_KICK, uid(whom))
                                         : world->act(id, FAMILY_SET_DEGREE, uid(whom).member("degree", to));
                got += refusal ? '-' : '+';
                throw realm::Refusal{"SYSTEM_BUSY"}; // takes it back
            });
        EXPECT_EQ(got, granted) << own << " on " << other;
    }
    EXPECT_EQ(leader.refusal(FAMILY_KICK, uid(leader.id())), "FAMILY_NOT_DEGREE");
    newLord("alliance Elms"); // its leader
    EXPECT_EQ(leader.refusal(FAMILY_KICK, uid(newLord("alliance Elms").id())), "NOT_IN_FAMILY");
}

TEST_F(RealmAlliance, AlliesLearnALordsNewNameAtOnce)
{
    const TestPlayer ann = member(4);
    leader.ask(LORD_RENAME, JsonWriter().member("name", "Wilhelmina"));
    EXPECT_EQ(ann.last(FAMILY_INIT)["ownerName"].toText(), "Wilhelmina");
    EXPECT_EQ(ann.last(MSG_FAMILY_INIT_MEMBER_LIST)["list"].at(0)["name"].toText(), "Wilhelmina");
}

TEST_F(RealmAlliance, ARequestBeyondOnesRankIsRefused)
{
    const std::int64_t guest = newLord().id();
    const std::tuple<MsgCode, JsonWriter, int> lowest[] = {
        {FAMILY_NOTICE_EDIT, text(1, "Elms"), 1},
        {FAMILY_NOTICE_EDIT, text(2, "ELM"), 1},
        {FAMILY_NOTICE_EDIT, text(3, "Hello"), 4},
        {FAMILY_CHANGE_FLAG, JsonWriter().member("familyFlag", 3), 1},
        {FAMILY_INVITE_ALL, {}, 1},
        {FAMILY_SET_CANCELL, {}, 1},
        {FAMILY_INVITE_LIST, {}, 2},
        {FAMILY_RECRUIT_OPEN, JsonWriter().member("recruit", 2), 2},
        {FAMILY_SET_RESTRI, limits(3, 0), 2},
        {FAMILY_REQUEST_INIT, {}, 3},
        {FAMILY_REQUEST, uid(guest), 3},
        {ALLIANCE_LOG, {}, 4}};
    TestPlayer byRank[] = {leader, member(2), member(3), member(4), newLord()};
    for (const auto& [code, content, rank] : lowest) {
        EXPECT_NE(byRank[rank].refusal(code, content), "") << int(code);
        EXPECT_EQ(byRank[rank - 1].refusal(code, content), "") << int(code);
    }
}

TEST_F(RealmAlliance, OfTwoWhoAnswerOneApplicationTheSecondIsToldSo)
{
    TestPlayer deputy = member(2), ann = newLord();
    ann.ask(FAMILY_APPLY, uid(oaks));
    EXPECT_EQ(deputy.last(FAMILY_INVITE_LIST)["list"].size(), 1u);

    leader.ask(FAMILY_APPLY_INVITE, uid(ann.id()).member("RefuseAggree", 1));
    EXPECT_EQ(deputy.last(FAMILY_APPLY_INVITE)["uid"].toInt(), ann.id());
    EXPECT_EQ(deputy.refusal(FAMILY_APPLY_INVITE, uid(ann.id()).member("RefuseAggree", 2)),
              "FAMILY_APPLICATION_GONE");
    EXPECT_EQ(ann.last(FAMILY_INIT)["memberNumber"].toInt(), 3);
}

TEST_F(RealmAlliance, ConditionsHoldForApplicantsButNotForTheInvited)
{
    TestPlayer ann = newLord();
    leader.ask(FAMILY_SET_RESTRI, limits(5, 0));
    EXPECT_EQ(ann.refusal(FAMILY_APPLY, uid(oaks)), "FAMILY_APPLY_LEVEL_SATISFY");
    leader.ask(FAMILY_SET_RESTRI, limits(0, 1'000'000));
    EXPECT_EQ(ann.refusal(FAMILY_APPLY, uid(oaks)), "FAMILY_APPLY_POWER_SATISFY");
    EXPECT_EQ(leader.refusal(FAMILY_SET_RESTRI, limits(0, 0, 1)), "SET_JOINPAK_LEVEL_NOT_ENOUGH");
    leader.ask(FAMILY_RECRUIT_OPEN, JsonWriter().member("recruit", 2));
    EXPECT_EQ(ann.ask(FAMILY_LIST)["list"].size(), 0u);
    EXPECT_EQ(ann.refusal(FAMILY_APPLY, uid(oaks)), "FAMILY_NOT_RECRUITING");
    EXPECT_EQ(ann.refusal(FAMILY_AGREE, uid(oaks).member("agree", true)), "FAMILY_NOT_INVITED");

    leader.ask(FAMILY_INVITE_NAME, JsonWriter().member("name", realm::nameOf(inRealm(ann))));
    const std::int64_t diamonds = diamondsOf(leader);
    EXPECT_EQ(leader.refusal(FAMILY_INVITE_ALL), "FAMILY_NOBODY_TO_INVITE");
    EXPECT_EQ(diamondsOf(leader), diamonds);
    EXPECT_EQ(ann.refusal(FAMILY_AGREE, uid(oaks).member("agree", true)), "");
    EXPECT_EQ(degreeOf(ann), DEGREE_MEMBER);
}

TEST_F(RealmAlliance, ThePackIsAskedOfNewApplicantsOnly)
{
    TestPlayer early = newLord(), late = newLord(), guest = newLord();
    setUp(leader, "alliance-level 5");
    early.ask(FAMILY_APPLY, uid(oaks));
    leader.ask(FAMILY_SET_RESTRI, limits(0, 0, 1));
    EXPECT_EQ(late.refusal(FAMILY_APPLY, uid(oaks)), "FAMILY_APPLY_NEED_BUY_PAK");
    EXPECT_EQ(leader.refusal(FAMILY_APPLY_INVITE, uid(early.id()).member("RefuseAggree", 1)), "")
        << "who admits a lord isn't offered that lord's pack";
    leader.ask(FAMILY_REQUEST, uid(guest.id()));
    EXPECT_EQ(guest.refusal(FAMILY_AGREE, uid(oaks).member("agree", true)), "");
}

TEST_F(RealmAlliance, AFullAllianceAdmitsNobodyUntilItsLevelRises)
{
    TestPlayer ann = newLord();
    ann.ask(FAMILY_APPLY, uid(oaks));
    for (int count = 1; count < config().all<AllianceLevelRow>().find(1)->maxMember; ++count)
        newLord("alliance Oaks");
    const JsonWriter accepted = uid(ann.id()).member("RefuseAggree", 1);
    EXPECT_EQ(leader.refusal(FAMILY_APPLY_INVITE, accepted), "FAMILY_MAX_PLAYER");
    setUp(leader, "alliance-level 2");
    EXPECT_EQ(leader.refusal(FAMILY_APPLY_INVITE, accepted), "");
    setUp(leader, "alliance-level 15");
    const Json record = leader.last(FAMILY_INIT);
    EXPECT_EQ(record["exp"].toInt(), record["levelExp"].toInt()) << "no further level waits for it";
}

TEST_F(RealmAlliance, AHandOverEndsWithItsTimeItsCancellingOrItsHeir)
{
    TestPlayer ann = member(4), bob = member(4);
    leader.ask(FAMILY_SET_DEGREE, uid(bob.id()).member("degree", 1));
    EXPECT_NE(leader.refusal(FAMILY_SET_DEGREE, uid(ann.id()).member("degree", 1)), "");
    bob.ask(FAMILY_MEMBER_ESC);
    EXPECT_FALSE(ann.last(MSG_FAMILY_INIT_MEMBER_LIST).has("abdicate"));

    leader.ask(FAMILY_SET_DEGREE, uid(ann.id()).member("degree", 1));
    leader.ask(FAMILY_SET_CANCELL);
    pass(24h);
    EXPECT_EQ(degreeOf(leader), DEGREE_LEADER);

    leader.ask(FAMILY_SET_DEGREE, uid(ann.id()).member("degree", 1));
    pass(Millis(ann.last(MSG_FAMILY_INIT_MEMBER_LIST)["abdicate"].toInt()));
    EXPECT_EQ(ann.last(FAMILY_MEMBER)["degree"].toInt(), 1);
    EXPECT_EQ(degreeOf(leader), DEGREE_DEPUTY);
    EXPECT_EQ(leader.last(FAMILY_INIT)["ownerName"].toText(), realm::nameOf(inRealm(ann)));
}

TEST_F(RealmAlliance, WhoLeavesWaitsAndOnlyALoneLeaderDissolves)
{
    TestPlayer ann = member(4);
    EXPECT_EQ(leader.refusal(FAMILY_MEMBER_ESC), "FAMILY_HAND_OVER_FIRST");
    ann.ask(FAMILY_MEMBER_ESC);
    EXPECT_EQ(ann.last(FAMILY_UPDATA_INFO)["familyUid"].toInt(-1), 0);
    EXPECT_EQ(ann.refusal(FAMILY_APPLY, uid(oaks)), "FAMILY_JOIN_TOO_SOON");

    leader.ask(FAMILY_MEMBER_ESC);
    leader.ask(FAMILY_MEMBER_ESC);
    EXPECT_EQ(leader.last(FAMILY_MEMBER_DISMISS)["time"].toInt(), -1);
    pass(1s * ann.ask(ALLIANCE_CD)["time"].toInt());
    EXPECT_EQ(ann.refusal(FAMILY_APPLY, uid(oaks)), "");

    leader.ask(FAMILY_REQUEST, uid(ann.id()));
    leader.ask(FAMILY_MEMBER_ESC);
    EXPECT_EQ(ann.refusal(FAMILY_AGREE, uid(oaks).member("agree", true)),
              "CAN_NOT_JOIN_FAMILY_BY_DISSOLUTION");
    pass(Millis(leader.last(FAMILY_MEMBER_DISMISS)["time"].toInt()));
    EXPECT_TRUE(alliance::all(*world).empty());
    EXPECT_EQ(ann.last(FAMILY_REQUEST_LIST)["list"].size(), 0u);
}

TEST_F(RealmAlliance, TheFirstOtherFlagIsFreeAndNamesCostWhatTheTableSays)
{
    const std::int64_t diamonds = diamondsOf(leader);
    leader.ask(FAMILY_CHANGE_FLAG, JsonWriter().member("familyFlag", 3));
    leader.ask(FAMILY_NOTICE_EDIT, text(1, "a"));
    EXPECT_EQ(leader.last(FAMILY_NOT_INFOR_HINT)["alertId"].toInt(), 450);
    EXPECT_EQ(diamondsOf(leader), diamonds);
    leader.ask(FAMILY_CHANGE_FLAG, JsonWriter().member("familyFlag", 4));
    leader.ask(FAMILY_NOTICE_EDIT, text(2, "ELM"));
    EXPECT_EQ(diamondsOf(leader), diamonds - 200 - 100);
}

TEST_F(RealmAlliance, TheMapShowsAlliesAsSoonAsTheyJoinOrAreExpelled)
{
    const TestPlayer ann = newLord();
    const Tile home = realm::homeOf(inRealm(ann));
    const auto seen = [&] {
        for (const Json lord : leader.last(WORLD_MAP_VIEW)["list"])
            if (lord["uid"].toInt() == ann.id())
                return concat(lord["shorName"].toText(), ' ', lord["list"].at(0)["state"].toInt());
        return std::string();
    };
    leader.ask(WORLD_MAP_VIEW, JsonWriter().member("x", home.x).member("y", home.y).member("opt", 0));
    setUp(ann, "alliance Oaks");
    EXPECT_EQ(seen(), concat("OAK ", int(OCC_STATE_ALLIED)));
    setUp(ann, "alliance-expelled");
    EXPECT_EQ(seen(), concat(' ', int(OCC_STATE_HOSTILE)));
}

TEST_F(RealmAlliance, MembersSeeSinceWhenAnotherIsAway)
{
    TestPlayer ann = member(4);
    const auto away = [&] {
        return leader.ask(MSG_FAMILY_INIT_MEMBER_LIST)["list"].at(1)["lastlogout"].toInt();
    };
    pass(1h);
    EXPECT_EQ(away(), 0);
    ann.disconnect();
    const Millis left = world->now();
    pass(1h);
    EXPECT_EQ(away(), left.count());
}

using NeighbourAlliances = RealmFixture;

TEST_F(NeighbourAlliances, TheyInviteAdmitAndPromoteALonePlayer)
{
    TestPlayer ann = newLord("neighbours");
    const Json listed = ann.ask(FAMILY_LIST)["list"];
    ASSERT_EQ(listed.size(), 3u);
    pass(1min);
    const std::int64_t inviting = ann.last(FAMILY_REQUEST_LIST)["list"].at(0)["uid"].toInt();
    EXPECT_EQ(ann.refusal(FAMILY_APPLY, uid(inviting)), "");
    pass(1min);
    EXPECT_EQ(alliance::idOf(inRealm(ann)), inviting);
    setUp(ann, concat("give ", CONTRIBUTION.number(), " 60"));
    pass(1min);
    EXPECT_EQ(alliance::degreeOf(inRealm(ann)), DEGREE_OFFICER);
}

TEST_F(NeighbourAlliances, ThoseWithoutOneComeToAPlayers)
{
    TestPlayer ann = newLord("neighbours; stock 600");
    ann.ask(FAMILY_CREATE, founding("Elms"));
    pass(1min);
    EXPECT_GE(ann.ask(FAMILY_INVITE_LIST)["list"].size(), 3u);
    const std::size_t free = ann.ask(FAMILY_REQUEST_INIT)["list"].size();
    ann.ask(FAMILY_INVITE_ALL);
    pass(1min);
    EXPECT_EQ(ann.ask(FAMILY_INIT)["memberNumber"].toInt(), std::int64_t(1 + free));
    EXPECT_EQ(ann.ask(FAMILY_INVITE_LIST)["list"].size(), 0u);
}

} // namespace
