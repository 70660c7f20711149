// VIP packs: one for each level, for diamonds; and stages for money, which are bought one after another.
#include "data/number_text.hpp"
#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "display/glow.hpp"
#include "game/activity_page.hpp"
#include "game/open/vip.hpp"
#include "game/products.hpp"
#include "game/scenes.hpp"
#include "game/shops.hpp"
#include "kit/activity_head.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "model/activity_records.hpp"
#include "model/tip_states.hpp"
#include "net/msg/shops.hpp"

namespace vip {
namespace {

// Sells one pack per VIP level for diamonds. The reply to the request sent on opening fills
// packs_, purchases raise the counts in it, and the refresh draws the cells again from both packs_
// and the lord's current level.
class NewvipPremiumView : public Screen
{
public:
    NewvipPremiumView() : Screen("vipPremiumView", {.popIn = "frame"})
    {
        on(MsgCode::SHOP_INIT, [this](const Content& c) { takeList(c); });
        on(MsgCode::SHOP_BUY, [this](const Content& c) {
            for (Pack& pack : packs_)
                if (pack.ware.uid == c["id"].toInt())
                    pack.ware.buyed += int(c["amount"].toInt(1));
        });
        keepFresh([this] { table().refresh(); });
        send(msg::initShop(VIP_NEWSHOP_TYPE));
    }

private:
    // The level comes from the same list entry as the ware and is kept beside it, since fill
    // compares it with the lord's level.
    struct Pack
    {
        ShopItemData ware;
        int level;
    };

    void takeList(const Content& c)
    {
        // The same message brings the lists of other shops, which would otherwise replace the
        // packs.
        if (ShopId(c["shopId"].toInt()) != VIP_NEWSHOP_TYPE)
            return;
        packs_.clear();
        for (const Json entry : c["list"])
            if (const ShopItemData ware(entry); session().config.find(ware.defid))
                packs_.push_back({ware, int(entry["level"].toInt())});
        table().show(int(packs_.size()),
                     [this](Node& cell, int place) { fill(cell, packs_[std::size_t(place)]); });
    }

    void fill(Node& node, const Pack& pack)
    {
        const Form cell(node);
        // Two answers make the states of a cell. At VIP 3 a pack for level 5 has a lock and a dead
        // button; a pack for level 2 with 0 of 1 bought can be bought; with 1 of 1 bought the
        // button gives way to the "a_v_buying" mark.
        const bool reached = session().user.vip.vip >= pack.level, gone = pack.ware.buyed >= pack.ware.limit;
        node.setName(concat("pack_", pack.level));
        cell.setText("Text_itemName", tr("NEWVIPPRMENEEDVIP", pack.level));
        showRewardStrip(cell.the("Panel_Icon"), session().config[pack.ware.defid].contents);
        cell.setText("Text_price", pack.ware.price);
        cell.setShown("Image_lock", !reached);
        cell.setShown("Button_buy", !reached || !gone);
        cell.setShown("a_v_buying", reached && gone);
        cell.setActive("Button_buy", reached);
        // The ware is captured by value, because a new list clears packs_ and a reference into it
        // would dangle.
        cell.onClick("Button_buy", [this, ware = pack.ware] {
            send(purchaseOf({VIP_NEWSHOP_TYPE, GoodsId(ware.uid), ware.defid, ware.price}, 1));
        });
    }

    TableView& table() { return the<TableView>("Table_packs"); }

