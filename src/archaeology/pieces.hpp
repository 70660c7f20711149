// What the atlas and the screens of enhancing have in common.
#pragma once

#include "data/config/items.hpp"
#include "kit/form.hpp"

namespace archaeology {

// archMaterial: "3/5", red while it is too little.
void showMaterial(const Form& cell, ItemId material, std::int64_t have, std::int64_t need);

// What has just been got, before turning rays. It is added to `holder`, with its middle at `place`.
Node& addGain(Node& holder, Vec2 place, ItemId item, std::string_view count);

} // namespace archaeology
