#include "mail/troop_details.hpp"

#include "data/config/buildings.hpp"
#include "data/config/heroes.hpp"
#include "data/config/troops.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/map_pictures.hpp"
#include "game/row_names.hpp"
#include "kit/icons.hpp"
#include "mail/reports.hpp"
#include "net/msg/mail.hpp"

namespace mail {
namespace {

constexpr int TROOPS = 2; // the part of a report
constexpr float HEADER_HEIGHT = 40, LINE_HEIGHT = 100;
constexpr int MOST_STARS = 7;

struct Header
{
    std::string name;
    std::optional<std::int64_t> kills;
};
using Entry = std::variant<Header, TroopLine>;

struct Column
{
    bool byMembers = false;
    bool hitPoints = false; // what remains is the health of one mighty foe
    bool sorted = false;
    BossId boss{}; // whose column it is
};

bool isShip(const TroopLine& line)
{
    return session().config[SoldierId(line.kind)].bigType == SoldierKind::Ship;
}

std::vector<Entry> entriesOf(std::vector<ReportMember> members, const Column& column)
{
    if (!column.byMembers) {
        members.resize(1);
        if (column.sorted)
            std::ranges::stable_partition(members[0].army, isShip);
    } else if (column.sorted) {
        std::ranges::stable_sort(members, std::greater(), &ReportMember::kills);
    }
    std::vector<Entry> entries;
    for (const ReportMember& member : members) {
        if (column.byMembers)
            entries.emplace_back(Header{getNPCNameByType(member.name),
                                        column.sorted ? std::optional(member.kills()) : std::nullopt});
        entries.insert(entries.end(), member.army.begin(), member.army.end());
    }
    return entries;
}

struct Look
{
    std::string name;
    std::string picture{UNKNOWN_ICON};
    std::string_view ground = "bare";
    int step = 0; // a hero's, who wears a star for each after the first
};

Look lookOf(const TroopLine& line, const Column& column)
{
    const Config& config = session().config;
    if (const BossRow* const boss = config.find(column.boss))
        return {boss->name, getBossIcon(*boss)};
    if (const BuildingRow* const building = line.kind < 0 ? config.find(BuildingId(-line.kind)) : nullptr)
        return {building->name, buildIcon(*building)};
    const SoldierRow* const soldier = config.find(SoldierId(line.kind));
    if (!soldier)
        return {tr("MAIL_UNKNOWN")};
    if (column.hitPoints || soldier->bigType != SoldierKind::Hero)
        return {soldier->name, soldierIcon(*soldier)};
    return {line.level ? concat(soldier->name, ' ', tr("USE_LEVEL", *line.level)) : soldier->name,
            soldierIcon(*soldier), getHeroQuality(soldier->level), line.step.value_or(0)};
}

void showLine(const Form& row, const TroopLine& line, const Column& column)
{
    const Look look = lookOf(line, column);
    row.setText("m_s_i_name", look.name);
    row.setPicture("m_s_i_icon", look.picture);
    row.the("Panel_icon").setLook(look.ground);
    for (int star = 1; star <= MOST_STARS; ++star)
        row.setShown(numbered("Image_star", star), star < look.step);
    row.setText("m_s_i_surplus", column.hitPoints ? tr("SOLDLIERINFOLAYER_HP") : tr("MAILFIGHTINFOR_REST"));
    row.setText("m_s_i_surplus_num", line.remaining);
    row.setText("m_s_i_wipeout_num", line.kills);
    row.setText("m_s_i_death_num", line.kind < 0 ? "-" : numberText(line.dead));
    row.setText("m_s_i_hurt_num", line.kind < 0 ? "-" : numberText(line.wounded));
}

void showHeader(const Form& row, const Header& header)
{
    row.setText("converge_name", header.name);
    row.setText("converge_kill",
                header.kills ? tr("LABEL_AND_VALUE", tr("MAIL_FIGHT_KILLS_TEXT"), numberText(*header.kills))
                             : "");
}

void showColumn(const Form& side, const std::vector<ReportMember>& members, const Column& column)
{
    const auto entries = std::make_shared<const std::vector<Entry>>(entriesOf(members, column));
    auto& table = side.the<TableView>("Table_lines");
    side.setShown("Text_none", entries->empty());
    table.setLengths([entries](int index) {
        return std::holds_alternative<Header>((*entries)[std::size_t(index)]) ? HEADER_HEIGHT : LINE_HEIGHT;
    });
    table.show(int(entries->size()), [entries, column](Node& node, int index) {
        const Form row(node);
        const Entry& entry = (*entries)[std::size_t(index)];
        const Header* const header = std::get_if<Header>(&entry);
        row.setShown("converge_cell", header != nullptr);
        row.setShown("m_s_i_cell", header == nullptr);
        if (header)
            showHeader(row, *header);
        else
            showLine(row, std::get<TroopLine>(entry), column);
    });
}

BossId bossIn(const BattleReport& report)
{
    constexpr std::string_view BOSS = "npc_boss:";
    const std::string& name = report.defender.name;
    return BossId(name.starts_with(BOSS) ? parseInt(name.substr(BOSS.size())).value_or(0) : 0);
}

Column theirColumn(const BattleReport& report, bool ofAMail)
{
    const bool godGeneral = report.fighType == FightKind::GodTrial && !report.isRally();
    if (!ofAMail)
        return {.byMembers = report.isRally(), .hitPoints = godGeneral};
    if (report.fighType == FightKind::GodStruck)
        return {.hitPoints = true, .sorted = true};
    if (report.fighType == FightKind::Boss)
        return {report.isRally(), true, true, bossIn(report)};
    return {.byMembers = report.isRally(), .hitPoints = godGeneral, .sorted = true};
}

void showHeading(const Form& side, const ReportSide& who, bool attacker)
{
    side.setText("Text_role", attacker ? tr("MAIL_FIGHT_ATTACKER") : tr("MAIL_FIGHT_DEFENDER"));
    side.setText("Text_name", getNPCNameByType(who.name));
}

} // namespace

MailFightarm::MailFightarm(const BattleReport& report, std::optional<MailId> uid)
    : Screen("mailFightSoliderInfor", {.popIn = "bg_frame"})
{
    showHeading(Form(the("Node_m_s_ourpar")), report.own(), report.attacked());
    showHeading(Form(the("Node_m_s_otherside")), report.other(), !report.attacked());
    if (!uid) {
        show(report, false);
        return;
    }
    on(MsgCode::ROLE_MAIL_BATTTLE_REPORT, [this, uid](const Content& c) {
        const MailData* const mail = mailbox().find(*uid);
        if (mail && c["uid"].toInt() == uid->number() && c["index"].toInt() == TROOPS)
            show(mail->report, true);
    });
    send(msg::getMailBattleReport(*uid, TROOPS));
}

void MailFightarm::show(const BattleReport& report, bool ofAMail)
{
    showColumn(Form(the("Node_m_s_ourpar")), report.own().fullinfo,
               {.byMembers = report.isRally(), .sorted = ofAMail});
    showColumn(Form(the("Node_m_s_otherside")), report.other().fullinfo, theirColumn(report, ofAMail));
}

} // namespace mail
