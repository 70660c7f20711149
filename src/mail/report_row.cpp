// A report at a glance: how it ended, we against them, where and when.
#include "data/texts.hpp"
#include "game/coordinates.hpp"
#include "game/lord_card.hpp"
#include "game/row_names.hpp"
#include "kit/form.hpp"
#include "kit/time_text.hpp"
#include "mail/reports.hpp"

namespace mail {
namespace {

// What an attacking march was for.
constexpr int EXPLORING = 41, EXPEDITION = 42, DIGGING = 46;

struct Heading
{
    std::string_view icon;
    std::string_view caption;
};

bool isTrial(const BattleReport& report)
{
    return report.rType == ReportRole::Attack && report.fighType == FightKind::GodTrial && report.durable > 0;
}

Heading attackHeading(const MailData& mail)
{
    if (isTrial(mail.report))
        return {"icon/god-general", "MAILFIGHTCELL_FIGHT_ATTACK_P1"_key};
    switch (mail.property) {
    case EXPLORING:
        return {"icon/explore", "TID_EXPLORE"_key};
    case DIGGING:
        return {"icon/explore", "ARCH_ARCHAEOLOGY"_key};
    case EXPEDITION:
        return {"icon/attack", "TID_EXPEDITION"_key};
    default:
        return {"icon/attack", "MAIL_FIGHT_ATTACK_"_key};
    }
}

Heading headingOf(const MailData& mail)
{
    if (mail.type == MAILSPY)
        return {"icon/scout", "TID_COMMON_DETECT"_key};
    if (mail.type == MAILCARAVAN)
        return {"icon/attack", "MAILCARAVANSTRIKE_BACKPACK_TITLE"_key};
    switch (mail.report.rType) {
    case ReportRole::Attack:
        return attackHeading(mail);
    case ReportRole::RallyAttack:
        return mail.report.isHeroFight() ? Heading{"icon/god-general", "TID_COMMON_GOD_TRIAL"_key}
                                         : Heading{"icon/rally", "TID_COMMON_TEAM_ATTACK"_key};
    case ReportRole::RallyDefence:
        return {"icon/defend", "MAIL_FIGHT_DEFEND_"_key};
    default:
        return {"icon/attack", "MAIL_FIGHT_DEFEND_"_key};
    }
}

// A god-general has no level: how good a friend he is says what he can take.
RowName friendshipOf(const BattleReport& report)
{
    return isTrial(report) ? rowName(CfgType::HERO, concat(report.defender.lv), "leveltxt") : std::nullopt;
}

std::string roleOf(const MailData& mail, bool attacker)
{
    if (mail.type == MAILSPY)
        return attacker ? tr("TID_COMMON_SCOUT_SENDER") : tr("TID_COMMON_SCOUT_OBJECT");
    return attacker ? tr("MAIL_FIGHT_ATTACKER") : tr("MAIL_FIGHT_DEFENDER");
}

std::string withLevel(const ReportSide& side)
{
    return concat(getNPCNameByType(side.name), ' ', tr("USE_LEVEL", side.lv));
}

std::string opponentOf(const BattleReport& report)
{
    const ReportSide& other = report.other();
    if (report.fighType == FightKind::GodStruck) {
        const std::vector<std::string_view> fields = split(report.defender.name, ':');
        return (fields.size() == 3 ? rowName(CfgType::CFG_SOLDIER, fields[1]) : std::nullopt)
            .value_or(tr("MAIL_UNKNOWN"));
    }
    if (report.isHeroFight() || friendshipOf(report) ||
        (report.fighType == FightKind::Nameless && other.lv == 0))
        return getNPCNameByType(other.name);
    return withLevel(other);
}

std::string placeText(const BattleReport& report)
{
    const std::string name = getNPCNameByType(report.name);
    const bool levelled = !name.empty() && report.fighType == FightKind::Land && report.landLv > 0;
    return levelled ? concat(name, ' ', tr("USE_LEVEL", report.landLv)) : name;
}

std::string bannerText(FightKind kind, bool taken)
{
    if (kind == FightKind::GodTrial && taken)
        return tr("MAILFIGHTCELL_FIGHT_TEXT_4_P1");
    if (kind == FightKind::Stronghold)
        return taken ? tr("TCN1_ARERWYSTSTD") : tr("TCN1_FESTFGSTD");
    if (kind == FightKind::City)
        return taken ? tr("TCN1_QWSDSFGSTD") : tr("TCN1_DFHFGHSTD");
    return taken ? tr("TID_OCCUPIED") : tr("TCN1_DSADSDGGSTD");
}

// What the battle has done to the place.
void showConsequences(const Form& row, const BattleReport& report)
{
    const bool took = report.fighType != FightKind::Wilds && report.rType == ReportRole::Attack;
    const bool held = report.fighType != FightKind::Wilds && report.rType == ReportRole::Defence;
    const bool struckHero =
        report.fighType == FightKind::GodStruck && report.rType == ReportRole::RallyAttack;
    row.setShown("belong_occupy_bg", took && report.belong);
    row.setShown("belong_lose_bg", held && report.belong);
    row.setText("Text_4", bannerText(report.fighType, true));
    row.setText("Text_5", bannerText(report.fighType, false));
    row.setShown("Next_attack_durable", (held && report.durable > 0) || struckHero);
    row.setShown("match_attack_durable", took && report.durable > 0);
    for (const char* text : {"Next_attack_durable", "match_attack_durable"})
        row.setText(text, tr("TID_HP_REDUCE", report.durable));
}

void showRally(const Form& row, const BattleReport& report, const ReportSide& side, std::string_view flag,
               std::string_view people)
{
    showFlag(row, flag, report.isRally() ? side.familyFlag : FlagId());
    row.setShown(concat(people, "_icon"), report.isRally());
    row.setShown(concat(people, "_num"), report.isRally());
    row.setText(concat(people, "_num"), side.members);
}

void showSides(const Form& row, const MailData& mail)
{
    const BattleReport& report = mail.report;
    const bool peaceful =
        report.rType == ReportRole::Attack && (mail.property == EXPLORING || mail.property == DIGGING);
    row.setText("Fight_name",
                report.isHeroFight() ? getNPCNameByType(report.own().name) : withLevel(report.own()));
    row.setText("Next_attack_type", roleOf(mail, report.attacked()));
    row.setText("Fight_match_name", opponentOf(report));
    row.the<Text>("Fight_match_name").setColourName(peaceful ? "warn" : "bad");
    const std::string role = roleOf(mail, !report.attacked());
    const RowName friendship = friendshipOf(report);
    row.setText("match_attack_type", friendship ? tr("WITH_NOTE", role, *friendship) : role);
    showRally(row, report, report.own(), "Image_flagLeft", "fight_peo");
    showRally(row, report, report.other(), "Image_flagRight", "match_peo");
}

} // namespace

void showReportRow(Node& node, const MailData& mail)
{
    const Form row(node);
    const BattleReport& report = mail.report;
    const bool fought = mail.type == MAILFIGHT;
    const Heading heading = headingOf(mail);
    row.setShown("Image_4", mail.status != MailStatus::Read);
    row.setShown("Fight_win_Icon", fought);
    row.setPicture("Fight_win_Icon", report.won ? "heraldry/won" : "heraldry/lost");
    row.setShown("Image_errand", !fought);
    row.setPicture("Image_errand", mail.type == MAILSPY ? "heraldry/scouted" : "icon/coach");
    row.setPicture("Fight_Icon", heading.icon);
    row.setText("Fight_attack", tr(heading.caption));
    row.the<Text>("Fight_attack").setColourName(!fought ? "teal" : report.won ? "good" : "bad");
    row.setText("Fight_Name_level", placeText(report));
    row.setShown("Fight_Name_level", !report.name.empty());
    showConsequences(row, report);
    showSides(row, mail);
    row.setShown("Button_point", !report.isHeroFight() && !isAtSea(report));
    showCoordinates(row.the("Button_point"), {report.place, gameMapKind()});
    row.setText("Fight_Time", GetSecTime(mail.time));
}

} // namespace mail
