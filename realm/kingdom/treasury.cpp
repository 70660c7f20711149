// The kingdom's treasury: resources from taxes, which the king grants, and crystals from donations, which pay
// for policies. It outlasts the reigns.
#include "data/resources.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/city/buildings.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/kingdom/kingdom.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"
#include "realm/setups.hpp"

namespace realm::kingdom {
namespace {

constexpr Stock TAX{2000, 2000, 1000, 100};   // for each level of each town centre; no lord pays it himself
constexpr std::int64_t CORONATION_GIFT = 300; // crystals
constexpr int LINES_KEPT = 50;
constexpr std::string_view DONATED = "kingdomDonate"; // a deed: it counts the contribution
constexpr MailTemplateId MAIL_OF_A_GRANT{3452};

Stock treasuryOf(const World& world)
{
    for (const DbRow& row : world.db().query("SELECT food, wood, stone, gold FROM kingdom_treasury"))
        return {row.integer(0), row.integer(1), row.integer(2), row.integer(3)};
    return {};
}

// Only a levy comes in. The line holds the names, and then the amounts.
void book(const World& world, TreasuryEvent event, std::vector<std::string> values, const Stock& amounts)
{
    const Stock left = treasuryOf(world) + amounts * (event == TREASURY_LEVY ? 1 : -1);
    world.db().run("UPDATE kingdom_treasury SET food = ?, wood = ?, stone = ?, gold = ?", left.food,
                   left.wood, left.stone, left.gold);
    for (const Resource& resource : RESOURCES)
        values.push_back(concat(amounts.*resource.amount));
    world.db().run("INSERT INTO kingdom_log (line) VALUES (?)",
                   concat(world.now().count(), ',', int(event), asFields(values)));
    world.db().run("DELETE FROM kingdom_log WHERE id <= (SELECT max(id) FROM kingdom_log) - ?", LINES_KEPT);
}

void writeCrystals(const Player& player, JsonWriter& reply)
{
    reply.member("crystal", crystalsOf(player.world())).member("contribute", tally(player, DONATED));
}

void writeTreasury(const Player& player, JsonWriter& page)
{
    const Stock treasury = treasuryOf(player.world());
    for (const Resource& resource : RESOURCES)
        page.member(resource.key, treasury.*resource.amount);
    std::vector<std::string> lines;
    for (const DbRow& row : player.db().query("SELECT line FROM kingdom_log ORDER BY id"))
        lines.emplace_back(row.text(0));
    writeCrystals(player, page.member("exHistory", lines));
}

void listDonations(Player& player, const Json&)
{
    std::vector<JsonWriter> list;
    for (const DonationRow& row : player.config().all<DonationRow>())
        if (const std::int64_t count = owned(player, ItemId(row.id.number())); count > 0)
            list.push_back(JsonWriter().member("defId", row.id).member("count", count));
    JsonWriter reply;
    writeCrystals(player, reply.member("list", list));
    player.send(MsgCode::KINGDOM_FOUNDATION_DONATE, reply);
}

void donate(Player& player, const Json& content)
{
    const DonationRow* const row = player.config().find(DonationId(content["defId"].toInt()));
    const std::int64_t count = content["count"].toInt();
    if (!row || count <= 0)
        throw Refusal{"CANT_DONATE_ITEM"};
    take(player, {{ItemId(row->id.number()), count}}, Process::Spent);
    addCrystals(player.world(), row->nationCoin * count);
    did(player, DONATED, row->playerCon * count);
    listDonations(player, content);
    tellPages(courtOf(player.world()));
}

void grant(Player& king, const Json& content)
{
    World& world = king.world();
    if (postOf(king) != KINGS_POST)
        throw Refusal{"NO_RIGHT"};
    const Player lord = lordNamed(world, content["target"]);
    if (lord.id() == king.id())
        throw Refusal{"CAN_NOT_GIVE_MYSELF"};
    Stock gift;
    for (const Resource& resource : RESOURCES)
        gift.*resource.amount = content[resource.key].toInt();
    if (gift == Stock() || !gift.covers({}) || !treasuryOf(world).covers(gift))
        throw Refusal{"KINGDOM_TREASURY_LACKS"};
    book(world, TREASURY_GRANT, {alliance::tagOf(king), nameOf(king), alliance::tagOf(lord), nameOf(lord)},
         gift);
    mailMore(lord, MAIL_OF_A_GRANT, asItems(gift), {nameOf(king)});
    JsonWriter reply;
    writeTreasury(king, reply);
    king.send(MsgCode::KINGDOM_GIVEN_ITEM, reply);
    tellPages(courtOf(world));
}

void celebrate(const Player& king)
{
    Stock feast = treasuryOf(king.world());
    for (const Resource& resource : RESOURCES)
        feast.*resource.amount /= 2;
    if (feast != Stock())
        book(king.world(), TREASURY_NEW_KING, {nameOf(king)}, feast);
}

// Once a reign, however often its king changes.
void endow(World& world)
{
    addCrystals(world, CORONATION_GIFT);
    world.db().run("UPDATE kingdom_treasury SET taxes_due = 1");
}

void levyFirstTaxes(const Player& king)
{
    if (!king.db().has("SELECT 1 FROM kingdom_treasury WHERE taxes_due"))
        return;
    king.db().run("UPDATE kingdom_treasury SET taxes_due = 0");
    celebrate(king);
    levyTaxes(king);
    tellPages(courtOf(king.world()));
}

const Feature feature({
    .name = "treasury",
    .tables = {"CREATE TABLE kingdom_treasury (food INTEGER, wood INTEGER, stone INTEGER, gold INTEGER,"
               " crystals INTEGER, taxes_due INTEGER)",
               "INSERT INTO kingdom_treasury VALUES (0, 0, 0, 0, 0, 0)",
               "CREATE TABLE kingdom_log (id INTEGER PRIMARY KEY, line TEXT)"},
    .requests = {{MsgCode::KINGDOM_FOUNDATION_DONATE, listDonations},
                 {MsgCode::KINGDOM_DONATE_ITEM, donate},
                 {MsgCode::KINGDOM_GIVEN_ITEM, grant}},
    .hooks = {DetailPage{type_foundation, writeTreasury}, ReignBegins{endow}, Crowned{levyFirstTaxes},
              Setup{"crystals", "COUNT", "adds them to the kingdom's treasury",
                    [](Player& player, Words& words) { addCrystals(player.world(), words.number()); }}},
});

} // namespace

std::int64_t crystalsOf(const World& world)
{
    return world.db().integer("SELECT crystals FROM kingdom_treasury");
}

void addCrystals(const World& world, std::int64_t count)
{
    if (crystalsOf(world) + count < 0)
        throw Refusal{"CRYSTAL_NOT_ENOUGHT"};
    world.db().run("UPDATE kingdom_treasury SET crystals = crystals + ?", count);
}

void levyTaxes(const Player& officer)
{
    World& world = officer.world();
    std::int64_t levels = 0;
    for (const Player& lord : allLords(world))
        levels += centreLevel(lord);
    book(world, TREASURY_LEVY, {alliance::tagOf(officer), nameOf(officer)}, TAX * levels);
}

} // namespace realm::kingdom
