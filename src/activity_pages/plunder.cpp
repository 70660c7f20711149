// Rewards for what has been plundered.
#include "data/item_amounts.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/activity_page.hpp"
#include "kit/activity_head.hpp"
#include "kit/tier_list.hpp"

#include <set>

namespace activity_pages {
namespace {

struct PlunderWorldData : ActivityDetail
{
    struct Step
    {
        std::int64_t index = 0;
        std::int64_t num = 0;
        ItemAmounts reward;
    };

    PlunderWorldData(const Json& c, const Clock& clock) : num(c["num"].toInt())
    {
        end = endInSeconds(c["day"], clock);
        for (const Json step : c["list"])
            list.push_back({step["index"].toInt(), step["num"].toInt(), readItemAmounts(step["reward"])});
        PlunderWorldData::update(c, clock);
    }
    void update(const Json& c, const Clock&) override
    {
        const Json claimed = c["gls"];
        gls.clear();
        for (const auto& [index, value] : claimed.members())
            gls.insert(parseInt(index).value_or(0));
    }
    [[nodiscard]] bool hasClaim() const override
    {
        return std::ranges::any_of(
            list, [this](const Step& step) { return stateOf(step) == ClaimState::Claimable; });
    }
    // As much as a step names is not enough.
    [[nodiscard]] ClaimState stateOf(const Step& step) const
    {
        if (num <= step.num)
            return ClaimState::BelowTarget;
        return gls.contains(step.index) ? ClaimState::Claimed : ClaimState::Claimable;
    }

    std::int64_t num;
    std::vector<Step> list;
    std::set<std::int64_t> gls; // the steps that are claimed
};

class plunderWorldSubcell : public ActivityPage
{
public:
    explicit plunderWorldSubcell(const PageSetup& setup) : ActivityPage("plunderTheWorldCell", setup)
    {
        const auto& record = detail<PlunderWorldData>();
        showTimeToEnd(head(), *record.end);
        showHeadFigure(
            head(), tr("LABEL_AND_VALUE", tr("PLUNDERTHEWORLDCELL_PLUNDER_AMOUNT"), shortNumber(record.num)));
        keepShown([this] { setTableView(); });
    }

private:
    void setTableView()
    {
        const auto& record = detail<PlunderWorldData>();
        std::vector<Tier> tiers;
        for (const PlunderWorldData::Step& step : record.list)
            tiers.push_back({.title = tr("PLUNDERTHEWORLDCELL_TIER", numberText(step.num)),
                             .have = record.num,
                             .need = step.num,
                             .rewards = step.reward,
                             .state = record.stateOf(step),
                             .claim = [this, index = step.index] { claim(index); }});
        showTiers(the("Panel_tiers"), std::move(tiers));
    }
};

const KeepsDetails details({ACTIVITY_ID_PLUNDER, ACTIVITY_ID_NEW_PLUNDER}, readDetail<PlunderWorldData>);
const ActivityPages pages({{.id = ACTIVITY_ID_PLUNDER, .make = makePage<plunderWorldSubcell>},
                           {.id = ACTIVITY_ID_NEW_PLUNDER, .make = makePage<plunderWorldSubcell>}});

} // namespace
} // namespace activity_pages
