// What actors do by themselves, for as long as they stand on a map.
#pragma once

#include "game/actors/actor.hpp"

// Walks about its place without a rest, as sheep do.
void graze(Actor& actor, Vec2 centre);
// Stands at its place and now and then takes a few steps, as soldiers and heroes do.
void standby(Actor& actor, Vec2 centre, std::string_view walk = MANI_STATE_MOVE);
// Walks the same way for ever, each time from its first point.
void patrol(Actor& actor, const Actor::Path& path);
