#include "game/exped_load_bar.hpp"

#include "data/config/constants.hpp"
#include "data/config/heroes.hpp"
#include "data/config/items.hpp"
#include "data/tagged_name.hpp"
#include "game/lord_card.hpp"
#include "kit/countdown.hpp"
#include "kit/form.hpp"
#include "kit/icons.hpp"
#include "kit/time_text.hpp"
#include "model/session.hpp"

namespace {

constexpr int LEGENDARY = 4; // the quality of heroes whose badge shines

void initHeroCell(Panel& row, const std::vector<HeroId>& heroes)
{
    row.removeChildren();
    for (const HeroId id : heroes) {
        const HeroRow* const hero = session().config.find(id);
        if (!hero)
            continue;
        Panel& badge = row.add(loadLayout("heroCell"));
        badge.setLook(getHeroQuality(hero->quality));
        Form(badge).setPicture("icon", getServantHeadIcon(id));
        Form(badge).setShown("ArmatureNode_shine", hero->quality == LEGENDARY);
    }
    row.setVisible(!row.children().empty());
}

void countRounds(Node& text, Bar& bar, Millis firstBegan, Millis round)
{
    const Clock& clock = session().device.clock;
    const Millis spent = std::max(0ms, clock.elapsed() - firstBegan) % round;
    const EndTime end(clock, round - spent, round);
    countDown(text, {.end = end, .format = [round](Millis left) { return formartSecTime(round - left); }});
    countDown(bar, {.end = end,
                    .then = [&text, &bar, firstBegan, round] { countRounds(text, bar, firstBegan, round); }});
}

} // namespace

ExpedLoadBar::ExpedLoadBar(const MarchLine& line) : Node("loadBar"), layout_(add(loadLayout("expedLoadBar")))
{
    layout_.setAnchor({0.5f, 0});
    layout_.setPosition({});
    initHeroCell(Form(layout_).the("Panel_heros"), line.hero);
    updateTime(line.end);
}

ExpedLoadBar::ExpedLoadBar(const HeroTroopLineData& troop, ItemId pet) : ExpedLoadBar(troop)
{
    const Form form(layout_);
    if (troop.uid != session().user.lord.uid) {
        const bool allied = !troop.shorName.empty();
        form.setShown("Node_owner", true);
        showOwnerPlate(form.the("Node_owner"), allied ? taggedName(troop.shorName, troop.name) : troop.name,
                       allied ? troop.flag : FlagId());
    } else if (const ItemRow* const item = session().config.find(pet)) {
        form.setShown("petCell", true);
        form.the("petCell").setLook(getQuality(item->quality));
        form.setPicture("Image_pet", getItemIcon(pet));
    }
    if (troop.status == HERO_TROOP_ACTION_EXPLORE)
        showExploreTime(form, "Text_time", "timeBar", troop);
}

void ExpedLoadBar::updateTime(const EndTime& end)
{
    Form(layout_).countDown("Text_time", end);
    Form(layout_).countDown("timeBar", end);
}

void showOwnerPlate(Node& plate, std::string_view name, FlagId flag)
{
    const Form form(plate);
    form.setText("Text_name", name);
    showFlag(form, "Image_flag", flag);
}

void showExploreTime(const Form& form, std::string_view text, std::string_view bar,
                     const HeroTroopLineData& troop)
{
    const auto seconds = std::int64_t(constant(session().config, ConstKey::CK_PVE_EXPLORE_TIME));
    const Millis round = std::chrono::seconds(std::max<std::int64_t>(seconds, 1));
    countRounds(form.the<Node>(text), form.the<Bar>(bar), troop.revTime + troop.countdown - round, round);
}
