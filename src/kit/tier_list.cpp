#include "kit/tier_list.hpp"

#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "kit/form.hpp"

#include <algorithm>

namespace {

constexpr int CHESTS = 4;

void showProgress(const Form& row, const Tier& tier)
{
    row.setShown("Bar_tier", tier.need > 0);
    if (tier.need <= 0)
        return;
    const std::int64_t have = std::clamp<std::int64_t>(tier.have, 0, tier.need);
    auto& bar = row.the<Bar>("Bar_tier");
    bar.setLook(have == tier.need ? "bar-green" : "bar-teal");
    bar.setPercent(100 * float(have) / float(tier.need));
    row.setText("Text_tier", concat(numberText(have), " / ", numberText(tier.need)));
}

void showTier(Node& node, const std::vector<Tier>& tiers, int index)
{
    const Tier& tier = tiers[std::size_t(index)];
    const bool ready = tier.state == ClaimState::Claimable;
    const Form row(node);
    dynamic_cast<Panel&>(node).setLook(ready ? "row-gold" : "row");
    row.setShown("Image_rays", ready);
    row.setPicture("Image_chest", chestPicture(index, int(tiers.size()), tier.state));
    row.setText("Text_cellTitle", tier.title);
    showProgress(row, tier);
    showRewardStrip(row.the("Panel_items"), tier.rewards);
    showClaim(node, tier.state, tier.claim, tier.go);
    row.setText("Text_short", tier.whyNot.empty() ? tr("ACTIVITY_NOT_REACH") : tier.whyNot);
    row.setText("Button_go", tier.goCaption.empty() ? tr("TID_COMMON_BUTTON_JUMPTO") : tier.goCaption);
    row.setText("Text_note", tier.note);
    row.setShown("Text_note", !tier.note.empty());
}

} // namespace

void showTiers(Node& tierList, std::vector<Tier> tiers)
{
    auto& table = Form(tierList).the<TableView>("Table_tiers");
    const bool opens = table.count() == 0;
    const int count = int(tiers.size());
    const int ready = int(std::ranges::find(tiers, ClaimState::Claimable, &Tier::state) - tiers.begin());
    table.show(count, [tiers = std::move(tiers)](Node& row, int index) { showTier(row, tiers, index); });
    if (opens && ready < count)
        table.scrollToCell(ready, Seconds(0), 1);
}

void showClaim(Node& claimButton, ClaimState state, std::function<void()> claim, std::function<void()> go)
{
    const Form form(claimButton);
    form.setShown("Panel_locked", state == ClaimState::Locked);
    form.setShown("Text_short", state == ClaimState::BelowTarget && !go);
    form.setShown("Button_go", state == ClaimState::BelowTarget && go);
    form.setShown("Button_getReward", state == ClaimState::Claimable);
    form.setShown("Panel_taken", state == ClaimState::Claimed);
    if (go)
        form.onClick("Button_go", std::move(go));
    form.onClick(
        "Button_getReward", claim ? std::move(claim) : [] {});
}

std::string chestPicture(int index, int count, ClaimState state)
{
    const int chest = count > 1 ? 1 + std::clamp(index * (CHESTS - 1) / (count - 1), 0, CHESTS - 1) : 1;
    return concat("offer/chest-", chest,
                  state == ClaimState::Claimable ? "-ready"
                  : state == ClaimState::Claimed ? "-taken"
                                                 : "");
}
