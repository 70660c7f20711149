// Whoever guesses an account's password has to wait, and longer with each guess.
#pragma once

#include "realm/world.hpp"

namespace realm {

// Until then no password is looked at, not even the right one. Zero if there is nothing to wait for.
[[nodiscard]] Millis brakeLeft(World& world, std::int64_t account);
void noteWrongPassword(World& world, std::int64_t account);
void releaseBrake(World& world, std::int64_t account);

} // namespace realm
