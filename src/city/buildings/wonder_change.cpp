// Turns the lord's wonder into another one: in its time, or at once for diamonds.
#include "city/buildings/build_screen.hpp"
#include "data/texts.hpp"
#include "game/building_options.hpp"
#include "game/open/buildings.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "model/city.hpp"
#include "net/msg/city.hpp"
#include "rules/wonders.hpp"

namespace {

// The present one stands last.
std::vector<const BuildingRow*> candidatesFor(const BuildingRow& wonder)
{
    std::vector<const BuildingRow*> rows;
    for (const BuildingRow& row : session().config.all<BuildingRow>())
        if (isConversion(wonder, row))
            rows.push_back(&row);
    rows.push_back(&wonder);
    return rows;
}

class WonderChangeView : public BuildScreen
{
public:
    WonderChangeView(PlotId plot, const BuildingRow& wonder)
        : BuildScreen("buildChangeView", {.popIn = "bg"}), plot_(plot), oldWonderDef_(wonder),
          candidates_(candidatesFor(wonder))
    {
        auto& cards = the<TableView>("ImageView_wonders");
        cards.show(int(candidates_.size()),
                   [this](Node& card, int i) { showCard(card, *candidates_[std::size_t(i)]); });
        cards.onTap([this](int i) {
            if (candidates_[std::size_t(i)] != &oldWonderDef_)
                select(i);
        });
        onClick("btn_change", [this] {
            if (checkReady(selectWonderDef_))
                order(false);
        });
        onClick("btn_imme", [this] {
            confirmPrice([this] { return priceOf(selectWonderDef_); }, [this] { order(true); });
        });
        select(0);
        keepFresh([this] { isUnderWay() ? close() : updateRes(); });
    }

private:
    // Or done already.
    [[nodiscard]] bool isUnderWay() const
    {
        return workAt(plot_).building() || buildingAt(plot_) != &oldWonderDef_;
    }

    void showCard(Node& cell, const BuildingRow& wonder) const
    {
        cell.setName(buildingKey(wonder));
        const Form card(cell);
        card.setPicture("item_icon", buildIcon(wonder));
        card.setText("item_name", wonder.name);
        card.setShown("item_mask", &wonder == &oldWonderDef_);
        card.leadsTo("btn_desc", openBuildingInfo, wonder.id);
    }

    void select(int index)
    {
        the<TableView>("ImageView_wonders").mark(index);
        selectWonderDef_ = asConversion(session().config, *candidates_[std::size_t(index)]);
        updateRes();
    }

    void updateRes()
    {
        Needs conditions, costs;
        addBuildings(conditions, selectWonderDef_);
        addBuilders(conditions);
        addCosts(costs, selectWonderDef_);
        showNeeds("nlist_1", conditions);
        showNeeds("nlist_2", costs);

        const bool hasChoice = selectWonderDef_.id != oldWonderDef_.id;
        setActive("btn_change", hasChoice);
        setActive("btn_imme",
                  hasChoice && areNeedsMet(session().config, standingBuildings(), selectWonderDef_));
        setText("Text_desc", selectWonderDef_.desc);
        setPrice(the<Node>("btn_imme"), priceOf(selectWonderDef_));
        if (const BuildingQueue* const queue = nextBuilders())
            setTime(the<Node>("btn_change"), getBuildTime(selectWonderDef_, *queue));
    }

    void order(bool atOnce)
    {
        send(msg::changeWonder(0, atOnce, plot_, selectWonderDef_.id), {.locks = "Panel_buttons"});
    }

    const PlotId plot_;
    const BuildingRow& oldWonderDef_;
    const std::vector<const BuildingRow*> candidates_;
    BuildingRow selectWonderDef_; // with the price and times of the conversion
};

void openChange(PlotId plot)
{
    if (const BuildingRow* const wonder = buildingAt(plot))
        open<WonderChangeView>(plot, *wonder);
}

const BuildingOptions option(
    {{.id = BTN_CHANGE, .icon = "icon/option-convert", .caption = "BUILD_CONVERT"_key, .open = openChange}});

} // namespace
