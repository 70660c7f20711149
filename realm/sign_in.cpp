// From an open socket to a player: the sign-in, the choice of a country, and the end of older sessions.
#include "data/config/lord.hpp"
#include "realm/accounts.hpp"
#include "realm/frame.hpp"
#include "realm/lord.hpp"
#include "realm/player.hpp"

namespace realm {
namespace {

constexpr int ACCEPTED = 0, REJECTED = 1; // AUTH_SIGN_RELOGIN
constexpr int TOKEN_REJECTED = 99;        // AUTH_LOGIN: the client says why, and closes the connection

std::string entry(CountryId country)
{
    return frame(MsgCode::AUTH_ENTRY_GAME, JsonWriter().member("value", country.number()));
}

} // namespace

void World::signIn(Session& session, MsgCode code, const Json& content)
{
    if (code == MsgCode::AUTH_SELECT_COUNTRY && session.account != 0) {
        chooseCountry(session, CountryId(content["id"].toInt()));
        return;
    }
    const bool again = code == MsgCode::AUTH_SIGN_RELOGIN;
    if (code != MsgCode::AUTH_SIGN_LOGIN && !again) {
        if (infoOf(code).answeredWith().empty())
            return; // statistics: a client reports when it comes to the foreground, wherever the player is
        fault(concat(nameOf(code), " before the sign-in"));
        session.socket->send(alertFrame({"SYSTEM_BUSY"}));
        return;
    }
    const std::int64_t account = accountOf(*this, content);
    const std::int64_t player = playerOf(*this, account);
    if (account == 0 || (again && player == 0)) {
        session.socket->send(again ? frame(code, JsonWriter().member("v", REJECTED))
                                   : frame(MsgCode::AUTH_LOGIN, JsonWriter().member("v", TOKEN_REJECTED)));
        return;
    }
    session.account = account;
    session.player = player;
    endOtherSessions(session);
    if (again)
        session.socket->send(frame(code, JsonWriter().member("v", ACCEPTED)));
    else
        session.socket->send(player == 0 ? frame(MsgCode::AUTH_SELECT_COUNTRY)
                                         : entry(countryOf(Player(*this, player))));
}

void World::chooseCountry(Session& session, CountryId country)
{
    std::int64_t id = 0;
    const auto refusal = transact([&] {
        if (!config_.find(country))
            throw Refusal{"COUNTRY_ID_ERR"};
        id = createLord(*this, session.account, country);
        Player player(*this, id);
        for (const FeatureParts& feature : Feature::all())
            if (feature.found)
                feature.found(player);
        settle(player);
    });
    if (!refusal)
        session.player = id;
    session.socket->send(refusal ? alertFrame(*refusal) : entry(country));
}

// An account is played from one device at a time: the newest.
void World::endOtherSessions(const Session& newest)
{
    for (auto other = sessions_.begin(); other != sessions_.end();) {
        if (&other->second == &newest || other->second.account != newest.account) {
            ++other;
            continue;
        }
        const auto socket = std::move(other->second.socket);
        other = sessions_.erase(other);
        socket->send(alertFrame({"OTHER_LOGIN", AlertKind::Dialog}));
        socket->close();
    }
}

} // namespace realm
