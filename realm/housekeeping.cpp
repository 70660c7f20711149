#include "realm/housekeeping.hpp"

#include "realm/deeds.hpp"

namespace realm {
namespace {

constexpr std::string_view NIGHT = "night";

void forgetOld(World& world)
{
    for (const Forgets& feature : hooks<Forgets>())
        feature.old(world);
    world.setTimer(NIGHT, 0, (dayOf(world.now()) + 1) * 24h);
}

const Feature feature({
    .name = "housekeeping",
    .realmTimers = {{NIGHT, [](World& world, std::int64_t) { forgetOld(world); }}},
    .open = forgetOld,
});

} // namespace
} // namespace realm
