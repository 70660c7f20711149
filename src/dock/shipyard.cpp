// Building the ship: what the dock offers, what that takes, and how far it has come.
#include "data/config/troops.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "display/unasked.hpp"
#include "dock/openers.hpp"
#include "game/building_options.hpp"
#include "game/open/troops.hpp"
#include "kit/costs.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "kit/pointer.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "kit/work_price.hpp"
#include "model/city.hpp"
#include "model/ships.hpp"
#include "net/msg/ocean.hpp"

namespace dock {
namespace {

// Offers a ship for building, or follows the job if the dock is at work. Which of the two is
// settled in the constructor, so the messages that a ship was started or finished close the
// window.
class TrainShipLayer : public Screen
{
public:
    // The time comes from the first entry of the offer's list, with 0 as the least. `wanted`
    // doesn't change what is offered; it only decides whether the button is pointed at.
    TrainShipLayer(const Content& offer, SoldierId wanted)
        : Screen("trainShipLayer", {.popIn = "bg"}), plot_(offer["bindex"].toInt()),
          time_(std::max<std::int64_t>(0, offer["list"].at(0)["time"].toInt()))
    {
        // Without a building on the plot the list stays empty and ship_ null, so nothing can be
        // ordered.
        if (const BuildingRow* const building = buildingAt(plot_)) {
            setText("Text_title", building->name);
            initList(*building);
        }
        const bool isIdle = workAt(plot_).state == BuildingState::BUILDINGSTATE_NORMAL;
        setShown("Node_normal", isIdle);
        setShown("Node_training", !isIdle);
        onClick("btn_train", [this] { produce(false); });
        onClick("btn_imme",
                [this] { confirmPrice([this] { return instantPrice(); }, [this] { produce(true); }); });
        onClick("Button_speedup", [this] { finishForDiamonds(plot_, [this] { close(); }); });
        for (const MsgCode code : {MsgCode::MSG_SHIP_START, MsgCode::MSG_SHIP_END})
            on(code, [this](const Content&) { close(); });
        // An idle dock shows needs and prices, which change with the player's stock; a busy one
        // shows a countdown, which has to follow the clock.
        if (isIdle)
            keepFresh([this] { updateRes(); });
        else
            every(0s, [this] { showJob(); });
        // Points at the button only if the ship that the caller wanted is the one on offer.
        if (isIdle && ship_ && findShip(session().config, wanted) == ship_)
            after(0.5s, [this] { pointAt(the<Node>("btn_train")); });
    }

private:
    // Only the first can be built; the others come of it.
    void initList(const BuildingRow& building)
    {
        // Ids that aren't ships in the config are left out, so this list can be shorter than the
        // building's.
        std::vector<const ShipRow*> kinds;
        for (const auto& [id, level] : building.show)
            if (const ShipRow* const kind = findShip(session().config, id))
                kinds.push_back(kind);
        // The first entry's level decides: 0 offers the ship, 3 leaves ship_ null and each card
        // locked. Kinds come from building.show, so testing them first also keeps front() from
        // being called on an empty list.
        if (!kinds.empty() && building.show.front().second <= 0)
            ship_ = kinds.front();
        // The list is captured by copy, because cards may still be filled after this method has
        // returned.
        the<TableView>("border").show(int(kinds.size()), [this, kinds](Node& card, int index) {
            showCard(Form(card), *kinds[std::size_t(index)], index == 0 && ship_);
        });
    }

    // Each part is set for both cases, so that a card filled a second time keeps nothing of its
    // earlier look.
    static void showCard(const Form& card, const ShipRow& kind, bool isOffered)
    {
        card.setText("Text_name", kind.name);
        card.setText("Text_lockedName", kind.name);
        card.setPicture("Image_icon", soldierIcon(session().config[kind.soldierId]));
        card.the<Image>("Image_icon").setGrey(!isOffered);
        card.setShown("Image_shine", isOffered);
        card.setShown("Image_chosen", isOffered);
        card.setShown("Panel_open", isOffered);
        card.setShown("btn_desc", isOffered);
        card.setShown("Button_mask", !isOffered);
        // The reference is to a row of the config, not to a local, and so holds after this call.
        card.onClick("btn_desc", [&kind] { openSoldierCard(kind.soldierId, 0); });
        card.onClick("Button_mask", [] { showTips(tr("SHIP_TEXT_UNLOCK"), Tip::Red); });
    }

