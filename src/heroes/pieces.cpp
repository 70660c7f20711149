#include "heroes/pieces.hpp"

#include "data/config/lord.hpp"
#include "data/texts.hpp"
#include "game/hero_card.hpp"
#include "kit/form.hpp"
#include "model/session.hpp"
#include "rules/heroes.hpp"

#include <array>
#include <charconv>

namespace heroes {

void showFigures(const Form& form, const ServantData& hero)
{
    const HeroAttributes worth = getAttribute(session().config, hero.id, hero.lv, hero.step);
    const std::string& name = session().config[hero.id].name;
    form.setText("Text_heroName", hero.step > 1 ? concat(name, " +", hero.step - 1) : name);
    form.the<Text>("Text_heroName").setColourName(heroNameColour(hero.id));
    form.setText("Text_heroLevel", tr("USE_LEVEL", hero.lv));
    form.setText("Text_ATK/Text_value", worth.attack);
    form.setText("Text_Defense/Text_value", worth.defense);
    form.setText("Text_HP/Text_value", worth.hp);
}

double shownPercent(double share)
{
    std::array<char, 32> digits{};
    const double percent = std::max(0.0, share * 100 - 0.005);
    const char* const end =
        std::to_chars(digits.begin(), digits.end(), percent, std::chars_format::fixed, 2).ptr;
    return parseNumber({digits.data(), end}).value_or(0);
}

bool isPercent(const std::string& property)
{
    const LordInfoRow* const row = session().config.all<LordInfoRow>().find(property);
    return row && row->isPercent;
}

void addBonusLine(std::vector<RichRun>& text, const std::string& property, std::string_view amount,
                  std::string_view look)
{
    const LordInfoRow* const row = session().config.all<LordInfoRow>().find(property);
    if (!row)
        return;
    if (!text.empty())
        text.push_back(rich::lineBreak());
    text.push_back(rich::text(row->name + ' ', concat(look, " ink")));
    text.push_back(rich::text(concat('+', amount), concat(look, " good")));
}

} // namespace heroes
