#include "game/products.hpp"

#include "data/config/currencies.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/base/find.hpp"
#include "game/open/offers.hpp"
#include "kit/item_popups.hpp"

#include <algorithm>
#include <cmath>

namespace {

constexpr int FIRST_PACKAGE_TYPE = 3, HEAPS = 6;
constexpr int NO_LIMIT = 99;
constexpr std::size_t CONTENTS_SHOWN = 5;
constexpr int RARE = 4; // fragments of heroes glow from this quality on
constexpr std::string_view THEMES[]{"IMG_PACKAGESHOP_DESC1"_key, "IMG_PACKAGESHOP_DESC2"_key,
                                    "IMG_PACKAGESHOP_DESC3"_key, "IMG_PACKAGESHOP_DESC4"_key,
                                    "IMG_PACKAGESHOP_DESC5"_key, "IMG_PACKAGESHOP_DESC6"_key,
                                    "IMG_PACKAGESHOP_DESC7"_key, "IMG_PACKAGESHOP_DESC8"_key,
                                    "IMG_PACKAGESHOP_DESC9"_key, "IMG_PACKAGESHOP_DESC10"_key};
constexpr int LAST_THEME = int(std::size(THEMES));
constexpr int PICTURES = 9;

const std::string* storePriceOf(const RechargeData& product)
{
    return findIn(session().user.get<RechargePart>().iaplocalize, product.gid);
}

void showLimits(const Form& cell, const PackageRecord& package, bool limited)
{
    cell.setShown("Panel_first", package.packageType == PackageRecord::PACKAGE_SHOP_ITEM_FIRST_RECHARGE);
    cell.setShown("Panel_onlyOnce", limited && package.limit == 1);
    cell.setShown("Panel_remain", limited && package.limit > 1 && package.limit < NO_LIMIT);
    cell.setText("Text_remain", tr("IMG_PACKAGE_REMAIN", concat(package.limit)));
    const bool ends = package.end && (!limited || package.limit >= 1);
    cell.setShown("Image_time", ends);
    if (ends)
        cell.countDown("Text_countDown", *package.end, [cell] { cell.setActive("Button_buy", false); });
}

} // namespace

std::string priceTextOf(const RechargeData& product)
{
    if (const std::string* const stated = storePriceOf(product))
        return *stated;
    return tr("CN2_213", fixedText(double(product.rmb) / 100, 2));
}

PackagePrices pricesOf(const RechargeData& product)
{
    const std::string* const stated = storePriceOf(product);
    const PriceText sale = (stated ? subIAPPrice(*stated) : std::nullopt)
                               .value_or(PriceText{double(product.rmb) / 100, tr("CN2_21")});
    const auto text = [&sale](double price) {
        return concat(sale.mark, decimalText(std::round(price * 100) / 100));
    };
    return {text(sale.price), text(sale.price * product.pricePercent / 100)};
}

std::string worthTextOf(const RechargeData& product)
{
    return percentText(product.pricePercent);
}

void buyOnTap(const Form& form, std::string_view button, const RechargeData& product)
{
    form.onClick(button, [&tapped = form.widget(button), product] {
        tapped.lock(1s);
        checkChooseIap(product);
    });
}

std::vector<RechargeData> diamondProducts()
{
    std::vector<RechargeData> products;
    for (const auto& [id, product] : session().user.get<RechargePart>().recharge)
        if (product.type < FIRST_PACKAGE_TYPE)
            products.push_back(product);
    std::ranges::stable_sort(products, {}, &RechargeData::rmb);
    return products;
}

std::int64_t bonusOf(const RechargeData& product)
{
    return product.limit > 0 ? product.limitGive : product.give;
}

std::string heapOf(const RechargeData& product)
{
    return concat("offer/diamonds-", std::clamp<std::int64_t>(parseInt(product.icon).value_or(1), 1, HEAPS));
}

PackageRecord::PackageRecord(const Json& record, const Clock& clock)
    : packageType(
          Kind(std::clamp<std::int64_t>(record["packageType"].toInt(), 0, PACKAGE_SHOP_ITEM_SPECIAL))),
      rid(record["rid"].toInt()), itemId(record["itemId"].toInt()), bg(int(record["bg"].toInt())),
      title(int(record["title"].toInt())), limit(int(record["limit"].toInt(NO_LIMIT))),
      end(endIfAny(record["time"], clock))
{}

bool isRareFragment(ItemId id)
{
    const ItemRow* const item = session().config.find(id);
    return item && item->useType == ITEM_USE_TYPE_HEROFRAGMENT && item->quality >= RARE;
}

const ItemRow* showGood(const Form& entry, ItemId id, std::optional<std::int64_t> count, ItemTap tap)
{
    const ItemRow* const item = session().config.find(id);
    if (item) {
        showItem(entry.the("Item"), id, count, tap);
    } else {
        logError("A package holds the unknown item ", id.number());
        showNoItem(entry.the("Item"));
    }
    return item;
}

void showPackageContents(const Form& cell, const ItemAmounts& contents, ItemTap tap)
{
    showEach(cell.the<TableView>("Panel_table"), contents, [tap](const Form& entry, const auto& good) {
        const auto [id, count] = good;
        const bool settles = id == SETTLERS; // one such item brings several
        showGood(entry, id, settles ? std::nullopt : std::optional(count), tap);
        entry.setShown("huodong_donghua", settles || isRareFragment(id));
    });
}

void showPackageWorth(const Form& cell, const PackageRecord& package, const RechargeData& product)
{
    const PackagePrices prices = pricesOf(product);
    const std::int64_t diamonds = package.diamond.value_or(product.diamond);
    cell.setShown("Panel_diamond", diamonds > 0);
    cell.setText("Text_diamond", diamonds);
    cell.setText("Text_desc",
                 package.title >= 1 && package.title <= LAST_THEME ? tr(THEMES[package.title - 1]) : "");
    cell.setText("Text_bonus", concat(tr("IMG_PACKAGESHOP_BONUS"), ' ', numberText(product.originPrice)));
    cell.setText("Image_bonusNum", worthTextOf(product));
    cell.setText("Text_originPrice", prices.list);
    cell.setText("Text_finalPrice", prices.sale);
}

NodePtr makePackageCell(const PackageRecord& package, std::function<void()> detailsOpened)
{
    const RechargeData* const product = session().user.get<RechargePart>().find(package.rid);
    const ItemRow* const item = session().config.find(package.itemId);
    if (!product || !item)
        return nullptr;
    const bool alone = package.packageType == PackageRecord::PACKAGE_SHOP_ITEM_SPECIAL;
    NodePtr node = loadLayout("Panel_packageCell");
    node->setName(concat("package_", package.rid));
    const Form cell(*node);
    cell.setText("Text_name", item->name);
    cell.setPicture("Image_bg", concat("offer-pack/", std::clamp(package.bg, 1, PICTURES)));
    showPackageWorth(cell, package, *product);
    showLimits(cell, package, !alone);
    ItemAmounts contents = item->contents;
    if (!alone && contents.size() > CONTENTS_SHOWN)
        contents.resize(CONTENTS_SHOWN);
    showPackageContents(cell, contents);
    cell.setShown("Panel_tableMask", !alone);
    cell.onClick("Panel_tableMask", [item] { open<GiftDetailCell>(item->contents); });
    cell.onClick("Button_detail", [item, then = std::move(detailsOpened)] {
        open<GiftDetailCell>(item->contents);
        then();
    });
    buyOnTap(cell, "Button_buy", *product);
    return node;
}
