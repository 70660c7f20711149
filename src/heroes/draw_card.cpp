// Draws for heroes' fragments: plain ones, free now and then, and grand ones for tickets or diamonds.
#include "data/item_amounts.hpp"
#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "game/building_options.hpp"
#include "game/open/heroes.hpp"
#include "kit/number_text.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "net/msg/heroes.hpp"
#include "rules/hero_growth.hpp"

namespace heroes {
namespace {

struct DrawButton
{
    std::string_view name;
    int kind;
    int times;
};

constexpr DrawButton BUTTONS[] = {{"Button_normalonece", DRAWCARDLAYER_NORMAL, 1},
                                  {"Button_normaltence", DRAWCARDLAYER_NORMAL, DRAWCARDLAYER_TENNUM},
                                  {"Button_senioronece", DRAWCARDLAYER_SENIOR, 1},
                                  {"Button_seniortence", DRAWCARDLAYER_SENIOR, DRAWCARDLAYER_TENNUM}};

struct DrawPrice
{
    std::int64_t amount = 0;
    bool inTickets = false;
};

class SummonRewards : public Screen
{
public:
    explicit SummonRewards(const Content& c) : Screen("summonRewards", {.backdropCloses = false})
    {
        const ItemAmounts won = readItemAmounts(c["rewards"]);
        for (int i = 0; i < DRAWCARDLAYER_TENNUM; ++i) {
            Node& place = the(concat("Reward_", i + 1));
            place.setVisible(i < std::ssize(won));
            if (i < std::ssize(won)) {
                const auto& [item, count] = won[std::size_t(i)];
                showItem(Form(place).the("Cell"), item, count);
                Form(place).setText("label_name", session().config[item].name);
            }
        }
        setShown("Panel_secondRow", std::ssize(won) > DRAWCARDLAYER_TENNUM / 2);
        onClick("Button_ok", [this] { close(); });
    }
};

// It opens with the server's prices, so no tap comes before them.
class DrawCardLayer : public Screen
{
public:
    explicit DrawCardLayer(const Content& c) : Screen("DrawCardLayer", {.backdropCloses = false})
    {
        for (const DrawButton& button : BUTTONS)
            onClick(button.name, [this, &button] { buy(button); });
        on(MsgCode::DRAWCARD_INITDATA, [this](const Content& news) { initDrawCardData(news); });
        initDrawCardData(c);
        keepFresh([this] { showPrices(); });
    }

private:
    void initDrawCardData(const Content& c)
    {
        const Millis wait(c["callCountDown"].toInt());
        free_ = wait <= Millis(0);
        cost_ = {c["oneCost"].toInt(), c["tenCost"].toInt()};
        tickets_ = {c["oneSenior"].toInt(), c["tenSenior"].toInt()};
        setText("Text_freeTime", free_
                                     ? std::string(tr("PVEEXPROEVIEW_NEWFREETIMES", c["lastFreeNum"].toInt(),
                                                      c["freeDrawCardNum"].toInt()))
                                     : std::string(tr("DRAWCARDLAYER_BUYFREELOCK")));
        setShown("Text_countDown", !free_);
        if (!free_)
            countDown("Text_countDown", EndTime(session().device.clock, wait),
                      [this] { send(msg::DrawCardInitData()); });
        showPrices();
    }

    static std::int64_t ticketsHeld() { return session().user.get<ItemsPart>().countOf(SUMMON_TICKET); }

    [[nodiscard]] DrawPrice priceOf(const DrawButton& button) const
    {
        const bool once = button.times == 1;
        if (button.kind == DRAWCARDLAYER_NORMAL)
            return {once ? (free_ ? 0 : cost_.first) : cost_.second};
        const std::int64_t tickets = once ? tickets_.first : tickets_.second;
        return ticketsHeld() >= tickets ? DrawPrice{tickets, true}
                                        : DrawPrice{SENIOR_ONEDIMOND * button.times};
    }

    void showPrices()
    {
        const std::int64_t diamonds = session().user.wealth.diamond;
        setText("Text_dimond", diamonds);
        setText("Text_roll", ticketsHeld());
        for (const DrawButton& button : BUTTONS) {
            const DrawPrice price = priceOf(button);
            const Form face(the<Button>(button.name));
            face.setShown("Image_price", price.amount > 0);
            face.setPicture("Image_price", price.inTickets ? "thing/summons" : "icon/diamond");
            face.setText("Text_detail",
                         price.amount > 0 ? numberText(price.amount) : std::string(tr("GOLDSHOPVIEW_FREE")));
            face.the<Text>("Text_detail")
                .setColourName(!price.inTickets && price.amount > diamonds ? "bad" : "ink");
        }
    }

    void buy(const DrawButton& button)
    {
        const auto draw = [this, &button] {
            ask(msg::DrawCardSendMessage(button.kind, button.times),
                [this](const Content& c) { openChild<SummonRewards>(c); });
        };
        const DrawPrice price = priceOf(button);
        if (price.amount == 0)
            draw();
        else if (price.inTickets)
            confirm(tr("MSGBOX_DIAMOND_SPEND_DRAWCARD", price.amount), draw);
        else
            confirmDiamonds(price.amount, draw);
    }

    bool free_ = false;
    std::pair<std::int64_t, std::int64_t> cost_; // of one draw, and of ten
    std::pair<std::int64_t, std::int64_t> tickets_;
};

const Provides screen(openDrawCard, [] { askThenOpen<DrawCardLayer>(msg::DrawCardInitData()); });

const BuildingOptions option({{.id = BTN_DRAWCARD,
                               .icon = "thing/summons",
                               .caption = "DRAWCARDLAYER_HEROTIELE"_key,
                               .open = [](PlotId) { openDrawCard(); }}});

} // namespace
} // namespace heroes
