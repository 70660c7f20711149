#include "alliance/packs.hpp"

#include "data/player/recharge.hpp"
#include "game/products.hpp"
#include "kit/form.hpp"
#include "kit/icons.hpp"
#include "model/session.hpp"

namespace alliance {
namespace {

// By a pack's `icon`, from 1. Those of which a server has more look like their item.
constexpr std::string_view PACKAGE_PICTURES[]{"icon/gift", "thing/chest-gold", "thing/chest-blue",
                                              "thing/chest-wood"};

std::string pictureOf(const Json& pack, const ItemRow& item)
{
    const std::int64_t icon = pack["icon"].toInt();
    return icon >= 1 && icon <= std::ssize(PACKAGE_PICTURES) ? std::string(PACKAGE_PICTURES[icon - 1])
                                                             : getItemIcon(item.id);
}

void showSale(const Form& page, const Json& pack, const RechargeData& product, Millis age)
{
    page.setText("Button_packgeBuy", priceTextOf(product));
    page.setActive("Button_packgeBuy", pack["buy"].toBool());
    buyOnTap(page, "Button_packgeBuy", product);
    const Millis time(pack["time"].toInt());
    page.setShown("Image_packgeTime", time > 0ms);
    page.setShown("onlyOnce", time <= 0ms); // one with a time is sold again afterwards
    if (time > 0ms)
        page.countDown("Text_packageTime", EndTime(session().device.clock, time - age),
                       [page] { page.setActive("Button_packgeBuy", false); });
}

} // namespace

void showPacks(PageView& pages, const FamilyData& alliance,
               const std::function<void(const ItemRow&)>& showContents)
{
    const int shown = pages.current(); // the record comes anew with every member's donation
    while (pages.count() > 0)
        pages.page(0)->remove();
    for (const Json pack : alliance.packageInfo["list"]) {
        const RechargeData* const product = session().user.get<RechargePart>().find(pack["rid"].toInt());
        const ItemRow* const item = session().config.find(ItemId(pack["itemId"].toInt()));
        if (!product || !item)
            continue;
        NodePtr node = loadLayout("Panel_alliancePackageCell");
        const Form page(*node);
        page.setPicture("Image_packageTitle", pictureOf(pack, *item));
        page.onClick("Image_packageTitle", [showContents, item] { showContents(*item); });
        page.setText("Text_Pack", item->name);
        page.setText("Text_packageTips", item->describe);
        page.setText("Image_packageDiamondNum", pack["gem"].toInt());
        showSale(page, pack, *product, session().device.clock.elapsed() - alliance.revTime);
        pages.addPage(std::move(node));
    }
    pages.setVisible(pages.count() > 0);
    pages.setDots(true);
    pages.showPage(shown < pages.count() ? shown : 0);
}

} // namespace alliance
