// The gallery's pages that are screens of their own.
#pragma once

#include "engine/scene/node.hpp"

namespace gallery {

// Particles to look at, sounds and music to listen to.
[[nodiscard]] NodePtr makeEffectsPage();
// Opens everything that screens share: dialogs, tips, banners, the wait layer.
[[nodiscard]] NodePtr makeKitPage();

} // namespace gallery
