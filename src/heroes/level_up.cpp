#include "heroes/level_up.hpp"

#include "data/number_text.hpp"
#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "game/actors/effects.hpp"
#include "game/hero_card.hpp"
#include "game/material_info.hpp"
#include "game/refusals.hpp"
#include "game/sound.hpp"
#include "heroes/pieces.hpp"
#include "kit/copies.hpp"
#include "kit/hold.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "model/heroes.hpp"
#include "net/msg/heroes.hpp"
#include "rules/hero_growth.hpp"
#include "rules/heroes.hpp"
#include "rules/troops.hpp"

#include <algorithm>

namespace heroes {
namespace {

// The upper half of both panels: the hero as he stands, and how he grows.
class Rising : public Screen
{
protected:
    Rising() : Screen("ServantLevelUp", {.popIn = "bg"}) {}

    void showHero(const ServantData& hero)
    {
        showHeroCard(the("Panel_card"), hero, {.state = false});
        showFigures(*this, hero);
        setText("Panel_power/Text_value", getPower(session().config, hero));
    }

    void showLevelUpAni(const ServantData& from, const ServantData& to)
    {
        const HeroAttributes before = getAttribute(session().config, from.id, from.lv, from.step);
        const HeroAttributes after = getAttribute(session().config, to.id, to.lv, to.step);
        addAni("Panel_power", getPower(after) - getPower(before));
        addAni("Text_ATK", after.attack - before.attack);
        addAni("Text_Defense", after.defense - before.defense);
        addAni("Text_HP", after.hp - before.hp);
    }

    // On the card, unless one is still playing there.
    void addAnimation(std::string_view armature, float speed, float scale)
    {
        if (effect_)
            return;
        Node& card = the("servant_info");
        Armature& effect = box()->add(createAnimation(armature, playLevelAndStageUp));
        effect.setSpeed(speed);
        effect.setScale(scale);
        effect.setPosition(card.convertTo(*box(), card.bounds().centre()));
        effect_ = &effect;
        playEffect(MUSIC_EFFECT_CITY_END_UPGRADE);
    }

private:
    void addAni(std::string_view figure, std::int64_t gain)
    {
        if (gain <= 0)
            return;
        Panel& text = the(figure).add(loadLayout("heroGain"));
        text.setCorner({text.parent()->size().width - text.size().width, 0});
        Form(text).setText("Text_gain", "+" + numberText(gain));
        text.run(act::sequence(act::moveBy(0.8s, {0, 40}), act::fadeOut(0.2s), act::removeSelf()));
    }

    Weak<Node> effect_;
};

// --- Levels ---

double expOf(const EtcItemData& stack)
{
    return session().config[stack.defid].useEffect;
}

std::vector<EtcItemData> getExpEtcWithSort()
{
    std::vector<EtcItemData> stacks;
    for (const auto& [uid, stack] : session().user.get<ItemsPart>().pkg)
        if (session().config[stack.defid].useType == ITEM_USE_TYPE_SERVANTEXP)
            stacks.push_back(stack);
    std::ranges::stable_sort(stacks, {}, expOf);
    return stacks;
}

// The longer an item is held, the more of it go at once.
int overlay(int ticks)
{
    return ticks < 6 ? 1 : ticks < 10 ? 5 : std::min(ticks / 10 * 10, 50);
}

// A press feeds the panel's own copy of the hero, and its end sends all of it in one request.
class LevelUp : public Rising
{
public:
    explicit LevelUp(HeroId hero) : hero_(heroAsShown(hero))
    {
        keepFresh([this] {
            if (pending_ == 0)
                setUI();
        });
    }

private:
    void setUI()
    {
        pending_ = 0;
        held_.reset();
        settling_.stop();
        hero_ = heroAsShown(hero_.id);
        stacks_ = getExpEtcWithSort();
        setText("Text_Hint", hero_.lv >= maxHeroLevel(session().config) ? tr("CN2_10049")
                             : stacks_.empty()                          ? tr("SERVANT_TEXT_OBTAIN_EXP_HINT")
                                                                        : tr("SERVANT_TEXT_UPGRADE_HINT"));
        initEtc();
        initInformation();
    }

    void initEtc()
    {
        showCopies(the("Panel_etcList"), "heroItem", stacks_.size(), [this](Node& node, std::size_t index) {
            const Form cell(node);
            const EtcItemData& stack = stacks_[index];
            showItem(cell.the("Cell"), stack.defid, stack.count, ItemTap::Nothing);
            cell.setShown("Text_worth", false);
            cell.setShown("Text_count", true);
            cell.setText("Text_EtcNum", tr("HERO_EXP_OF_ITEM", shortNumber(wholePart(expOf(stack)))));
            repeatWhileHeld(dynamic_cast<Widget&>(node),
                            {.tick = [this, uid = stack.uid](int before) { setExp(uid, overlay(before)); },
                             .released = [this, uid = stack.uid](int ticks) { release(uid, ticks); }});
        });
    }

    void initInformation()
    {
        const std::int64_t needed = getNextLevelExp(session().config, hero_.lv);
        showHero(hero_);
        showExp(hero_.lv >= maxHeroLevel(session().config) ? needed : hero_.exp, needed);
    }

    void showExp(std::int64_t exp, std::int64_t needed)
    {
        setText("Text_curExp", concat(numberText(exp), " / ", numberText(needed)));
        the<Bar>("Slider_exp").setPercent(needed > 0 ? 100 * float(exp) / float(needed) : 0);
    }

