// Everything that a screen needs.
#pragma once

#include "engine/anim/armature.hpp"
#include "engine/base/text.hpp"
#include "engine/ui/button.hpp"
#include "engine/ui/controls.hpp"
#include "engine/ui/layout.hpp"
#include "engine/ui/lists.hpp"
#include "engine/ui/rich_text.hpp"
#include "engine/ui/services.hpp"
#include "engine/ui/text_input.hpp"
#include "engine/ui/web_view.hpp"
