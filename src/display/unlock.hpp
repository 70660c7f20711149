// A feature that a task has earned is presented in the middle of the scene, and its icon flies to its button.
// A DisplayButton that names its `feature` needs nothing more. A feature that has no button on a scene says
// that it wants to be presented there all the same, and what follows:
//
//     const PresentsFeature tax({.feature = OpenButtonID_Tax, .scenes = IN_CITY, .then = showWhereTaxesAre});
#pragma once

#include "display/buttons.hpp"

// Raised before that: what may hide the button closes, such as the task window.
struct FeaturePresented
{};
[[nodiscard]] bool isFeaturePresented(); // just now

struct FeatureWithoutButton
{
    OpenButtonID feature;
    unsigned scenes = EVERYWHERE;
    void (*then)() = nullptr;
};

class PresentsFeature
{
public:
    explicit PresentsFeature(const FeatureWithoutButton& feature);
};
