// The reports: their row in the list, and their views.
#pragma once

#include "model/mail.hpp"

class Node;

namespace mail {

// Fills a mailFightcell.
void showReportRow(Node& node, const MailData& mail);

// Each once the mail's summary or findings have come.
void showBattleReport(const MailData& mail);
void showFindings(const MailData& mail);

// Of the server to which the mail's requests go.
[[nodiscard]] Mailbox& mailbox();

// Its place is on no map.
[[nodiscard]] inline bool isAtSea(const BattleReport& report)
{
    return report.defender.name.starts_with("npc_ship:");
}

} // namespace mail
