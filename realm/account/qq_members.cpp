// The gifts for members of QQ. A page of the realm stands for the one on which QQ sells its memberships.
#include "net/codes.hpp"
#include "realm/account/gifts.hpp"
#include "realm/accounts.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"
#include "realm/passwords.hpp"
#include "realm/tickets.hpp"

namespace realm {
namespace {

constexpr ConstKey CK_QQ_VIP_GIFT{2503}, CK_QQ_SVIP_GIFT{2504};
constexpr int VIP = 1, SVIP = 2, REFUSED = 0, KEY_LENGTH = 24;
constexpr std::string_view SHOP = "/j-pay/qqVip/shop";

ItemAmounts giftFor(const Config& config, std::int64_t membership)
{
    return account::giftOf(config, membership == VIP ? CK_QQ_VIP_GIFT : CK_QQ_SVIP_GIFT);
}

void showGifts(Player& player, const Json&)
{
    player.send(MsgCode::MSG_QQ_PACKAGE, JsonWriter()
                                             .member("vip", asPairs(giftFor(player.config(), VIP)))
                                             .member("svip", asPairs(giftFor(player.config(), SVIP))));
}

std::string createRecord(World& world, const Query& query)
{
    const std::int64_t asker = signedInAccount(world, query),
                       membership = parseInt(query["type"]).value_or(0);
    if (!world.options().simulatesPlatforms || (membership != VIP && membership != SVIP) ||
        !world.db().has("SELECT 1 FROM account WHERE id = ? AND qq = ?", asker, query["openid"]) ||
        playerOf(world, asker) == 0)
        return refused(REFUSED);
    const std::string key = randomWord(KEY_LENGTH);
    world.db().run("REPLACE INTO qq_order VALUES (?, ?, ?)", playerOf(world, asker), membership, key);
    return granted(concat("http://127.0.0.1:", world.options().port, pathInBrowsers(world.options().path),
                          SHOP, "?key=", key));
}

std::string sell(World& world, const Query& query)
{
    constexpr std::string_view HEAD = R"(<!doctype html><meta charset="utf-8"><title>Cairnhold</title>)";
    std::int64_t lord = 0, membership = 0;
    for (const DbRow& order :
         world.db().query("SELECT player, membership FROM qq_order WHERE key = ?", query["key"])) {
        lord = order.integer(0);
        membership = order.integer(1);
    }
    if (lord == 0)
        return concat(HEAD, "<p>There is no such order.");
    if (query["buy"].empty())
        return concat(HEAD,
                      R"(<p>Test purchase. No money is taken.<form><input type="hidden" name="key" value=")",
                      query["key"], R"("><button name="buy" value="1">Buy</button></form>)");
    world.db().run("DELETE FROM qq_order WHERE player = ?", lord);
    mail(Player(world, lord), MAIL_OF_A_REWARD, giftFor(world.config(), membership));
    return concat(HEAD, "<p>Your gift waits in the game's mail.");
}

const Feature members({
    .name = "qqMembers",
    .tables = {"CREATE TABLE qq_order (player INTEGER PRIMARY KEY, membership INTEGER, key TEXT)"},
    .pages = {{"/j-pay/qqVip/createRecord", createRecord}, {SHOP, sell, "text/html; charset=utf-8"}},
    .requests = {{MsgCode::MSG_QQ_PACKAGE, showGifts}},
});

} // namespace
} // namespace realm
