#pragma once

#include "game/open/alliance.hpp"

namespace alliance {

void openCreateView(AllianceEntry tab);

} // namespace alliance
