// A way with chests on it, which points open one after the other. Every stretch is as long as the others,
// however many points it takes. A tap on an open chest claims it; on any other it shows what is inside.
//
//     <use layout="milestoneBar" name="Panel_way" left="8" right="8" bottom="8" hero="hero-queen"/>
//
//     showMilestones(the("Panel_way"), points, {{.need = 4000,
//                                                .rewards = stage.items,
//                                                .state = claimState(points, 4000, stage.claimed),
//                                                .claim = [this] { send(msg::claimStage(1)); }}, …});
//
// `hero` is a figure that walks on the stretch which isn't finished; it may be left out.
#pragma once

#include "data/claim_state.hpp"
#include "kit/pieces.hpp"

#include <span>

struct Milestone
{
    std::int64_t need = 0; // more than the one before
    ItemAmounts rewards;
    ClaimState state = ClaimState::BelowTarget;
    std::function<void()> claim{}; // none where rewards come by themselves
};

void showMilestones(Node& milestoneBar, std::int64_t points, const std::vector<Milestone>& milestones);

// For a bar of your own: how much of the whole way lies behind, from 0 to 1. With the needs 100, 300, 600 and
// 1000, 450 points are two stretches and a half of four.
[[nodiscard]] float milestoneShare(std::int64_t points, std::span<const std::int64_t> needs);
