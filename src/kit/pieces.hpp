// The small things that screens have in common. Each is a layout to be used by others,
//
//     <use layout="itemCell" name="Item_1"/>      <use layout="costLine" name="Cost_food"/>
//
// and a function that fills it. All of them may be called again at any time.
#pragma once

#include "data/config/items.hpp"
#include "engine/base/clock.hpp"

#include <functional>
#include <optional>
#include <string_view>

class Button;
class Node;
class Slider;

// Whatever shows a text: a label, a rich text, a button's caption, an input's contents.
void setTextOf(Node& node, std::string_view text);

// --- itemCell: picture, frame by quality, count ---
enum class ItemTap
{
    Promotion, // the pop-up that tells what it is
    Name,      // only its name, as a tooltip
    Nothing    // the tap is for what the cell lies in: a grid that selects it, a button
};
void showItem(Node& cell, ItemId item, std::optional<std::int64_t> count = {},
              ItemTap tap = ItemTap::Promotion);
// An empty slot.
void showNoItem(Node& cell);

// --- Rewards: a row, column or grid, filled with item cells ---
void showRewards(Node& holder, const ItemAmounts& items);
// --- rewardStrip: a line of them that scrolls when there are too many; cell="64" is their size ---
void showRewardStrip(Node& strip, const ItemAmounts& items);

// --- costLine: what something needs, green, or red with what there is; a plus leads to more ---
struct Cost
{
    std::string_view picture;
    std::string name;
    std::int64_t need = 0;
    std::int64_t have = 0;
    std::function<void()> getMore{}; // without it no plus is shown
};
void showCost(Node& line, const Cost& cost);
// Another condition, such as a building's level. `go` leads to what is missing.
void showCondition(Node& line, std::string_view picture, std::string_view name, std::string_view need,
                   bool met, std::function<void()> go = {});

// --- priceButton, timeButton: a caption with diamonds (red when the lord has fewer) or a time below it ---
// What costs nothing is "Free"; without a price there is nothing to have, and a mere 0 stands there.
void setPrice(Node& button, std::optional<std::int64_t> diamonds);
void setTime(Node& button, Millis time);

// Minus and plus are grey where the slider is at its end.
void showSteps(const Slider& slider, Button& less, Button& more);

// --- countPicker: slider, minus, plus and the number ---
struct CountRange
{
    int lowest = 1;
    int highest = 1;
    int value = 1;
    int step = 1; // of minus and plus
};
void showCountPicker(Node& picker, const CountRange& range, std::function<void(int)> changed = {});

// --- amountSlider: the same without the number, which `changed` shows where it likes, from the first on ---
void showAmountSlider(Node& slider, const CountRange& range, std::function<void(int)> changed);

// --- The titles of the four ranks of an alliance ---
[[nodiscard]] std::string alliancedegree(int rank);
