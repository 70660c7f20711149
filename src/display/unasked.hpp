// A window that the server may also open by itself, with the message that otherwise answers the player's tap:
//
//     const OpensUnasked buffs(MsgCode::BUFF_INIT, IN_CITY, [](const Content& c) { open<BuffView>(c); });
//
// Whoever asks takes the answer himself.
#pragma once

#include "display/buttons.hpp"
#include "net/content.hpp"

class OpensUnasked
{
public:
    OpensUnasked(MsgCode code, unsigned scenes, void (*open)(const Content&));
};
