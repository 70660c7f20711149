#include "kit/range_rewards.hpp"

#include "data/texts.hpp"
#include "kit/form.hpp"
#include "kit/tier_list.hpp"

void showRangeRewards(Node& rangeRewards, std::vector<RangeReward> ranges, std::string counted)
{
    auto& table = Form(rangeRewards).the<TableView>("Table_ranges");
    const int count = int(ranges.size());
    Form(rangeRewards).setShown("Panel_nothing", count == 0);
    table.show(count, [count, counted, all = std::move(ranges)](Node& node, int index) {
        const Form row(node);
        row.setPicture("Image_chest", chestPicture(counted.empty() ? count - 1 - index : index, count,
                                                   ClaimState::BelowTarget));
        row.setText("Text_caption", counted.empty() ? tr("ACTIVITYPVEREWARDVIEW_RANK") : counted);
        row.setText("Text_range", all[std::size_t(index)].ranks);
        showRewardStrip(row.the("Panel_items"), all[std::size_t(index)].items);
    });
    if (count > 0)
        table.scrollToCell(0);
}

std::string rankRange(std::int64_t first, std::int64_t last)
{
    return first == last ? concat(first) : concat(first, '-', last);
}
