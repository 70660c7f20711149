// Nodes that are costly to make wait here between their uses, outside every scene and for as long as the
// session lasts. The pool only saves time: who finds nothing in it makes the node.
//
//     NodePtr figure = getGlobalPoolItem({PoolKind::HERO_MODEL, hero.modal});
//     addGlobalPoolItem({PoolKind::HERO_MODEL, hero.modal}, shown.detach());
#pragma once

#include "engine/scene/node.hpp"

enum class PoolKind
{
    SERVANT_CELL, // by the hero's id
    ARMY_MODEL,   // by the soldier's figure
    HERO_MODEL
};

// Nodes with one tag can stand in for each other.
struct PoolTag
{
    PoolKind kind;
    std::int64_t number = 0;

    friend auto operator<=>(const PoolTag&, const PoolTag&) = default;
};

void addGlobalPoolItem(PoolTag tag, NodePtr node);
// nullptr if there is none. The node is as its last user left it.
[[nodiscard]] NodePtr getGlobalPoolItem(PoolTag tag);
[[nodiscard]] std::ptrdiff_t pooledItems(PoolKind kind);
void cleanUpGlobalItemsPoolByTag(PoolKind kind);
