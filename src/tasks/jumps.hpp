// The ways to where a goal is reached. Each kind of goal has a row in one of three tables, by the scene in
// which its way is taken.
#pragma once

#include "data/goal.hpp"

#include <span>

namespace tasks {

struct Jump
{
    std::string_view kind;
    void (*go)(const Goal&);
    bool fromAfar = false; // a way of the city that also leaves the cross-server map and the sea
    bool toFort = false;   // a way of the world map that is only for members of an alliance
};

[[nodiscard]] std::span<const Jump> cityJumps();
[[nodiscard]] std::span<const Jump> worldJumps();

} // namespace tasks
