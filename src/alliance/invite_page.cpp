// The lords without an alliance, and three ways to invite: from the list, by name, and all at once.
#include "alliance/member_pages.hpp"
#include "data/texts.hpp"
#include "game/coordinates.hpp"
#include "game/lord_card.hpp"
#include "kit/tips.hpp"
#include "kit/typing.hpp"
#include "net/msg/alliance.hpp"

namespace alliance {
namespace {

// The inviteStatus of a lord who has been invited already. His row shows the mark in place of the
// button; any other value shows the button.
constexpr int INVITED = 1;

class AllianceInvite : public Screen
{
public:
    AllianceInvite() : Screen("allianceinvite", {.popIn = "bg_frame"})
    {
        setText("Text_detail", INVITE_ALL_PRICE);
        onClick("Button_add_alliance", [this] {
            // The diamonds are compared when the button is pressed, not when the screen opens.
            // With too few, the tip appears and the return skips the close, so the screen stays.
            if (session().user.wealth.diamond < INVITE_ALL_PRICE)
                return showTips(tr("DIAMOND_SHORTAGE"));
            session().send(msg::inviteAllFamily());
            close();
        });
    }
};

} // namespace

InvitePage::InvitePage(Sorting& sorting)
    : Screen("Node_apply"),
      table_(*this, "m_a_Node_tab", sorting, {byLevel("m_a_level"), byPower("m_a_fight")},
             [this](const Form& row, const FamilyMemberData& candidate) { showCandidate(row, candidate); })
{
    onClick("Button_search", [this] { inviteByName(); });
    sendOnReturn(*this, {"Panel_inputName"}, "Button_search");
    onClick("Button_all_invite", [this] { openChild<AllianceInvite>(); });
    onClick("Button_refresh", [this] {
        // The held candidates are dropped before the request, so that lords missing from the new
        // answer do not linger from the old one.
        ownAlliance().familyRequestMemberInit.clear();
        send(msg::requestMemberFamily());
    });
    // The list of members counts as news here too, because rebuild() leaves out whoever has become
    // a member.
    for (const MsgCode news :
         {MsgCode::FAMILY_REQUEST_INIT, MsgCode::FAMILY_REQUEST, MsgCode::MSG_FAMILY_INIT_MEMBER_LIST})
        on(news, [this](const Content&) { rebuild(); });
    keepFresh([this] { setShown("Button_all_invite", hasRight(AllianceRight::InviteAll)); });
    rebuild();
}

// Works on a copy of the session's candidates: what is filtered out or reordered here stays as it
// was in the session.
void InvitePage::rebuild()
{
    const AlliancePart& own = ownAlliance();
    std::vector<FamilyMemberData> candidates = recordsOf(own.familyRequestMemberInit);
    std::erase_if(candidates,
                  [&](const FamilyMemberData& lord) { return own.familyMemberList.contains(lord.uid); });
    // The powers are swapped between the two sides, so the status sorts upwards and the power
    // downwards. Lords with status and power (0, 500), (1, 2000) and (0, 900) come out as 900, 500
    // and then 2000, so the invited one is last however strong he is. Equal ones keep their order.
    std::ranges::stable_sort(candidates, [](const FamilyMemberData& a, const FamilyMemberData& b) {
        return std::tie(a.inviteStatus, b.power) < std::tie(b.inviteStatus, a.power);
    });
    // Must come before the list is moved into the table, since a moved-from list no longer tells
    // whether there were candidates.
    setShown("Panel_nobody", candidates.empty());
    table_.show(std::move(candidates));
}

void InvitePage::showCandidate(const Form& row, const FamilyMemberData& candidate)
{
    showFace(row, candidate.face);
    row.setText("m_m_cell_name", candidate.name);
    row.setText("m_m_cell_level", candidate.level);
    row.setText("m_m_cell_fight", candidate.power);
    showCoordinates(row.the("Button_Point"), {{candidate.x, candidate.y}, MapKind::Home});
    row.setShown("m_m_cell_apply", candidate.inviteStatus == INVITED);
    row.setShown("m_m_cell_appoint_button", candidate.inviteStatus != INVITED);
    row.onClick("m_m_cell_appoint_button", [this, uid = candidate.uid] { send(msg::requestFamily(uid)); });
}

// An empty name is turned away with a tip and nothing is sent. Otherwise the name is copied into
// the handler, because the field may have changed by the time the answer comes: if "Ann" was sent
// and the field now reads "Bob", "Bob" stays.
void InvitePage::inviteByName()
{
    const std::string& name = the<TextInput>("Panel_inputName").text();
    if (name.empty())
        return showTips(tr("ALLIANCE_INPUT_INVITE_NAME"));
    ask(msg::inviteNameFamily(name), [this, name](const Content&) {
        if (the<TextInput>("Panel_inputName").text() == name) // else he types the next one already
            setText("Panel_inputName", "");
    });
}

} // namespace alliance
