// The ways to hurry a march or a fleet, each with an item or for diamonds. Whoever opens the picker says what
// each of them sends, and closes it when the march is no longer the same.
#pragma once

#include "data/config/march_speed.hpp"
#include "data/end_time.hpp"
#include "net/request.hpp"

#include <functional>
#include <string>

class Screen;

struct MarchPicker
{
    enum Kind : int
    {
        AgainstMonsters = 1, // on the way out, as ArmyType numbers it
        AgainstLords = 2,
        AgainstBoth = 3,
        Returning = 4,
        RallyRecall = 5
    };

    Kind kind = AgainstBoth;
    std::function<EndTime()> end; // of the march; asked again whenever data has changed
    // `paid`: he has none of the item, and has agreed to its price.
    std::function<std::optional<Request>(const MarchSpeedRow& way, bool paid)> order;
    std::string ship{}; // its picture, where the march is at sea
};

Screen& openArmyCallBackView(MarchPicker picker);
