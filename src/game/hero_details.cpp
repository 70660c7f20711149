#include "game/hero_details.hpp"

#include "data/config/god_gifts.hpp"
#include "data/texts.hpp"
#include "kit/form.hpp"
#include "kit/hold.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "model/session.hpp"

namespace {

void describe(const Form& panel, std::string_view picture, std::string_view title, std::string_view text)
{
    panel.setPicture("skill_icon", picture);
    panel.setText("skill_title", title);
    panel.setText("skill_Desc", text);
}

void fitToTexts(Node& panel)
{
    panel.setSize(Form(panel).the("Panel_detail").size());
}

} // namespace

void showHeroSkillDetail(Node& panel, HeroSkillId skill, bool isArchived, std::string_view desc)
{
    const Form form(panel);
    form.setShown("arch_Info_bg", bool(skill));
    form.setShown("progress_Info", !skill);
    if (!skill)
        return fitToTexts(panel);
    const HeroSkillRow& row = session().config[skill];
    describe(form, getHeroSkillIcon(row), row.skillname, row.skilldesc);
    form.setText("Text_archive", tr("ARMYVIEW_NO_ACTIVITY"));
    form.setShown("Text_archive", !isArchived);
    form.setText("Text_desc", desc);
    form.setShown("Text_desc", !desc.empty());
    fitToTexts(panel);
}

void showSkillDetail(Node& panel, std::string_view picture, std::string_view title, std::string_view text)
{
    describe(Form(panel), picture, title, text);
    fitToTexts(panel);
}

std::string godSkillIcon(const GodSkillRow& skill)
{
    return "icon/" + skill.skillicon;
}

void showHeroMaterialDetail(Node& panel, ItemId item)
{
    showSkillDetail(panel, getItemIcon(item), session().config[item].name, session().config[item].describe);
}

void showHeldMaterial(Panel& cell, ItemId item, std::optional<std::int64_t> count)
{
    showItem(cell, item, count, ItemTap::Nothing);
    Form(cell).setShown("Text_count", count.has_value());
    cell.setSwallowing(false);
    showWhileHeld(cell, "Layer_HeroSkillDetail",
                  [item](Node& panel) { showHeroMaterialDetail(panel, item); });
}

void setHeroSkillStars(Node& row, int count)
{
    constexpr int MOST = 4;
    row.removeChildren();
    for (int star = 0; star < std::min(count, MOST); ++star)
        row.add(loadLayout("heroSkillStar"));
}
