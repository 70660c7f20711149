// Leaving the alliance, or dissolving it.
#include "alliance/member_pages.hpp"
#include "data/texts.hpp"
#include "game/lord_card.hpp"
#include "kit/countdown.hpp"
#include "kit/time_text.hpp"
#include "net/msg/alliance.hpp"

namespace alliance {
namespace {

// Only the largest unit.
std::string getTime(Millis time)
{
    if (const auto days = time / 24h; days > 0)
        return days == 1 ? tr("LAIRDMANAGEVIEW_TEXT_EXIT_INFO_TIME_P1", days)
                         : tr("LAIRDMANAGEVIEW_TEXT_EXIT_INFO_TIME_P2", days);
    if (const auto hours = time / 1h; hours > 0)
        return hours == 1 ? tr("LAIRDMANAGEVIEW_TEXT_EXIT_INFO_TIME_P4", hours)
                          : tr("LAIRDMANAGEVIEW_TEXT_EXIT_INFO_TIME_P3", hours);
    if (const auto minutes = time / 1min; minutes > 0)
        return minutes == 1 ? tr("LAIRDMANAGEVIEW_TEXT_EXIT_INFO_TIME_P6", minutes)
                            : tr("LAIRDMANAGEVIEW_TEXT_EXIT_INFO_TIME_P5", minutes);
    return "";
}

std::string rulesOfLeaving(Seconds wait)
{
    const std::string rules[] = {
        tr("LAIRDMANAGE_EXIT_ANNLIANCE_INFO1"),
        tr("LAIRDMANAGE_EXIT_ANNLIANCE_INFO2"),
        tr("LAIRDMANAGE_EXIT_ANNLIANCE_INFO3", getTime(std::chrono::ceil<std::chrono::seconds>(wait))),
        tr("LAIRDMANAGE_EXIT_ANNLIANCE_INFO4"),
        tr("LAIRDMANAGE_EXIT_ANNLIANCE_INFO5"),
        tr("LAIRDMANAGE_EXIT_ANNLIANCE_INFO6")};
    return joined(rules, "\n\n");
}

std::optional<EndTime> runningDissolution()
{
    const auto& alliance = ownAlliance().famliyInit;
    const bool runs =
        alliance && alliance->startDissolution && !alliance->startDissolution->over(session().device.clock);
    return runs ? alliance->startDissolution : std::nullopt;
}

} // namespace

ExitPage::ExitPage() : Screen("Node_alliance_exit")
{
    const FamilyData alliance = ownRecord();
    showFlag(*this, "Image_flag", FlagId(alliance.familyFlag));
    setText("Text_name", taggedName(alliance));
    setText("Text_exit_info", rulesOfLeaving(alliance.quitTime));
    onClick("Button_N_E_exit", [this] { allianceExit(); });
    for (const MsgCode news : {MsgCode::FAMILY_MEMBER_DISMISS, MsgCode::FAMILY_INIT, MsgCode::FAMILY_MEMBER})
        on(news, [this](const Content&) { showDissolution(); });
    showDissolution();
}

void ExitPage::showDissolution()
{
    const std::optional<EndTime> end = runningDissolution();
    setText("Button_N_E_exit", !hasRight(AllianceRight::Dissolve) ? tr("LAIRDMANAGE_EXIT_ANNLIANCE")
                               : end                              ? tr("LAIRDMANAGE_CANCEL_APPOINT")
                                                                  : tr("LAIRDMANAGE_EXIT_ANNLIANCE1"));
    setActive("Button_N_E_exit", true);
    setShown("createCd", end.has_value());
    if (!end)
        return stopCountDown(the<Text>("createCd"));
    ::countDown(
        the<Text>("createCd"),
        {.end = *end,
         .then =
             [this] {
                 setShown("createCd", false);
                 setActive("Button_N_E_exit", false);
             },
         .format = [](Millis left) { return tr("ALLIANCECREATE_APPLIY_DISMISS", formartSecTime(left)); }});
}

// Only to cancel a dissolution needs no question.
void ExitPage::allianceExit()
{
    const auto& alliance = ownAlliance().famliyInit;
    const bool dissolves = hasRight(AllianceRight::Dissolve) && alliance && alliance->memberNumber == 1;
    const auto leave = [this] { send(msg::escFamily()); };
    if (dissolves && runningDissolution())
        return leave();
    if (dissolves) // a second yes would call it off
        confirm(tr("ALLIANCE_EXIT_WHATE1"), leave, [] { return !runningDissolution(); });
    else
        confirm(tr("ALLIANCE_EXIT_WHATE"), leave);
}

} // namespace alliance
