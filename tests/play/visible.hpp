// What a player has before him, for tests that go through all of it.
#pragma once

#include "engine/scene/node.hpp"

#include <algorithm>
#include <iterator>
#include <vector>

// The visible nodes of a kind in this one, each before those inside it.
template<class Kind>
[[nodiscard]] std::vector<Kind*> allVisible(Node& node)
{
    std::vector<Kind*> found;
    if (!node.visible())
        return found;
    if (auto* const kind = dynamic_cast<Kind*>(&node))
        found.push_back(kind);
    for (const NodePtr& child : node.children())
        std::ranges::copy(allVisible<Kind>(*child), std::back_inserter(found));
    return found;
}
