// Items that aren't used up in the backpack, but lead to where they are needed.
#pragma once

#include "data/config/items.hpp"
#include "game/scenes.hpp"

namespace bag {

struct ItemWay
{
    std::vector<ItemUse> uses;
    const Opener<>* screen = nullptr; // none for the random move and the new name: the backpack asks

    enum class Reach
    {
        Everywhere,
        HomeServer,
        City
    } reach = Reach::Everywhere;
    bool closesBag = false;

    // What must stand, and the text's key for where it doesn't.
    std::string_view building{};
    int level = 1;
    std::string_view lacking{};

    [[nodiscard]] bool isOpenIn(GameState scene) const;
    void follow() const;
};

// nullptr for what is used in the backpack itself.
[[nodiscard]] const ItemWay* wayOf(const ItemRow& item);
// Of an item that has a use: whether the scene allows it, and its feature exists.
[[nodiscard]] bool isUsableIn(GameState scene, const ItemRow& item);

} // namespace bag
