// Draws for heroes' fragments: plain ones, free now and then, and grand ones for tickets or diamonds.
#include "data/item_amounts.hpp"
#include "data/number_text.hpp"
#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "engine/draw/particles.hpp"
#include "game/building_options.hpp"
#include "game/hero_card.hpp"
#include "game/open/heroes.hpp"
#include "game/open/offers.hpp"
#include "game/sound.hpp"
#include "heroes/hall.hpp"
#include "heroes/pieces.hpp"
#include "kit/colours.hpp"
#include "kit/copies.hpp"
#include "kit/countdown.hpp"
#include "kit/guide.hpp"
#include "kit/icons.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "net/msg/heroes.hpp"
#include "rules/hero_growth.hpp"

namespace heroes {
namespace {

struct Draw
{
    std::string_view button;
    int kind;
    int times;
};

constexpr float ALONE = 1.6f; // how large a single thing won stands there
constexpr Draw DRAWS[] = {{"Button_normalonece", DRAWCARDLAYER_NORMAL, DRAWCARDLAYER_ONENUM},
                          {"Button_normaltence", DRAWCARDLAYER_NORMAL, DRAWCARDLAYER_TENNUM},
                          {"Button_senioronece", DRAWCARDLAYER_SENIOR, DRAWCARDLAYER_ONENUM},
                          {"Button_seniortence", DRAWCARDLAYER_SENIOR, DRAWCARDLAYER_TENNUM}};

struct DrawPrice
{
    std::int64_t amount = 0;
    bool inTickets = false;

    [[nodiscard]] bool isTooHigh() const { return !inTickets && amount > session().user.wealth.diamond; }
};

const DrawCardData& drawData()
{
    return session().user.get<HeroesPart>().drawCardData;
}

std::int64_t scrollsOwned()
{
    return session().user.get<ItemsPart>().countOf(SUMMON_TICKET);
}

DrawPrice priceOf(const Draw& draw)
{
    const bool once = draw.times == DRAWCARDLAYER_ONENUM;
    if (draw.kind == DRAWCARDLAYER_NORMAL)
        return {!once ? drawData().tenCost : drawData().isFree ? 0 : drawData().oneCost};
    const std::int64_t tickets = once ? drawData().oneSenior : drawData().tenSenior;
    if (scrollsOwned() >= tickets)
        return {tickets, true};
    return {SENIOR_ONEDIMOND * draw.times};
}

void showPrice(const Form& button, const Draw& draw)
{
    const DrawPrice price = priceOf(draw);
    const std::string amount = concat(draw.kind == DRAWCARDLAYER_SENIOR ? "x" : "", numberText(price.amount));
    button.setShown("Image_price", price.amount > 0);
    button.setPicture("Image_price", price.inTickets ? "thing/summons" : "icon/diamond");
    button.setText("Text_detail", price.amount > 0 ? amount : tr("GOLDSHOPVIEW_FREE"));
    button.the<Text>("Text_detail").setColourName(price.isTooHigh() ? "bad" : "ink");
}

// Both screens sell draws.
class Drawing : public Screen
{
protected:
    using Screen::Screen;

    // Nobody closes the screen before it can show what was paid for.
    void buy(const Draw& draw)
    {
        const DrawPrice price = priceOf(draw);
        if (price.isTooHigh())
            return showTips(tr("CN2_10171"));
        const auto request = [this, &draw] {
            announce(GuideEvent::CardDrawTapped);
            ask(msg::DrawCardSendMessage(draw.kind, draw.times),
                [this, &draw](const Content& c) { drawn(draw, c); }, {.waits = true});
        };
        confirmDiamonds(price.amount, request, {}, price.inTickets ? Spending::CardDraw : Spending::Usual);
    }

    virtual void drawn(const Draw& draw, const Content& reply) = 0;
};

void showReward(Node& node, ItemId id, std::int64_t count)
{
    const Form reward(node);
    constexpr int RARE = 5;
    const ItemRow& item = session().config[id];
    reward.the("Image_quality").setLook(getQuality(item.quality));
    reward.setPicture("Goods_Icon", getItemIcon(id));
    reward.setShown("Image_token", item.useType == ITEM_USE_TYPE_HEROFRAGMENT);
    reward.setText("label_num", count);
    reward.setText("label_name", item.name);
    reward.the<Text>("label_name").setColourName(inColourOf(getQuality(item.quality), "light"));
    reward.setShown("Image_shine", item.quality >= RARE);
    auto& sparks = *node.find<Particles>("Particle_rare");
    sparks.setVisible(item.quality >= RARE);
    sparks.setColour(isTextColor(item.quality).value_or(COLOR_WHITE));
}

class SummonRewards : public Drawing
{
public:
    SummonRewards(const Draw& draw, const Content& reply)
        : Drawing("summonRewards", {.popIn = "Panel_rewards"})
    {
        const Form again(the<Button>("Button_cometence"));
        again.setText("Text_title", draw.times == DRAWCARDLAYER_ONENUM ? tr("DRAWCARDLAYER_ONCE")
                                                                       : tr("DRAWCARDLAYER_TENCE"));
        keepFresh([again, &draw] { showPrice(again, draw); });
        onClick("Button_cometence", [this, &draw] { buy(draw); });
        onClick("Button_ok", [this] { close(); });
        showRewards(reply);
    }

private:
    void drawn(const Draw&, const Content& reply) override { showRewards(reply); }

