// What a letter says, and its row in the list.
#pragma once

#include "model/mail.hpp"

class Node;

namespace mail {

[[nodiscard]] std::string titleOf(const MailData& mail);
[[nodiscard]] std::string senderOf(const MailData& mail); // of a sent one, its recipients
[[nodiscard]] std::string textOf(const MailData& mail);
// Where a tap on its text leads.
[[nodiscard]] std::optional<Tile> placeOf(const MailData& mail);

// Fills a mailIncell.
void showLetterRow(Node& node, const MailData& mail, bool selected);

} // namespace mail
