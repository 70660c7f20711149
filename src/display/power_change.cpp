// Power that the lord has won or lost rises beside his portrait.
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "net/codes.hpp"

#include <utility>

namespace {

constexpr float RISE = 36;

class PowerChange : public DisplayPart
{
public:
    explicit PowerChange(Display& display) : DisplayPart(display)
    {
        on(MsgCode::ROLE_INFO, [this](const Content&) { shown_ = session().user.lord.grade; });
        on(MsgCode::ROLE_FIGHT_UPDATE, [this](const Content&) { moveAtlasText(); });
    }

private:
    void moveAtlasText()
    {
        const std::int64_t power = session().user.lord.grade;
        const std::int64_t gain = power - std::exchange(shown_, power);
        if (gain == 0)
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

    std::int64_t shown_ = session().user.lord.grade;
    Weak<Node> rising_;
};
const OnDisplay<PowerChange> powerChange(EVERYWHERE);

} // namespace
