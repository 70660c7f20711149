// The alliance's goods in a window of their own. Players buy them in the hall of shops, so only the gallery
// leads here.
#include "alliance/alliance_screen.hpp"
#include "data/player/coins.hpp"
#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "game/buy_dialog.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/pieces.hpp"
#include "kit/tips.hpp"
#include "kit/tooltip.hpp"
#include "net/msg/shops.hpp"

namespace alliance {
namespace {

auto& goods()
{
    return session().user.get<ItemsPart>().shopList[int(ALLIANCESHOP_TYPE.number())];
}

std::int64_t contribution()
{
    return session().user.get<CoinsPart>().gongxian;
}

class AllianceShop : public TabbedScreen
{
public:
    // `discount`: the percentage of each price that is paid.
    explicit AllianceShop(int discount)
        : TabbedScreen("allianceshop", {.popIn = "bg_frame"}), discount_(discount)
    {
        setTabs({{.button = "Button_alliance_shop"}, {.button = "Button_market_shop"}});
        onClick("Image_1", [this] { showTooltip(the<Node>("Image_1"), tr("ALLIANCE_SCICENCE_BADGE")); });
        onClick("sale", [this] { showTooltip(the<Node>("sale"), tr("ALLIANCE_UPGRADE_MARKET")); });
        setText("saleNum", rebateText(discount / 100.0));
        on(MsgCode::SHOP_BUY, [](const Content& c) {
            if (c.has("defId") && c.has("amount"))
                session().send(msg::initShop(ALLIANCESHOP_TYPE));
        });
        keepFresh([this] { initList(recordsOf(goods())); });
    }

private:
    void initList(const std::vector<ShopItemData>& wares)
    {
        setText("Text_1", contribution());
        showEach(the<TableView>("Node_tab"), wares,
                 [this](const Form& cell, const ShopItemData& ware) { initCellInfo(cell, ware); });
    }

    void initCellInfo(const Form& cell, const ShopItemData& ware) const
    {
        const ItemRow& item = session().config[ware.defid];
        const ShopEntry entry{.shop = ALLIANCESHOP_TYPE,
                              .uid = GoodsId(ware.uid),
                              .defid = ware.defid,
                              .price = (ware.price * discount_ + 99) / 100,
                              .left = ware.limit > 0 ? std::optional(ware.limit - ware.buyed) : std::nullopt};
        showItem(cell.the("Image_quality"), ware.defid);
        cell.setText("Text_name", item.name);
        cell.setText("Text_describe", item.describe);
        cell.setText("buy_num", entry.price);
        cell.setShown("Text_limitNum", entry.left.has_value());
        cell.setText("Text_limitNum",
                     tr("LABEL_AND_VALUE", tr("ALLIANCESHOP_BUY_LIMIT"), entry.left.value_or(0)));
        cell.onClick("Button_buy", [entry] {
            entry.price > contribution() ? showTips(tr("ALLIANCE_BADGE_NOT")) : showBackpackBuy(entry);
        });
    }

    const int discount_;
};

const GalleryEntry entry("Alliance shop", [] {
    const Json wares = *Json::parse(R"([{"id":1,"itemDefId":1102,"sellType":4,"price":[[25]]},
        {"id":2,"itemDefId":1104,"sellType":4,"price":[[240]],"limit":5,"buyed":2},
        {"id":3,"itemDefId":1204,"sellType":4,"price":[[180]],"limit":10},
        {"id":4,"itemDefId":1214,"sellType":4,"price":[[180]],"limit":10},
        {"id":5,"itemDefId":1302,"sellType":4,"price":[[900]],"limit":1}])");
    for (const Json ware : wares)
        goods()[ItemId(ware["itemDefId"].toInt())] = ShopItemData(ware);
    session().user.get<CoinsPart>().gongxian = 640;
    open<AllianceShop>(90);
});

} // namespace
} // namespace alliance
