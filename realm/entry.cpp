// The way into the city. A client builds it when the last answer arrives, from what it knows by then: so
// every list goes out before.
#include "realm/entry.hpp"

#include "net/codes.hpp"

namespace realm {
namespace {

void greet(Player& player)
{
    for (const Enters& feature : hooks<Enters>())
        feature.forget(player);
    tellLists(player);
}

void enterCity(Player& player, const Json&)
{
    greet(player);
    JsonWriter record;
    for (const FeatureParts& feature : Feature::all())
        if (feature.describe)
            feature.describe(player, record);
    player.send(MsgCode::ROLE_INFO, record);
}

void returnToCity(Player& player, const Json&)
{
    greet(player);
    player.send(MsgCode::ROLE_DATELINE_DATA);
}

const Feature entry({
    .name = "entry",
    .requests = {{MsgCode::ROLE_INFO, enterCity}, {MsgCode::ROLE_DATELINE_DATA, returnToCity}},
});

} // namespace

void tellLists(Player& player)
{
    for (const FeatureParts& feature : Feature::all())
        if (feature.tell)
            feature.tell(player);
}

} // namespace realm
