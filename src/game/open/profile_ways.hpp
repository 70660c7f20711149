// Where the buttons of the lord's profile lead.
#pragma once

#include "kit/opener.hpp"

inline constinit Opener<> openSettingView;
inline constinit Opener<> openHelpCenter;
inline constinit Opener<> openAchieveView;
inline constinit Opener<> openLandInfoView; // the list of the lord's lands