    void setExp(StackId uid, std::int64_t batch)
    {
        const auto stack = std::ranges::find(stacks_, uid, &EtcItemData::uid);
        if (stack == stacks_.end() || (pending_ > 0 && held_ != uid)) // a second finger feeds nothing
            return;
        const ServantData before = hero_;
        const std::int64_t fed =
            feedHero(session().config, hero_, session().config[stack->defid], std::min(batch, stack->count));
        stack->count -= fed;
        pending_ += int(fed);
        held_ = uid;
        initEtc();
        if (hero_.lv == before.lv)
            return initInformation();
        addAnimation("servantStageUp", 0.5f, 0.7f);
        showLevelUpAni(before, hero_);
        const std::int64_t reached = getNextLevelExp(session().config, before.lv);
        showExp(reached, reached);
        settling_ = after(0.1s, [this] { initInformation(); });
    }

    // However the request ends, the record then takes the place of what was foretold.
    void release(StackId uid, int ticks)
    {
        if (ticks == 0)
            setExp(uid, 1);
        if (pending_ == 0 || held_ != uid)
            return;
        held_.reset();
        send(msg::servantUpgrade(hero_.id, pending_, uid),
             {.locks = "Panel_etcList", .ended = [this](Outcome) { setUI(); }});
    }

    ServantData hero_;
    std::vector<EtcItemData> stacks_;
    int pending_ = 0;             // items that were fed, and that the record doesn't know of yet
    std::optional<StackId> held_; // whose they are, until they are sent
    Started settling_;
};

// --- Stages ---

class StageUp : public Rising
{
public:
    explicit StageUp(HeroId hero) : hero_(hero)
    {
        setText("Text_title", tr("SERVANT_TEXT_STAGEUP_TITLE"));
        setText("title", tr("SERVANT_TEXT_STAGE_COMSUME"));
        setShown("Panel_Exp", false);
        setShown("Text_Hint", false);
        setShown("Panel_stage", true);
        setShown("Btn_upgrade", true);
        onClick("Btn_upgrade", [this] { promote(); });
        keepFresh([this] { setUI(); });
    }

    [[nodiscard]] const HeroStageRow* stage() const { return stageInView(heroAsShown(hero_)); }

private:
    static constexpr int LAST_STAGE = 7; // of any hero

    void setUI()
    {
        const ServantData hero = heroAsShown(hero_);
        const HeroStageRow* const stage = stageInView(hero);
        showHero(hero);
        showStages(hero);
        setActive("Btn_upgrade", hero.step < LAST_STAGE);
        setText("Btn_upgrade", hero.step < LAST_STAGE ? tr("SERVANT_BUTTON_STAGEUP") : tr("CN2_10303"));
        showCopies(the("Panel_etcList"), "heroItem", stage ? stage->materials.size() : 0,
                   [&](Node& cell, std::size_t index) {
                       showMaterial(Form(cell), stage->materials[index].first,
                                    stage->materials[index].second);
                       Form(cell).setShown("Text_EtcNum", hero.step < LAST_STAGE);
                   });
    }

    // A star for each promotion that the hero can have; those to come are grey.
    void showStages(const ServantData& hero)
    {
        int stage = 1;
        for (const NodePtr& star : the("Panel_stars").children()) {
            star->setVisible(getStageAttribute(session().config, hero.id, ++stage));
            dynamic_cast<Image&>(*star).setGrey(stage > hero.step);
        }
    }

    void showMaterial(const Form& cell, ItemId item, std::int64_t needed)
    {
        const std::int64_t held = heroMaterialsHeld(item);
        showItem(cell.the("Cell"), item, {}, ItemTap::Nothing);
        cell.onClick("Cell", [this, item] { openChild<MaterialInfo>(item); });
        cell.setText("Text_EtcNum", concat(held, " / ", needed));
        cell.the<Text>("Text_EtcNum").setColourName(held < needed ? "bad" : "good");
    }

    void promote()
    {
        const ServantData before = heroAsShown(hero_);
        if (!getStageAttribute(session().config, hero_, before.step + 1))
            return showTips(tr("CN2_10303"), Tip::Red);
        if (!canUpStep(before))
            return showTips(tr("CN2_10304"), Tip::Red);
        ask(msg::servantStageUp(hero_),
            [this, before](const Content&) {
                const ServantData promoted = heroAsShown(hero_);
                addAnimation("servantSummonWing", 0.7f, 0.8f);
                showLevelUpAni(before, promoted);
                skillUnlock(before.step, promoted.step);
            },
            {.rests = true});
    }

    void skillUnlock(int from, int to)
    {
        Seconds wait(0);
        for (const HeroSkillId skill : getServantUnlockedSkill(session().config[hero_], from, to)) {
            Panel& notice = box()->add(loadLayout("heroNotice"));
            Form(notice).setText("Text_notice",
                                 tr("SERVANT_SKILL_UNLOCK_HINT", session().config[skill].skillname));
            box()->arrange();
            notice.setOpacity(0);
            notice.run(act::sequence(act::delay(wait), act::fadeIn(0.2s), act::delay(1s), act::fadeOut(0.2s),
                                     act::removeSelf()));
            wait += 1.5s;
        }
    }

    const HeroId hero_;
};

// The server doesn't name the level that is lacking.
const OnRefusal lowLevel(Alert::RedTip, {"SERVANT_STEP_UNDO_LEVEL"}, [](const Refusal&) {
    const StageUp* const panel = openScreen<StageUp>();
    const HeroStageRow* const stage = panel ? panel->stage() : nullptr;
    if (stage)
        showTips(tr("PROMOTION_NEEDS_LEVEL", stage->levelLimit), Tip::Red);
    return stage != nullptr;
});

} // namespace

void openLevelUp(HeroId hero)
{
    open<LevelUp>(hero);
}

void openStageUp(HeroId hero)
{
    open<StageUp>(hero);
}

} // namespace heroes
