// A ship, in the city's waters or at sea: it sails like any actor walks, and draws a wave while it does.
#pragma once

#include "game/actors/actor.hpp"

// `icon` is that of the ship's row, "10001" to "10003". Other ships make no wave.
Actor& addHarbourShip(Node& layer, std::string_view icon, Vec2 place);
