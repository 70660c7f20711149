// The packs that are sold for money: in the package shop, beside the speed-ups, and in an alliance.
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/buttons.hpp"
#include "realm/deeds.hpp"
#include "realm/pay/products.hpp"

namespace realm::payment {
namespace {

enum class Occasion
{
    Asked = 0,
    Purchase = 1
};

void tellPackages(const Player& player, Occasion occasion)
{
    std::vector<JsonWriter> list;
    for (const int type : {PRODUCT_FIRST_PACK, PRODUCT_PACK})
        for (const ProductRow* const product : productsOf(player.config(), type))
            if (isOnSale(player, *product))
                list.push_back(describePackage(player, *product));
    JsonWriter shop = JsonWriter().member("opt", int(occasion)).member("list", list);
    for (const InPackageShop& hook : hooks<InPackageShop>())
        hook.write(player, shop);
    player.send(MsgCode::PACKAGE_SHOP_INIT, shop);
}

void packIsBought(const Player& player, const ProductRow&)
{
    tellPackages(player, Occasion::Purchase);
}

void writeSpeedUps(const Player& player, JsonWriter& tips)
{
    std::vector<JsonWriter> list;
    for (const ProductRow* const product : productsOf(player.config(), PRODUCT_SPEED_UPS))
        list.push_back(JsonWriter()
                           .member("rid", product->id)
                           .member("num", purchasesLeft(player, *product).value_or(1)));
    tips.member("speedUpMsg", JsonWriter().member("list", list));
}

void writeAlliancePacks(const Player& player, JsonWriter& record)
{
    std::vector<JsonWriter> list;
    for (const ProductRow* const product : productsOf(player.config(), PRODUCT_ALLIANCE_PACK))
        list.push_back(JsonWriter()
                           .member("rid", product->id)
                           .member("itemId", product->itemId)
                           .member("icon", product->icon)
                           .member("gem", product->diamond)
                           .member("time", product->daily ? untilTomorrow(player).count() : 0)
                           .member("buy", isOnSale(player, *product)));
    record.member("packageInfo", JsonWriter().member("list", list));
}

// The welcome pack is the first of an alliance's.
void requireWelcomePack(const Player& player, const Alliance& joined)
{
    const std::vector<const ProductRow*> packs = productsOf(player.config(), PRODUCT_ALLIANCE_PACK);
    if (joined.needsPack && !packs.empty() && tally(player, PURCHASED, packs.front()->id.number()) == 0)
        throw Refusal{
            "FAMILY_APPLY_NEED_BUY_PAK", {describePackage(player, *packs.front()).text()}, Alert::Dialog};
}

void alliancePackIsBought(const Player& player, const ProductRow&)
{
    if (alliance::idOf(player) != 0)
        std::ignore = player.world().act(player.id(), MsgCode::FAMILY_INIT);
}

const Feature feature({
    .name = "packs",
    .requests = {{MsgCode::PACKAGE_SHOP_INIT,
                  [](Player& player, const Json&) { tellPackages(player, Occasion::Asked); }}},
    .hooks = {Sells{.type = PRODUCT_FIRST_PACK, .credited = packIsBought},
              Sells{.type = PRODUCT_PACK, .credited = packIsBought},
              Sells{.type = PRODUCT_ALLIANCE_PACK, .credited = alliancePackIsBought}, TipState{writeSpeedUps},
              alliance::InRecord{writeAlliancePacks}, alliance::MayApply{requireWelcomePack}},
});

} // namespace
} // namespace realm::payment
