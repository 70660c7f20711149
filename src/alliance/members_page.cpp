// The members by their ranks, and what the two highest do with the others.
#include "alliance/member_pages.hpp"
#include "data/texts.hpp"
#include "game/coordinates.hpp"
#include "game/lord_card.hpp"
#include "kit/countdown.hpp"
#include "kit/pieces.hpp"
#include "kit/time_text.hpp"
#include "net/msg/alliance.hpp"

namespace alliance {
namespace {

// News after which ranks or membership may differ. The page rebuilds its list on each of them, and
// the dialog for one member closes.
constexpr MsgCode MEMBER_NEWS[] = {MsgCode::MSG_FAMILY_INIT_MEMBER_LIST,
                                   MsgCode::MSG_FAMILY_UPDATA_MEMBER_LIST, MsgCode::FAMILY_BE_KICK};

struct Rank
{
    Degree degree;
    std::string_view button;
    std::string_view icon;
};
// The plain member must stay last, because rankOf() falls back to the last entry.
constexpr Rank RANKS[] = {{DEGREE_LEADER, "Button_a_make", "icon/heroes"},
                          {DEGREE_DEPUTY, "Button_a_Vice_Chief", "icon/star"},
                          {DEGREE_OFFICER, "Button_a_officer", "icon/medal"},
                          {DEGREE_MEMBER, "Button_a_member", "icon/lord"}};

// What is no rank counts as a member's.
const Rank& rankOf(const FamilyMemberData& member)
{
    // The search leaves out the last entry. When nothing matches, it returns the end of the
    // searched range, which is that very entry, so there is something to dereference in every
    // case.
    return *std::ranges::find(std::begin(RANKS), std::prev(std::end(RANKS)), member.degree, &Rank::degree);
}

// Among plain members, who plays comes first, and then who has left last.
std::pair<Degree, Millis> placeOf(const FamilyMemberData& member)
{
    const Degree degree = rankOf(member).degree;
    const bool isAway = degree == DEGREE_MEMBER && member.offlineTime != 0ms;
    // Pairs sort by rank first and then by this time, smallest first. Whoever plays gets the least
    // value there is. Among those away, one who left at 9000 gets -9000 and one who left at 4000
    // gets -4000, so the later one comes first. A negative time is raised to 0 and sorts last.
    // Members of higher rank all get the least value and so keep the order they came in.
    return {degree, isAway ? -std::max(member.offlineTime, 0ms) : Millis::min()};
}

class LairAppoint : public Screen
{
public:
    explicit LairAppoint(const FamilyMemberData& member) : Screen("lairdappoint", {.popIn = "bg_frame"})
    {
        const bool handsOver = ownAlliance().familyabdicatetime.has_value();
        setText("Text_name", member.name);
        for (const Rank& rank : RANKS) {
            // Which ranks can be given depends on the lord's own rank, the member's present one
            // and whether a handover is under way. This is worked out once, when the dialog opens.
            setActive(rank.button, mayAppoint(ownDegree(), member.degree, rank.degree, handsOver));
            // The reference to the rank stays valid, since it points into the constant table,
            // while the member's id is copied.
            onClick(rank.button,
                    [uid = member.uid, &rank] { session().send(msg::updateDegreeFamily(uid, rank.degree)); });
        }
        setActive("Button_a_dismiss", mayManage(ownDegree(), member.degree));
        onClick("Button_a_dismiss", [uid = member.uid] { session().send(msg::kickFamily(uid)); });
        // The dialog holds the member as he was when it opened, so any news of the members closes
        // it. The buttons only send their orders and do not close it themselves.
        for (const MsgCode news : MEMBER_NEWS)
            on(news, [this](const Content&) { close(); });
    }
};

} // namespace

MembersPage::MembersPage(Sorting& sorting)
    : Screen("Node_member_manage"),
      table_(*this, "m_m_Node_tab", sorting,
             {byLevel("m_m_level"),
              byPower("m_m_fight"),
              {"m_m_contribution", SORT_CONTRIBUTION,
               [](const FamilyMemberData& lord) { return lord.contribution; }}},
             [this](const Form& row, const FamilyMemberData& member) { showMember(row, member); })
{
    onClick("Button_mine", [this] { showOwnRow(); });
    for (const MsgCode news : MEMBER_NEWS)
        on(news, [this](const Content&) { rebuild(); });
    // Redraws the rows as they stand. The list is neither read anew nor sorted, so rows do not
    // move.
    on(MsgCode::FAMILY_MEMBER, [this](const Content&) { the<TableView>("m_m_Node_tab").refresh(); });
    rebuild();
}

void MembersPage::rebuild()
{
    std::vector<FamilyMemberData> members = recordsOf(ownAlliance().familyMemberList);
    // This gives the order by rank before the table takes the list over. Members that placeOf()
    // finds equal stay as they were.
    std::ranges::stable_sort(members, {}, placeOf);
    table_.show(std::move(members));
    // Dropped first, so that no wait is left over from a handover that has since been cancelled.
    handOverEnds_ = {};
    if (const std::optional<EndTime>& end = ownAlliance().familyabdicatetime)
        handOverEnds_ = after(end->left(session().device.clock) + 1s, [] {
            session().send(msg::getFamilyInfor());
            session().send(msg::getListMember());
        });
}

void MembersPage::showMember(const Form& row, const FamilyMemberData& member)
{
    const bool isOwn = member.uid == session().user.lord.uid;
    // The lord's own row counts as online whatever time the record gives, since he is plainly
    // playing.
    const bool plays = isOwn || member.offlineTime == 0ms;
    row.setShown("Image_mine", isOwn);
    showFace(row, member.face);
    // The icon comes from rankOf(), so an unknown degree is treated as a plain member and shows
    // none. The text of the rank uses the degree as it came.
    row.setShown("Image_rank", rankOf(member).degree != DEGREE_MEMBER);
    row.setPicture("Image_rank", rankOf(member).icon);
    row.setText("m_m_cell_name", member.name);
    row.setText("m_m_cell_postion", alliancedegree(member.degree));
    row.setText("m_m_cell_level", member.level);
    row.setText("m_m_cell_fight", member.power);
    row.setText("m_m_cell_contribution", member.contribution);
    row.setText("m_m_cell_time",
                plays ? tr("TCN1_ONLINE") : timeAgo(session().serverClock.now() - member.offlineTime));
    row.the<Text>("m_m_cell_time").setColourName(plays ? "good" : "soft");
    showCoordinates(row.the("Button_Point"), {{member.x, member.y}, MapKind::Home});
    row.setActive("m_m_cell_appoint_button", mayManage(ownDegree(), member.degree));
    // The member is copied into the handler, so the dialog does not depend on the list still
    // holding him.
    row.onClick("m_m_cell_appoint_button", [this, member] { openChild<LairAppoint>(member); });
    // Must stay after the button for appointing has been set up, because on the leader's row it
    // may hide that button again.
    showHandOver(row, member);
}

// Only the leader's row during a handover shows the time left. If the lord also has the right to
// hand over, the button to cancel takes the place of the one to appoint; everyone else sees the
// time alone.
void MembersPage::showHandOver(const Form& row, const FamilyMemberData& member)
{
    const std::optional<EndTime>& end = ownAlliance().familyabdicatetime;
    const bool handsOver = end && member.degree == DEGREE_LEADER;
    const bool cancels = handsOver && hasRight(AllianceRight::HandOver);
    // All three are set before the early return, so that each row gets a definite state and not
    // only the leader's.
    row.setShown("m_m_cell_hand_lord", handsOver);
    row.setShown("m_m_cell_appoint_button", !cancels);
    row.setShown("m_m_cell_cancel_button", cancels);
    if (!handsOver)
        return;
    ::countDown(row.the<Text>("m_m_cell_hand_lord"),
                {.end = *end, .format = labelledTime(tr("TID_POSITION_CHANGE"))});
    row.onClick("m_m_cell_cancel_button", [this] {
        confirm(tr("TCN1_LETYOUKINGNO"), [] { session().send(msg::cancelDegreeFamily()); });
    });
}

// Searches the rows in the table's own order, because the position found is what it scrolls to. If
// the lord is not among them, it goes to the top.
void MembersPage::showOwnRow()
{
    const auto& members = table_.rows();
    const auto own = std::ranges::find(members, session().user.lord.uid, &FamilyMemberData::uid);
    table_.scrollTo(own == members.end() ? 0 : int(own - members.begin()));
}

} // namespace alliance
