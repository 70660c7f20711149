// Items that take time off a job: the lord chooses one kind, and how many of it.
#include "bag/speed_up_count.hpp"
#include "bag/speed_up_packs.hpp"
#include "data/texts.hpp"
#include "game/building_options.hpp"
#include "game/open/backpack.hpp"
#include "kit/guide.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "kit/selection_grid.hpp"
#include "kit/time_text.hpp"
#include "model/city.hpp"
#include "model/god_book.hpp"
#include "model/items.hpp"
#include "net/msg/city.hpp"
#include "net/msg/forts.hpp"

namespace {

constexpr int STRIP_LEAD = 2; // cells before the one that an arrow has chosen
constexpr int STRIP_SLOTS = 4;

// Decides whether btnUseOnClicked() may skip its question: for USETYPE_TREAT whatever the staff,
// otherwise once the staff at the plot has no room left.
bool isInMaxSpeed(PlotId plot, ItemUse work)
{
    return work == USETYPE_TREAT || !staffAt(plot).hasRoom();
}

// An item chosen in the strip goes to select(), which works out the highest useful count and sets
// up the slider. The slider reports to showCount(), which keeps the number that use() sends. The
// arrows only move the choice in the strip, so they take the same path.
class UseToolsView : public Screen
{
public:
    // For the work of a building, or without one for the recruiting at a fort.
    explicit UseToolsView(PlotId plot = {})
        : Screen("useToolsView", {.popIn = "bg"}), work_(plot ? ItemUse(workAt(plot).state) : USETYPE_TRAIN),
          plot_(plot)
    {
        onClick("Button_use", [this] { btnUseOnClicked(); });
        widget("Button_leftGo").onClick([this] { step(-1); });
        widget("Button_rightGo").onClick([this] { step(1); });
        if (const BuildingRow* const building = buildingAt(plot))
            setPicture("Image_subject", buildIcon(*building));
        keepFresh([this] {
            // The end time has to be renewed before the strip, because select() reckons the
            // highest count from end_.
            setProcessInfo();
            initCellViews();
        });
        announce(GuideEvent::SpeedUpOpened, &the<Node>("Button_use"));
    }

private:
    void setProcessInfo()
    {
        end_ = plot_ ? workAt(plot_).end : session().user.get<GodBookPart>().trainData.end;
        // When the time runs out with the screen still open, there is nothing left to shorten, so
        // the button goes dead.
        countDown("Text_process", end_, [this] { setActive("Button_use", false); });
        countDown("LoadingBar_process", end_);
    }

    void initCellViews()
    {
        // Rebuilt in the backpack's order on each refresh; step() relies on this order to find the
        // neighbours.
        items_.clear();
        for (const EtcItemData& stack : getBackpackDatasByType(work_))
            items_.push_back(stack.defid);
        setShown("Text_none", items_.empty());
        setShown("Text_itemTitle", !items_.empty());
        strip_.show(items_);
    }

    static void showCell(Node& cell, ItemId item)
    {
        showItem(cell, item, session().user.get<ItemsPart>().countOf(item), ItemTap::Nothing);
        Form(cell).setShown("Text_count", true);
    }

    void step(int by)
    {
        if (!item_)
            return;
        // The place is looked up anew because a refresh may have moved the item. The clamp makes
        // the arrows stop at the ends: from place 0, a step of -1 stays at 0.
        const auto place = int(std::ranges::find(items_, item_) - items_.begin());
        const int next = std::clamp(place + by, 0, int(items_.size()) - 1);
        strip_.select(items_[std::size_t(next)]);
        the<TableView>("ScrollView_items").scrollToCell(next, 0s, STRIP_LEAD);
    }

