// Pop-ups that tell of items: of one, and of a list.
#pragma once

#include "data/config/items.hpp"
#include "kit/screen.hpp"

// What an item is and does, above all screens. The cells of showItem lead here by themselves.
void showPromotion(ItemId item, std::optional<std::int64_t> count = {});

// What is in a package or a chest, or what came out of opened boxes. Messages' lists: data/item_amounts.hpp.
//
//     openChild<GiftDetailCell>(config[package].contents);
//     openChild<GiftDetailCell>(config[box].contents, OpenedBoxes{.count = 3, .confirmed = [this] { … }});
struct OpenedBoxes
{
    std::int64_t count = 1;            // each gave the whole list
    std::function<void()> confirmed{}; // not when it is closed in the corner
};

class GiftDetailCell : public Screen
{
public:
    explicit GiftDetailCell(const ItemAmounts& items, std::optional<OpenedBoxes> opened = {});
};
