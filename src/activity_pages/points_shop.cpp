// Goods for the points that summoning heroes brings.
#include "data/config/currencies.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "game/activity_page.hpp"
#include "game/buy_dialog.hpp"
#include "kit/activity_head.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "model/activity_records.hpp"

namespace activity_pages {
namespace {

struct PointsShop : ActivityDetail
{
    PointsShop(const Json& c, const Clock& clock) : open(openStateOf(c))
    {
        end = endInMillis(c["endTime"], clock);
        for (const Json good : c["list"])
            list.push_back({.shop = EXCHANGE_SHOP_TYPE,
                            .uid = GoodsId(good["id"].toInt()),
                            .defid = ItemId(good["itemDefId"].toInt()),
                            .price = good["price"].at(0).at(0).toInt(),
                            .left = leftOf(good)});
    }
    void update(const Json& c, const Clock&) override
    {
        const auto good = std::ranges::find(list, ItemId(c["itemDefId"].toInt()), &ShopEntry::defid);
        if (good != list.end())
            good->left = leftOf(c);
    }
    // Some servers tell the limit only after a purchase.
    static std::optional<int> leftOf(const Json& good)
    {
        if (!good.has("limit"))
            return std::nullopt;
        return int(good["limit"].toInt() - good["buyed"].toInt());
    }

    ActivityOpenState open;
    std::vector<ShopEntry> list;
};

void showGood(Node& node, const ShopEntry& good)
{
    const Form cell(node);
    node.setName(concat("ware_", good.defid.number()));
    showItem(cell.the("Image_box"), good.defid, {}, ItemTap::Nothing);
    cell.setText("item_name", session().config[good.defid].name);
    cell.setPicture("no_dimond", getItemIcon(SUMMON_POINTS));
    cell.setText("dimondNums_new", good.price);
    cell.setShown("dimondNums_old", false);
    cell.setShown("zhe_kou", false);
    cell.setShown("Panel_limit", good.left.has_value());
    cell.setText("Text_limitNum", tr("LABEL_AND_VALUE", tr("ALLIANCESHOP_BUY_LIMIT"), good.left.value_or(0)));
    cell.setShown("DITU", good.left == 0);
}

class NewDouExchangeShopCell : public ActivityPage
{
public:
    explicit NewDouExchangeShopCell(const PageSetup& setup) : ActivityPage("NewDouExchangeShop", setup)
    {
        showTimeOfRun(head(), shop().open, *shop().end);
        auto& grid = the<TableView>("ScrollView_1");
        grid.onTap([this](int index) { showBackpackBuy(shop().list[std::size_t(index)]); });
        keepShown([this, &grid] {
            showHeadFigure(head(), tr("LABEL_AND_VALUE", tr("ACTIVITYPVERANKVIEW_POINT"),
                                      numberText(termsOf(EXCHANGE_SHOP_TYPE).currency.balance())));
            grid.show(int(shop().list.size()),
                      [this](Node& cell, int index) { showGood(cell, shop().list[std::size_t(index)]); });
        });
    }

private:
    [[nodiscard]] const PointsShop& shop() const { return detail<PointsShop>(); }
};

const KeepsDetails details({ACTIVITY_EXCHANGE_SHOP}, readDetail<PointsShop>);
const ActivityPages pages({{.id = ACTIVITY_EXCHANGE_SHOP, .make = makePage<NewDouExchangeShopCell>}});

} // namespace
} // namespace activity_pages
