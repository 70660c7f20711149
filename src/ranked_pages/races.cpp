// The events that only rank: for land, against the invasion, and by what was recharged.
#include "data/item_amounts.hpp"
#include "data/number_text.hpp"
#include "data/rank_kinds.hpp"
#include "data/texts.hpp"
#include "game/activity_page.hpp"
#include "game/open/chat.hpp"
#include "game/open/offers.hpp"
#include "kit/activity_head.hpp"
#include "kit/rank_table.hpp"
#include "kit/reward_grid.hpp"
#include "model/activity_records.hpp"
#include "ranked_pages/rank_rewards.hpp"

namespace ranked_pages {
namespace {

class Activity_CoversCell : public ActivityPage
{
public:
    explicit Activity_CoversCell(const PageSetup& setup) : ActivityPage("Activity_CoversCell", setup)
    {
        const Json& c = setup.reply;
        if (c["endTime"].exists())
            showTimeToEnd(head(), endInMillis(c["endTime"], session().device.clock));
        const std::int64_t rank = c["rank"].toInt();
        showScore("Panel_lands", tr("ACTIVTY_CORVERSCELL_MYLANDNUMS"), numberText(c["landNum"].toInt()));
        showScore("Panel_points", tr("ACTIVTY_CORVERSCELL_MYLANDLEVEL"),
                  numberText(c["landIntegral"].toInt()));
        showScore("Panel_rank", tr("CN2_36"), rank > 0 ? numberText(rank) : "100+");

        const Json list = c["rankMsg"]["list"];
        showRanks(
            the("Panel_5"),
            {.count = int(list.size()),
             .fill = [list](const Form& row, int i) { initListData(row, list.at(std::size_t(i))["item"]); },
             .hasOwnRow = false});
        onClick("Button_reward", [c] {
            showRankRewards({{tr("ACTIVITYPVEREWARDVIEW_REWARD1"), c["dayReward"]},
                             {tr("ACTIVITYPVEREWARDVIEW_REWARD2"), c["weekReward"]}});
        });
    }

private:
    void showScore(std::string_view plate, std::string_view label, std::string_view figure) const
    {
        Form(the(plate)).setText("Text_label", label);
        Form(the(plate)).setText("Text_score", figure);
    }

    static void initListData(const Form& row, const Json& item)
    {
        row.setText("Text_name", item.at(0).toText());
        std::size_t column = 0;
        for (const std::string_view figure : {"Text_level", "Text_power", "Text_lands", "Text_figure"})
            row.setText(figure, item.at(++column).toInt());
    }
};

class invadeCell : public ActivityPage
{
public:
    explicit invadeCell(const PageSetup& setup) : ActivityPage("invadeCell", setup)
    {
        const auto& record = detail<InvadeData>();
        showTimeOfRun(head(), record.open, *record.end);
        showHeadFigure(head(),
                       tr("LABEL_AND_VALUE", tr("RECHARGERANKCELL_MY_SCORE"), numberText(record.record)));
        leadsTo("Button_rank", openRankOf, int(rankView::INVADE_SCORE), PlayerId());
        onClick("Button_reward", [bands = record.rankReward] {
            if (bands.size() == 0)
                logError("The invasion has no prizes for its ranks");
            showRankRewards({{tr("INVADE_RAWARDS_RANK"), bands}});
        });

        std::vector<Json> best = sortedBy(record.rankReward, "min");
        std::erase_if(best, [](const Json& band) { return band["min"].toInt() > MEDALS; });
        showEach(the<TableView>("Table_cards"), best, setCellData);
    }

private:
    static constexpr std::int64_t MEDALS = 3;

    static void setCellData(const Form& card, const Json& band)
    {
        static constexpr std::string_view PLACES[]{"INVADECELL_FIRST"_key, "INVADECELL_SECOND"_key,
                                                   "INVADECELL_THIRD"_key};
        const std::int64_t place = std::max<std::int64_t>(1, band["min"].toInt());
        card.setPicture("Image_medal", concat("heraldry/medal-", place));
        card.setText("Text_place", tr(PLACES[place - 1]));
        showRewardGrid(card.the<TableView>("Table_contents"), readItemAmounts(band["rangeRewards"]));
    }
};

class rechargeRankCell : public ActivityPage
{
public:
    explicit rechargeRankCell(const PageSetup& setup) : ActivityPage("rechargeRankCell", setup)
    {
        showRun(race().open);
        leadsTo("Button_recharge", jumpToPackageShopView);
        setRewardsList();
        keepShown([this] { setRankList(); });
    }

private:
    [[nodiscard]] const RechargeRank& race() const { return detail<RechargeRank>(); }

    // An item is the lord's id, his amount and his name.
    void setRankList() const
    {
        const Json list = race().rank["list"];
        const auto itemAt = [list](int index) { return list.at(std::size_t(index))["item"]; };
        std::optional<int> own;
        for (int index = int(list.size()) - 1; index >= 0; --index)
            if (PlayerId(itemAt(index).at(0).toInt()) == session().user.lord.uid)
                own = index;
        showRanks(the("Panel_ranks"), {.count = int(list.size()),
                                       .fill =
                                           [itemAt](const Form& row, int index) {
                                               row.setText("Text_name", itemAt(index).at(2).toText());
                                               row.setText("Text_figure", itemAt(index).at(1).toInt());
                                           },
                                       .own = own,
                                       .hasOwnRow = false});

        showHeadFigure(head(),
                       tr("LABEL_AND_VALUE", tr("RECHARGERANKCELL_MY_SCORE"), numberText(race().num)));
        setText("Text_myRank", tr("LABEL_AND_VALUE", tr("RECHARGERANKCELL_MY_RANK"),
                                  own ? concat(*own + 1) : tr("RECHARGERANKCELL_OUT_RANK")));
    }

    void setRewardsList() const
    {
        const Json& reward = race().reward;
        const std::string need = tr("RECHARGERANKCELL_MIN_REQUIRE", reward["min"].toInt());
        std::vector<RangeReward> tiers;
        for (const Json& tier : sortedBy(reward["rewerd"], "index"))
            tiers.push_back({tr("WITH_NOTE", ranksOf(tier), need), readItemAmounts(tier["rangeReward"])});
        if (const Json last = reward["minRewerd"]; last.exists())
            tiers.push_back({ranksOf(last), readItemAmounts(last["rangeReward"])});
        showEach(the<TableView>("Table_tiers"), tiers, [](const Form& row, const RangeReward& tier) {
            row.setText("Text_range", tier.ranks);
            showRewardStrip(row.the("Panel_items"), tier.items);
        });
    }

    [[nodiscard]] static std::string ranksOf(const Json& tier)
    {
        const std::int64_t first = tier["rankRange"].at(0).toInt(), last = tier["rankRange"].at(1).toInt();
        return tr("LABEL_AND_VALUE", tr("RECHARGERANKCELL_RANK"),
                  last == -1 ? concat(first, '+') : rankRange(first, last));
    }
};

const ActivityPages pages({{.id = ACTIVITY_ID_COVER, .make = makePage<Activity_CoversCell>},
                           {.id = ACTIVITY_ID_INVADE, .make = makePage<invadeCell>},
                           {.id = ACTIVITY_ID_RECHARGE_RANK, .make = makePage<rechargeRankCell>}});

} // namespace
} // namespace ranked_pages
