// The lord's heroes. They come all at once, and then change one by one.
#include "data/player/heroes.hpp"
#include "model/session.hpp"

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

const Handles heroes({
    {MsgCode::SERVANT_LIST, servantList},
    {MsgCode::SERVANT_SUMMON, servantSummon},
    {MsgCode::SERVANT_UPGRADE, servantUpgrade},
    {MsgCode::SERVANT_STAGE_UP, servantStageUp},
});

} // namespace
