// The window that tells what a grove or a mine still yields, how long that takes, and how many workers.
#pragma once

#include "data/player/city.hpp"

void openGroveInfo(const CityRandResource& point, std::string_view picture, std::string_view resource);