    // The chosen count stays while the item does: data changes all the time.
    void select(ItemId item)
    {
        const ItemRow& row = session().config[item];
        // countSpeedUps() gives at least 1, so having no item must be caught here to get 0. As an
        // example, 45 minutes to cover with items of 10 minutes need 5, or 4 for research; with 3
        // owned the answer is 3.
        const int most = !item
                             ? 0
                             : bag::countSpeedUps(work_, end_.left(session().device.clock),
                                                  freeTime(session().user.lord.propertyValue), row.seeEffect,
                                                  session().user.get<ItemsPart>().countOf(item));
        // The exchange stores the new item and compares the old one with it in one go. For the
        // same item a count of 4 becomes 3 if only 3 are still of use; a different item starts at
        // its highest count. item_ must be set before the slider is, since showCount() reads it.
        const int count = std::exchange(item_, item) == item ? std::min(count_, most) : most;
        setText("Text_itemTitle", row.name);
        showAmountSlider(*this, {.lowest = 0, .highest = most, .value = count},
                         [this](int chosen) { showCount(chosen); });
    }

    void showCount(int count)
    {
        count_ = count;
        setText("Text_useNum", count);
        // The full time of the items, even where the last one reaches past the end of the job: 5
        // items of 10 minutes show 50 minutes for a job of 45.
        const Millis saved = session().config[item_].seeEffect * count;
        setText("Text_time_decr", item_ ? tr("LABEL_AND_VALUE", tr("BUILD_SPEED_TIME"), formartSecTime(saved))
                                        : tr("BUILD_SPEED_TIME"));
        // A count of 0 means that no item is chosen, so nothing can be sent without one.
        setActive("Button_use", count > 0 && !end_.over(session().device.clock));
    }

    void btnUseOnClicked()
    {
        // Recruiting at a fort has no plot and so is never questioned; the test of the plot must
        // come first, as isInMaxSpeed() asks for the staff there.
        if (!plot_ || isInMaxSpeed(plot_, work_))
            use();
        else
            confirm(
                tr("USETOOLSVIEW_TIPS_P1"), [this] { use(); },
                [this, item = item_] { return item_ == item; }); // another may take its place
    }

    void use()
    {
        // The plot decides the message as it decided the end time: with one the job of a building
        // is shortened, without one the recruiting.
        session().send(plot_ ? msg::buildQuickItem(plot_, item_, count_)
                             : msg::fortRecruitPropSpeed(item_, count_));
        close();
    }

    // For a plot this is cast from the state of its work, so the values of BuildingState and
    // ItemUse must agree. It is fixed at opening, and later refreshes keep listing items of this
    // type.
    const ItemUse work_;
    const PlotId plot_; // none at a fort
    EndTime end_;
    std::vector<ItemId> items_;
    ItemId item_;
    int count_ = 0;
    // With nothing to choose the strip reports nullopt, which turns into an empty ItemId; select()
    // then shows a count of 0 and the button stays off.
    SelectionGrid<ItemId> strip_{
        the<TableView>("ScrollView_items"),
        {.fill = showCell,
         .selected = [this](std::optional<ItemId> item) { select(item.value_or(ItemId())); },
         .leastSlots = STRIP_SLOTS}};
    bag::SpeedUpPacks packs_{the("Panel_speedUpPackPanel")};
};

// An idle building has no job to shorten, so the call does nothing there. This also keeps
// BUILDINGSTATE_NORMAL from being taken as a type of item.
const Provides forBuilding(openSpeedUp, [](PlotId plot) {
    if (workAt(plot).state != BuildingState::BUILDINGSTATE_NORMAL)
        open<UseToolsView>(plot);
});
const Provides forFort(openRecruitSpeedUp, [] { open<UseToolsView>(); });

// Goes through openSpeedUp rather than opening the screen directly, so the test for an idle
// building holds here too.
const BuildingOptions option({{.id = BTN_FASTER_ITEM,
                               .icon = "icon/option-speed",
                               .caption = "USETOOLSVIEW_ITEMS_OPTION"_key,
                               .open = [](PlotId plot) { openSpeedUp(plot); }}});

} // namespace
