// Repairing the ship: its health, what mending it takes, and how long a repair still runs.
#include "data/config/troops.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "display/unasked.hpp"
#include "dock/openers.hpp"
#include "game/building_options.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/work_price.hpp"
#include "model/city.hpp"
#include "net/msg/ocean.hpp"
#include "rules/ocean.hpp"

namespace dock {
namespace {

// Has three looks: the ship is whole, is being repaired, or is damaged and can be mended. The look
// is chosen once, in the constructor, so a message that a repair has started or ended closes the
// window instead of changing it.
class RepairView : public Screen
{
public:
    // The time a repair takes is `time` less `ptime`, but at least 0: 900 and 300 give 600, while
    // 300 and 900 give 0.
    RepairView(const Content& record, const ShipRow& ship)
        : Screen("repairLayer", {.popIn = "bg"}), ship_(ship), plot_(record["bid"].toInt()),
          time_(std::max<std::int64_t>(0, record["time"].toInt() - record["ptime"].toInt()))
    {
        setText("Text_name", ship.name);
        setPicture("Image_ship", soldierIcon(session().config[ship.soldierId]));
        // No time to spend means nothing to mend, unless a repair is running: that one is timed by
        // the plot's work, not by time_.
        const bool isWhole = !isRepairing() && time_ == 0ms;
        setShown("Node_res", !isRepairing() && !isWhole);
        setShown("Node_repairing", isRepairing());
        setShown("Panel_whole", isWhole);
        setActive("Button_repair", !isRepairing() && !isWhole);
        setActive("Button_fast", !isWhole);
        onClick("Button_repair", [this] { repair(false); });
        onClick("Button_fast", [this] { finishAtOnce(); });
        for (const MsgCode code :
             {MsgCode::MSG_REPAIR_START, MsgCode::MSG_REPAIR_END, MsgCode::MSG_REPAIR_END_QUICK})
            on(code, [this](const Content&) { close(); });
        if (isWhole) {
            showShip(0ms);
        } else if (isRepairing()) {
            showProgress();
            // Closes as soon as the end has passed by the clock, without waiting for the server's
            // message.
            every(0s, [this] { workAt(plot_).end.over(session().device.clock) ? close() : showProgress(); });
        } else {
            keepFresh([this] { showOffer(); });
        }
    }

private:
    [[nodiscard]] bool isRepairing() const
    {
        return workAt(plot_).state == BuildingState::BUILDINGSTATE_WORK_TREAT;
    }
    // A running repair is priced by the work on the plot, one not yet begun by what it needs and
    // what the player has. A whole ship has no price.
    [[nodiscard]] std::optional<std::int64_t> instantPrice() const
    {
        const Player& user = session().user;
        if (isRepairing())
            return getImmeCost(workAt(plot_));
        if (time_ == 0ms)
            return std::nullopt;
        return getGemCost(session().config, repairOf(ship_, time_), user.wealth.stock,
                          user.lord.propertyValue);
    }

    // Health is derived from the repair time left: damageOf() turns that into damage, which is
    // taken from the full hp. With 1000 hp and a damage of 250 the bar stands at 75 percent. The
    // buttons' time and price are set here too, so they follow a running repair.
    void showShip(Millis repairLeft)
    {
        const std::int64_t hp = ship_.hp - damageOf(ship_, repairLeft);
        the<Bar>("LoadingBar_hp").setPercent(100 * float(hp) / float(ship_.hp));
        setText("Text_hp", concat(numberText(hp), " / ", numberText(ship_.hp)));
        setTime(the<Node>("Button_repair"), repairLeft);
        setPrice(the<Node>("Button_fast"), instantPrice());
    }

    void showOffer()
    {
        showNeeds(the("Node_res"), repairOf(ship_, time_).needed, "good");
        showShip(time_);
    }

    void showProgress()
    {
        const EndTime end = workAt(plot_).end;
        const Clock& clock = session().device.clock;
        setText("Text_leftTime", timeLeftText(end.left(clock)));
        the<Bar>("Bar_time").setPercent(100 * end.share(clock));
        showShip(end.left(clock));
    }

    // Both ways of mending send this order and differ only in atOnce. The window closes later,
    // when one of the messages that the constructor listens for arrives.
    void repair(bool atOnce)
    {
        send(msg::repairShip(SoldierId(ship_.id.number()), plot_, atOnce), {.locks = "Panel_orders"});
    }

    // A running repair is finished like other work on a plot; one not yet begun is ordered as done
    // at once. The price goes along as a function and not as a number, since what it depends on
    // can change while the question is open.
    void finishAtOnce()
    {
        if (isRepairing())
            finishForDiamonds(plot_, [this] { close(); });
        else
            confirmPrice([this] { return instantPrice(); }, [this] { repair(true); });
    }

    // A row of the config and no copy, so the config must outlive the window.
    const ShipRow& ship_;
    const PlotId plot_;
    const Millis time_; // that a repair of its damage takes
};

// Takes both the answer to openRepair() and the message that comes unasked. A defId that the
// config doesn't know opens nothing.
void showRepair(const Content& record)
{
    if (const ShipRow* const ship = findShip(session().config, SoldierId(record["defId"].toInt())))
        open<RepairView>(record, *ship);
}
const OpensUnasked unasked(MsgCode::MSG_INIT_REPAIR_SHIP, IN_CITY, showRepair);

const BuildingOptions options({{.id = BTN_REPAIR,
                                .icon = "icon/option-repair",
                                .caption = "IMG_REPAIR"_key,
                                .open = [](PlotId) { openRepair(); }}});

} // namespace

void openRepair()
{
    askInScene(msg::initRepairShipView(), showRepair);
}

} // namespace dock
