// Thrown where the realm can't grant something: nothing of it has happened then, and nobody hears of it but
// the player who asked.
#pragma once

#include "net/alert.hpp"

#include <optional>
#include <string>
#include <vector>

namespace realm {

struct Refusal
{
    std::string alert;                    // the client has the words for it
    std::vector<std::string> arguments{}; // for the gaps in those words
    Alert kind = Alert::RedTip;
};

// For who asks something in another's name, and wants it done.
inline void insist(const std::optional<Refusal>& refusal)
{
    if (refusal)
        throw *refusal;
}

} // namespace realm
