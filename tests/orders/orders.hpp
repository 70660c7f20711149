// What a player can order that costs or changes something, and the way to each. A file for each group names
// its own, and orders_test.cpp plays them all with a slow server and an impatient player.
#pragma once

#include "tests/play/game.hpp"

#include <vector>

struct PlayedOrder
{
    std::string_view name; // of its test
    MsgCode request;
    std::string_view preset;              // of a lord who can give it
    std::string_view setUp{};             // what else he needs
    std::function<void(Game&)> open{};    // from the city to the window in which he gives it
    std::vector<std::string_view> taps{}; // in there; the last one is his "yes"
};

// The way to an option of the first building of that type.
[[nodiscard]] inline std::function<void(Game&)> option(std::string_view type, std::string_view id)
{
    return [type, id](Game& game) { game.openOption(type, id); };
}

class PlayedOrders
{
public:
    PlayedOrders(std::initializer_list<PlayedOrder> orders)
    {
        all().insert(all().end(), orders.begin(), orders.end());
    }
    [[nodiscard]] static std::vector<PlayedOrder>& all()
    {
        static std::vector<PlayedOrder> orders;
        return orders;
    }
};
