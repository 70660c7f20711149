// The management of the members: a tab for each page that the lord's rank allows.
#include "alliance/member_pages.hpp"
#include "game/open/alliance.hpp"
#include "net/msg/alliance.hpp"

namespace alliance {
namespace {

class LairdManageView : public AllianceScreen
{
public:
    LairdManageView() : AllianceScreen("lairdmanage")
    {
        // The first three tabs empty their list when chosen, ask for it, and make the page only on
        // the answer, so the page does not start from old entries. The captives' page is made at
        // once and its list asked for beside it. The last tab needs no list. Inviting and
        // applications are offered only to lords with the matching right.
        setTabs({{.button = "Button_member_manage",
                  .chosen = [] { ownAlliance().familyMemberList.clear(); },
                  .asks = msg::getListMember(),
                  .answered = [this](const Content&) { showPage<MembersPage>("Panel_page", sorting_); }},
                 {.button = "Button_invite_application",
                  .chosen = [] { ownAlliance().familyRequestMemberInit.clear(); },
                  .asks = msg::requestMemberFamily(),
                  .answered = [this](const Content&) { showPage<InvitePage>("Panel_page", sorting_); },
                  .offered = [] { return hasRight(AllianceRight::Invite); }},
                 {.button = "Button_apply",
                  .chosen = [] { ownAlliance().familyInviteMemberInit.clear(); },
                  .asks = msg::inviteMemberFamily(),
                  .answered = [this](const Content&) { showPage<ApplicationsPage>("Panel_page", sorting_); },
                  .offered = [] { return hasRight(AllianceRight::Admit); }},
                 {.button = "Button_captive",
                  .chosen = [this] { showPage<CaptivesPage>("Panel_page", sorting_); },
                  .asks = msg::getCaptiveList()},
                 {.button = "Button_alliance_exit", .chosen = [this] { showPage<ExitPage>("Panel_page"); }}});
        keepFresh([this] { setShown("Image_applyHint", waitingApplications() > 0); });
    }

private:
    // Kept by the view and lent to the pages by reference, so the chosen sorting survives a change
    // of tab although the pages are made anew.
    Sorting sorting_;
};

// Without an alliance nothing opens and no message is given.
const Provides members(openLairdManageView, [] {
    if (hasAlliance())
        open<LairdManageView>();
});

} // namespace

LordTable::Column byLevel(std::string_view head)
{
    // The level is widened to 64 bits here, so that it is compared as the same type as the other
    // columns' values.
    return {head, SORT_LEVEL, [](const FamilyMemberData& lord) { return std::int64_t(lord.level); }};
}

LordTable::Column byPower(std::string_view head)
{
    return {head, SORT_POWER, [](const FamilyMemberData& lord) { return lord.power; }};
}

} // namespace alliance
