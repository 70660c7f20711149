// Those who have applied, and the conditions under which others can.
#include "alliance/member_pages.hpp"
#include "data/texts.hpp"
#include "game/coordinates.hpp"
#include "game/lord_card.hpp"
#include "kit/tips.hpp"
#include "net/msg/alliance.hpp"
#include "rules/typed_text.hpp"

#include <limits>

namespace alliance {
namespace {

constexpr std::string_view LEVEL_INPUT = "i_a_input_lowest_level_bg",
                           POWER_INPUT = "i_a_input_lowest_fight_bg";
constexpr std::string_view PACK_BOX = "CheckBox_needBuyPackage";

bool recruits()
{
    return ownRecord().recruit == 1;
}

// What is typed becomes the limit at once; an empty field stands for the one in force.
std::int64_t typedLimit(TextInput& input, std::int64_t inForce, std::int64_t highest)
{
    const auto correct = [&input](std::int64_t limit, std::string_view tip) {
        showTips(tip);
        input.setText(concat(limit));
        return limit;
    };
    if (input.text().empty())
        return inForce;
    if (!isPureNumber(input.text()))
        return correct(0, tr("INPUT_VALID_NUMBER"));
    const std::int64_t typed = parseInt(input.text()).value_or(0);
    return typed > highest ? correct(highest, tr("ALLIANCE_BEYOND_LEVEL")) : typed;
}

} // namespace

ApplicationsPage::ApplicationsPage(Sorting& sorting)
    : Screen("Node_invite_application"),
      table_(*this, "Node_i_a_tab", sorting, {byLevel("Text_8"), byPower("Text_9")},
             [this](const Form& row, const FamilyMemberData& applicant) { showApplicant(row, applicant); })
{
    bindRecruitment();
    for (const MsgCode news : {MsgCode::FAMILY_INVITE_LIST, MsgCode::FAMILY_APPLY_INVITE})
        on(news, [this](const Content&) { rebuild(); });
    on(MsgCode::FAMILY_RECRUIT_OPEN, [this](const Content&) { showRecruitment(); });
    on(MsgCode::FAMILY_INIT, [this](const Content&) { // another may have changed them
        if (!the<TextInput>(LEVEL_INPUT).visible())
            showRecruitment();
    });
    rebuild();
    showRecruitment();
}

void ApplicationsPage::rebuild()
{
    table_.show(ownAlliance().familyInviteMemberInit);
    setShown("Panel_nobody", table_.rows().empty());
}

void ApplicationsPage::showApplicant(const Form& row, const FamilyMemberData& applicant)
{
    showFace(row, applicant.face);
    row.setText("i_a_name", applicant.name);
    row.setText("i_a_level", applicant.level);
    row.setText("i_a_fight", applicant.power);
    row.setText("i_a_coordiate", coordinatesText({applicant.x, applicant.y}));
    const auto answer = [this, uid = applicant.uid](bool admits) {
        // With the answer the next one comes under his finger.
        send(msg::applyinviteFamily(uid, admits), {.locks = "Node_i_a_tab", .rests = true});
    };
    row.onClick("i_a_Button_invite", [answer] { answer(true); });
    row.onClick("i_a_Button_refuse", [answer] { answer(false); });
}

// --- Recruitment ---

void ApplicationsPage::bindRecruitment()
{
    onClick("Button_open", [this] { send(msg::recruitOpenFamily(!recruits()), {.waits = true}); });
    onClick("i_a_setup_Button_bg",
            [this] { recruits() ? showEditor(true) : showTips(tr("ALLIANCE_OPEN_ENLIST")); });
    onClick("i_a_determine_button", [this] { sendLimits(); });
    the<CheckBox>(PACK_BOX).onChange([this](bool needsPack) { switchPack(needsPack); });
    the<TextInput>(LEVEL_INPUT).onChange([this](const std::string&) {
        userLevel_ = typedLimit(the<TextInput>(LEVEL_INPUT), ownRecord().minLevel, HIGHEST_JOIN_LEVEL);
    });
    the<TextInput>(POWER_INPUT).onChange([this](const std::string&) {
        userFight_ = typedLimit(the<TextInput>(POWER_INPUT), ownRecord().minPower,
                                std::numeric_limits<std::int64_t>::max());
    });
}

void ApplicationsPage::showRecruitment()
{
    const FamilyData alliance = ownRecord();
    userLevel_ = alliance.minLevel;
    userFight_ = alliance.minPower;
    the<Button>("Button_open").setChosen(recruits());
    setShown("Panel_limits", recruits());
    setText("i_a_left_level", tr("USE_LEVEL", userLevel_));
    setText("i_a_left_fight", userFight_);
    the<CheckBox>(PACK_BOX).setChecked(alliance.needBuyPackage);
    showEditor(false);
}

void ApplicationsPage::showEditor(bool edits)
{
    for (const std::string_view shown : {"i_a_left_level", "i_a_left_fight", "i_a_setup_Button_bg"})
        setShown(shown, !edits);
    for (const std::string_view input : {LEVEL_INPUT, POWER_INPUT}) {
        setShown(input, edits);
        setText(input, "");
    }
    setShown("i_a_determine_button", edits);
    widget(PACK_BOX).setEnabled(edits);
}

void ApplicationsPage::switchPack(bool needsPack)
{
    const FamilyData alliance = ownRecord();
    if (!needsPack || alliance.level >= alliance.buyPackageLevelLimit)
        return;
    showTips(tr("ALLIANCEVIEW_TIPS_P1", alliance.buyPackageLevelLimit));
    the<CheckBox>(PACK_BOX).setChecked(false);
}

// The answer doesn't repeat them.
void ApplicationsPage::sendLimits()
{
    const int level = int(userLevel_);
    const std::int64_t power = userFight_;
    const bool needsPack = the<CheckBox>(PACK_BOX).checked();
    ask(msg::setFamily(level, power, needsPack), [this, level, power, needsPack](const Content& reply) {
        if (auto& alliance = ownAlliance().famliyInit; alliance && reply["isSuccess"].toBool()) {
            alliance->minLevel = level;
            alliance->minPower = power;
            alliance->needBuyPackage = needsPack;
        }
        showRecruitment();
    });
}

} // namespace alliance
