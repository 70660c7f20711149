#include "data/player/heroes.hpp"

#include "engine/base/find.hpp"

ServantData::ServantData(const Json& c)
    : id(c["id"].toInt()), exp(c["exp"].toInt()), lv(int(c["lv"].toInt(1))), step(int(c["step"].toInt(1))),
      state(ServantState(c["state"].toInt(int(ServantState::SERVANT_STATE_FREE))))
{}

ServantData* HeroesPart::find(HeroId hero)
{
    return findIn(servant, hero);
}
