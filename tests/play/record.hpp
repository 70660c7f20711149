// What a running client holds, to compare it with what the realm tells a new one.
//
//     const Record held = recordOf(game);
//     game.comeBack();
//     EXPECT_EQ(held.differencesFrom(recordOf(game)), "");
#pragma once

#include "tests/play/game.hpp"

#include <set>

// What a player would miss, by its name. Times are when something ends.
struct Record
{
    std::set<std::string> facts;
    Millis soonest = Millis::max(); // until something ends
    MailId newestMail;

    // One line for each thing that isn't the same.
    [[nodiscard]] std::string differencesFrom(const Record& other) const;
    // Something has befallen him since, as when his alliance has taken a fort.
    [[nodiscard]] bool hasNewsSince(const Record& other) const { return newestMail != other.newestMail; }
};
[[nodiscard]] Record recordOf(Game& game);
// Until nothing ends while the player would sign in anew.
void awaitQuietMinute(Game& game);
// The mails, which only their window asks for.
void fetchMail(Game& game);

// What keeps the player waiting there, if anything does: the wait layer, or a widget that takes no taps.
[[nodiscard]] std::string whatWaits(const Node& group);
