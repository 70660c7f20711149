// The pieces that features build their screens of, at work on made-up data. Also the shortest example of
// each.
#include "data/number_text.hpp"
#include "data/player/coins.hpp"
#include "game/actors/effects.hpp"
#include "game/buy_dialog.hpp"
#include "game/coordinates.hpp"
#include "game/rewards.hpp"
#include "kit/amount_picker.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/help.hpp"
#include "kit/hold.hpp"
#include "kit/item_popups.hpp"
#include "kit/milestone_bar.hpp"
#include "kit/rank_table.hpp"
#include "kit/rich_markup.hpp"
#include "kit/selection_grid.hpp"
#include "kit/soldier_cell.hpp"
#include "kit/tabbed_screen.hpp"
#include "kit/tech_tree.hpp"
#include "kit/tier_list.hpp"
#include "kit/tips.hpp"
#include "kit/unfolding_list.hpp"

#include <set>

namespace {

constexpr ItemId SPEED_UP{1104};
constexpr std::string_view LORDS[]{"Bertha",  "Han Yue",  "Amira", "Ulfgar the Red",
                                   "Morcant", "Dusty Jo", "Isaura"};

// That many of the game's items, from the `first` on.
ItemAmounts someItems(int first, int count)
{
    ItemAmounts items;
    for (const ItemRow& item : session().config.all<ItemRow>())
        if (first-- <= 0 && std::ssize(items) < count)
            items.emplace_back(item.id, 2 + 3 * std::ssize(items));
    return items;
}

class GridPage : public Screen
{
public:
    GridPage() : Screen("galleryPiecesGrid")
    {
        for (const auto& [item, count] : someItems(0, 14))
            owned_.push_back(item);
        grid_.show(owned_);
        onClick("Button_use", [this] {
            std::erase(owned_, grid_.selection());
            grid_.show(owned_);
        });
    }

private:
    void showDetail(std::optional<ItemId> item)
    {
        setShown("Panel_detail", item.has_value());
        if (!item)
            return;
        showItem(the("Panel_item"), *item);
        setText("Text_name", session().config[*item].name);
        setText("Text_about", session().config[*item].describe);
    }

    std::vector<ItemId> owned_;
    SelectionGrid<ItemId> grid_{
        the<TableView>("Table_bag"),
        {.fill = [](Node& cell, ItemId item) { showItem(cell, item, 3, ItemTap::Nothing); },
         .selected = [this](std::optional<ItemId> item) { showDetail(item); },
         .leastSlots = 25}};
};

class ArmiesPage : public Screen
{
public:
    ArmiesPage() : Screen("galleryPiecesArmies")
    {
        showUnfolding(the<ListView>("List_armies"),
                      {.count = int(std::size(LORDS)), .fill = showArmy, .fillDetails = showItsSoldiers});
    }

private:
    static void showArmy(const Form& row, int index)
    {
        row.setText("Text_name", LORDS[index]);
        showCoordinates(row.the("Panel_point"), {{212 + 17 * index, 87 + 40 * index}, MapKind::Home});
    }
    static void showItsSoldiers(Node& details, int index)
    {
        std::vector<std::pair<SoldierId, std::int64_t>> army;
        for (const SoldierRow& soldier : session().config.all<SoldierRow>())
            if (soldier.level == index + 1 && army.size() < 5)
                army.emplace_back(soldier.id, 12'400 / std::int64_t(army.size() + 1));
        showSoldiers(details, army);
    }
};

class RanksPage : public Screen
{
public:
    RanksPage() : Screen("galleryPiecesRanks")
    {
        showRanks(the("Panel_ranks"), {.count = 300, .fill = showLord, .own = OWN});
    }

private:
    static constexpr int OWN = 26;
    static void showLord(const Form& row, int index)
    {
        row.setText("Text_name", index == OWN ? "Rowan" : LORDS[std::size_t(index) % std::size(LORDS)]);
        row.setText("Text_figure", 94'823'000 / (10 + index));
    }
};

// Tiers and milestones of the same points, which a held button adds to.
class RewardsPage : public Screen
{
public:
    explicit RewardsPage(std::string_view layout) : Screen(layout)
    {
        repeatWhileHeld(widget("Button_earn"),
                        {.tick = [this](int before) { earn(before < 5 ? 50 : 250); },
                         .released = [this](int ticks) { earn(ticks == 0 ? 50 : 0); }});
        showWhileHeld(widget("Button_about"), "galleryPiecesHint",
                      [this](Node& hint) { Form(hint).setText("Text_points", points_); });
        show();
    }

private:
    static constexpr std::int64_t NEEDS[]{500, 1500, 3000, 6000};

