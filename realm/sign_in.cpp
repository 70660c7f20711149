// From an open socket to a player: the sign-in, the choice of a country, and the end of older sessions.
#include "data/language_style.hpp"
#include "engine/io/files.hpp"
#include "realm/frame.hpp"
#include "realm/gate.hpp"
#include "realm/language.hpp"
#include "realm/lord.hpp"
#include "realm/presence.hpp"
#include "realm/save.hpp"
#include "realm/tickets.hpp"

namespace realm {
namespace {

constexpr int ACCEPTED = 0, REJECTED = 1; // AUTH_SIGN_RELOGIN
constexpr int TOKEN_REJECTED = 99;        // AUTH_LOGIN: the client says why, and closes the connection

std::string entry(CountryId country)
{
    return frame(MsgCode::AUTH_ENTRY_GAME, JsonWriter().member("value", country.number()));
}

void applyPreset(World& world, std::int64_t lord)
{
    if (world.options().preset.empty())
        return;
    if (const std::string problem = world.setUp(lord, "preset " + world.options().preset); !problem.empty())
        world.fault(problem);
}

// An unknown one is as good as none.
std::string languageIn(const Json& signIn)
{
    const auto number = std::size_t(signIn["lan"].toInt());
    const std::string name = signIn["language"].toText(
        number < std::size(NUMBERED_LANGUAGES) ? NUMBERED_LANGUAGES[number] : DEFAULT_LANGUAGE);
    return resources().find(concat("text/", name, ".txt")) ? name : std::string(DEFAULT_LANGUAGE);
}

} // namespace

void Gate::signIn(Session& session, MsgCode code, const Json& content)
{
    if (code == MsgCode::AUTH_SELECT_COUNTRY && session.account != 0) {
        chooseCountry(session, CountryId(content["id"].toInt()));
        return;
    }
    if (code == MsgCode::MSG_CROSS_PLAYER_AUTH && session.account == 0) {
        admitToCross(session, content);
        return;
    }
    const bool again = code == MsgCode::AUTH_SIGN_RELOGIN;
    if (code != MsgCode::AUTH_SIGN_LOGIN && !again) {
        if (infoOf(code).answeredWith().empty())
            return; // statistics: a client reports when it comes to the foreground, wherever the player is
        world_.fault(concat(nameOf(code), " before the sign-in"));
        session.socket->send(alertFrame({"SYSTEM_BUSY"}));
        return;
    }
    const std::int64_t account = accountOf(world_, content);
    const std::int64_t player = playerOf(world_, account);
    if (account == 0 || (again && player == 0)) {
        session.socket->send(again ? frame(code, JsonWriter().member("v", REJECTED))
                                   : frame(MsgCode::AUTH_LOGIN, JsonWriter().member("v", TOKEN_REJECTED)));
        return;
    }
    session.account = account;
    noteLanguage(world_, account, languageIn(content));
    seat(session, player);
    if (again)
        session.socket->send(frame(code, JsonWriter().member("v", ACCEPTED)));
    else
        session.socket->send(player == 0 ? frame(MsgCode::AUTH_SELECT_COUNTRY)
                                         : entry(countryOf(Player(world_, player))));
}

// The socket then is that lord's cross connection, and the message its first request.
void Gate::admitToCross(Session& session, const Json& ticket)
{
    const std::int64_t lord = lordOfCrossTicket(world_, ticket);
    if (lord == 0) {
        session.socket->send(alertFrame({"CROSS_WRONG_TICKET"}));
        return;
    }
    session.link = Link::Cross;
    seat(session, lord);
    handle(session, infoOf(MsgCode::MSG_CROSS_PLAYER_AUTH), ticket);
}

void Gate::chooseCountry(Session& session, CountryId country)
{
    std::int64_t id = 0;
    const auto refusal = world_.transact([&] {
        if (!world_.config().find(country))
            throw Refusal{"COUNTRY_ID_ERR"};
        id = createLord(world_, session.account, country);
        Player player(world_, id);
        foundFeatures(player);
        applyPreset(world_, id); // before the seat: the client hears of the outcome only
    });
    if (!refusal)
        seat(session, id);
    session.socket->send(refusal ? alertFrame(*refusal) : entry(country));
}

void Gate::seat(Session& session, std::int64_t player)
{
    session.socket->admit();
    if (player != 0)
        notePresence({world_, player});
    session.player = player;
    endOtherSessions(session);
    if (player != 0)
        seats_[{player, session.link}] = &session;
}

// An account is played from one device at a time: the newest. A sign-in at the game server ends both of the
// older one's connections, and one at the cross server only that.
void Gate::endOtherSessions(const Session& newest)
{
    const auto isReplaced = [&newest](const Session& other) {
        if (other.link == Link::Cross)
            return newest.player != 0 && other.player == newest.player;
        return newest.link == Link::Game && other.account == newest.account;
    };
    std::vector<std::pair<std::shared_ptr<ServerSocket>, Link>> older;
    for (const auto& [key, other] : sessions_)
        if (&other != &newest && isReplaced(other))
            older.emplace_back(other.socket, other.link);
    for (const auto& [socket, link] : older) {
        forget(socket.get());
        if (link == Link::Game) // the other may be the same device's, which has lost it
            socket->send(alertFrame({"OTHER_LOGIN", {}, Alert::Dialog}));
        socket->close();
    }
}

} // namespace realm
