// A military building's screen: choose a kind and a number and train them, or watch the order that runs. At
// the gate the same screen builds traps.
#include "data/number_text.hpp"
#include "data/player/items.hpp"
#include "engine/base/find.hpp"
#include "game/building_options.hpp"
#include "game/open/offers.hpp"
#include "game/open/troops.hpp"
#include "game/train_pieces.hpp"
#include "kit/costs.hpp"
#include "kit/fraction.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "kit/pointer.hpp"
#include "kit/screen.hpp"
#include "kit/soldier_cell.hpp"
#include "kit/tips.hpp"
#include "kit/work_price.hpp"
#include "model/city.hpp"
#include "net/msg/troops.hpp"
#include "rules/troops.hpp"
#include "troops/pieces.hpp"

#include <algorithm>

namespace troops {
namespace {

constexpr int BEFORE_DEFAULT = 3, BEFORE_WANTED = 2; // cells to the left of the chosen one
constexpr Seconds WHOLE_SCROLL{0.5};

class TrainLayer : public Screen
{
public:
    TrainLayer(const BuildingRow& building, PlotId plot, SoldierId wanted)
        : Screen("trainLayer", {.popIn = "bg"}), building_(building), plot_(plot), watches_(orderAt(plot))
    {
        const bool special = isSpecialUnit(trainedIn(building.type));
        setText("name", building.name);
        setShown("Panel_special", special);
        the<Text>("name").setColourName(special ? "light-green" : "cream");
        setShown("Panel_traps", isGate());
        setShown("Node_normal", !watches_);
        setShown("Node_training", watches_);
        Form(the<Node>("btn_train"))
            .setText("Text_title", tr(isGate() ? "IMG_BUILDMENU_BUILD"_key : "IMG_BUILDMENU_TRAIN"_key));
        bindControls();

        kinds().show(int(building.show.size()),
                     [this](Node& cell, int index) { showKind(Form(cell), index); });
        kinds().onTap([this](int index) { doTouchedEvent(index); });
        select(defaultKind());
        after(0s, [this, wanted] { setGuideView(wanted); });
        keepFresh([this] {
            kinds().refresh();
            updateRes();
        });
        if (watches_)
            every(0s, [this] { showOrder(); });
    }

private:
    [[nodiscard]] bool isGate() const { return building_.type == BUILDING_TYPE_DOOR; }
    [[nodiscard]] TableView& kinds() const { return the<TableView>("List_kinds"); }
    [[nodiscard]] const TrainViewData& offer() const { return army().produceSoldierLockData[plot_]; }
    [[nodiscard]] const SoldierRow& kindAt(int index) const
    {
        return session().config[building_.show[std::size_t(index)].first];
    }
    [[nodiscard]] const SoldierRow& soldier() const { return kindAt(selectIdx_); }
    [[nodiscard]] bool isOpen(int index) const
    {
        return building_.show[std::size_t(index)].second <= 0 && offer().list.contains(kindAt(index).id);
    }
    [[nodiscard]] int highest() const { return isOpen(selectIdx_) ? offer().tnum : 0; }
    [[nodiscard]] std::int64_t specialOwned() const
    {
        return session().user.get<ItemsPart>().countOf(soldier().specialId);
    }

    // --- Choosing ---

    void bindControls()
    {
        // Without the rest after a tap: many steps are taken quickly.
        the<Button>("Button_add").onClick([this] { wish(count_ + 1); });
        the<Button>("Button_reduce").onClick([this] { setCount(count_ - 1); });
        the<Slider>("Slider_num").onChange([this](int count) { setCount(count); });
        the<Slider>("Slider_num").onRelease([this](int) { wish(count_); });
        onClick("btn_train", [this] { send(order(false), {.locks = "Node_normal"}); });
        onClick("btn_imme", [this] {
            confirmPrice([this] { return instantPrice(); },
                         [this, asked = order(true)] { trainAtOnce(asked); });
        });
        onClick("Button_speedup", [this] { finishForDiamonds(plot_, [this] { close(); }); });
        leadsTo("exchangeBtn", openCourageExchangeView);
    }

    // The best of those that are open from the first on.
    [[nodiscard]] int defaultKind() const
    {
        int index = 0;
        while (index + 1 < kinds().count() && isOpen(index + 1))
            ++index;
        return index;
    }

    void select(int index)
    {
        selectIdx_ = index;
        kinds().refresh();
        setCount(int(affordable(soldier(), highest())));
    }

    void doTouchedEvent(int index)
    {
        if (index != selectIdx_ && isOpen(index))
            select(index);
    }

    void setGuideView(SoldierId wanted)
    {
        const auto entry = std::ranges::find(building_.show, wanted, &std::pair<SoldierId, int>::first);
        if (entry == building_.show.end())
            return kinds().scrollToCell(selectIdx_, 0s, BEFORE_DEFAULT);
        const int index = int(entry - building_.show.begin());
        const Seconds way = WHOLE_SCROLL * (index + 1) / kinds().count();
        kinds().scrollToCell(index, way, BEFORE_WANTED);
        after(way, [this, index] {
            doTouchedEvent(index);
            pointAt(the<Node>("btn_train"));
        });
    }

    void wish(int count)
    {
        if (highest() <= 0)
            showTips(tr("TID_TRAIN_MAX"));
        setCount(count);
    }

    void setCount(int count)
    {
        count_ = count;
        updateRes();
    }

