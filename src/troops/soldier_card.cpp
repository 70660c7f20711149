// The card of a kind of soldier or trap: its figures with what the lord adds to them, and its skills.
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/open/troops.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "rules/troops.hpp"
#include "troops/pieces.hpp"

namespace troops {
namespace {

class SoldierInfoLayer : public Screen
{
public:
    SoldierInfoLayer(const SoldierRow& soldier, std::int64_t owned)
        : Screen("soldlierInfoLayer", {.popIn = "bg"}), isTrap_(soldier.isTrap())
    {
        setText("name", soldier.name);
        setPicture("Image_icon", soldierIcon(soldier));
        setText("Text_type",
                isTrap_ ? tr("USE_TRAP_TYPE")
                        : tr("LABEL_AND_VALUE", tr("USE_ARM_TYPE"), soldierBigType(soldier.bigType)));
        setText("Text_level", tr("TID_SOLDIER_LEVEL", soldier.level));
        setText("Text_num", concat(tr("POSSESS"), ' ', numberText(owned)));
        if (soldier.bigType == SoldierKind::Ship)
            showAsShip(owned > 0);

        const SoldierBonus bonus = bonusOf(session().config, soldier, session().user.lord.propertyValue);
        showImproved("Text_attack", soldier.attack, bonus.attack);
        showImproved("Text_defense", soldier.defense, bonus.defense);
        showImproved("Text_hp", soldier.hp, bonus.hp);
        showFigure("Text_speed", soldier.speed);
        showFigure("Text_carry", soldier.carry);
        showFigure("Text_range", soldier.atkRange);
        setShown("Panel_upkeep", soldier.upkeep > 0);
        setText("Text_foodCost", concat(decimalText(soldier.upkeep / 10.0), '/', tr("USE_HOUR")));
        showSkills(soldier.skill);
    }

private:
    void showAsShip(bool isBuilt)
    {
        setPicture("Image_stage", "stage/sea");
        setText("Text_carryLabel", tr("SHIP_TEXT_WIEIGHT"));
        setText("Text_speedLabel", tr("SHIP_TEXT_SPEED"));
        setText("Text_num", isBuilt ? tr("SHIP_TEXT_BUILDED") : tr("SHIP_TEXT_WILL_BUILD"));
        the<Text>("Text_num").setColourName(isBuilt ? "good" : "bad");
    }

    void showFigure(std::string_view name, int figure)
    {
        setText(name, isTrap_ && figure == 0 ? "-" : numberText(figure));
    }

    void showImproved(std::string_view name, int figure, double bonus)
    {
        showFigure(name, figure);
        setText(concat(name, "Add"), bonus == 0 ? "" : concat(" + ", numberText(wholePart(bonus * figure))));
    }

    void showSkills(std::vector<SoldierSkillId> skills)
    {
        std::erase_if(skills, [](SoldierSkillId id) { return !session().config.find(id); });
        showEach(the<ListView>("List_skills"), skills, [](const Form& row, SoldierSkillId id) {
            const SoldierSkillRow& skill = session().config[id];
            row.setText("Text_skillName", skill.name);
            row.setText("Text_skillDesc", skill.desc);
        });
    }

    const bool isTrap_;
};

const Provides card(openSoldierCard, [](SoldierId soldier, std::int64_t owned) {
    open<SoldierInfoLayer>(session().config[soldier], owned);
});

} // namespace
} // namespace troops