    // An empty Stock stands for the cost when nothing is offered, so that needs and price can be
    // reckoned without a ship.
    [[nodiscard]] Stock cost() const { return ship_ ? ship_->cost : Stock(); }
    // Reckoned from the cost, the building time and the player's present stock, so it is asked
    // anew for the button and for the question.
    [[nodiscard]] std::int64_t instantPrice() const
    {
        return getGemCost(session().config, {WorkKind::Training, cost(), time_}, session().user.wealth.stock);
    }

    // The ordinary order needs the whole cost in stock. The one at once needs only a ship on
    // offer, as its price already takes the stock into account.
    void updateRes()
    {
        showNeeds(the("Panel_costs"), cost(), "ink");
        setTime(the<Node>("btn_train"), time_);
        setActive("btn_train", ship_ && isEnough(cost()));
        setActive("btn_imme", ship_);
        setPrice(the<Node>("btn_imme"), instantPrice());
    }

    // Called by a timer while the dock is at work. The window closes when the job is gone, belongs
    // to another plot or names an unknown ship.
    void showJob()
    {
        const std::optional<ShipJob>& job = ships().produceShipData;
        const ShipRow* const ship = job ? findShip(session().config, job->defId) : nullptr;
        // The order matters: ship is null without a job too, so testing it first guards the
        // reading of job->bid and all that follows.
        if (!ship || job->bid != plot_)
            return close();
        const Clock& clock = session().device.clock;
        // Cut to whole percent once, so that bar and text agree: a share of 0.426 shows 42 in
        // both.
        const int percent = int(100 * job->end.share(clock));
        setPicture("Image_job", soldierIcon(session().config[ship->soldierId]));
        setText("Text_soilderName", concat(ship->name, " x 1"));
        the<Bar>("LoadingBar_time").setPercent(float(percent));
        setText("Text_singleTime", concat(tr("USE_PRODUCTION_IN"), ' ', percentText(percent)));
        setText("Text_totalTime", timeLeftText(job->end.left(clock)));
        setPrice(the<Node>("Button_speedup"), getImmeCost(workAt(plot_)));
    }

    // Reads ship_ without a test; updateRes() sets both buttons that lead here inactive while it
    // is null.
    void produce(bool atOnce)
    {
        send(msg::prodShip(SoldierId(ship_->id.number()), plot_, atOnce), {.locks = "Node_normal"});
    }

    const PlotId plot_;
    const Millis time_; // as the server has reckoned it
    // The kind on offer, or null if none can be built; set by initList().
    const ShipRow* ship_ = nullptr;
};

// While the plot's work is a repair, the repair window opens in place of this one. Otherwise the
// server is asked for its offer first, since the window is built from the answer.
const Provides shipyard(openShipyard, [](PlotId plot, SoldierId wanted) {
    if (workAt(plot).state == BuildingState::BUILDINGSTATE_WORK_TREAT)
        openRepair();
    else
        askThenOpen<TrainShipLayer>(msg::prodShipView(plot), wanted);
});

// The server names no wanted ship, so a default id takes its place.
const OpensUnasked unasked(MsgCode::MSG_DOCK_INIT, IN_CITY,
                           [](const Content& offer) { open<TrainShipLayer>(offer, SoldierId()); });

const BuildingOptions options({{.id = BTN_BUILDINGSHIP,
                                .icon = "icon/option-ship",
                                .caption = "IMG_BUILDING_SHIP"_key,
                                .open = [](PlotId plot) { openShipyard(plot, SoldierId()); }}});

} // namespace
} // namespace dock
