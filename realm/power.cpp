// A lord's power is the sum of what the features' `power` say. The lord's row keeps it, for ranks to sort by.
#include "net/codes.hpp"
#include "realm/player.hpp"

namespace realm {
namespace {

void settlePower(Player& player)
{
    std::int64_t sum = 0;
    for (const FeatureParts& feature : Feature::all())
        if (feature.power)
            sum += feature.power(player);
    if (player.db().has("SELECT 1 FROM lord WHERE id = ? AND power = ?", player.id(), sum))
        return;
    player.db().run("UPDATE lord SET power = ? WHERE id = ?", sum, player.id());
    player.send(MsgCode::ROLE_FIGHT_UPDATE, JsonWriter().member("v", sum));
}

const Feature power({
    .name = "power",
    .settle = settlePower,
    .comesFirst = 50, // goals and badges read it
});

} // namespace
} // namespace realm
