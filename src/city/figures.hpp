// Whoever stands or walks on the city's land.
#pragma once

#include "city/map_layer.hpp"
#include "game/actors/actor.hpp"

// Workers hurry; while they work, their movements are played at speed 1.
inline constexpr float WORKER_HURRIES = 2;

Actor& addFigure(MapLayer& map, std::string_view armature, Vec2 place);
// They differ in their clothes.
Actor& addWorker(MapLayer& map, Vec2 place);
