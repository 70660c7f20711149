// The page that opens everything which screens share: dialogs, tips, banners, the wait layer.
#pragma once

#include "engine/scene/node.hpp"

[[nodiscard]] NodePtr makeKitPage();
