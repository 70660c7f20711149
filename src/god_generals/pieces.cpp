#include "data/number_text.hpp"
#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "game/actors/effects.hpp"
#include "game/hero_details.hpp"
#include "god_generals/hall.hpp"
#include "kit/copies.hpp"
#include "kit/countdown.hpp"
#include "kit/hold.hpp"
#include "kit/icons.hpp"

namespace god_generals {
namespace {

void showSkill(const Form& cell, const GodSkillRow& skill, bool isOpen)
{
    cell.setPicture("Image_skill", godSkillIcon(skill));
    cell.the<Image>("Image_skill").setGrey(!isOpen);
    setHeroSkillStars(cell.the("Panel_stars"), isOpen ? skill.star : 0);
    Node& glow = cell.the("Node_glow");
    glow.removeChildren();
    if (skill.skilltype == GodSkillRow::Active)
        glow.add(createAnimation(isOpen ? "shenjiang_jineng_hong" : "shenjiang_jineng_an", heroSkillAni))
            .setScale(0.8f);
    showWhileHeld(cell.widget("Button_skill"), "Layer_HeroSkillDetail", [&skill](Node& panel) {
        showSkillDetail(panel, godSkillIcon(skill), skill.skillname, skill.skilldesc);
    });
}

} // namespace

const std::array<BookBonus, 3> BOOK_BONUSES{{
    {"Panel_attack", "FORTIDENTIFYVIEW_NODE_PROERTY_TEXT_PRE_P1"_key, &HeroBookRow::atkplus},
    {"Panel_defense", "FORTIDENTIFYVIEW_NODE_PROERTY_TEXT_PRE_P2"_key, &HeroBookRow::defplus},
    {"Panel_damage", "FORTIDENTIFYVIEW_NODE_PROERTY_TEXT_PRE_P3"_key, &HeroBookRow::dmgplus},
}};

GodBookPart& book()
{
    return session().user.get<GodBookPart>();
}

const FortHeroesPart& heroes()
{
    return session().user.get<FortHeroesPart>();
}

std::int64_t ownedOf(ItemId item)
{
    return session().user.get<ItemsPart>().countOf(item);
}

void showSpecialItem(Node& cost, ItemId item, std::int64_t need)
{
    cost.setVisible(bool(item));
    if (!item)
        return;
    const Form form(cost);
    form.setPicture("Image_icon", getItemIcon(item));
    form.setText("Text_amount", need);
    form.the<Text>("Text_amount").setColourName(need > ownedOf(item) ? "bad" : "ink");
}

void showGodGeneral(const Form& page, int icon, bool grey)
{
    page.setPicture("Image_sky", concat("god-sky/", icon));
    page.setPicture("Image_hero", heroBgHeadIcon(icon));
    page.the<Image>("Image_hero").setGrey(grey);
}

void showStars(Node& row, int halves, bool grey)
{
    showCopies(row, "godStar", std::size_t(halves + 1) / 2, [halves, grey](Node& node, std::size_t index) {
        const Form star(node);
        star.setShown("Image_full", int(index) < halves / 2);
        for (const std::string_view part : {"Image_full", "Image_half"})
            star.the<Image>(part).setGrey(grey);
    });
}

void showSkills(Node& row, const HeroBookRow& level, GodSkillId next)
{
    showCopies(row, "godSkill", level.showskill.size(), [&level, next](Node& node, std::size_t index) {
        const HeroBookRow::Skill& skill = level.showskill[index];
        showSkill(Form(node), session().config[skill.id], skill.isOpen);
        Form(node).setShown("Panel_nextOpen", skill.id == next);
    });
}

void showBonus(const Form& screen, const BookBonus& bonus, double now, std::optional<double> next)
{
    const Form line(screen.the(bonus.widget));
    line.setText("Text_pre", tr(bonus.name));
    line.setText("Text_now", concat('+', percentText(now)));
    line.setShown("Panel_next", next.has_value());
    line.setText("Text_next", concat('+', percentText(next.value_or(0))));
}

} // namespace god_generals
