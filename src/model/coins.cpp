// The shops' own currencies, which their lists and purchases mention in passing.
#include "data/player/coins.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

void takeContribution(Session& session, const Content& c)
{
    CoinsPart& coins = session.user.get<CoinsPart>();
    take(c["gongxian"], coins.gongxian);
    coins.gongxianIsTold |= c.has("gongxian");
}

void takeShopCoins(Session& session, const Content& c)
{
    takeContribution(session, c);
    CoinsPart& coins = session.user.get<CoinsPart>();
    take(c["silverCoin"], coins.silverCoin);
    take(c["sacredEmblem"], coins.sacredEmblem);
    take(c["moonCake"], coins.moonCake);
    take(c["heroSoul"], coins.heroSoul);
}

void takePoints(Session& session, const Content& c)
{
    take(c["drawCardIntegrall"], session.user.get<CoinsPart>().drawCardIntegrall);
}

const Handles coins({
    {MsgCode::SHOP_INIT, takeShopCoins},
    {MsgCode::SHOP_BUY, takeShopCoins},
    {MsgCode::CITYSTATE_SHOPLIST,
     [](Session& s, const Content& c) { take(c["prestige"], s.user.lord.prestige); }},
    {MsgCode::FAMILY_TECH_GIVEN, takeContribution},
    {MsgCode::ACTIVITY_INIT_VIEW, takePoints},
    {MsgCode::ACTIVITY_UPDATE_DETAIL, takePoints},
});

} // namespace
