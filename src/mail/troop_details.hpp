// Who fought in a battle, kind by kind, and in a rally lord by lord.
#pragma once

#include "data/reports.hpp"
#include "kit/screen.hpp"

namespace mail {

class MailFightarm : public Screen
{
public:
    // The troops of a mail's report are asked for; any other has brought them along.
    MailFightarm(const BattleReport& report, std::optional<MailId> uid);

private:
    void show(const BattleReport& report, bool ofAMail);
};

} // namespace mail
