// Power that the lord has won or lost rises beside his portrait, also what came or went while he was away.
#include "data/number_text.hpp"
#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "net/codes.hpp"

namespace {

constexpr float RISE = 8;

class PowerChange : public DisplayPart
{
public:
    explicit PowerChange(Display& display) : DisplayPart(display)
    {
        for (const MsgCode code : {MsgCode::ROLE_INFO, MsgCode::ROLE_FIGHT_UPDATE})
            on(code, [this](const Content&) { moveAtlasText(); });
    }

private:
    void moveAtlasText()
    {
        Settings& settings = session().device.settings;
        const std::int64_t power = session().user.lord.grade;
        const std::int64_t shown = settings.get(keys::userAttack), gain = power - shown;
        if (gain == 0)
            return;
        settings.set(keys::userAttack, power);
        if (shown < 0) // this account is new to the device
            return;
        if (rising_)
            rising_->remove(); // two can't be read on top of each other
        Panel& sign = addTo(Holder::Above, "NodePowerChange");
        rising_ = Weak<Node>(&sign);
        auto& text = Form(sign).the<Text>("Text_42");
        text.setText(concat(tr("TID_ATTACK"), gain > 0 ? " +" : " ", numberText(gain)));
        text.setColourName(gain > 0 ? "light-green" : "light-red");
        sign.run(act::sequence(act::delay(2s), act::moveBy(2s, {0, RISE}), act::delay(1s), act::fadeOut(1s),
                               act::removeSelf()));
    }

    Weak<Node> rising_;
};
const OnDisplay<PowerChange> powerChange(EVERYWHERE);

} // namespace
