// The login server's announcement.
#pragma once

#include "kit/owner.hpp"

// Shows it: a new one by itself, any at a tap. Ends with its owner.
void checkHaveNotice(Owner& owner, bool tapped);
