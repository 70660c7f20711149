// The lord's own screens.
#pragma once

#include "kit/opener.hpp"

#include <functional>

// The profile.
inline constinit Opener<> showOverlordView;

enum class NameChange
{
    TYPE_NORMAL = 1,
    TYPE_FORCE_CHANGE = 2 // can't be closed, and proposes a name
};
// The function, which may be empty, is called once the name has changed.
inline constinit Opener<NameChange, std::function<void()>> openLordChangeName;
