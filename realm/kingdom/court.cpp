// The king, his officers and his motto. The rulers' leader names the king, and is crowned himself if he
// doesn't; all posts end with the reign.
#include "data/config/constants.hpp"
#include "data/texts.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/alliance/captives.hpp"
#include "realm/chat/chat.hpp"
#include "realm/goods.hpp"
#include "realm/kingdom/kingdom.hpp"
#include "realm/language.hpp"
#include "realm/lord.hpp"
#include "realm/mail/mail.hpp"
#include "realm/presence.hpp"
#include "realm/setups.hpp"
#include "rules/typed_text.hpp"

namespace realm::kingdom {
namespace {

constexpr std::string_view LEADER_CROWNED = "leader crowned";
constexpr Millis TO_NAME_THE_KING = 30min;
constexpr int APPOINT = 1, DISMISS = 2;
constexpr NoticeId NEW_KING{539};
constexpr MailTemplateId MAIL_APPOINTED{163}, MAIL_DISMISSED{164}, MAIL_CROWNED{3453};

std::int64_t holderOf(const World& world, PostId post)
{
    return world.db().integer("SELECT lord FROM kingdom_post WHERE post = ?", post.number());
}

void tellPage(const Player& lord, const DetailPage& page)
{
    JsonWriter reply;
    page.write(lord, reply.member("type", int(page.type)));
    lord.send(MsgCode::KINGDOM_TYPE_DETAIL, reply);
}

void givePost(const Player& lord, PostId post)
{
    changeProperties(lord, [&] {
        lord.db().run("DELETE FROM kingdom_post WHERE lord = ?", lord.id());
        if (post)
            lord.db().run("INSERT INTO kingdom_post VALUES (?, ?)", post.number(), lord.id());
    });
    std::vector<Player> court = courtOf(lord.world());
    if (!post)
        court.push_back(lord); // his last news of it
    tellPages(court);
}

void requireFitFor(const Player& lord, PostId post)
{
    if (holderOf(lord.world(), post) != 0)
        throw Refusal{"THE_DEGREE_HAVE_PERSON"};
    if (alliance::isCaptive(lord))
        throw Refusal{"THRONE_TARGET_CAPTIVED"};
}

bool namesTheKing(const Player& lord)
{
    const std::int64_t rulers = rulersOf(lord.world());
    return rulers != 0 && alliance::leaderOf(lord.world(), rulers).id() == lord.id();
}

void payConstant(const Player& lord, ConstKey price)
{
    payDiamonds(lord, std::int64_t(constant(lord.config(), price)));
}

// --- The king ---

void awaitKing(World& world)
{
    const Millis due = world.now() + TO_NAME_THE_KING;
    world.db().run("INSERT OR REPLACE INTO kingdom_court VALUES (1, '', ?)", due.count());
    world.setTimer(LEADER_CROWNED, 0, due);
}

void crown(const Player& king)
{
    World& world = king.world();
    world.stopTimer(LEADER_CROWNED, 0);
    givePost(king, KINGS_POST);
    mail(king, MAIL_CROWNED);
    chronicle(world, Chronicle::Crowned, {alliance::tagOf(king), nameOf(king)});
    chat::broadcast(world, NEW_KING, {nameOf(king), alliance::require(king).name});
    for (const Crowned& hearer : hooks<Crowned>())
        hearer.hear(king);
}

void nameKing(const Player& leader, const Player& king)
{
    if (!namesTheKing(leader))
        throw Refusal{alliance::idOf(leader) == rulersOf(leader.world()) ? "NOT_FAMILY_OWNER"
                                                                         : "FAMILY_NOT_OCCUPY_THRONE"};
    if (!alliance::areAllies(leader, king))
        throw Refusal{"KING_NOT_OF_THE_RULERS"};
    requireFitFor(king, KINGS_POST);
    crown(king);
}

void abdicate(const Player& lord, std::int64_t)
{
    if (postOf(lord) != KINGS_POST)
        return;
    awaitKing(lord.world());
    givePost(lord, {});
}

void dissolveCourt(World& world)
{
    world.stopTimer(LEADER_CROWNED, 0);
    world.db().run("DELETE FROM kingdom_court");
    changeProperties(courtOf(world), [&] { world.db().run("DELETE FROM kingdom_post"); });
}

// --- Officers ---

std::vector<JsonWriter> officersOf(World& world)
{
    std::vector<JsonWriter> list;
    for (const OfficerRow& post : world.config().all<OfficerRow>())
        if (const Player holder(world, holderOf(world, post.id)); holder.id() != 0)
            list.push_back(JsonWriter()
                               .member("degree", post.id)
                               .member("uid", holder.id())
                               .member("name", nameOf(holder))
                               .member("shortName", alliance::tagOf(holder))
                               .member("fightPower", powerOf(holder))
                               .member("level", levelOf(holder)));
    return list;
}

void appoint(const Player& player, const Player& lord, PostId post)
{
    if (post == KINGS_POST)
        nameKing(player, lord);
    else
        appointOfficer(player, lord, post);
    payConstant(player, ConstKey::CK_ASSIGN_OFFICER_DIAMOND_COST);
}

void dismiss(const Player& king, const Player& lord, PostId post)
{
    if (post == KINGS_POST || postOf(lord) != post)
        throw Refusal{"NO_RIGHT"};
    givePost(lord, {});
    mail(lord, MAIL_DISMISSED, {}, {nameOf(king), concat(post.number())});
}

void administer(Player& player, const Json& content)
{
    World& world = player.world();
    requireReign(world);
    const PostId post(content["degree"].toInt());
    const std::int64_t order = content["type"].toInt();
    if (!world.config().find(post) || (order != APPOINT && order != DISMISS) ||
        (post != KINGS_POST && postOf(player) != KINGS_POST))
        throw Refusal{"NO_RIGHT"};
    const Player lord = lordNamed(world, content["target"]);
    if (order == APPOINT)
        appoint(player, lord, post);
    else
        dismiss(player, lord, post);
    player.send(MsgCode::KINGDOM_ADMIN_OFFICER, JsonWriter().member("list", officersOf(world)));
}

void grantBonuses(Player& lord, Properties& properties)
{
    if (const OfficerRow* const post = lord.config().find(postOf(lord)))
        for (const KingdomBuffId buff : post->buffId)
            addTo(properties, lord.config()[buff].effect);
}

void writeTitle(const Player& speaker, JsonWriter& line)
{
    const OfficerRow* const post = speaker.config().find(postOf(speaker));
    if (!post)
        return;
    const bool isKing = post->id == KINGS_POST;
    line.member("titleName", inEachLanguage(post->name))
        .member("titleColor", isKing ? "a24a0a" : "7b49bc")
        .member("contentColor", isKing ? "a24a0a" : "4f2f18");
}

// --- The motto: a king's first is free ---

void changeMotto(Player& player, const Json& content)
{
    if (postOf(player) != KINGS_POST)
        throw Refusal{"NO_RIGHT_UPDATE_KINGWOLDS"};
    const std::string words = content["kingWorlds"].toText();
    if (isTooShort(words, SHORTEST_MOTTO) || getStringLength(words) > LONGEST_MOTTO)
        throw Refusal{"KING_WORLDS_FORM_ERROR"};
    if (!mottoOf(player.world()).empty())
        payConstant(player, ConstKey::CK_CHANGE_COUNTRY_NOTICE_DIAMOND_COST);
    player.db().run("UPDATE kingdom_court SET motto = ?", words);
    player.send(MsgCode::KINGDOM_CHANGE_MOTTO,
                JsonWriter().member("result", 1).member("kingWorlds", words).member("updateAble", false));
    tellPages(courtOf(player.world()));
}

// --- The window's pages ---

void writeCourt(const Player& player, JsonWriter& page)
{
    World& world = player.world();
    page.member("list", officersOf(world))
        .member("countDown", secondsTo(world, throneOf(world).reignEnds))
        .member("kingWorlds", mottoOf(world))
        .member("updateAble", mottoOf(world).empty())
        .member("identity", namesTheKing(player));
    if (!kingOf(world))
        for (const DbRow& row : world.db().query("SELECT crowns_at FROM kingdom_court"))
            page.member("autoCountDown", secondsTo(world, Millis(row.integer(0))));
}

void tellDetail(Player& player, const Json& content)
{
    const DetailPage* const page = findHook<DetailPage>(int(content["type"].toInt()));
    if (!page)
        throw Refusal{"PROCESS_NOT_OPEN"};
    tellPage(player, *page);
}

void crownLeader(World& world, std::int64_t)
{
    crown(alliance::leaderOf(world, rulersOf(world)));
}

void setUpKing(Player& player, Words&)
{
    if (rulersOf(player.world()) == 0 || kingOf(player.world()))
        throw SetupMistake{"no throne waits for its king"};
    crownLeader(player.world(), 0);
}

const Feature feature({
    .name = "court",
    .tables = {"CREATE TABLE kingdom_post (post INTEGER PRIMARY KEY, lord INTEGER UNIQUE)",
               "CREATE TABLE kingdom_court (id INTEGER PRIMARY KEY, motto TEXT, crowns_at INTEGER)"},
    .requests = {{MsgCode::KINGDOM_TYPE_DETAIL, tellDetail},
                 {MsgCode::KINGDOM_ADMIN_OFFICER, administer},
                 {MsgCode::KINGDOM_CHANGE_MOTTO, changeMotto}},
    .realmTimers = {{LEADER_CROWNED, crownLeader}},
    .hooks = {DetailPage{type_officer, writeCourt}, ReignBegins{awaitKing}, ReignEnds{dissolveCourt},
              alliance::Left{abdicate}, chat::InLine{writeTitle},
              Setup{"crown", "", "the leader of the alliance that has won the throne is king", setUpKing}},
    .grant = grantBonuses,
});

} // namespace

PostId postOf(const Player& lord)
{
    return PostId(lord.db().integer("SELECT post FROM kingdom_post WHERE lord = ?", lord.id()));
}

std::optional<Player> kingOf(World& world)
{
    const std::int64_t king = holderOf(world, KINGS_POST);
    return king != 0 ? std::optional(Player(world, king)) : std::nullopt;
}

std::vector<Player> courtOf(World& world)
{
    return lordsFrom(world, "SELECT lord FROM kingdom_post");
}

void tellPages(std::span<const Player> court)
{
    for (const Player& lord : court)
        if (isSignedIn(lord))
            for (const DetailPage& page : hooks<DetailPage>())
                tellPage(lord, page);
}

std::string mottoOf(const World& world)
{
    for (const DbRow& row : world.db().query("SELECT motto FROM kingdom_court"))
        return std::string(row.text(0));
    return "";
}

void appointOfficer(const Player& king, const Player& lord, PostId post)
{
    requireFitFor(lord, post);
    if (postOf(lord))
        throw Refusal{"HE_HAVE_WORLDDEGREE"};
    givePost(lord, post);
    mail(lord, MAIL_APPOINTED, {}, {nameOf(king), concat(post.number())});
}

Player lordNamed(World& world, const Json& name)
{
    const std::int64_t lord = findLord(world, name.toText());
    if (lord == 0)
        throw Refusal{"KINGDOM_NO_SUCH_LORD"};
    return {world, lord};
}

} // namespace realm::kingdom
