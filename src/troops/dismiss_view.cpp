// Giving up soldiers of one kind for good, healthy or wounded.
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "net/process.hpp"
#include "troops/pieces.hpp"

namespace troops {
namespace {

class TreatDisabled : public Screen
{
public:
    TreatDisabled(SoldierId soldier, int most, Dismissal kind) : Screen("treatDisabled", {.popIn = "bg"})
    {
        setText("name", tr("REMOVING_UNITS"));
        setPicture("Image_subject", soldierIcon(session().config[soldier]));
        setShown("Image_subject", true);
        setText("btn_ok", tr("CONFIRMATION_DISSOLUTION"));
        setText("Text_maxWorker", concat('/', numberText(most)));
        setText("Text_tips", concat(tr("ALLIANCE_EXIT_WHATE3"), '\n', tr("TREATDISABLED_INFO")));
        showAmountSlider(*this, {.lowest = 0, .highest = most, .value = most}, [this](int count) {
            count_ = count;
            setText("maxfarmer_curNum", count);
            setActive("btn_ok", count > 0);
        });
        onClick("btn_ok", [this, soldier, kind] {
            confirm(tr("ALLIANCE_EXIT_WHATE3"), [this, soldier, kind] {
                send(msg::Dismiss_wounded(count_, kind, soldier), {.waits = true});
            });
        });
        // Not any answer: news of a recruit has the same code.
        on(MsgCode::CITY_SOLDIER_UPDATE, [this](const Content& c) {
            if (causeOf(c) == Process::Dismissed)
                done();
        });
        on(MsgCode::WOUNDED_SOLDIERS_DISBANDED, [this](const Content&) { done(); });
    }

private:
    void done()
    {
        showTips(tr("TREATDISABLED_TIPS_P1"));
        close();
    }

    int count_ = 0;
};

} // namespace

void offerDismissal(SoldierId soldier, std::int64_t count, Dismissal kind)
{
    open<TreatDisabled>(soldier, int(count), kind);
}

} // namespace troops
