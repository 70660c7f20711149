#include "data/player/heroes.hpp"

ServantData::ServantData(const Json& c)
    : id(c["id"].toInt()), exp(c["exp"].toInt()), lv(int(c["lv"].toInt(1))), step(int(c["step"].toInt(1))),
      state(ServantState(c["state"].toInt(int(ServantState::SERVANT_STATE_FREE))))
{}

ServantData* HeroesPart::find(HeroId hero)
{
    const auto found = servant.find(hero);
    return found != servant.end() ? &found->second : nullptr;
}
