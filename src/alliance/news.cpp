// What alliances tell a lord unasked: that one invites him, refuses him, or is his no longer.
#include "alliance/alliance_screen.hpp"
#include "city/city_feature.hpp"
#include "data/player/guide.hpp"
#include "data/texts.hpp"
#include "game/lord_card.hpp"
#include "game/open/offers.hpp"
#include "game/refusals.hpp"
#include "game/scenes.hpp"
#include "kit/tips.hpp"
#include "net/msg/alliance.hpp"

namespace alliance {
namespace {

class AllianceAllInvite : public Screen
{
public:
    explicit AllianceAllInvite(const FamilyData& alliance)
        : Screen("allianceinvitehint", {.popIn = "bg_frame"})
    {
        showFlag(*this, "Image_flag", FlagId(alliance.familyFlag));
        setText("Rank_alliance_name", taggedName(alliance));
        setText("alliance_name", alliance.ownerName);
        setText("allinace_fight", alliance.power);
        setText("Rank_alliance_number", fraction(alliance.memberNumber, alliance.maxMember));
        setText("alliance_invite_Text", tr("ALLIANCE_INVITE_NAME", alliance.ownerName));
        onClick("Button_add_alliance", [this, uid = alliance.uid] {
            close();
            session().send(msg::agreeFamily(uid, true));
        });
    }
};

// An invitation pops up only where it disturbs nothing.
class Invitations : public CityFeature
{
public:
    explicit Invitations(CityView& view) : CityFeature(view)
    {
        on(MsgCode::FAMILY_REQUEST_LIST, [](const Content& c) {
            if (c["type"].toInt() != 0 && c["list"].size() > 0 && openScreens().empty() &&
                !session().user.get<GuidePart>().isCurrentInGuideState)
                open<AllianceAllInvite>(FamilyData(c["list"].at(0), session().device.clock));
        });
    }
};
const InCity<Invitations> invitations;

std::string reasonOf(std::int64_t alertId)
{
    switch (alertId) {
    case ALERT_NO_DIAMONDS:
        return tr("DIAMOND_SHORTAGE");
    case ALERT_BAD_NAME:
        return tr("NAME_NOT_LEGAL");
    case ALERT_BAD_NOTICE:
        return tr("CN2_10054");
    case ALERT_BELOW_LIMITS:
        return tr("ALLIANCECREATE_BELOW_LIMITS");
    default:
        return tr("CN2_10007");
    }
}

class Membership : public Owner
{
public:
    Membership()
    {
        for (const MsgCode refusal : {MsgCode::FAMILY_CREATE_ERROR, MsgCode::FAMILY_APPLY_ERROR})
            on(refusal, [](const Content& c) { showTips(reasonOf(c["alertId"].toInt()), Tip::Red); });
        on(MsgCode::FAMILY_MEMBER_ESC, [](const Content& c) {
            if (hasLeftAlliance(c))
                showTips(tr("LAIRDMANAGEVIEW_TIPS_P1"));
        });
        on(MsgCode::FAMILY_NOT_INFOR_HINT, [](const Content& c) {
            if (const std::int64_t alert = c["alertId"].toInt(); alert == ALERT_EXPELLED)
                setExitAlliance();
            else if (alert == ALERT_BAD_NAME) // of a new alliance or a renamed one
                showTips(reasonOf(alert), Tip::Red);
        });
    }

private:
    static void setExitAlliance()
    {
        session().signals.raise(AllianceLeft{}); // not every server tells it in another way too
        if (isInGameState())
            showTipsMessageDialog(tr("ALLIANCE_BY_REJECT"));
    }
};
const InEverySession<Membership> membership;

const OnRefusal needsPack(Alert::Dialog, {"FAMILY_APPLY_NEED_BUY_PAK"}, [](const Refusal& refusal) {
    const std::optional<Json> offer =
        refusal.arguments.empty() ? std::nullopt : Json::parse(refusal.arguments[0]);
    if (!offer || !openPackageOffer)
        return false;
    confirm(refusal.text, [offer] { openPackageOffer(*offer); });
    return true;
});

} // namespace
} // namespace alliance
