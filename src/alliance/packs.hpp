#pragma once

#include "data/player/alliance.hpp"

#include <functional>

class PageView;
struct ItemRow;

namespace alliance {

// The packs that an alliance offers, one on each page; the pages hide while there is none.
void showPacks(PageView& pages, const FamilyData& alliance,
               const std::function<void(const ItemRow&)>& showContents);

} // namespace alliance
