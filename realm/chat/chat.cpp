// The channels. Each keeps its newest lines as they were sent, for who signs in later.
#include "realm/chat/chat.hpp"

#include "realm/alliance/alliance.hpp"
#include "realm/cross/war.hpp"
#include "realm/deeds.hpp"
#include "realm/goods.hpp"
#include "realm/lord.hpp"
#include "realm/mail/shares.hpp"
#include "realm/setups.hpp"
#include "rules/chat.hpp"

#include <algorithm>

namespace realm::chat {
namespace {

constexpr Pace TO_MANY{CHAT_COOL_DOWN, "CHAT_TOO_FAST"},
    TO_ALLIES{200ms, "CHAT_TOO_FAST"},     // no finger is faster
    ACROSS_SCREENS{1min, "CHAT_TOO_FAST"}; // several banners' time, so that others have their turn
constexpr int OCCUPIED = 97, FREE_BANNER = 10000;

struct Channel
{
    std::string_view name; // as saves know it
    MsgCode code;
    Link link = Link::Game;
    std::int64_t group = 0; // an alliance, or a server at the cross-server war: only its own listen
};
constexpr Channel WORLD{"world", MsgCode::WORLD_CHAT_INFO}, SYSTEM{"system", MsgCode::WORLD_CHAT_INFO},
    TRUMPET{"trumpet", MsgCode::CROSS_CHAT_TRUMPET}, CAMP{"camp", MsgCode::CAMOP_CHAT_INFO, Link::Cross},
    CROSS{"cross", MsgCode::CROSS_CHAT_INFO, Link::Cross};

Channel channelOf(std::int64_t alliance)
{
    return {.name = "alliance", .code = MsgCode::FAMLIY_CHAT_INFO, .group = alliance};
}

Channel campOf(const Player& lord)
{
    Channel camp = CAMP;
    camp.group = cross::serverOf(lord).number();
    return camp;
}

Channel ownChannelOf(const Player& member)
{
    const std::int64_t id = alliance::idOf(member);
    if (id == 0)
        throw Refusal{"NOT_FAMILY_CHAT"};
    return channelOf(id);
}

// The line is also the answer to its speaker, who may be a neighbour and not signed in.
void post(World& world, const Channel& channel, JsonWriter line, std::int64_t speaker = 0)
{
    line.member("date", world.now().count());
    world.db().run("INSERT INTO chat_line (channel, alliance, line) VALUES (?, ?, ?)", channel.name,
                   channel.group, line.text());
    world.db().run("DELETE FROM chat_line WHERE id IN (SELECT id FROM chat_line"
                   " WHERE channel = ? AND alliance = ? ORDER BY id DESC LIMIT -1 OFFSET ?)",
                   channel.name, channel.group, LINES_KEPT);
    if (channel.group != 0 && channel.link == Link::Game)
        return alliance::sendToMembers(world, channel.group, channel.code, line);
    std::vector<std::int64_t> listeners = world.signedIn(channel.link);
    if (channel.group != 0)
        std::erase_if(listeners, [&](std::int64_t lord) {
            return cross::serverOf({world, lord}).number() != channel.group;
        });
    if (speaker != 0 && std::ranges::count(listeners, speaker) == 0)
        listeners.push_back(speaker);
    world.sendToAll(listeners, channel.code, line, channel.link);
}

std::vector<Json> linesOf(const World& world, std::initializer_list<Channel> channels)
{
    std::vector<Json> lines;
    for (const Channel& channel : channels)
        for (const DbRow& row :
             world.db().query("SELECT line FROM chat_line WHERE channel = ? AND alliance = ? ORDER BY id",
                              channel.name, channel.group))
            lines.push_back(Json::parse(row.text(0)).value_or(Json()));
    return lines;
}

JsonWriter lineOf(const Player& speaker)
{
    JsonWriter line;
    line.member("uid", speaker.id()).member("name", nameOf(speaker)).member("fightNum", powerOf(speaker));
    if (alliance::idOf(speaker) != 0)
        alliance::writeAllianceOf(speaker, line);
    for (const InLine& feature : hooks<InLine>())
        feature.write(speaker, line);
    return line;
}

// --- Requests ---

std::string wordsIn(const Json& typed, std::size_t longest)
{
    std::string words = typed.toText();
    if (trim(words).empty())
        throw Refusal{"CHAT_EMPTY"};
    if (words.size() > longest)
        throw Refusal{"CHAT_TOO_LONG"};
    return words;
}

void sayToAll(const Player& player, const Wording& words)
{
    did(player, "worldChat");
    post(player.world(), WORLD, lineOf(player).member("content", words), player.id());
}

void sayAcross(const Player& player, const Channel& channel, const Wording& words)
{
    const cross::ServerRow* const server = player.config().find(cross::serverOf(player));
    if (!server)
        throw Refusal{"CROSS_OVER"};
    JsonWriter line = lineOf(player).member("content", words);
    if (channel.group == 0) // the camp knows its own
        line.member("camp", inEachLanguage(nameOf({player.world(), cross::EVERYBODY}, *server)));
    post(player.world(), channel, line, player.id());
}

void sayToServers(const Player& player, const Wording& words)
{
    sayAcross(player, CROSS, words);
    did(player, "crossChat");
}

void sayToCamp(const Player& player, const Wording& words)
{
    sayAcross(player, campOf(player), words);
    did(player, "campChat");
}

void sayToAllies(const Player& player, const Wording& words)
{
    const Channel channel = ownChannelOf(player);
    did(player, "allianceChat");
    post(player.world(), channel, lineOf(player).member("content", std::vector{words}));
}

template<void (*SAY)(const Player&, const Wording&)>
void typed(Player& player, const Json& content)
{
    SAY(player, wordsIn(content["c"], LONGEST_LINE));
}

void blowTrumpet(Player& player, const Json& content)
{
    const auto kind = std::ranges::find(TRUMPETS, content["type"].toInt(), &TrumpetKind::type);
    if (kind == TRUMPETS.end())
        throw Refusal{"ITEM_NOT_ENOUGH"};
    JsonWriter line;
    line.member("uid", player.id()).member("nm", nameOf(player)).member("tp", kind->type());
    line.member("ct", wordsIn(content["content"], LONGEST_TRUMPET));
    line.member("sn", inEachLanguage(player.world().options().serverName));
    if (const std::optional<Alliance> own = alliance::of(player))
        line.member("fsn", own->shortName).member("deg", int(alliance::degreeOf(player)));
    if (owned(player, kind->item) > 0)
        take(player, {{kind->item, 1}}, Process::Spent);
    else
        payDiamonds(player, kind->price);
    post(player.world(), TRUMPET, line, player.id());
}

void tellRecord(Player& player, const Json&)
{
    const World& world = player.world();
    JsonWriter record;
    record.member("broadList", linesOf(world, {TRUMPET}));
    record.member("familyList", linesOf(world, {channelOf(alliance::idOf(player))}));
    record.member("worldList", linesOf(world, {WORLD, SYSTEM}));
    player.send(MsgCode::GET_CHAT_RECORD, record);
}

void tellCrossRecord(Player& player, const Json&)
{
    JsonWriter record;
    record.member("worldList", linesOf(player.world(), {CROSS}));
    record.member("campList", linesOf(player.world(), {campOf(player)}));
    player.send(MsgCode::CROSS_CHAT_RECORD, record);
}

// --- For other features ---

void postShare(const Player& sender, const Channel& channel, const Share& share)
{
    post(sender.world(), channel,
         lineOf(sender).member("noticeId", int(kindOf(share))).member("content", written(share)));
}

void shareWithAll(const Player& sender, const Share& share)
{
    postShare(sender, WORLD, share);
}

void shareWithAllies(const Player& sender, const Share& share)
{
    postShare(sender, ownChannelOf(sender), share);
}

void forgetAlliance(World& world, std::int64_t id)
{
    world.db().run("DELETE FROM chat_line WHERE channel = ? AND alliance = ?", channelOf(id).name, id);
}

void sendNotice(World& world, std::int64_t id, const std::vector<Wording>& values,
                bool (*concerns)(const Player&) = nullptr)
{
    std::vector<std::int64_t> lords = world.signedIn();
    if (concerns)
        std::erase_if(lords, [&](std::int64_t lord) { return !concerns({world, lord}); });
    world.sendToAll(lords, MsgCode::ROLE_NOTICE, JsonWriter().member("id", id).member("txt", values));
}

// --- Set-up ---

void setUpBroadcast(Player& player, Words& words)
{
    const NoticeId notice = words.row<SysNoticeRow>(player.config()).id;
    const std::vector<std::string_view> values = split(words.atEnd() ? "" : words.rest(), '|');
    broadcast(player.world(), notice, {values.begin(), values.end()});
}

void setUpBanner(Player& player, Words& words)
{
    sendNotice(player.world(), FREE_BANNER, {words.rest()});
}

void setUpTrumpet(Player& player, Words& words)
{
    JsonWriter request;
    request.member("type", words.number());
    request.member("content", words.rest());
    blowTrumpet(player, Json::parse(request.text()).value());
}

const Feature feature({
    .name = "chat",
    .tables = {"CREATE TABLE chat_line (id INTEGER PRIMARY KEY, channel TEXT, alliance INTEGER, line TEXT)",
               "CREATE INDEX chat_line_channel ON chat_line (channel, alliance)"},
    .requests = {{MsgCode::GET_CHAT_RECORD, tellRecord},
                 {MsgCode::CROSS_CHAT_RECORD, tellCrossRecord},
                 {MsgCode::WORLD_CHAT_INFO, typed<sayToAll>, TO_MANY},
                 {MsgCode::CAMOP_CHAT_INFO, typed<sayToCamp>, TO_MANY},
                 {MsgCode::CROSS_CHAT_INFO, typed<sayToServers>, TO_MANY},
                 {MsgCode::FAMLIY_CHAT_INFO, typed<sayToAllies>, TO_ALLIES},
                 {MsgCode::CROSS_CHAT_TRUMPET, blowTrumpet, ACROSS_SCREENS}},
    .hooks = {CarriesShares{msg::ShareTo::World, shareWithAll},
              CarriesShares{msg::ShareTo::Alliance, shareWithAllies}, alliance::Dissolved{forgetAlliance},
              Setup{"broadcast", "ID [VALUE|VALUE…]", "tells everybody that notice", setUpBroadcast},
              Setup{"banner", "TEXT", "runs across everybody's screen", setUpBanner},
              Setup{"trumpet", "KIND TEXT", "the lord blows a trumpet, 1 to 3, at its price", setUpTrumpet},
              Setup{"occupied", "", "everybody sees the effect of a fort that was taken",
                    [](Player& player, Words&) { sendNotice(player.world(), OCCUPIED, {}); }}},
});

} // namespace

void say(const Player& speaker, MsgCode channel, const Wording& words)
{
    static const std::map<MsgCode, void (*)(const Player&, const Wording&)> CHANNELS{
        {MsgCode::WORLD_CHAT_INFO, sayToAll},
        {MsgCode::CAMOP_CHAT_INFO, sayToCamp},
        {MsgCode::CROSS_CHAT_INFO, sayToServers},
        {MsgCode::FAMLIY_CHAT_INFO, sayToAllies}};
    CHANNELS.at(channel)(speaker, words);
}

void broadcast(World& world, NoticeId notice, const std::vector<Wording>& values,
               bool (*concerns)(const Player&))
{
    sendNotice(world, notice.number(), values, concerns);
    post(world, SYSTEM, JsonWriter().member("sys", 1).member("noticeId", notice).member("content", values));
}

void tellAlliance(const Player& lord, NoticeId notice, const std::vector<std::string>& values)
{
    if (const std::int64_t id = alliance::idOf(lord); id != 0)
        post(lord.world(), channelOf(id), lineOf(lord).member("noticeId", notice).member("content", values));
}

} // namespace realm::chat
