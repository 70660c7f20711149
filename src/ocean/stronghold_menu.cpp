// The card of a stronghold that was tapped: how it stands, and the attack or the reinforcement.
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "engine/base/find.hpp"
#include "net/msg/ocean.hpp"
#include "ocean/orders.hpp"
#include "ocean/strongholds.hpp"

namespace ocean {
namespace {

constexpr Seconds BETWEEN_ATTACKS = 0.5s;

class OceanMapOptMenuLayer : public DisplayPart
{
public:
    explicit OceanMapOptMenuLayer(Display& theDisplay)
        : DisplayPart(theDisplay), menu_(addTo(Holder::Above, "OceanMapOptMenuLayer")), card_(menu_)
    {
        menu_.setVisible(false);
        card_.setText("Text_protected", tr("LABEL", tr("OCEAN_WAR_PROTECTED")));
        card_.onClick("Button_attack", [this] { attack(); });
        card_.onClick("Button_reinforce", [this] {
            hide();
            embark(SHIP_STATE_REINFORCING, shown_.point);
        });
        on<StrongholdTapped>([this](const StrongholdTapped& tapped) { optShowState(tapped); });
        on<SeaTouched>([this](const SeaTouched&) { hide(); });
        on<DisplayTapped>([this](const DisplayTapped&) { hide(); });
        on(MsgCode::MSG_OCEAN_POINT_PROTECT_TIME, [this](const Content& c) { hearState(c); });
        keepFresh([this] { showAction(); });
    }

private:
    void optShowState(const StrongholdTapped& tapped)
    {
        const auto* const live = findIn(oceanManger().pointOccupyData, tapped.id);
        if (!live)
            return;
        shown_ = tapped;
        const ShipNpcRow& row = session().config[tapped.id];
        showFigureOf(card_.the("Node_picture"), row);
        card_.setText("Text_name", row.name);
        card_.setText("Text_desc", row.desc);
        showAid("");
        setTime(live->protection);
        menu_.setVisible(true);
        display().showBottom(false);
        showAction();
        session().send(msg::oceanPointProtectionTime(int(tapped.id.number())));
    }

    // It may change hands, and the fleet may leave, while the card is open.
    void showAction()
    {
        const OceanManger& war = oceanManger();
        const auto* const live = findIn(war.pointOccupyData, shown_.id);
        if (!live)
            return hide();
        const bool isOurs = live->group == war.groupId;
        card_.setShown("Button_reinforce", isOurs);
        card_.setShown("Button_attack", !isOurs);
        card_.setActive("Button_attack", war.fleet() != nullptr);
    }

    void hearState(const Json& state)
    {
        if (ShipNpcId(state["stonId"].toInt(shown_.id.number())) != shown_.id)
            return;
        setTime(endInMillis(state["protectionTime"], session().device.clock));
        showAid(numberText(state["soldiers"].toInt()));
    }

    void showAid(std::string_view soldiers) const
    {
        card_.setText("Text_aid", tr("LABEL_AND_VALUE", tr("OCEAN_TEXT_AID_NUM"), soldiers));
    }

    void setTime(const EndTime& protection)
    {
        card_.setShown("Panel_protected", !protection.over(session().device.clock));
        card_.countDown("Text_time", protection, [this] { card_.setShown("Panel_protected", false); });
    }

    void attack()
    {
        hide();
        card_.widget("Button_attack").lock(BETWEEN_ATTACKS);
        if (const OceanLineData* const fleet = oceanManger().fleet())
            command(*fleet, SHIP_STATE_BATTLEING, shown_.point);
    }

    void hide()
    {
        if (menu_.visible())
            display().showBottom(true);
        menu_.setVisible(false);
    }

    Panel& menu_;
    const Form card_;
    StrongholdTapped shown_{};
};
const OnDisplay<OceanMapOptMenuLayer> menu(ON_OCEAN);

} // namespace
} // namespace ocean
