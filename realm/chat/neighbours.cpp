// Neighbours say a word now and then, and answer people. The lines of an occasion take turns.
#include "realm/neighbours.hpp"

#include "data/config_row.hpp"
#include "data/texts.hpp"
#include "net/codes.hpp"
#include "realm/alliance/alliance.hpp"
#include "realm/chat/chat.hpp"
#include "realm/cross/war.hpp"
#include "realm/deeds.hpp"
#include "realm/lord.hpp"
#include "realm/map/homes.hpp"
#include "realm/pace.hpp"
#include "realm/setups.hpp"

namespace realm::chat {
namespace {

// However few other habits they have, hours go by before a line comes again.
constexpr Millis SMALL_TALK_APART = 8min;

struct ChatterRow
{
    static const Table<ChatterRow> TABLE;

    int id = 0;
    std::string occasion;
    std::string words; // %1$s is whom they are meant for, %2$s the place of the speaker's city

    void read(ConfigRow& in) { in("id", id)("occasion", occasion).text("words", words); }
};
const Table<ChatterRow> ChatterRow::TABLE("chatter");

std::string nextLineFor(const World& world, std::string_view occasion)
{
    std::vector<const ChatterRow*> lines;
    for (const ChatterRow& row : world.config().all<ChatterRow>())
        if (row.occasion == occasion)
            lines.push_back(&row);
    world.db().run("INSERT INTO chatter VALUES (?, 1) ON CONFLICT DO UPDATE SET said = said + 1", occasion);
    const std::int64_t said = world.db().integer("SELECT said FROM chatter WHERE occasion = ?", occasion);
    return lines.at((world.dice(occasion) + std::uint64_t(said)) % lines.size())->words;
}

void sayLine(const Player& neighbour, MsgCode channel, std::string_view line, std::string_view listener = "")
{
    const Tile city = cityOf(neighbour);
    say(neighbour, channel, inEachLanguage(line, listener, concat(city.x, ',', city.y)));
}

std::optional<Player> anyNeighbourOf(World& world, const std::vector<Player>& lords)
{
    std::vector<Player> neighbours;
    std::ranges::copy_if(lords, std::back_inserter(neighbours), isNeighbour);
    if (neighbours.empty())
        return std::nullopt;
    return world.anyOf(neighbours);
}

void talkToAll(Player& neighbour)
{
    sayLine(neighbour, MsgCode::WORLD_CHAT_INFO, nextLineFor(neighbour.world(), "world"));
}

// At the cross-server war, where neighbours stand for all servers, they talk to those.
void makeSmallTalk(Player& neighbour)
{
    if (cross::serverOf(neighbour) && !neighbour.world().signedIn(Link::Cross).empty()) {
        keepPace({neighbour.world(), 0}, "small talk of servers", SMALL_TALK_APART, "CHAT_TOO_FAST");
        return sayLine(neighbour.on(Link::Cross), MsgCode::CROSS_CHAT_INFO,
                       nextLineFor(neighbour.world(), "cross"));
    }
    keepPace({neighbour.world(), 0}, "small talk", SMALL_TALK_APART, "CHAT_TOO_FAST");
    talkToAll(neighbour);
}

void answerInPublic(Player& person)
{
    World& world = person.world();
    if (const std::optional<Player> speaker = anyNeighbourOf(world, neighboursOf(world)))
        sayLine(*speaker, MsgCode::WORLD_CHAT_INFO, nextLineFor(world, "answer"), nameOf(person));
}

void speakAsAlly(const Player& member, std::string_view occasion)
{
    World& world = member.world();
    const std::int64_t id = alliance::idOf(member);
    if (id == 0)
        return;
    if (const std::optional<Player> speaker = anyNeighbourOf(world, alliance::membersOf(world, id)))
        sayLine(*speaker, MsgCode::FAMLIY_CHAT_INFO, nextLineFor(world, occasion), nameOf(member));
}

// Only where a person listens.
void talkToAllies(Player& neighbour)
{
    keepPace({neighbour.world(), 0}, "small talk of allies", SMALL_TALK_APART, "CHAT_TOO_FAST");
    for (const std::int64_t person : neighbour.world().signedIn())
        speakAsAlly({neighbour.world(), person}, "alliance");
}

// Somebody of his own server in the camp, and of another one where all hear it.
void answerAcross(const Player& person, MsgCode channel, std::string_view occasion)
{
    const bool isInCamp = channel == MsgCode::CAMOP_CHAT_INFO;
    std::vector<Player> there;
    for (const Player& neighbour : neighboursOf(person.world()))
        if (const cross::ServerId server = cross::serverOf(neighbour);
            server && (server == cross::serverOf(person)) == isInCamp)
            there.push_back(neighbour.on(Link::Cross));
    if (const std::optional<Player> speaker = anyNeighbourOf(person.world(), there))
        sayLine(*speaker, channel, nextLineFor(person.world(), occasion), nameOf(person));
}

void noteArrival(const Player& member, std::int64_t)
{
    if (alliance::degreeOf(member) != DEGREE_LEADER)
        did(member, "cameToAllies");
}

void setUpChatter(Player& player, Words& words)
{
    std::int64_t count = words.number();
    for (Player& neighbour : neighboursOf(player.world()))
        if (count-- > 0 && tally(neighbour, "worldChat") == 0)
            talkToAll(neighbour);
}

void setUpWords(Player& player, Words& words)
{
    const std::optional<Player> speaker = anyNeighbourOf(player.world(), neighboursOf(player.world()));
    if (!speaker)
        throw SetupMistake{"there are no neighbours"};
    sayLine(*speaker, MsgCode::WORLD_CHAT_INFO, words.rest(), nameOf(player));
}

const Feature feature({
    .name = "neighbours' chat",
    .tables = {"CREATE TABLE chatter (occasion TEXT PRIMARY KEY, said INTEGER)"},
    .hooks = {Habit{.name = "chat", .turn = makeSmallTalk, .answers = "worldChat", .answer = answerInPublic},
              Habit{.name = "chat with allies",
                    .turn = talkToAllies,
                    .answers = "allianceChat",
                    .answer = [](Player& person) { speakAsAlly(person, "allyAnswer"); }},
              Habit{
                  .name = "chat of servers",
                  .answers = "crossChat",
                  .answer =
                      [](Player& person) { answerAcross(person, MsgCode::CROSS_CHAT_INFO, "crossAnswer"); }},
              Habit{.name = "chat in the camp",
                    .answers = "campChat",
                    .answer =
                        [](Player& person) { answerAcross(person, MsgCode::CAMOP_CHAT_INFO, "campAnswer"); }},
              Habit{.name = "welcome",
                    .answers = "cameToAllies",
                    .answer = [](Player& person) { speakAsAlly(person, "welcome"); }},
              Habit{.name = "console",
                    .answers = "raided",
                    .answer = [](Player& person) { speakAsAlly(person, "raided"); }},
              alliance::Joined{noteArrival},
              Setup{"chatter", "COUNT", "the nearest neighbours speak, unless they have", setUpChatter},
              Setup{"say", "WORDS", "a neighbour says that in the world's chat", setUpWords}},
});

} // namespace
} // namespace realm::chat
