// Shows what screens are made of: every widget, style and figure, and sample screens. And any layout alone,
// as its author wants to see it.
#pragma once

#include "engine/scene/stage.hpp"

#include <string_view>

namespace gallery {

void openGallery(Stage& stage);

// "gallery…" layouts come with their sample contents; all others as they stand in their file, with one row or
// cell in lists. False if there is no such layout.
bool showLayout(Stage& stage, std::string_view name);

} // namespace gallery
