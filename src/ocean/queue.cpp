// The player's lines on the head-up display: one that has stopped can be recalled, any other hurried.
#include "data/config/troops.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "game/march_picker.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "model/ships.hpp"
#include "net/msg/ocean.hpp"
#include "ocean/orders.hpp"

namespace ocean {
namespace {

constexpr int ROWS_SEEN = 4; // more would reach into the display's lower edge, and scroll
constexpr float ROW_HEIGHT = 70;
constexpr float NEXT_ROW_SEEN = 15; // so that the player knows of it

bool goesBack(const OceanLineData& line)
{
    return line.status == SHIP_STATE_RETURNING || line.status == SHIP_STATE_BATTLE_RETURNING;
}

void showLine(const Form& row, const OceanLineData& line, int number)
{
    const bool stands = line.isStopped();
    row.setText("Text_troopIndex", number);
    row.setPicture("troopline_icon", line.icon());
    row.setText("Text_state", stands ? tr("OCEAN_WAR_STANDING")
                              : line.status == SHIP_STATE_RETURNING
                                  ? tr("OCEAN_WAR_HINT_LEAVE") // its target is the place that it has left
                                  : tr("LABEL_AND_VALUE", tr("GLOBALITEMS_TROOPLINEITEM_TO"),
                                       concat("X:", line.tag.x, "  Y:", line.tag.y)));
    row.setShown("troopline_time", !stands);
    row.countDown("troopline_time", line.end);
    row.the<Bar>("LoadingBar_Time").setLook(isReinforc(line.status) ? "bar-thin-green" : "bar-thin");
    row.countDown("LoadingBar_Time", stands ? EndTime() : line.end);
    row.setShown("troopline_timeAdd", line.pro != 0);
    row.setText("troopline_timeAdd", concat('+', percentText(line.pro * 100, 0)));
    row.setPicture("Image_deed", stands ? "icon/home" : "icon/option-speed");
    row.setText("Text_deed", stands ? tr("TID_RECALL") : tr("TID_MARCH"));
}

class FleetQueue : public DisplayPart
{
public:
    explicit FleetQueue(Display& theDisplay)
        : DisplayPart(theDisplay), panel_(addTo(Holder::Queues, "oceanLineLayer"))
    {
        keepFresh([this] { setLineData(); });
    }

private:
    void setLineData()
    {
        const std::vector<OceanLineData>& lines = oceanManger().oceanLineData;
        panel_.setVisible(!lines.empty());
        ListView& list = the<ListView>("Panel_oceanLine");
        const bool hasMore = std::ssize(lines) > ROWS_SEEN;
        list.setSize({list.size().width,
                      hasMore ? ROWS_SEEN * ROW_HEIGHT + NEXT_ROW_SEEN : float(lines.size()) * ROW_HEIGHT});
        list.show(int(lines.size()), [this, &lines](Node& node, int index) {
            const OceanLineData& line = lines[std::size_t(index)];
            showLine(Form(node), line, index + 1);
            Display::onTap(Form(node).the<Node>("Button_Farter"), [this, id = line.id] { act(id); });
        });
        if (picker_ && !pickedLine())
            std::exchange(picker_, {})->close();
    }

    void act(MarchId id)
    {
        const OceanLineData* const line = oceanManger().findLine(id);
        if (line && line->isStopped())
            command(*line, SHIP_STATE_RETURNING);
        else if (line)
            pick(*line);
    }

    void pick(const OceanLineData& line)
    {
        picked_ = {line.id, line.status};
        const auto end = [this] { return pickedLine() ? pickedLine()->end : EndTime(); };
        const auto order = [id = line.id](const MarchSpeedRow& way, bool) {
            const bool homeward = way.usetype == MarchSpeedRow::WayHome || way.isQuickReturn();
            return msg::oceanWarSpeedUp(id, way.id, homeward);
        };
        const ShipRow* const ship = fleetShip();
        picker_ = &openArmyCallBackView(
            {.kind = goesBack(line) ? MarchPicker::Returning : MarchPicker::AgainstLords,
             .end = end,
             .order = order,
             .ship = ship ? soldierIcon(session().config[ship->soldierId]) : ""});
    }

    // nullptr once it has arrived, turned or gone, or is about to: there is nothing left to hurry.
    [[nodiscard]] const OceanLineData* pickedLine() const
    {
        const OceanLineData* const line = oceanManger().findLine(picked_.first);
        return line && line->status == picked_.second && !line->end.over(session().device.clock) ? line
                                                                                                 : nullptr;
    }

    Node& panel_;
    Weak<Screen> picker_;
    std::pair<MarchId, FleetState> picked_{};
};
const OnDisplay<FleetQueue> queue(ON_OCEAN);

} // namespace
} // namespace ocean
