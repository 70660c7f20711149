#include "model/domain.hpp"

#include "model/cross_war.hpp"
#include "model/map.hpp"
#include "model/session.hpp"
#include "rules/properties.hpp"
#include "rules/troops.hpp"

Domain& domainOf(Session& session, const Content& message)
{
    if (message.from() == Server::Cross)
        return session.user.get<CrossPlacePart>();
    return session.user.home;
}

void takeDomain(Session& session, const Content& message)
{
    Domain& domain = domainOf(session, message);
    take(message["x"], domain.x);
    take(message["y"], domain.y);
    take(message["lansize"], domain.lansize);
}

const Domain& shownDomain()
{
    if (gameMapKind() == MapKind::Cross)
        return session().user.get<CrossPlacePart>();
    return session().user.home;
}

std::string landCountText()
{
    const Player& user = session().user;
    const std::int64_t most = gameMapKind() == MapKind::Cross
                                  ? user.get<CrossPlacePart>().Maxlansize
                                  : wholePart(propertyOf(user.lord.propertyValue, "LandNumAdd"));
    return concat(shownDomain().lansize, '/', most);
}
