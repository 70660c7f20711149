// What the screens of the cross-server war ask of each other.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

class Node;

namespace cross {

// Every button that leads onto its map: signs in there if need be, and changes the scene. Who isn't away yet
// is asked first, since his army stays there.
void enterCross();
// For good, as far as this round goes.
void leaveCross();
// The lord takes part and stands in his city, so a button may lead there whatever the round's state.
[[nodiscard]] bool isOneStepAway();

// For the link: loads the map, and shows it once `admit` has called what it is given.
void loadCrossMap(std::function<void(std::function<void()> show)> admit);

// How the servers have fared in the last round, and who meets in this one.
void showRecords();

// A crossServerRow.
struct ServerLine
{
    int rank = 0; // none while the round runs
    std::int64_t id = 0;
    std::string name;
    std::string score{};
    std::optional<std::string> fellTo{};
};
void showServer(Node& row, const ServerLine& server);

} // namespace cross
