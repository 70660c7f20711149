// How a lord or a city is called beside its alliance or server: "[OAK]Rowan", and "Rowan" without one.
#pragma once

#include "engine/base/text.hpp"

[[nodiscard]] inline std::string taggedName(std::string_view tag, std::string_view name)
{
    return tag.empty() ? std::string(name) : concat('[', tag, ']', name);
}
