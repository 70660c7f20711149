// Gold for food, wood or stone, a few times a day and at changing rates. Only the gallery opens it.
#include "data/number_text.hpp"
#include "data/resources.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "net/msg/city.hpp"

#include <cmath>

namespace {

// What an offer gives against the usual rate, in per cent.
long goldTraderole(ItemId item, double amount, double gold)
{
    const double usual = item == FOOD_GET || item == WOOD_GET ? 5 : item == STONE_GET ? 2.5 : 0;
    return usual * gold > 0 ? std::lround(100 * amount / (gold * usual)) : 0;
}

class GoldtradeView : public Screen
{
public:
    GoldtradeView() : Screen("GoldtradeView", {.popIn = "bg"})
    {
        for (const MsgCode code : {MsgCode::GOLD_TRADE_INIT, MsgCode::GOLD_TRADE_BUY})
            on(code, [this](const Content& c) { show(c); });
        session().send(msg::goldTradeinit());
    }

    void show(const Json& trade)
    {
        const EndTime rest = endInMillis(trade["time"], session().device.clock);
        setText("Text_num", trade["num"].toInt());
        countDown("Text_time", rest, [this] { showResting(false); });
        the("Panel_offers").removeChildren();
        for (const Json offer : trade["list"])
            showOffer(Form(the("Panel_offers").add(loadLayout("goldTradeCard"))), offer,
                      trade["gold"].toInt());
        showResting(!rest.over(session().device.clock));
    }

private:
    void showOffer(const Form& card, const Json& offer, std::int64_t gold)
    {
        const ItemId item(offer["itemId"].toInt());
        card.setPicture("Image_goods", getGoodsPicture(item));
        card.setText("Text_val", offer["val"].toInt());
        card.setText("Text_rate", percentText(goldTraderole(item, offer["val"].toNumber(), double(gold))));
        card.setText("Text_detail", gold);
        card.onClick("Button_trade", [this, item] { send(msg::goldTradeBuy(int(item.number()))); });
    }

    // The buttons still answer meanwhile: the server says what it takes.
    void showResting(bool rests)
    {
        setShown("Panel_time", rests);
        for (const NodePtr& card : the("Panel_offers").children())
            Form(*card).the<Button>("Button_trade").setDimmed(rests);
    }
};

const GalleryEntry entry("Gold trade", [] {
    open<GoldtradeView>().show(*Json::parse(R"({"gold":1000,"time":5000,"num":3,"list":[
        {"itemId":9001,"val":5500},{"itemId":9002,"val":4800},{"itemId":9003,"val":3000}]})"));
});

} // namespace
