#include "kit/milestone_bar.hpp"

#include "data/number_text.hpp"
#include "kit/form.hpp"
#include "kit/item_popups.hpp"
#include "kit/tier_list.hpp"

namespace {

float stretchShare(std::int64_t points, std::int64_t from, std::int64_t to)
{
    return points >= to ? 1 : points <= from ? 0 : float(points - from) / float(to - from);
}

void showChest(const Form& stretch, const Milestone& milestone, std::string_view picture)
{
    const bool ready = milestone.state == ClaimState::Claimable;
    const bool taken = milestone.state == ClaimState::Claimed;
    stretch.setPicture("Image_chest", picture);
    stretch.setShown("Image_rays", ready);
    stretch.setShown("Panel_ready", ready && milestone.claim);
    stretch.setShown("Image_taken", taken);
    stretch.the("Panel_points").setLook(ready || taken ? "badge" : "label");
    stretch.setText("Text_points", numberText(milestone.need));
    if (ready && milestone.claim)
        stretch.onClick("Image_box", milestone.claim);
    else
        stretch.onClick("Image_box", [rewards = milestone.rewards] { open<GiftDetailCell>(rewards); });
}

} // namespace

void showMilestones(Node& milestoneBar, std::int64_t points, const std::vector<Milestone>& milestones)
{
    const int count = int(milestones.size());
    Panel& way = Form(milestoneBar).the("Panel_stretches");
    // Stretches that stay keep their nodes: a chest may be waiting for its answer.
    while (int(way.children().size()) > count)
        way.children().back()->remove();
    while (int(way.children().size()) < count)
        way.add(copyOf(Form(milestoneBar).the("Panel_stretch")));

    std::int64_t from = 0;
    for (int i = 0; i < count; ++i) {
        const Milestone& milestone = milestones[std::size_t(i)];
        Node& node = *way.children()[std::size_t(i)];
        node.setName(numbered("Panel_box", i + 1));
        const Form stretch(node);
        stretch.the<Bar>("LoadingBar").setPercent(100 * stretchShare(points, from, milestone.need));
        showChest(stretch, milestone, chestPicture(i, count, milestone.state));
        if (Node* const hero = node.find("Node_marker")) // stays on the last stretch when all is done
            hero->setVisible((i == 0 || points >= from) && (i == count - 1 || points < milestone.need));
        from = milestone.need;
    }
}

float milestoneShare(std::int64_t points, std::span<const std::int64_t> needs)
{
    float stretches = 0;
    std::int64_t from = 0;
    for (const std::int64_t need : needs)
        stretches += stretchShare(points, std::exchange(from, need), need);
    return needs.empty() ? 0 : stretches / float(needs.size());
}
