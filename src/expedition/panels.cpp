#include "expedition/panels.hpp"

#include "data/config/map.hpp"
#include "data/number_text.hpp"
#include "data/player/army.hpp"
#include "data/texts.hpp"
#include "kit/time_text.hpp"
#include "model/map.hpp"
#include "model/session.hpp"

namespace expedition {
namespace {

struct End
{
    std::string name;
    int level = 0;
    std::optional<std::int64_t> defense{};
    std::int64_t soldiers = 0;
    std::optional<std::int64_t> capacity{};
};

// The city where there is no stronghold.
End endAt(const std::optional<BastionData>& stronghold)
{
    if (stronghold)
        return {stronghold->name, stronghold->lv, stronghold->defense, stronghold->getArmyNum(),
                session().config[BastionId(stronghold->lv)].num};
    const OverLordData* const lord = getUserLordData();
    return {session().user.lord.name, session().user.lord.lv,
            lord ? std::optional(lord->cityDefense) : std::nullopt, getCityArmyNum()};
}

void showEnd(const Form& side, const End& end, std::int64_t change)
{
    side.setText("Strong_name", end.name);
    side.setText("Strong_level", tr("USE_LEVEL", end.level));
    side.setText("Strong_defense", end.defense ? numberText(*end.defense) : "????");
    side.setText("Strong_army", concat(numberText(end.soldiers + change),
                                       end.capacity ? '/' + numberText(*end.capacity) : ""));
    side.the<Text>("Strong_army")
        .setColourName(end.capacity && end.soldiers + change > *end.capacity ? "bad" : "ink");
}

} // namespace

void setArchInfo(const Form& screen, Expedition& march)
{
    const Config& config = session().config;
    for (const int count : DIG_COUNTS) {
        const Form place(screen.the(numbered("Panel_Num", count)));
        const std::int64_t needed = count * digLoad(config);
        const bool canCarry = march.load() >= needed;
        place.setText("Button_time", count > 1 ? tr("USE_ORDERS", count) : tr("USE_ORDER", count));
        place.setActive("Button_time", canCarry);
        place.setText("Text_overLoad", canCarry ? "" : concat(tr("ARMY_BEAR_LOAD"), '>', numberText(needed)));
        if (canCarry && session().user.wealth.currentPower >= count * digStamina(config))
            march.digs = count;
    }
    march.digs = std::max(march.digs, DIG_COUNTS.front());
}

void showDigs(const Form& screen, const Expedition& march)
{
    for (const int count : DIG_COUNTS)
        Form(screen.the(numbered("Panel_Num", count))).setShown("Image_light", count == march.digs);
    const Millis time = digTime(session().config, march.distance()) * march.digs;
    screen.setText("Text_costTime", tr("LABEL_AND_VALUE", tr("ARMY_CONSUME_TIME"), formartSecTime(time)));
}

void setStrongData(const Form& screen, const Expedition& march)
{
    const MarchPlan& plan = march.plan;
    const bool returns = plan.status == STRONG_ARMY_RETURN;
    const std::int64_t moving = march.soldiers.total();
    showEnd(Form(screen.the("Strong_left")), endAt(returns ? plan.stronghold : plan.otherStronghold),
            -moving);
    showEnd(Form(screen.the("Strong_right")), endAt(returns ? std::nullopt : plan.stronghold), moving);
    screen.setText("Strong_distance",
                   tr("LABEL_AND_VALUE", tr("ARMY_DISANCE_USABLE"), fixedText(march.distance(), 1)));
    screen.setActive("Button_Battle", moving <= march.room());
}

std::int64_t getCityArmyNum()
{
    return sumOf(Selection(session().config, session().user.get<ArmyPart>().soldierData, {}).available());
}

} // namespace expedition
