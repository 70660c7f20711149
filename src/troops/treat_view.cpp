// The abbey's screen: choose how many wounded of each kind to heal, or watch those who are being healed.
#include "engine/base/find.hpp"
#include "game/building_options.hpp"
#include "game/open/troops.hpp"
#include "kit/costs.hpp"
#include "kit/fraction.hpp"
#include "kit/guide.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/soldier_cell.hpp"
#include "kit/tips.hpp"
#include "kit/work_price.hpp"
#include "model/city.hpp"
#include "net/msg/troops.hpp"
#include "net/process.hpp"
#include "rules/troops.hpp"
#include "troops/pieces.hpp"

#include <algorithm>

namespace troops {
namespace {

// Healing and choosing share this window, and heals_ settles at opening which of the two it shows
// for its whole life. In both modes chosen_ holds the counts per kind: the player's choice, or the
// army being healed. A change runs through initList, which rebuilds the rows, to updateRes, which
// shows the totals and prices. A window opened for choosing closes itself once updateRes finds a
// healing at its plot; one opened on a healing closes when that healing is over.
class TreatView : public Screen
{
public:
    explicit TreatView(PlotId plot) : Screen("treatLayer", {.popIn = "bg"}), plot_(plot), heals_(healing())
    {
        setText("Text_beds", tr("LABEL_AND_VALUE", tr("TREATLAYER_WOUNDER_MAX"), ""));
        setShown("Node_res", !heals_);
        setShown("Node_treating", heals_);
        setActive("Button_All", !heals_);
        setActive("Button_Treat", !heals_);
        onClick("Button_All", [this] { selectAll(); });
        onClick("Button_Treat", [this] { heal(); });
        onClick("Button_Fast", [this] { healAtOnce(); });
        // Dismissed soldiers may be among those chosen, so the choice starts afresh. The next
        // handler does so just for updates caused by a dismissal; other soldier updates leave the
        // sliders as they stand.
        on(MsgCode::WOUNDED_SOLDIERS_DISBANDED, [this](const Content&) { clearChoice(); });
        on(MsgCode::CITY_SOLDIER_UPDATE, [this](const Content& c) {
            if (causeOf(c) == Process::Dismissed)
                clearChoice();
        });
        // Soldiers have come home wounded meanwhile, or left the hospital: how many, only the list says.
        on(MsgCode::ENTER_TOWNNOTICE, [](const Content&) { session().send(msg::revertSoldierInit()); });
        // This calls initList and not clearChoice: the player's choice survives a new list and is
        // merely lowered where fewer wounded are left.
        on(MsgCode::CITY_P_REVERT_SOLDIER_VIEW, [this](const Content&) { initList(); });
        clearChoice();
        keepFresh([this] { updateRes(); });
        if (heals_)
            every(0s, [this] { showHealing(); });
        announce(GuideEvent::HealingOpened, &the<Node>("Button_All"));
    }

private:
    [[nodiscard]] const RevertingData* healing() const { return findIn(army().revertingSoldiers, plot_); }
    [[nodiscard]] static std::int64_t woundedOf(SoldierId kind)
    {
        const auto* const wounded = findIn(army().desableSoldiers, kind);
        return wounded ? wounded->num : 0;
    }
    [[nodiscard]] GemRequest getPrice() const
    {
        return healingOf(session().config, chosen_, session().user.lord.propertyValue);
    }
    // Three cases: a running healing costs what is left of the work at the plot; with nobody
    // chosen there is no price; otherwise gems stand in for the time and for the resources,
    // reckoned against the lord's stock.
    [[nodiscard]] std::optional<std::int64_t> instantPrice() const
    {
        if (heals_)
            return getImmeCost(workAt(plot_));
        if (sumOf(chosen_) == 0)
            return std::nullopt;
        return getGemCost(session().config, getPrice(), session().user.wealth.stock);
    }

    // During a healing this brings back its patients, not an empty choice, so the sliders show who
    // is being treated.
    void clearChoice()
    {
        chosen_ = healing() ? healing()->army : SoldierCounts();
        initList();
    }

    void selectAll()
    {
        // The button toggles. With 30 and 20 wounded and 30 and 5 chosen, not all are taken, so
        // the choice becomes 30 and 20; a second tap finds all taken and sets both to 0.
        const bool all =
            std::ranges::all_of(rows_, [this](SoldierId id) { return chosen_[id] >= woundedOf(id); });
        for (const SoldierId kind : rows_)
            chosen_[kind] = all ? 0 : woundedOf(kind);
        // The sliders get their values when their rows are drawn, so the list has to be shown
        // again.
        initList();
        announce(GuideEvent::AllWoundedChosen, &the<Node>("Button_Treat"));
    }

    // The highest tiers first; those who are being healed after those who wait. Who comes later stands below:
    // no row moves beneath a finger.
    void initList()
    {
        // Counts are cut first, so that the totals below never include soldiers who are gone: 40
        // chosen with 25 still wounded becomes 25, and a kind without wounded becomes 0.
        for (auto& [kind, count] : chosen_)
            count = std::min(count, woundedOf(kind));
        std::erase_if(rows_, [](SoldierId kind) { return woundedOf(kind) == 0; });
        // Rows before this index were there already and keep their order. The new kinds are
        // appended behind them and sorted among themselves; on the first call it is 0, so the
        // whole list is sorted.
        const auto shown = std::ssize(rows_);
        for (const auto& [kind, wounded] : army().desableSoldiers)
            if (std::ranges::find(rows_, kind) == rows_.end())
                rows_.push_back(kind);
        std::ranges::stable_sort(rows_.begin() + shown, rows_.end(), {}, [this](SoldierId kind) {
            // False sorts before true, so waiting kinds precede those in treatment. The level is
            // negated to put high ones first: levels 2 and 5 give -2 and -5, and -5 comes first.
            return std::pair(heals_ && chosen_[kind] > 0, -session().config[kind].level);
        });
        setShown("Text_nobody", rows_.empty());
        showEach(the<TableView>("Panel_list"), rows_,
                 [this](const Form& row, SoldierId kind) { showRow(row, kind); });
        updateRes();
    }

