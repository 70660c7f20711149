// What a lord shares goes into mails here, and into a chat through this hook, which may refuse.
#pragma once

#include "data/share.hpp"
#include "net/msg/mail.hpp"
#include "realm/player.hpp"

namespace realm {

struct CarriesShares
{
    msg::ShareTo channel;
    void (*post)(const Player& sender, const Share& share); // a report has its record by then

    [[nodiscard]] int key() const { return int(channel); }
};

} // namespace realm