    std::vector<Pack> packs_;
};

// Stages count from 0 and bought is the number already paid for, which makes it the index of the
// next one. With bought at 2, stages 0 and 1 are marked as done, 2 is for sale, and 3 and later
// are locked.
void showStage(Node& node, std::int64_t productId, int stage, int bought)
{
    const Form cell(node);
    const RechargeData* const found = session().user.get<RechargePart>().find(productId);
    // A product that the session does not know becomes an empty one: the cell is still drawn, but
    // its button stays inactive even when its turn has come.
    const RechargeData product = found ? *found : RechargeData();
    ItemAmounts goods = product.items;
    // Diamonds are put in front of the other goods. This works on a copy, so the session's product
    // keeps its own list.
    goods.emplace(goods.begin(), DIAMOND_GET, product.diamond);
    node.setName(concat("stage_", stage + 1));
    cell.setText("Text_itemName", concat(tr("TID_STAGE"), ' ', stage + 1));
    showRewardStrip(cell.the("Panel_Icon"), goods);
    cell.setShown("no_dimond", false);
    cell.setText("Text_price", priceTextOf(product));
    cell.setShown("Image_lock", stage > bought);
    cell.setShown("Button_buy", stage >= bought);
    cell.setShown("a_v_buying", stage < bought);
    cell.setActive("Button_buy", found && stage == bought);
    buyOnTap(cell, "Button_buy", product);
}

// As many of the products are bought as `gls` has entries.
void showStages(const Form& form, const VipTimelData& offer)
{
    const std::vector<std::string_view> figures = split(offer.Diamond, ',');
    // Both figures are needed, so with fewer than two the panel is hidden and neither is read. A
    // second figure that is no number counts as 0.
    form.setShown("Panel_figures", figures.size() > 1);
    if (figures.size() > 1) {
        form.setText("up_diamond", numberText(figures[0]));
        form.setText("up_discount", concat('+', percentText(parseNumber(figures[1]).value_or(0))));
    }
    auto& table = form.the<TableView>("Table_packs");
    const int bought = int(offer.gls.size());
    // The table calls this later to fill its cells, so it owns copies of the list and the count
    // and does not point into the offer. The price of that is that a changed offer shows up only
    // after showStages runs again.
    table.show(int(offer.list.size()), [list = offer.list, bought](Node& cell, int stage) {
        showStage(cell, list[std::size_t(stage)], stage, bought);
    });
    table.scrollToCell(bought, Seconds(0), 1); // the next one, below the last that was bought
}

// Shows the stages as a page among the activities. The offer comes from the activity's details,
// and both the page and the window below draw it through showStages.
class ActivityVIP : public ActivityPage
{
public:
    explicit ActivityVIP(const PageSetup& setup) : ActivityPage("acivityVIP", setup)
    {
        showActivityHead(head(), activity().banner, activity().name, tr("ACIVITYVIP_INFO"));
        keepShown([this] { showStages(*this, detail<VipTimelData>()); });
    }
};

// The same in a window of its own.
class VipPremiumView : public Screen
{
public:
    explicit VipPremiumView(const Json& offer)
        : Screen("vipPremiumView", {.popIn = "frame"}), offer_(offer, session().device.clock)
    {
        setText("Text_desc", tr("ACIVITYVIP_INFO"));
        showStages(*this, offer_);
        on(MsgCode::VIP_PREMIUM_UPDATE, [this](const Content& c) {
            // Updating offer_ alone would change nothing on the screen, since the cells draw from
            // the copies made by the last showStages.
            offer_.update(c, session().device.clock);
            showStages(*this, offer_);
        });
    }

private:
    VipTimelData offer_;
};

// On the maps the server may ask for the packs to be shown.
class PushedPacks : public Owner
{
public:
    PushedPacks()
    {
        on(MsgCode::VIP_PREMIUM_INIT, [](const Content&) {
            // The first test comes before the state is asked for, and && skips the second when
            // there is no game state. In the city the request is ignored; there the display button
            // below leads to the packs.
            if (isInGameState() && currentGameState() != GameState::GAME_STATE_CITY)
                openVipPremiumView();
        });
    }
};
const InEverySession<PushedPacks> pushedPacks;

// The public opening leads to the packs for diamonds. VipPremiumView, with the stages for money,
// is opened just by the gallery entry; players reach the stages through the activity page.
const Provides packs(openVipPremiumView, [] { openOnce<NewvipPremiumView>(); });
const ActivityPages page({{.id = ACTIVITY_ID_VIPTIMEL, .make = makePage<ActivityVIP>}});

const DisplayButtons button({{.name = "vipPremiumBtn",
                              .place = DisplayPlace::Activities,
                              .order = 60,
                              .scenes = IN_CITY,
                              .icon = "gem-purple",
                              .caption = "PACKAGESHOPVIEW_PANEL_BOUNSCELLLONG_TEXT_TITLE_P1"_key,
                              .feature = OpenButtonID_VipPremium,
                              .open = [] { openVipPremiumView(); },
                              .made = addRays}});
// Tied to the button above by its name, so the two strings have to change together.
const DisplayHints
    dot({{"vipPremiumBtn", [] { return Hint::dot(session().user.get<TipsStateDatas>().vipPakgState); }}});

// Makes five products with ids 901 to 905 and puts them into the session, because showStage looks
// products up there by id. Stage 2, for example, gets an rmb of 999 and 2000 diamonds. The single
// entry in "gls" makes the first stage bought and the second the one for sale.
Json sampleStages()
{
    std::vector<std::int64_t> list;
    for (std::int64_t stage = 1; stage <= 5; ++stage) {
        RechargeData& product = session().user.get<RechargePart>().recharge[list.emplace_back(900 + stage)];
        product.id = list.back();
        product.rmb = stage * 500 - 1;
        product.diamond = stage * 1000;
        product.items = {{FOOD_GET, stage * 5000}, {GOLD_GET, stage * 500}};
    }
    return *Json::parse(
        JsonWriter().member("cd", "15000,300").member("list", list).member("gls", std::vector{1}).text());
}
const GalleryEntry stagesWindow("VIP stages: window", [] { open<VipPremiumView>(sampleStages()); });

} // namespace
} // namespace vip
