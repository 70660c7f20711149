// What the shops offer, what was bought there, and the market's gift.
#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "model/events.hpp"
#include "model/session.hpp"
#include "net/codes.hpp"

namespace {

// What a list doesn't name stays on offer.
void initShop(Session& session, const Content& c)
{
    if (!c.has("shopId"))
        return;
    auto& shop = session.user.get<ItemsPart>().shopList[int(c["shopId"].toInt())];
    for (const Json record : c["list"])
        if (const ShopItemData ware(record); ware.defid)
            shop[ware.defid] = ware;
}

void buyShop(Session& session, const Content& c)
{
    const ItemRow* const item = session.config.find(ItemId(c["defId"].toInt()));
    if (item && c.has("amount"))
        session.signals.raise(ShortNews{tr("ALLIANCE_SHOE_SUCCEED", item->name, c["amount"].toInt())});
}

void packageUpdata(Session& session, const Content& c)
{
    session.user.city.packageData = PackageData(c, session.device.clock);
}

const Handles shops({
    {MsgCode::SHOP_INIT, initShop},
    {MsgCode::SHOP_BUY, buyShop},
    {MsgCode::PACKAGE_UPDATE, packageUpdata},
});

} // namespace
