// What the shops are paid with, beside diamonds. Most reach a client only with their shop's list.
#include "data/config/currencies.hpp"
#include "net/codes.hpp"
#include "realm/goods.hpp"

namespace realm {
namespace {

void tellPrestige(const Player& player, const ItemAmounts&, Process)
{
    player.send(MsgCode::CITYSTATE_RLFALSHPRESTIGE, JsonWriter().member("value", owned(player, PRESTIGE)));
}

void describePrestige(Player& player, JsonWriter& record)
{
    record.member("prestige", owned(player, PRESTIGE));
}

const Feature currencies({
    .name = "currencies",
    .hooks = {Purse{.item = PRESTIGE, .shortage = {"PRESTIGE_NOT_ENOUGH"}, .tell = tellPrestige},
              Purse{.item = SUMMON_POINTS}, Purse{.item = SACRED_EMBLEM}, Purse{.item = SILVER_COIN},
              Purse{.item = MOON_CAKE}, Purse{.item = HERO_SOUL}},
    .describe = describePrestige,
});

} // namespace
} // namespace realm
