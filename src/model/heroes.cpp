// The lord's heroes. They come all at once, and then change one by one.
#include "model/heroes.hpp"

#include "model/finds.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"
#include "rules/hero_growth.hpp"
#include "rules/heroes.hpp"

namespace {

void store(Session& session, const Json& record)
{
    const ServantData hero(record);
    if (hero.id)
        session.user.get<HeroesPart>().servant[hero.id] = hero;
}

ServantData* heroOf(Session& session, const Content& c)
{
    return session.user.get<HeroesPart>().find(HeroId(c["id"].toInt()));
}

void servantList(Session& session, const Content& c)
{
    if (!isList(c["list"]))
        return;
    session.user.get<HeroesPart>().servant.clear();
    for (const Json record : c["list"])
        store(session, record);
}

void servantSummon(Session& session, const Content& c)
{
    store(session, c);
}

void servantUpgrade(Session& session, const Content& c)
{
    if (ServantData* const hero = heroOf(session, c)) {
        take(c["exp"], hero->exp);
        take(c["level"], hero->lv);
    }
}

void servantStageUp(Session& session, const Content& c)
{
    if (ServantData* const hero = heroOf(session, c))
        take(c["step"], hero->step);
}

void drawCardInitData(Session& session, const Content& c)
{
    DrawCardData& data = session.user.get<HeroesPart>().drawCardData = {};
    const Millis wait(c["callCountDown"].toInt());
    data.isFree = wait <= Millis(0);
    data.callCountDown = EndTime(session.device.clock, wait);
    take(c["lastFreeNum"], data.lastFreeNum);
    take(c["freeDrawCardNum"], data.freeDrawCardNum);
    take(c["oneCost"], data.oneCost);
    take(c["tenCost"], data.tenCost);
    take(c["oneSenior"], data.oneSenior);
    take(c["tenSenior"], data.tenSenior);
    take(c["callRoll"], data.callRoll);
}

template<class Test>
HeroId firstOwnHero(Test test)
{
    for (const auto& [id, hero] : session().user.get<HeroesPart>().servant)
        if (test(hero))
            return id;
    return {};
}

const Handles handlers({
    {MsgCode::SERVANT_LIST, servantList},
    {MsgCode::SERVANT_SUMMON, servantSummon},
    {MsgCode::SERVANT_UPGRADE, servantUpgrade},
    {MsgCode::SERVANT_STAGE_UP, servantStageUp},
    {MsgCode::DRAWCARD_INITDATA, drawCardInitData},
    {MsgCode::HERO_INIT,
     [](Session& s, const Content& c) { s.user.get<HeroesPart>().heroDatas = c["list"]; }},
    {MsgCode::HERO_EQUIP_CHANGE,
     [](Session& s, const Content& c) { s.user.get<ItemsPart>().heroEquips = c["equip"]; }},
});

} // namespace

const ServantData* ownHero(HeroId hero)
{
    return session().user.get<HeroesPart>().find(hero);
}

ServantData heroAsShown(HeroId hero)
{
    if (const ServantData* const own = ownHero(hero))
        return *own;
    ServantData beginner;
    beginner.id = hero;
    return beginner;
}

std::vector<HeroId> ownHeroes()
{
    std::vector<HeroId> heroes;
    for (const auto& [id, hero] : session().user.get<HeroesPart>().servant)
        heroes.push_back(id);
    std::ranges::stable_sort(heroes, std::greater(), [](HeroId id) {
        return std::pair(session().config[id].quality, powerOfHero(id));
    });
    return heroes;
}

std::vector<HeroId> freeHeroes()
{
    std::vector<HeroId> heroes = ownHeroes();
    std::erase_if(heroes, [](HeroId hero) { return !isHeroFree(hero); });
    return heroes;
}

bool isHeroFree(HeroId hero)
{
    return ownHero(hero) && ownHero(hero)->state == ServantState::SERVANT_STATE_FREE;
}

std::int64_t powerOfHero(HeroId hero)
{
    return ownHero(hero) ? getPower(session().config, *ownHero(hero)) : 0;
}

std::int64_t heroMaterialsHeld(ItemId item)
{
    return session().user.get<ItemsPart>().countOf(item) + getArchItemHaveNum(item);
}

bool hasFragmentsFor(HeroId hero)
{
    const auto& [fragment, needed] = session().config[hero].materials;
    return heroMaterialsHeld(fragment) >= needed;
}

const HeroStageRow* stageInView(const ServantData& hero)
{
    const HeroStageRow* const next = getStageAttribute(session().config, hero.id, hero.step + 1);
    return next ? next : getStageAttribute(session().config, hero.id, hero.step);
}

bool canUpStep(const ServantData& hero)
{
    const HeroStageRow* const stage = stageInView(hero);
    return stage && std::ranges::all_of(stage->materials, [](const auto& need) {
               return heroMaterialsHeld(need.first) >= need.second;
           });
}

bool canStageUp(const ServantData& hero)
{
    const HeroStageRow* const stage = stageInView(hero);
    return stage && stage->step > hero.step && hero.lv >= stage->levelLimit && canUpStep(hero);
}

HeroId getServantWhoCanSummon()
{
    for (const HeroRow& hero : session().config.all<HeroRow>())
        if (!ownHero(hero.id) && canServe(hero, session().user.lord.countryId) && hasFragmentsFor(hero.id))
            return hero.id;
    return {};
}

HeroId getServantWhoCanLevelUp()
{
    return firstOwnHero([](const ServantData& hero) { return hero.lv < maxHeroLevel(session().config); });
}

HeroId getServantWhoCanStageUp()
{
    return firstOwnHero(canStageUp);
}
