#include "heroes/level_up.hpp"

#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "game/hero_card.hpp"
#include "kit/hold.hpp"
#include "kit/number_text.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "net/msg/heroes.hpp"
#include "rules/hero_growth.hpp"
#include "rules/heroes.hpp"

#include <algorithm>

namespace heroes {
namespace {

constexpr int CELLS = 4;

ServantData recordOf(HeroId id)
{
    const ServantData* const hero = session().user.get<HeroesPart>().find(id);
    return hero ? *hero : ServantData();
}

std::int64_t expOf(const EtcItemData& stack)
{
    return std::int64_t(session().config[stack.defid].useEffect);
}

std::vector<EtcItemData> getExpEtcWithSort()
{
    std::vector<EtcItemData> stacks;
    for (const auto& [uid, stack] : session().user.get<ItemsPart>().pkg)
        if (session().config[stack.defid].useType == ITEM_USE_TYPE_SERVANTEXP)
            stacks.push_back(stack);
    std::ranges::sort(stacks, {}, expOf);
    return stacks;
}

// The longer an item is held, the more of it go at once.
int overlay(int ticks)
{
    return ticks < 6 ? 1 : ticks < 10 ? 5 : std::min(ticks / 10 * 10, 50);
}

class LevelUp : public Screen
{
public:
    explicit LevelUp(HeroId hero) : Screen("ServantLevelUp", {.popIn = "bg"}), hero_(hero)
    {
        setShown("Btn_upgrade", false);
        for (int cell = 0; cell < CELLS; ++cell)
            repeatWhileHeld(widget(concat("Item_", cell + 1)),
                            {.tick = [this, cell](int before) { feed(cell, overlay(before)); },
                             .released = [this, cell](int ticks) { release(cell, ticks); }});
        keepFresh([this] { refresh(); });
    }

private:
    // A press goes on with the stacks that it began with.
    void refresh()
    {
        if (pending_ > 0)
            return;
        stacks_ = getExpEtcWithSort();
        shown_ = recordOf(hero_);
        show();
    }

    void feed(int cell, std::int64_t batch)
    {
        if (cell >= std::ssize(stacks_))
            return;
        EtcItemData& stack = stacks_[std::size_t(cell)];
        const std::int64_t count =
            feedHero(session().config, shown_, session().config[stack.defid], std::min(batch, stack.count));
        stack.count -= count;
        pending_ += int(count);
        show();
    }

    void release(int cell, int ticks)
    {
        if (ticks == 0)
            feed(cell, 1);
        if (const int count = std::exchange(pending_, 0); count > 0)
            send(msg::servantUpgrade(hero_, count, stacks_[std::size_t(cell)].uid));
        else if (shown_.lv >= maxHeroLevel(session().config))
            showTips(tr("CN2_10049"), Tip::Red);
    }

    void show()
    {
        showHeroCard(the("Panel_card"), shown_);
        showFigures(*this, hero_, shown_.lv, shown_.step);
        const std::int64_t needed = getNextLevelExp(session().config, shown_.lv);
        const std::int64_t exp = shown_.lv >= maxHeroLevel(session().config) ? needed : shown_.exp;
        setText("Text_curExp", concat(numberText(exp), " / ", numberText(needed)));
        the<Bar>("Slider_exp").setPercent(needed > 0 ? 100 * float(exp) / float(needed) : 0);
        setText("Text_Hint",
                stacks_.empty() ? tr("SERVANTLEVELUP_TEXT_ADDRESS_P1") : tr("SERVANT_TEXT_UPGRADE_HINT"));
        for (int cell = 0; cell < CELLS; ++cell) {
            Node& place = the(concat("Item_", cell + 1));
            place.setVisible(cell < std::ssize(stacks_));
            if (cell < std::ssize(stacks_))
                showItem(Form(place).the("Cell"), stacks_[std::size_t(cell)].defid,
                         stacks_[std::size_t(cell)].count, ItemTap::Nothing);
        }
    }

    const HeroId hero_;
    ServantData shown_; // ahead of the record during a press
    std::vector<EtcItemData> stacks_;
    int pending_ = 0; // fed in this press, and not yet sent
};

class StageUp : public Screen
{
public:
    explicit StageUp(HeroId hero) : Screen("ServantLevelUp", {.popIn = "bg"}), hero_(hero)
    {
        setText("Text_title", tr("SERVANT_TEXT_STAGEUP_TITLE"));
        setShown("Panel_Exp", false);
        onClick("Btn_upgrade", [this] { promote(); });
        keepFresh([this] { show(); });
    }

private:
    void show()
    {
        const ServantData hero = recordOf(hero_);
        const HeroStageRow* const next = getStageAttribute(session().config, hero_, hero.step + 1);
        showHeroCard(the("Panel_card"), hero);
        showFigures(*this, hero_, hero.lv, hero.step);
        setActive("Btn_upgrade", next);
        setText("Text_Hint", next ? std::string(tr("HERO_STAGE_NEEDS_LEVEL", next->levelLimit))
                                  : std::string(tr("CN2_10303")));
        for (int cell = 0; cell < CELLS; ++cell) {
            Node& place = the(concat("Item_", cell + 1));
            const bool needed = next && cell < std::ssize(next->materials);
            place.setVisible(needed);
            if (needed)
                showMaterial(Form(place), next->materials[std::size_t(cell)]);
        }
    }

    static void showMaterial(const Form& place, const std::pair<ItemId, int>& need)
    {
        const std::int64_t held = session().user.get<ItemsPart>().countOf(need.first);
        showItem(place.the("Cell"), need.first);
        place.setText("Text_EtcNum", concat(held, " / ", need.second));
        place.the<Text>("Text_EtcNum").setColourName(held < need.second ? "bad" : "good");
    }

    void promote()
    {
        if (!canUpStep(recordOf(hero_)))
            return showTips(tr("CN2_10304"), Tip::Red);
        ask(msg::servantStageUp(hero_), [this](const Content&) {
            for (const auto& [opensAt, skill] : session().config[hero_].skills)
                if (opensAt == recordOf(hero_).step)
                    showTips(tr("SERVANT_SKILL_UNLOCK_HINT", session().config[skill].skillname));
        });
    }

    const HeroId hero_;
};

} // namespace

void openLevelUp(HeroId hero)
{
    open<LevelUp>(hero);
}

void openStageUp(HeroId hero)
{
    open<StageUp>(hero);
}

void showFigures(const Form& form, HeroId hero, int level, int stage)
{
    const HeroAttributes worth = getAttribute(session().config, hero, level, stage);
    const std::string& name = session().config[hero].name;
    form.setText("Text_heroName", stage > 1 ? concat(name, " +", stage - 1) : name);
    form.setText("Text_Attack", getPower(worth));
    Form(form.the("Text_ATK")).setText("Text_value", worth.attack);
    Form(form.the("Text_Defense")).setText("Text_value", worth.defense);
    Form(form.the("Text_HP")).setText("Text_value", worth.hp);
}

} // namespace heroes
