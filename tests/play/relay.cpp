#include "relay.hpp"

#include "engine/base/text.hpp"
#include "net/codes.hpp"

namespace {

std::string frame(MsgCode code, std::string_view content)
{
    return concat(R"({"t":)", int(code), R"(,"v":1,"c":)", content, '}');
}

MsgCode codeOf(const Json& message)
{
    return MsgCode(message["t"].toInt());
}

// The first that a client says on a new link tells which of the servers it takes this one for.
std::optional<Server> signsInTo(MsgCode code)
{
    switch (code) {
    case MsgCode::AUTH_SIGN_LOGIN:
    case MsgCode::AUTH_SIGN_RELOGIN:
        return Server::Game;
    case MsgCode::MSG_CROSS_PLAYER_AUTH:
        return Server::Cross;
    default:
        return {};
    }
}

} // namespace

ServerHandlers RelayedLink::before(const ServerHandlers& server, const Ears& ears)
{
    const auto accept = [server, ears](const std::shared_ptr<ServerSocket>& inner) {
        const auto link = std::make_shared<RelayedLink>(inner, ears);
        inner->onMessage = [here = std::weak_ptr(link), ears](std::string_view text) {
            if (const auto there = here.lock())
                ears.clientSays(*there, std::string(text));
        };
        inner->onClose = [here = std::weak_ptr(link)] {
            if (const auto there = here.lock())
                there->onClose();
        };
        server.accept(link);
    };
    return {.get = server.get, .accept = accept};
}

ServerHandlers Relay::before(const ServerHandlers& realm)
{
    return RelayedLink::before(
        realm,
        {.serverSays = [this](RelayedLink& link, const std::string& text) { realmSays(link, text); },
         .clientSays = [this](RelayedLink& link, const std::string& text) { clientSays(link, text); }});
}

void Relay::say(MsgCode code, std::string_view content, Server from)
{
    if (const auto link = links_[from].lock())
        link->toClient(frame(code, content));
}

void Relay::drop(MsgCode code)
{
    ways_[code] = [](RelayedLink&, const std::string&) {};
}

void Relay::hold(MsgCode code)
{
    ways_[code] = [this, code](RelayedLink& link, const std::string& text) {
        held_[code].emplace_back(link.weak_from_this(), text);
    };
}

void Relay::repeat(MsgCode code)
{
    ways_[code] = [](RelayedLink& link, const std::string& text) {
        link.toClient(text);
        link.toClient(text);
    };
}

void Relay::edit(MsgCode code, std::function<JsonWriter(const Json&)> change)
{
    ways_[code] = [code, change = std::move(change)](RelayedLink& link, const std::string& text) {
        link.toClient(frame(code, change((*Json::parse(text))["c"]).text()));
    };
}

void Relay::pass(MsgCode code)
{
    ways_.erase(code);
    for (const auto& [link, text] : std::exchange(held_[code], {}))
        if (const auto there = link.lock())
            there->toClient(text);
}

void Relay::answer(MsgCode request, MsgCode code, std::string_view content)
{
    ownAnswers_[request] = frame(code, content);
}

void Relay::refuse(MsgCode request)
{
    answer(request, MsgCode::ERROR_ALERT, R"({"alert":"SYSTEM_BUSY","alertType":2})");
}

void Relay::ignore(MsgCode request)
{
    ownAnswers_[request] = "";
}

void Relay::delay(MsgCode request)
{
    delayed_[request];
}

void Relay::grant(MsgCode request)
{
    ownAnswers_.erase(request);
    if (const auto delayed = delayed_.extract(request))
        for (const auto& [link, text] : delayed.mapped())
            if (const auto there = link.lock())
                there->toServer(text);
}

void Relay::realmSays(RelayedLink& link, const std::string& text)
{
    const auto way = ways_.empty() ? ways_.end() : ways_.find(codeOf(*Json::parse(text)));
    way == ways_.end() ? link.toClient(text) : way->second(link, text);
}

void Relay::clientSays(RelayedLink& link, const std::string& text)
{
    const Json message = *Json::parse(text);
    const MsgCode code = codeOf(message);
    asked_[code].push_back(message["c"]);
    if (const auto server = signsInTo(code))
        links_[*server] = link.weak_from_this();
    for (auto& [request, waiting] : delayed_)
        if (code == request ||
            // The ping behind a request that nothing answers asks whether it is through.
            (code == MsgCode::PING && !waiting.empty() && infoOf(request).answerCount == 0)) {
            waiting.emplace_back(link.weak_from_this(), text);
            return;
        }
    const auto own = ownAnswers_.find(code);
    if (own == ownAnswers_.end())
        link.toServer(text);
    else if (!own->second.empty())
        link.toClient(own->second);
}
