#include "cell_menu/panels.hpp"
#include "data/config/buildings.hpp"
#include "data/config/constants.hpp"
#include "data/config/god_gifts.hpp"
#include "data/config/lord.hpp"
#include "data/income_kinds.hpp"
#include "data/number_text.hpp"
#include "data/tagged_name.hpp"
#include "data/texts.hpp"
#include "engine/draw/textures.hpp"
#include "game/hero_details.hpp"
#include "kit/era_text.hpp"
#include "kit/income_tips.hpp"
#include "kit/tooltip.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

#include <cmath>

namespace cell_menu {
namespace {

constexpr std::string_view GUARDS_ICON = "icon/option-defence";
constexpr int LAST_ERA = 3;

// Of the alliance. The list with the lord's record counts them; whatever is taken or lost later shows in the
// roads.
struct FortsHeld
{
    std::map<int, int> havefortnumData; // by ring
};

void takeFortsHeld(Session& session, const Content& c)
{
    FortsHeld& held = session.user.get<FortsHeld>();
    for (const Json& ring : c["list"])
        held.havefortnumData[int(ring["huan"].toInt())] = int(ring["fortress"].toInt());
}

void followRoads(Session& session, const Content& c)
{
    if (!c["all"].toBool())
        return; // servers may name only the forts that have changed
    FortsHeld& held = session.user.get<FortsHeld>();
    held.havefortnumData.clear();
    for (const Json& fort : c["list"])
        if (const FortRow* const row =
                session.config.find(fortAt(int(fort["x"].toInt()), int(fort["y"].toInt())));
            row && fort["occ"].toInt() == 1)
            ++held.havefortnumData[row->huan];
}

const Handles fortsHeld({{MsgCode::ROLE_INFO, takeFortsHeld}, {MsgCode::WORLD_FORTRESS_UPDATE, followRoads}});

// By the numbers in the forts' table.
std::string_view bonusIcon(int number)
{
    constexpr std::string_view ICONS[] = {
        "icon/food", "icon/wood",     "icon/stone", "icon/gold", "icon/option-research",
        "icon/lord", "icon/alliance", "icon/army"};
    return number >= 1 && number <= std::ssize(ICONS) ? ICONS[number - 1] : "icon/star";
}

std::string_view colourOf(OccState state)
{
    if (state == OCC_STATE_OWN || state == OCC_STATE_OWN_OFF)
        return "teal";
    if (state == OCC_STATE_NONE)
        return "ink";
    return state == OCC_STATE_ALLIED || state == OCC_STATE_CAPTIVE ? "good" : "bad";
}

Form addHolder(Lines& lines, const Facts& facts, FlagId flag, std::string_view without)
{
    const Form holder = lines.add("Panel_holder");
    const std::string banner = concat("heraldry/flag-", flag.number());
    holder.setPicture("Image_flag", textures().has(banner) ? std::string_view(banner) : without);
    holder.the<Text>("Text_holder").setColourName(colourOf(facts.state));
    return holder;
}

void constructCaptiveItem(Lines& lines, const Facts& facts)
{
    std::string captor = facts.owner ? facts.owner->cityMasterName : "";
    if (facts.map == MapKind::Cross && !facts.owner && !facts.cell->cityMasterName.empty())
        captor = taggedName(facts.cell->masterCamp, facts.cell->cityMasterName);
    if (!captor.empty())
        lines.fact("icon/captive", tr("USE_UP_ALLIANCE"), captor,
                   facts.state == OCC_STATE_CAPTIVE ? "good" : "bad");
}

void constructRoleItem(Lines& lines, const Facts& facts)
{
    const OverLordData* const owner = facts.owner;
    if (!owner)
        return;
    const Form holder = addHolder(lines, facts, owner->familyFlag, "icon/lord");
    holder.setText("Text_holder", owner->name);
    holder.setText("Text_alliance", owner->familyName.empty() ? tr("USE_ROAM") : owner->familyName);
    lines.divide();
}

void addAge(Lines& lines, const OverLordData& owner)
{
    const BuildingRow* const centre = session().config.find(owner.centerId);
    if (!centre)
        return;
    const int era = std::clamp(centre->era, 0, LAST_ERA);
    lines.fact(concat("icon/era-", era + 1), eraText(era), tr("USE_LEVEL", centre->level));
}

void addSkills(Lines& lines, const MapCellData& cell)
{
    for (const CellBuff& buff : cell.buffs)
        if (const GodSkillRow* const skill = session().config.find(GodSkillId(buff.id)))
            lines.timeLeft(godSkillIcon(*skill), skill->skillname, buff.tm);
}

void addIncome(Lines& lines, const LandRow& land)
{
    if (!land.ext.empty())
        lines.heading(tr("MAPOPTMENULAYER_OUTPUT_INCREASE"));
    std::vector<IncomeEntry> income = initIncomeTipsData(land.ext);
    std::ranges::stable_sort(income, {}, [](const IncomeEntry& entry) {
        return entry.kind ? entry.kind->way : IncomeKind::Collect + 1;
    });
    for (const IncomeEntry& entry : income)
        lines.fact(entry.kind ? entry.kind->resource().picture : "icon/star",
                   entry.isHourly() ? tr("CELL_AN_HOUR", entry.name) : entry.name, '+' + entry.amount,
                   "good");
}

std::vector<RichRun> carriageTip(const MapEventRow& carriage, bool hostile)
{
    const auto label = [](std::string_view key) {
        return rich::text(tr("LABEL", tr(key)) + ' ', "text soft");
    };
    std::vector<RichRun> tip{
        rich::text(tr("MAPOPTMENULAYER_LANDCOACH_INFO"), "name"),
        rich::lineBreak(),
        label("MAPOPTMENULAYER_CRAVANTYPE"_key),
        rich::text(session().config[carriage.reward].name),
        rich::lineBreak(),
        label("MAPOPTMENULAYER_CARRYCAPACITY"_key),
        rich::text(concat(shortNumber(carriage.load.first), " - ", shortNumber(carriage.load.second)))};
    if (hostile)
        tip.insert(tip.end(), {rich::lineBreak(), rich::text(hostileBonusText(), "text good")});
    return tip;
}

void addCarriages(Lines& lines, const Facts& facts)
{
    const MapEventRow* const carriage = carriageOf(session().config, *facts.land);
    if (!carriage)
        return;
    const Form line = lines.add("Panel_coach");
    const bool hostile = facts.cell && facts.state != OCC_STATE_OWN;
    line.onClick("Button_coachInfos", [line, carriage, hostile] {
        showTooltip(line.the<Node>("Button_coachInfos"), carriageTip(*carriage, hostile));
    });
}

// What lies in the ground is known only to who has a tool for it.
void setArchInfo(Lines& lines, const Facts& facts)
{
    const LandRow& land = *facts.land;
    if (!land.toolId || land.kaoguItems.empty())
        return;
    lines.divide();
    lines.heading(tr("ARCH_ARCHAEOLOGY"));
    lines.items({{land.toolId, 0}});
    lines.note(tr("MAPOPTMENULAYER_CHANCE_DROP"));
    ItemAmounts finds;
    for (const auto& find : land.kaoguItems)
        finds.emplace_back(facts.news.hasTool ? find.first : ItemId(), 0);
    lines.items(finds);
}

void addWall(Lines& lines, const Facts& facts)
{
    lines.heading(concat(facts.land->name, ' ', tr("USE_LEVEL", facts.land->landlv)));
    lines.note(tr("MAPOPTMENULAYER_WALLINFO"));
    lines.divide();
    lines.fact("icon/fort", tr("MAPOPTMENULAYER_NOWHAVEFORT"),
               numberText(session().user.get<FortsHeld>().havefortnumData[ringOf(facts.tile) - 1]));
}

void addLand(Lines& lines, const Facts& facts)
{
    constructRoleItem(lines, facts);
    addIncome(lines, *facts.land);
    lines.divide();
    if (facts.land->wall && !facts.cell)
        addWall(lines, facts);
    if (!facts.owner) // nobody guards what a lord holds
        lines.fact(GUARDS_ICON, tr("TID_NPC_LEVEL"), tr("USE_LEVEL", facts.land->npclv));
    if (facts.map == MapKind::Cross)
        return; // no carriage comes there, and nobody digs
    addCarriages(lines, facts);
    setArchInfo(lines, facts);
}

void constructFamItem(Lines& lines, const Facts& facts)
{
    const FortData& fort = *facts.fort;
    const Form holder = addHolder(lines, facts, fort.familyFlag, "icon/fort");
    holder.setText("Text_holder", fort.famdata ? fort.famdata->name : tr("USE_NOT_OCCUPY"));
    if (fort.famdata)
        holder.setText("Text_alliance",
                       fort.appointName.empty()
                           ? tr("THRONEOPEN_OCCUPY_ALLIANCE_NAME_NOTCHENGZHU")
                           : tr("LABEL_AND_VALUE", tr("FORTWORLD_CASTELLAN"), fort.appointName));
    else if (facts.map != MapKind::Cross && facts.fortRow)
        holder.setText("Text_alliance", facts.fortRow->nomasterDesc);
    else
        holder.setShown("Text_alliance", false);
}

void addFort(Lines& lines, const Facts& facts)
{
    const FortData& fort = *facts.fort;
    const FortRow& row = facts.fortRow ? *facts.fortRow : session().config[fort.id];
    constructFamItem(lines, facts);
    lines.divide();
    lines.heading(facts.map == MapKind::Cross
                      ? tr("CELL_SERVER_BONUS")
                      : tr("WITH_NOTE", tr("USE_ALLIANCE_ADD"), tr("USE_ALLIANCE_ADD_NOTE")));
    for (const FortRow::Bonus& bonus : row.desc)
        lines.fact(bonusIcon(bonus.icon), bonus.label, bonus.value, "good");
    lines.divide();
    const bool foughtOver = fort.oType == FORT_PROTECTED || fort.oType == FORT_CONTESTED;
    lines.fact(GUARDS_ICON, tr("TID_NPC_LEVEL"),
               concat(foughtOver ? fort.npc : fort.srcNpc, '/', fort.srcNpc), foughtOver ? "bad" : "ink");
    if (foughtOver)
        lines.timeLeft("icon/time",
                       fort.oType == FORT_PROTECTED ? tr("TID_CELL_PROTECT") : tr("TID_CELL_DEF_RESET"),
                       fort.dtime);
    if (!fort.firstOccupy && !row.firstDrop.empty()) {
        lines.heading(tr("FORTLAYER_NEWADDDESC32"));
        lines.items(row.firstDrop);
    }
}

} // namespace

std::string shareText(double share)
{
    return concat('+', percentText(std::round(share * 1000) / 10));
}

std::string hostileBonusText()
{
    const double bonus = constant(session().config, ConstKey::CK_COLLECTING_SPEED_UP_HOSTILE);
    return tr("MAPOPTMENULAYER_EVENT_COACH_HOSTILE", shareText(bonus));
}

bool initInfo(Lines& lines, const Facts& facts)
{
    if (facts.cell)
        constructCaptiveItem(lines, facts);
    switch (facts.type()) {
    case POINT_CITY:
    case POINT_STRONG_HOLD:
        constructRoleItem(lines, facts);
        if (facts.owner)
            addAge(lines, *facts.owner);
        addSkills(lines, *facts.cell);
        break;
    case POINT_FORT:
        if (facts.fort)
            addFort(lines, facts);
        break;
    case POINT_NONE:
    case POINT_NORMAL:
        if (!facts.cell || !facts.cell->boss)
            addLand(lines, facts);
        break;
    case POINT_POST:
        constructRoleItem(lines, facts);
        break;
    default:
        return false;
    }
    if (facts.isProtected && facts.state == OCC_STATE_OWN)
        lines.timeLeft("icon/truce", tr("TID_CELL_PROTECT"), facts.cell->gtime);
    return !lines.isEmpty();
}

} // namespace cell_menu