    void earn(std::int64_t points)
    {
        points_ += points;
        show();
    }
    void show()
    {
        std::vector<Tier> tiers;
        std::vector<Milestone> milestones;
        for (const std::int64_t need : NEEDS) {
            const int step = int(tiers.size());
            const ItemAmounts rewards = someItems(5 * step, 3 + step);
            const ClaimState state = claimState(points_, need, claimed_.contains(need));
            const auto claim = [this, need] {
                claimed_.insert(need);
                show();
            };
            tiers.push_back(
                {concat("Earn ", numberText(need), " points"), points_, need, rewards, state, claim});
            milestones.push_back({need, rewards, state, claim});
        }
        tiers[2].go = [] { showTips("This would lead to where points are earned"); };
        tiers.push_back(
            {.title = "Opens tomorrow", .rewards = someItems(20, 2), .state = ClaimState::Locked});
        setText("Text_earned", points_);
        if (Node* const list = find("Panel_tiers"))
            showTiers(*list, std::move(tiers));
        else
            showMilestones(the("Panel_way"), points_, milestones);
    }

    std::int64_t points_ = 1850;
    std::set<std::int64_t> claimed_{500};
};

class PiecesView : public TabbedScreen
{
public:
    PiecesView() : TabbedScreen("galleryPieces", {.popIn = "Image_pieces"})
    {
        setTabs({page<GridPage>("Button_grid"), page<ArmiesPage>("Button_armies"),
                 page<RanksPage>("Button_ranks"), page<RewardsPage>("Button_tiers", "galleryPiecesTiers"),
                 page<RewardsPage>("Button_milestones", "galleryPiecesMilestones")});
    }

private:
    template<class Page, class... Arguments>
    Tab page(std::string button, Arguments... arguments)
    {
        return {.button = std::move(button),
                .chosen = [this, arguments...] { showPage<Page>("Panel_page", arguments...); }};
    }
};

class DropsView : public Screen
{
public:
    DropsView() : Screen("galleryPiecesDrops", {.popIn = "Image_drops"})
    {
        std::vector<MarkupRun> text =
            parseRichText("<txt0016,4f2f18>The first to take it wins#n&<pet3838,002329>icon/food&"
                          "<txt0018,000000> &<pet3838,00232a>icon/wood&"
                          "<txt0018,000000> &<pet3838,002330>icon/diamond&");
        giveCounts(text, {{FOOD_GET, 20'000}, {WOOD_GET, 15'000}, {DIAMOND_GET, 50}});
        the<RichText>("Text_drops").show(richRuns(text));
    }
};

class TreeView : public Screen
{
public:
    TreeView() : Screen("galleryPiecesTree", {.popIn = "Image_tree"}) { show(); }

private:
    static constexpr int TOP_LEVEL = 3;

    void show()
    {
        using enum TechNode::Look;
        for (TechNode& node : nodes_) {
            const bool unlocked = std::ranges::all_of(
                node.needs, [this](int need) { return nodes_[std::size_t(need)].level > 0; });
            node.look = node.level > 0 ? Opened : unlocked ? Unlocked : Locked;
        }
        tree_.show(nodes_);
    }
    void research(TechNode& node)
    {
        if (node.look != TechNode::Look::Locked && node.level < TOP_LEVEL)
            ++node.level;
        show();
    }

    std::vector<TechNode> nodes_{{0, 1, 2, {}, "Farming", "icon/tech-farm", 1, TOP_LEVEL},
                                 {1, 2, 3, {0}, "Masonry", "icon/tech-build", 0, TOP_LEVEL},
                                 {2, 2, 1, {0}, "Coinage", "icon/tech-gold", 0, TOP_LEVEL},
                                 {3, 3, 2, {1, 2}, "Ramparts", "icon/tech-fort", 0, TOP_LEVEL},
                                 {4, 4, 2, {3}, "Banners", "icon/tech-flag", 0, TOP_LEVEL}};
    TechTree tree_{the<ScrollView>("ScrollView_board"),
                   [this](int id) { research(nodes_[std::size_t(id)]); }};
};

const GalleryEntry lists("Tabs and lists", [] { open<PiecesView>(); });
const GalleryEntry drops("Items in a text", [] { open<DropsView>(); });
const GalleryEntry tree("Tree of research", [] { open<TreeView>(); });
const GalleryEntry item("Item", [] { showPromotion(SPEED_UP, 12); });
const GalleryEntry rewards("Reward list", [] { open<GiftDetailCell>(someItems(3, 9)); });
const GalleryEntry banner("Banner", [] { showCommonAnimation(ALL_COMMON_VICTORY); });
const GalleryEntry help("Help", [] { showHelp(HELP_HEROES); });
const GalleryEntry amount("Amount", [] {
    open<ChooseAmountView>(
        AmountStyle{.strTitle = "Exchange",
                    .strDescribe = "How many times would you like to exchange?",
                    .maxValue = 12,
                    .confirmCallback = [](int times) { showTips(concat("You chose ", times)); }});
});
const GalleryEntry buy("Buy", [] {
    session().user.get<CoinsPart>().gongxian = 5000;
    showBackpackBuy(
        {.shop = ALLIANCESHOP_TYPE, .uid = GoodsId(1), .defid = SPEED_UP, .price = 120, .left = 20});
});

} // namespace
