// The throne while nobody holds it.
#include "realm/player.hpp"

namespace realm {
namespace {

constexpr int THRONE_SHUT = 0;

void tellThrone(Player& player, const Json&)
{
    player.send(MsgCode::WORLD_THRONE_CREATE, JsonWriter().member("st", THRONE_SHUT));
}

const Feature feature({
    .name = "landmarks",
    .requests = {{MsgCode::WORLD_THRONE_CREATE, tellThrone}},
});

} // namespace
} // namespace realm