    void showRow(const Form& row, SoldierId kind)
    {
        const int wounded = int(woundedOf(kind));
        showSoldier(row.the("Panel_soldier"), kind);
        showAmountSlider(row.the("Panel_amount"),
                         {.lowest = 0, .highest = wounded, .value = int(chosen_[kind])},
                         [this, row, kind, wounded](int count) {
                             row.setText("Text_count", fraction(count, wounded));
                             // The new count is stored in the same step as it is compared with the
                             // old one. Moving from 10 to 11 recomputes totals and prices; a call
                             // that reports 10 again does not.
                             if (std::exchange(chosen_[kind], count) != count)
                                 updateRes();
                         });
        // The patients of a running healing are fixed, so the buttons and the slider merely
        // display the count, and dismissal is not offered.
        if (heals_)
            for (const std::string_view control : {"btn_reduce", "btn_add"})
                row.setActive(control, false);
        row.widget("Slider_worker").setEnabled(!heals_);
        row.setShown("Disabled_Button", !heals_);
        row.onClick("Disabled_Button",
                    [kind, wounded] { offerDismissal(kind, wounded, Dismissal::Wounded); });
    }

    void updateRes()
    {
        // Has to come before the rest: heals_ is still false here, so going on would offer a
        // second order for a plot that is already healing.
        if (!heals_ && healing()) // it has begun
            return close();
        const std::int64_t total = sumOf(chosen_), beds = army().treatNumAdd;
        setText("Text_TroopsNum", fraction(total, beds));
        the<Bar>("Bar_beds").setPercent(percentOf(total, beds));
        const GemRequest price = getPrice();
        setTime(the<Node>("Button_Treat"), std::chrono::round<Millis>(price.time));
        // Resources are no longer asked for once treatment runs. showHealing sets the time left
        // and the price of finishing instead.
        if (heals_)
            return showHealing();
        showNeeds(the("Node_res"), price.needed, "good");
        setPrice(the<Node>("Button_Fast"), instantPrice());
    }

    void showHealing()
    {
        const Clock& clock = session().device.clock;
        // The null test must stay first, as the lines below dereference healing(). The entry may
        // vanish before the clock reaches its end, for instance when the healing is finished for
        // diamonds.
        if (!healing() || healing()->end.over(clock))
            return close();
        setText("Text_leftTime", timeLeftText(healing()->end.left(clock)));
        the<Bar>("Bar_time").setPercent(100 * healing()->end.share(clock));
        setPrice(the<Node>("Button_Fast"), instantPrice());
    }

    [[nodiscard]] bool checkChosen() const
    {
        if (sumOf(chosen_) == 0)
            showTips(tr("BUILD_CHOOSE_WOUNDER_NUMBER"), Tip::Red);
        return sumOf(chosen_) > 0;
    }

    [[nodiscard]] Request order(bool atOnce) const
    {
        std::vector<msg::Soldiers> patients;
        // Kinds set back to 0 by a slider or by selectAll remain in chosen_, so they are left out
        // of the request here.
        for (const auto& [kind, count] : chosen_)
            if (count > 0)
                patients.push_back({kind, count});
        return msg::revertSoldier(patients, atOnce);
    }

    // Neither button takes a tap meanwhile: the other one would ask for the same patients.
    void give(const Request& order) { send(order, {.locks = "Panel_orders", .closes = true}); }

    void heal()
    {
        // The order of the tests matters: with nobody chosen the tip appears and && stops before
        // the resources are checked.
        if (checkChosen() && checkEnough(getPrice().needed))
            give(order(false));
    }

    void healAtOnce()
    {
        if (heals_)
            finishForDiamonds(plot_, [this] { close(); });
        else if (checkChosen())
            confirmPrice([this] { return instantPrice(); }, [this, asked = order(true)] { give(asked); });
    }

    // Must stay declared before heals_: members are initialised in this order, and healing() looks
    // up plot_ to find the value of heals_.
    const PlotId plot_;
    const bool heals_; // a healing ran when it opened
    SoldierCounts chosen_;
    std::vector<SoldierId> rows_;
};

// The list is requested first and the window opens from the reply, so the constructor finds the
// wounded in place. Without wounded there is just a tip. The plot also comes from the reply, as
// "bid", which is why the menu option below ignores the plot it is given.
const Provides hospital(openHealing, [] {
    askInScene(msg::revertSoldierInit(), [](const Content& reply) {
        if (army().desableSoldiers.empty())
            showTips(tr("BUILD_NOT_WOUNDED"));
        else
            openOnce<TreatView>(PlotId(reply["bid"].toInt()));
    });
});

const BuildingOptions options({{.id = BTN_TREAT,
                                .icon = "icon/option-heal",
                                .caption = "IMG_BUILDMENU_HEAL"_key,
                                .open = [](PlotId) { openHealing(); }}});

} // namespace
} // namespace troops
