/*
 * Holds the one table that joins each resource's message key, its member of Stock, its codes and
 * its texts.
 */
#include "data/resources.hpp"

#include "net/codes.hpp"

// The columns follow the order of Resource's fields. firstLacking() goes by the rows, so food is
// named before gold when both are short.
constinit const std::array<Resource, 4> RESOURCES{{
    {"food", &Stock::food, FOOD_GET, MsgCode::ROLE_FOOD_UPDATE, "FOOD"_key, "icon/food",
     "BUILDINGLEVELUPLAYER_SHORT_OF_FOOD"_key, "FOOD_NOT_ENOUGH"},
    {"wood", &Stock::wood, WOOD_GET, MsgCode::ROLE_WOOD_UPDATE, "WOOD"_key, "icon/wood",
     "BUILDINGLEVELUPLAYER_SHORT_OF_WOOD"_key, "WOOD_NOT_ENOUGH"},
    {"stone", &Stock::stone, STONE_GET, MsgCode::ROLE_STONE_UPDATE, "STONE"_key, "icon/stone",
     "BUILDINGLEVELUPLAYER_SHORT_OF_STONE"_key, "STONE_NOT_ENOUGH"},
    {"gold", &Stock::gold, GOLD_GET, MsgCode::ROLE_GOLD_UPDATE, "GOLD"_key, "icon/gold",
     "BUILDINGLEVELUPLAYER_SHORT_OF_GOLD"_key, "GOLD_NOT_ENOUGH"},
}};
