// What scouts have found. The report of a carriage raid is the same with only cargo and troops.
#include "data/config/buildings.hpp"
#include "data/texts.hpp"
#include "game/coordinates.hpp"
#include "game/open/mail.hpp"
#include "game/row_names.hpp"
#include "kit/guide.hpp"
#include "kit/icons.hpp"
#include "kit/property_text.hpp"
#include "kit/screen.hpp"
#include "kit/soldier_cell.hpp"
#include "mail/reports.hpp"

namespace mail {
namespace {

class MailInvestInfor : public Screen
{
public:
    MailInvestInfor(MailType type, const BattleReport& head, const Findings& found)
        : Screen("mailInvestInfor", {.popIn = "bg_frame"}), scouted_(type == MAILSPY)
    {
        setText("m_inves_Rival_name", scouted_ ? getNPCNameByType(head.defender.name) : head.defender.name);
        setText("m_inves_Rival_point", coordinatesText(head.place));
        showResources(found);
        showForce("m_i_force_Node", found.army);
        if (!scouted_) {
            setText("backpack_title", tr("MAILCARAVANSTRIKE_BACKPACK_TITLE"));
            setPicture("Image_errand", "icon/coach");
            return;
        }
        showAssessment(found);
        if (found.trap.num != 0)
            showForce("m_i_defence_Node", found.trap);
        if (found.tower)
            showTower(*found.tower);
        showProperties(found.property);
        announce(GuideEvent::ReportOpened, this);
    }

private:
    void onExit() override
    {
        if (scouted_)
            announce(GuideEvent::ReportClosed);
        Screen::onExit();
    }

    // A section shows with its first cell.
    [[nodiscard]] Panel& addCell(std::string_view section, std::string_view layout) const
    {
        setShown(section, true);
        return Form(the(section)).the("Panel_cells").add(loadLayout(layout));
    }

    void showAssessment(const Findings& found) const
    {
        const auto show = [this](const std::string& verdict, std::string_view colour) {
            setText("m_inves_Rival_fight", tr("MAILINVESTINFOR_FIGTHASSESS", verdict));
            the<Text>("m_inves_Rival_fight").setColourName(colour);
        };
        const auto own = double(session().user.lord.grade), theirs = double(found.fightPower);
        setShown("m_inves_Rival_fight", found.fightPower != 0);
        if (found.npc)
            show(numberText(found.fightPower), "cream");
        else if (own * 10 < theirs * 8)
            show(tr("MAILINVESTINFOR_FIGTHASSESS1"), "light-red");
        else if (own * 10 <= theirs * 12)
            show(tr("MAILINVESTINFOR_FIGTHASSESS2"), "bright");
        else
            show(tr("MAILINVESTINFOR_FIGTHASSESS3"), "light-green");
    }

    void showResources(const Findings& found) const
    {
        for (const Findings::Goods& goods : found.item) {
            const Form cell(addCell("m_i_resoure_Node", "mailInvestGoods"));
            cell.setPicture("m_i_resoure_cell_icon", getItemIcon(goods.item));
            cell.setText("m_i_resoure_cell_name", session().config[goods.item].name);
            cell.setText("m_i_resoure_cell_num", scouted_ ? goods.amount : goods.total);
            cell.setText("m_i_resoure_cell_numTotal", '/' + numberText(goods.total));
            cell.setShown("m_i_resoure_cell_numTotal", scouted_);
        }
        setText("Text_resources",
                scouted_ ? tr("WITH_NOTE", tr("RESCOURCEVIEW_RESOURCE"), tr("MAILINVESTINFOR_RES_HINT"))
                         : tr("MAILCARAVANSTRIKE_TEXT_3"));
        setShown("Text_haverescorce", scouted_ && found.allResource != 0 && found.plunderingResource != 0);
        setText("Text_haverescorce",
                tr("WITH_NOTE",
                   concat(numberText(found.plunderingResource), '/', numberText(found.allResource)),
                   tr("MAILINVESTINFOR_FIGTHASSESS4")));
        setShown("Text_punish", scouted_ && found.punishment != 0);
        setText("Text_punish", tr("MAILINVESTINFOR_PUNISH", decimalText(found.punishment * 100)));
    }

    void showForce(std::string_view section, const Findings::Force& force) const
    {
        if (force.num)
            showUnknown(section, *force.num);
        for (const auto& [kind, count] : force.kinds)
            if (session().config.find(kind))
                showSoldier(addCell(section, "soldierCell"), kind, count, Whose::Others);
            else
                showUnknown(section, count);
    }

    void showUnknown(std::string_view section, std::int64_t count) const
    {
        const Form cell(addCell(section, "soldierCell"));
        cell.setPicture("Image_Icon", UNKNOWN_ICON);
        cell.setText("Text_Name", tr("MAIL_UNKNOWN"));
        cell.setText("Text_Num", count);
    }

    void showTower(const Findings::Tower& tower) const
    {
        const BuildingRow* const building = session().config.find(tower.building);
        setShown("m_i_arrow_node", true);
        setPicture("m_i_arrow_icon", building ? buildIcon(*building) : std::string(UNKNOWN_ICON));
        setText("m_i_arrow_level", building ? building->level : 0);
        setText("m_i_arrow_fighting", tower.attack);
        setText("m_i_arrow_fight_num", tower.attacks);
    }

    void showProperties(const PropertyList& properties) const
    {
        for (const auto& [key, value] : properties)
            if (const LordInfoRow* const property = session().config.all<LordInfoRow>().find(key)) {
                const Form cell(addCell("m_i_military_Node", "mailInvestProperty"));
                cell.setText("m_i_military_name", property->name);
                cell.setText("m_i_military_num", propertyValueText(*property, value));
            }
    }

    const bool scouted_;
};

const Provides staged(openSpyReport, [](const Json& record) {
    BattleReport head;
    head.readHead(record);
    open<MailInvestInfor>(MAILSPY, head, Findings(record));
});

} // namespace

void showFindings(const MailData& mail)
{
    open<MailInvestInfor>(mail.type, mail.report, mail.findings);
}

} // namespace mail
