// The mailboxes, for the files of this folder. A lord has one on each server: `player.link()` says which.
#pragma once

#include "data/config/items.hpp"
#include "data/mail_kinds.hpp"
#include "realm/player.hpp"

namespace realm::mailbox {

struct Mail
{
    MailType type;
    std::string content; // JSON
    std::string title{};
    std::int64_t sender = 0;
    ItemAmounts items{};
    int process = 0;         // what the march was for, of which it reports
    std::int64_t report = 0; // its row there
};

void deliver(const Player& player, const Mail& mail);
// The content of a letter.
[[nodiscard]] std::string listOf(std::string_view text);

} // namespace realm::mailbox
