// Widgets of one size side by side, three of them in sight.
#pragma once

#include "engine/ui/scroll_view.hpp"

// The first one's size counts for all. Without any the view has no size.
[[nodiscard]] std::unique_ptr<ScrollView> createScrollRow(std::vector<NodePtr> widgets);
