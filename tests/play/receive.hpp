#pragma once

#include "tests/play/game.hpp"

// As if that server had sent it.
inline void receive(Game& game, MsgCode code, std::string_view content, Server from = Server::Game)
{
    Session& session = game.session();
    session.messages.receive(session, Content(code, from, Json::parse(content).value()));
}