    void showRewards(const Content& reply)
    {
        const ItemAmounts won = readItemAmounts(reply["rewards"]);
        Panel& awards = the("Panel_awards");
        awards.removeChildren();
        const float scale = won.size() == 1 ? ALONE : 1;
        showCopies(awards, "summonReward", won.size(), [&won, scale](Node& reward, std::size_t index) {
            showReward(reward, won[index].first, won[index].second);
            Node& growing = Form(reward).the("Panel_growing");
            growing.moveAnchor({0.5f, 0.5f});
            growing.setScale(0.01f);
            growing.run(act::sequence(act::delay(0.1s * double(index + 1)),
                                      act::scaleTo(0.4s, scale, ease::elasticOut)));
        });
        setShown("Node_Rich", reply["drawCardIntegrall"].exists());
        setText("Text_points", tr("FORTLAYER_NEWADDDESC42", reply["drawCardIntegrall"].toInt()));
        playEffect(MUSIC_EFFECT_GOLD_HAVREST);
        after(0.5s, [this] { announce(GuideEvent::CardDrawResult, &the<Button>("Button_ok")); });
    }
};

// Three qualities, from that one upwards.
std::vector<RichRun> dropText(int lowest)
{
    const std::string names[] = {tr("PVETASKVIEW_PUTONG"), tr("PVETASKVIEW_JINLIANG"),
                                 tr("PVETASKVIEW_SHISHI"), tr("PVETASKVIEW_CHUANSHUO")};
    const auto quality = [&names](int which, std::string_view behind) {
        return rich::text(concat(names[which - 1], behind),
                          "text " + inColourOf(getHeroQuality(which), "light"));
    };
    const std::string separator = tr("LIST_SEPARATOR");
    return {rich::text(tr("DRAWCARDLAYER_HEROSUIPIAN"), "text cream"), rich::lineBreak(),
            quality(lowest, separator), quality(lowest + 1, separator), quality(lowest + 2, "")};
}

// It opens with the server's prices, so no tap comes before them.
class DrawCardLayer : public Drawing
{
public:
    explicit DrawCardLayer(const Content&)
        : Drawing("DrawCardLayer", {.popIn = "Image_bg", .backdropCloses = false})
    {
        the<RichText>("Rich_normalDrops").show(dropText(1));
        the<RichText>("Rich_seniorDrops").show(dropText(2));
        for (const Draw& draw : DRAWS)
            onClick(draw.button, [this, &draw] { buy(draw); });
        leadsTo("Button_add", jumpToPackageShopView);
        onClick("Button_tujian", openGallery);
        on(MsgCode::DRAWCARD_INITDATA, [this](const Content&) { initDrawCardData(); });
        onNewDay([] { session().send(msg::DrawCardInitData()); }); // it has free draws of its own
        initDrawCardData();
        keepFresh([this] {
            showPrices();
            countScrolls();
        });
    }

private:
    void drawn(const Draw& draw, const Content& reply) override { openChild<SummonRewards>(draw, reply); }

    void initDrawCardData()
    {
        const DrawCardData& data = drawData();
        Text& free = the<Text>("Text_freeTime");
        stopCountDown(free);
        if (data.isFree)
            setText("Text_freeTime",
                    tr("PVEEXPROEVIEW_NEWFREETIMES", data.lastFreeNum, data.freeDrawCardNum));
        else
            ::countDown(
                free, {.end = data.callCountDown,
                       .then = [] { session().send(msg::DrawCardInitData()); },
                       .format = [](Millis left) { return tr("DRAWCARD_FREETIMES", formartSecTime(left)); }});
        setShown("Image_free", data.isFree);
        setText("Text_roll", data.callRoll);
        announce(GuideEvent::CardDrawShown, &the<Button>("Button_normalonece"));
    }

    // It is the server who counts them; the backpack says when he should do so again.
    void countScrolls()
    {
        const std::int64_t scrolls = scrollsOwned();
        if (std::exchange(scrolls_, scrolls) != scrolls)
            session().send(msg::DrawCardInitData());
    }

    void showPrices()
    {
        setText("Text_dimond", session().user.wealth.diamond);
        for (const Draw& draw : DRAWS)
            showPrice(Form(the<Button>(draw.button)), draw);
    }

    std::int64_t scrolls_ = scrollsOwned();
};

const Provides screen(openDrawCard, [] { askThenOpen<DrawCardLayer>(msg::DrawCardInitData()); });

const BuildingOptions option({{.id = BTN_DRAWCARD,
                               .icon = "icon/option-summon",
                               .caption = "DRAWCARDLAYER_HEROTIELE"_key,
                               .open = [](PlotId) { openDrawCard(); }}});

} // namespace
} // namespace heroes
