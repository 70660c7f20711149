// The buildings as they are seen, for features that put something on them: smoke on a picture, a badge among
// the signs. Both nodes stay while the building does, through all its levels. nullptr where nothing stands,
// and outside the city.
#pragma once

#include "data/ids.hpp"

class Node;

[[nodiscard]] Node* buildingPicture(PlotId plot);
// They lie in a layer above all pictures: see building.layout.
[[nodiscard]] Node* buildingSigns(PlotId plot);
