// What belongs to a lord's VIP level.
#pragma once

#include "kit/opener.hpp"

#include <memory>

class Json;
class Screen;

inline constinit Opener<> showVipView;
// The packs for each level.
inline constinit Opener<> openVipPremiumView;
// The activity centre's page of the stages, from that activity's detail.
using PageMaker = std::unique_ptr<Screen> (*)(const Json& detail);
inline constinit PageMaker makeVipOffersPage = nullptr;
