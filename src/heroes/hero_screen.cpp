// The lord's own heroes and those whom he could summon, and what he can do for each.
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "game/greetings.hpp"
#include "game/hero_card.hpp"
#include "game/open/heroes.hpp"
#include "game/sound.hpp"
#include "heroes/hall.hpp"
#include "heroes/level_up.hpp"
#include "kit/guide.hpp"
#include "kit/help.hpp"
#include "kit/pointer.hpp"
#include "model/heroes.hpp"
#include "net/msg/heroes.hpp"
#include "rules/hero_growth.hpp"
#include "rules/heroes.hpp"

namespace heroes {
namespace {

std::vector<HeroId> obtained()
{
    std::vector<HeroId> heroes = ownHeroes();
    std::ranges::stable_partition(heroes, isHeroFree);
    return heroes;
}

// Those who can be summoned come first, by their fragments; then the others, by quality.
std::vector<HeroId> notObtained()
{
    std::vector<HeroId> heroes;
    for (const HeroRow& book : session().config.all<HeroRow>())
        if (!ownHero(book.id) && canServe(book, session().user.lord.countryId))
            heroes.push_back(book.id);
    std::ranges::stable_sort(heroes, std::greater(), [](HeroId id) {
        const HeroRow& book = session().config[id];
        return std::pair(hasFragmentsFor(id) ? heroMaterialsHeld(book.materials.first) : 0, book.quality);
    });
    return heroes;
}

int levelsToPromotion(HeroId hero)
{
    const ServantData shown = heroAsShown(hero);
    const HeroStageRow* const stage = stageInView(shown);
    return stage ? std::max(0, stage->levelLimit - shown.lv) : 0;
}

// Who can be promoted, or else who lacks least: materials are harder to come by than levels.
HeroId nextToPromote()
{
    const std::vector<HeroId> heroes = ownHeroes();
    const auto lack = [](HeroId id) {
        const ServantData& hero = *ownHero(id);
        const bool isLast = !getStageAttribute(session().config, id, hero.step + 1);
        return std::tuple(isLast, !canUpStep(hero), levelsToPromotion(id));
    };
    return heroes.empty() ? HeroId() : std::ranges::min(heroes, {}, lack);
}

void greet(HeroId hero)
{
    const std::string_view sound = greetingOf(session().config[hero].countryId);
    playEffect(sound.empty() ? MUSIC_EFFECT_N_EUROPE : sound);
}

// A new hero's card appears in the middle, spreads its wings, and flies to its place in the list.
class Summoning : public Screen
{
public:
    Summoning(HeroId hero, Node& listCard) : Screen("heroSummoned"), listCard_(&listCard)
    {
        listCard.setOpacity(0);
        showHeroPortrait(the("Panel_card"), hero);
        greet(hero);
        the("Panel_maskLayer").setOpacity(0);
        the("Panel_maskLayer").run(act::fadeIn(0.1s));
        flying_.moveAnchor({0.5f, 0.5f});
        flying_.setScale(LARGE);
        flying_.setOpacity(0);
        flying_.run(act::sequence(act::delay(0.1s), act::fadeIn(0.2s), act::call([this] { spread(); })));
    }

private:
    static constexpr float LARGE = 2.4f;

    Armature& play(std::string_view name)
    {
        auto& effect = *find<Armature>(name);
        effect.setVisible(true);
        effect.play("Animation", Armature::Repeat::Once);
        return effect;
    }

    void spread()
    {
        Armature& frame = play("Armature_rect");
        frame.setSpeed(0.5f);
        frame.setScale({0.52f, 0.71f}); // its drawing is square
        play("Armature_wing").onEnd([this] { fly(); });
    }

    void fly()
    {
        setShown("Armature_rect", false);
        setShown("Armature_wing", false);
        const Vec2 place = listCard_ ? listCard_->convertTo(*flying_.parent(), listCard_->bounds().centre())
                                     : flying_.position();
        flying_.run(
            act::sequence(act::parallel(act::scaleTo(0.5s, 1), act::moveTo(0.5s, place, ease::sineInOut)),
                          act::call([this] { land(); })));
    }

