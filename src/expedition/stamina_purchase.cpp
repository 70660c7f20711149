// Sells stamina for diamonds, a portion at a time, at the price that the server names for each.
#include "data/texts.hpp"
#include "game/open/marches.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "net/msg/activities.hpp"

namespace expedition {
namespace {

class NewPowerBuyView : public Screen
{
public:
    NewPowerBuyView() : Screen("newPowerBuyView", {.popIn = "Image_frameBg"})
    {
        setActive("Button_buy", false);
        showPortion(0);
        keepFresh([this] { showStamina(); });
        onClick("Button_buy", [this] { send(msg::newPowerBuy()); });
        // The next portion has another price, however late the answer comes.
        on(MsgCode::NEW_POWER_BUY, [this](const Content& c) {
            showTips(concat(tr("NEWPOWERBUY_TEXT"), " + ", c["addPower"].toInt()));
            showOffer(c["nextGem"].toInt(), c["addPower"].toInt());
            widget("Button_buy").lock(1s);
        });
        askForOffer();
        onNewDay([this] { askForOffer(); });
    }

private:
    void askForOffer()
    {
        ask(msg::newPowerInfo(),
            [this](const Content& c) {
                setActive("Button_buy", true);
                showPortion(c["energy"].toInt());
                showOffer(c["gem"].toInt(), c["energy"].toInt());
            },
            {.locks = "Button_buy"});
    }

    void showPortion(std::int64_t energy)
    {
        setText("Text_hire", concat(tr("NEWPOWERBUY_TEXT"), " + ", energy));
    }

    void showOffer(std::int64_t price, std::int64_t energy)
    {
        setText("Text_cost", price);
        setText("Text_info", tr("NEWPOWERBUY_DESC", price, energy));
    }

    void showStamina()
    {
        const WealthPart& wealth = session().user.wealth;
        setText("Text_energy", tr("LABEL_AND_VALUE", tr("NEWPOWERBUY_TEXT"), ""));
        setText("Text_nowLabel", wealth.currentPower);
        the<Text>("Text_nowLabel").setColourName(wealth.currentPower < wealth.maxPower ? "good" : "bad");
        setText("Text_maxLabel", concat('/', wealth.maxPower));
    }
};

const Provides purchase(openNewPowerBuyView, [] { openOnce<NewPowerBuyView>(); });

} // namespace
} // namespace expedition