    // --- Showing ---

    void showKind(const Form& cell, int index)
    {
        showTrainItem(cell, kindAt(index), isOpen(index), index == selectIdx_);
        const int opens = building_.show[std::size_t(index)].second;
        cell.setText("Text_lock", opens > 0 ? tr("TID_REQUIRE_LEVEL", opens, building_.name) : "");
    }

    [[nodiscard]] Millis eachTakes() const
    {
        const auto* const offered = findIn(offer().list, soldier().id);
        return offered
                   ? unitTime(session().config, building_.type, *offered, session().user.lord.propertyValue)
                   : 0ms;
    }

    [[nodiscard]] std::optional<std::int64_t> instantPrice() const
    {
        if (count_ == 0)
            return std::nullopt;
        const Config& config = session().config;
        return getGemCost(config, trainingAtOnce(config, soldier(), count_, eachTakes(), specialOwned()),
                          session().user.wealth.stock);
    }

    void updateRes()
    {
        if (isGate())
            showTraps();
        if (watches_)
            return showOrder();
        if (orderAt(plot_)) // it has begun
            return close();
        count_ = std::clamp(count_, std::min(1, highest()), highest());
        auto& slider = the<Slider>("Slider_num");
        slider.setHighest(std::max(1, highest()));
        slider.setLowest(std::min(1, highest()));
        slider.setValue(count_);
        showSteps(slider, the<Button>("Button_reduce"), the<Button>("Button_add"));
        setPicture("Image_selected", soldierIcon(soldier()));
        setText("Text_trainNum", count_);
        setText("Text_trainMax", concat("/ ", numberText(highest())));

        const Stock price = soldier().cost * count_;
        showNeeds(the("Panel_costs"), price, "ink");
        const bool hasItems = showSpecialItem();
        setTime(the<Node>("btn_train"), eachTakes() * count_);
        setPrice(the<Node>("btn_imme"), instantPrice());
        setActive("btn_train", count_ > 0 && hasItems && isEnough(price));
        setActive("btn_imme", count_ > 0);
    }

    // Whether the lord has enough of it.
    bool showSpecialItem()
    {
        const bool needed = bool(soldier().specialId);
        setShown("Panel_item", needed);
        if (!needed)
            return true;
        const std::int64_t need = std::int64_t(soldier().specialCount) * count_;
        setPicture("Image_item", getItemIcon(soldier().specialId));
        setText("Text_itemNeed", need);
        setText("Text_itemOwned", concat("/ ", numberText(specialOwned())));
        the<Text>("Text_itemNeed").setColourName(need > specialOwned() ? "bad" : "ink");
        return need <= specialOwned();
    }

    void showTraps()
    {
        std::int64_t owned = 0;
        for (const auto& [trap, opens] : building_.show)
            owned += army().countOf(trap);
        setText("Text_trapNum", tr("LABEL_AND_VALUE", tr("USSE_TRAP"), fraction(owned, offer().totalNum)));
    }

    void showOrder()
    {
        const TrainData* const order = orderAt(plot_);
        if (!order)
            return close();
        const int percent = unitPercent(*order);
        setPicture("Image_job", soldierIcon(session().config[order->sid]));
        setText("Text_soilderName", orderText(*order));
        the<Bar>("LoadingBar_time").setPercent(float(percent));
        setText("Text_singleTime", concat(tr("USE_PRODUCTION_IN"), ' ', percentText(percent)));
        setText("Text_totalTime", timeLeftText(order->end.left(session().device.clock)));
        setPrice(the<Node>("Button_speedup"), getImmeCost(workAt(plot_)));
    }

    // --- Asking ---

    [[nodiscard]] Request order(bool atOnce) const
    {
        return msg::prodSoldier(soldier().id, count_, plot_, atOnce);
    }

    // Nothing else is ordered meanwhile: who has paid and sees nobody come would tap the other button.
    void trainAtOnce(const Request& order)
    {
        const auto ended = [this](Outcome outcome) {
            if (outcome == Outcome::Answered && isGate()) // there is less room now
                send(msg::prodSoldierView(plot_), {.locks = "Node_normal"});
        };
        send(order, {.locks = "Node_normal", .ended = ended});
    }

    const BuildingRow& building_;
    const PlotId plot_;
    const bool watches_; // an order ran when it opened
    int selectIdx_ = 0;
    int count_ = 1;
};

const Provides training(openTraining, [](PlotId plot, SoldierId wanted) {
    askInScene(msg::prodSoldierView(plot), [plot, wanted](const Content&) {
        if (const BuildingRow* const building = buildingAt(plot); building && !building->show.empty())
            open<TrainLayer>(*building, plot, wanted);
    });
});

void buildTraps(PlotId plot)
{
    if (const BuildingRow* const gate = buildingAt(plot); gate && gate->level < TRAPS_FROM_LEVEL)
        showTips(tr("TID_TRAIN_NOT_ENOUGH"));
    else
        openTraining(plot, {});
}

const BuildingOptions options({
    {.id = BTN_TRAIN,
     .icon = "icon/option-train",
     .caption = "IMG_BUILDMENU_TRAIN"_key,
     .open = [](PlotId plot) { openTraining(plot, {}); }},
    {.id = BTN_BUILD, .icon = "icon/option-trap", .caption = "IMG_TRAP"_key, .open = buildTraps},
});

} // namespace
} // namespace troops
