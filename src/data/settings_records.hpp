// Settings that are more than one value: accounts that have signed in here, troop presets, what has popped up
// today. The lists of the map and of mail are with their features.
#pragma once

#include "data/settings_keys.hpp"

struct ArmyPart;

// An account that the login screen offers again, one for each of the platform's player ids.
struct HistoryAccount
{
    std::string account;
    std::string pwd;
    std::int64_t pid = 0;
};
[[nodiscard]] std::vector<HistoryAccount> getUserHistoryAccounts(const Settings& settings);
void setUserHistoryAccounts(Settings& settings, const std::vector<HistoryAccount>& accounts);

// The presets of quick troops and the choices for expeditions, which the device keeps for the player.
void loadTroopPresets(const Settings& settings, ArmyPart& army);
void saveTroopPresets(Settings& settings, const ArmyPart& army);

// What greets the player when the city opens, each once a day.
struct EventPopAction
{
    enum State : int
    {
        NotDue = 0,
        Due = 1,
        Shown = 2
    };
    std::string mark; // the server's date that the rest belongs to, "2024_05_17"
    int firstPop = NotDue;
    int limitPop = NotDue;
    int checkInPop = NotDue;
    int farmerBuff = NotDue;
    int servenLogin = NotDue;
    int activityPop = NotDue;
};
[[nodiscard]] EventPopAction getEventPopAction(const Settings& settings, std::string_view today);
void setEventPopAction(Settings& settings, const EventPopAction& action);
