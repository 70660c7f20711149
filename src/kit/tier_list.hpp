// Rewards in steps, each a row with its chest, its progress, its items and what can be done about it.
//
//     <use layout="tierList" name="Panel_tiers" top="212" bottom="0"/>
//
//     std::vector<Tier> tiers;
//     for (const Step& step : steps)
//         tiers.push_back({.title = tr("RECHARGE_IN_ALL", step.need),
//                          .have = recharged,
//                          .need = step.need,
//                          .rewards = step.items,
//                          .state = claimState(recharged, step.need, step.claimed),
//                          .claim = [this, id = step.id] { send(msg::claimStep(id)); }});
//     showTiers(the("Panel_tiers"), std::move(tiers));
//
// The button stays locked until what `claim` sends is answered.
#pragma once

#include "data/claim_state.hpp"
#include "kit/pieces.hpp"

struct Tier
{
    std::string title;
    std::int64_t have = 0;
    std::int64_t need = 0; // 0: there is nothing to count, and no bar
    ItemAmounts rewards;
    ClaimState state = ClaimState::BelowTarget;
    std::function<void()> claim{};
    std::function<void()> go{}; // below the target: a button that leads to where it is earned
    std::string whyNot{};       // below the target, in place of "Unachieved"
    std::string goCaption{};    // in place of "Go"
    std::string note{};         // a small line below the title
};

// It opens at the first tier that can be claimed. Called again, it stays scrolled as it is.
void showTiers(Node& tierList, std::vector<Tier> tiers);

// --- claimButton, for rows of your own: Collect, Go, or the words for the other states ---
void showClaim(Node& claimButton, ClaimState state, std::function<void()> claim,
               std::function<void()> go = {});

// The chest of the `index`th of `count` steps: the later, the richer; open when it can be claimed, then
// empty.
[[nodiscard]] std::string chestPicture(int index, int count, ClaimState state);
