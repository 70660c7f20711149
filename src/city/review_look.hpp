// A build that a store is reviewing greets once with a picture, over a dimmed city at a chance distance.
#pragma once

#include <functional>

class MapView;

// Beneath the closed clouds.
void prepareReviewLook(MapView& land);
// When they have parted. `then` follows the picture; at once where there is none to show.
void showReviewLook(std::function<void()> then);