    void land()
    {
        if (listCard_)
            listCard_->setOpacity(1);
        playEffect(MUSIC_EFFECT_CITY_END_STUDY);
        play("Armature_break").onEnd([this] {
            flying_.setVisible(false);
            the("Panel_maskLayer").run(act::sequence(act::fadeOut(0.2s), act::call([this] {
                                                         close();
                                                         announce(GuideEvent::HeroSummonShown);
                                                     })));
        });
    }

    Node& flying_ = the("Node_summon");
    const Weak<Node> listCard_;
};

class ServantInfoView : public Hall
{
public:
    ServantInfoView()
    {
        setShown("Button_about", true);
        onClick("Button_about", [] { showHelp(HELP_HEROES); });
        onClick("Button_upgrade", [this] { openLevelUp(selected()); });
        onClick("Button_stageUp", [this] { openStageUp(selected()); });
        onClick("Button_forge", [this] { send(msg::servantSummon(selected())); });
        on(MsgCode::SERVANT_SUMMON, [this](const Content& c) { summoned(HeroId(c["id"].toInt())); });
        on(MsgCode::SERVANT_LIST, [this](const Content&) { formatViewDatas(); });
        formatViewDatas();
        keepFresh([this] { showCards(servantDatas_, unactivatedServantDatas_); });
        announce(GuideEvent::HeroesOpened, this);
    }

    void specifyCell(HeroId hero, HeroJump jump)
    {
        setAppoint(hero);
        const bool toLevels = jump == HeroJump::SERVANTLEVELUP || levelsToPromotion(hero) > 0;
        const std::string_view button = jump == HeroJump::SUMMON ? "Button_forge"
                                        : toLevels               ? "Button_upgrade"
                                                                 : "Button_stageUp";
        if (jump != HeroJump::NONE && selected() == hero && the<Button>(button).visible())
            pointAt(the<Button>(button));
    }

private:
    // Only when heroes come or go: a card doesn't move away under the finger as its hero rises.
    void formatViewDatas()
    {
        servantDatas_ = obtained();
        unactivatedServantDatas_ = notObtained();
    }

    void showActions(HeroId hero) override
    {
        const ServantData* const own = ownHero(hero);
        for (const std::string_view name : {"Text_heroLevel", "Button_upgrade", "Button_stageUp"})
            setShown(name, own);
        setShown("Image_canRise", own && canStageUp(*own));
        setShown("Button_forge", !own);
        setActive("Button_forge", hasFragmentsFor(hero));
    }

    void summoned(HeroId hero)
    {
        formatViewDatas();
        showCards(servantDatas_, unactivatedServantDatas_);
        if (!cardOf(hero))
            return;
        for (const HeroId earlier : servantDatas_) // whose show this one may cut short
            cardOf(earlier)->setOpacity(1);
        setAppoint(hero);
        box()->run(
            act::sequence(act::scaleTo(0.01s, 0.9f), act::scaleTo(0.02s, 1.1f), act::scaleTo(0.03s, 1)));
        openChild<Summoning>(hero, *cardOf(hero));
    }

    std::vector<HeroId> servantDatas_;
    std::vector<HeroId> unactivatedServantDatas_;
};

HeroId candidateFor(HeroJump jump)
{
    switch (jump) {
    case HeroJump::SUMMON:
        return getServantWhoCanSummon();
    case HeroJump::SERVANTLEVELUP:
        return getServantWhoCanLevelUp();
    case HeroJump::SERVANTSTAGEUP:
        return nextToPromote();
    case HeroJump::NONE:
        break;
    }
    return {};
}

const Provides screen(showServantInfoView, [] { openOnce<ServantInfoView>(); });

const Provides jumps(openHero, [](HeroId hero, HeroJump jump) {
    open<ServantInfoView>().specifyCell(hero ? hero : candidateFor(jump), jump);
});

const DisplayButtons button({{.name = "newHeroBtn",
                              .place = DisplayPlace::Menu,
                              .order = 30,
                              .icon = "heroes",
                              .caption = "IMG_CITY_HERO"_key,
                              .open = [] { showServantInfoView(); }}});

const DisplayHints
    dot({{"newHeroBtn", [] { return Hint::dot(getServantWhoCanSummon() || getServantWhoCanStageUp()); }}});

} // namespace
} // namespace heroes
