// Where a lord gets more of a resource: openResourceItems.
#pragma once

#include "kit/costs.hpp"
