// What reaches a lord without his asking. A mail brings all that isn't claimed on a screen, and waits for
// him:
//
//     mail(player, MailTemplateId(22), prize, {concat(fort.number())});
//
// A feature brings its words as rows of res/config/mailTemplate/FEATURE.json; each "|" there is a value.
#pragma once

#include "data/config/items.hpp"
#include "data/config/mail.hpp"
#include "realm/player.hpp"

namespace realm {

inline constexpr MailTemplateId MAIL_OF_A_REWARD{2}; // for what needs no words of its own

void mail(const Player& player, MailTemplateId words, const ItemAmounts& items = {},
          const std::vector<std::string>& values = {});

// For what others may send as often as they like: the goods are added to a mail in the same words that he
// hasn't collected yet.
void mailMore(const Player& player, MailTemplateId words, const ItemAmounts& items,
              const std::vector<std::string>& values);

// A line in the lord's list of events (res/config/noticeInfo/FEATURE.json), which who is away gets when he
// comes back. A value may be a row as "TABLE@ID" ("18@2212" is a land), a place as "X:Y", or `noticeOf` some
// goods.
void notify(const Player& player, EventNoticeId words, const std::vector<std::string>& values = {});
[[nodiscard]] std::string noticeOf(const ItemAmounts& items);

} // namespace realm
