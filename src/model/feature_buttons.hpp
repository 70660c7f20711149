// Which features are open to the lord.
#pragma once

#include "data/feature_buttons.hpp"

[[nodiscard]] bool isFeatureOpen(OpenButtonID feature);
// Ahead of the server's next list.
void noteFeatureOpen(OpenButtonID feature);

// Raised when a task has earned a feature that wasn't open.
struct FeatureEarned
{
    OpenButtonID feature;
};
