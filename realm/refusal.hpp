// Thrown where the realm can't grant something: nothing of it has happened then, and nobody hears of it but
// the player who asked.
#pragma once

#include <optional>
#include <string>
#include <vector>

namespace realm {

enum class AlertKind
{
    Dialog = 1,
    RedTip = 2
};

struct Refusal
{
    std::string alert;                    // the client has the words for it
    std::vector<std::string> arguments{}; // for the gaps in those words
    AlertKind kind = AlertKind::RedTip;
};

// For who asks something in another's name, and wants it done.
inline void insist(const std::optional<Refusal>& refusal)
{
    if (refusal)
        throw *refusal;
}

} // namespace realm
