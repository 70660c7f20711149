// The activities and their windows, as servers number them.
#pragma once

#include "engine/base/id.hpp"

using ActivityId = Id<struct ActivityRow>;

inline constexpr ActivityId ACTIVITY_ID_FIRST{1}; // the first recharge
inline constexpr ActivityId ACTIVITY_ID_SEVENTHLOGIN{2};
inline constexpr ActivityId ACTIVITY_ID_SIGNIN{3};
inline constexpr ActivityId ACTIVITY_ID_NEWCOMER{4};
inline constexpr ActivityId ACTIVITY_ID_RECHARGE{5}; // a rebate
inline constexpr ActivityId ACTIVITY_ID_TURNPLATE{6};
inline constexpr ActivityId ACTIVITY_ID_FRESHMEAT{7}; // a feast
inline constexpr ActivityId ACTIVITY_ID_PLUNDER{8};
inline constexpr ActivityId ACTIVITY_ID_ALLIANCEATTACK{9};
inline constexpr ActivityId ACTIVITY_ID_FOUNDATION{10}; // a fund
inline constexpr ActivityId ACTIVITY_ID_GIFT{11};
inline constexpr ActivityId ACTIVITY_ID_LINGZHUXUANJU{12}; // the election of a lord
inline constexpr ActivityId ACTIVITY_ID_VIPTIMEL{13};
inline constexpr ActivityId ACTIVITY_ID_NATIONALDAY{14};
inline constexpr ActivityId ACTIVITY_ID_BOSS{15};
inline constexpr ActivityId ACTIVITY_ID_DAILY_HAPPY{16};
inline constexpr ActivityId ACTIVITY_ID_GIFT_EXCHANGE{17}; // codes
inline constexpr ActivityId ACTIVITY_ID_DIAMOND_BONUS{19};
inline constexpr ActivityId ACTIVITY_ID_RECHARGE_REWARD{20};
inline constexpr ActivityId ACTIVITY_ID_SPEND_REWARD{21};
inline constexpr ActivityId ACTIVITY_ID_RECHARGE_RANK{22};
inline constexpr ActivityId ACTIVITY_ID_ARCHAEOLOGY_BONUS{23};
inline constexpr ActivityId ACTIVITY_ID_DAILY_RECHARGE{25};
inline constexpr ActivityId ACTIVITY_ID_LEVELING_ACTIVITIES{29};
inline constexpr ActivityId ACTIVITY_ID_DAILY_LIMIT{30}; // what is recharged in one day
inline constexpr ActivityId ACTIVITY_ID_LEAGUE_HEGEMONY{31};
inline constexpr ActivityId ACTIVITY_ID_BATTLE_FOR_FORTRESS{32};
inline constexpr ActivityId ACTIVITY_ID_NEW_PLUNDER{39};
inline constexpr ActivityId ACTIVITY_ID_CONSUMPTION{40};
inline constexpr ActivityId ACTIVITY_ID_EIGHTREWARDS{41};
inline constexpr ActivityId ACTIVITY_ID_FORTFIGHT{42}; // the god-generals' battle
inline constexpr ActivityId ACTIVITY_ID_NEWFRESHMEAT{43};
inline constexpr ActivityId ACTIVITY_ID_NEWREDEEM{44};
inline constexpr ActivityId ACTIVITY_CHRISTMAS_TASK{48};
inline constexpr ActivityId ACTIVITY_CHRISTMAS_CONVERT{49};
inline constexpr ActivityId ACTIVITY_ID_FESTIVAL{50}; // its beast
inline constexpr ActivityId ACTIVITY_ID_SEAWAR{56};
inline constexpr ActivityId ACTIVITY_ID_CROSSSERVER{57};
inline constexpr ActivityId ACTIVITY_ID_MUMBO{59}; // the night demon
inline constexpr ActivityId ACTIVITY_ONECE_PAY{60};
inline constexpr ActivityId ACTIVITY_EXCHANGE_SHOP{61};
inline constexpr ActivityId ACTIVITY_LUEDUO_PLUNDER{62};
inline constexpr ActivityId ACTIVITY_DOUBLE_PACKAGE{63};
inline constexpr ActivityId ACTIVITY_ID_COVER{65}; // taking land
inline constexpr ActivityId ACTIVITY_ID_CITYLEVEL{66};
inline constexpr ActivityId ACTIVITY_ID_INVADE{67};
inline constexpr ActivityId ACTIVITY_ID_TIMELIMIT{68};
inline constexpr ActivityId ACTIVITY_ID_SEVENSIGN{69};
inline constexpr ActivityId ACTIVITY_ID_OPENDAY{70};
inline constexpr ActivityId ACTIVITY_ID_EXCHANGE{111};

// Where an activity is listed: `gp` in messages.
enum class ActivityGroup
{
    None = 0,
    Centre = 1,
    Recharge = 3,
    Festival = 4,
    Pve = 5,
    WeeklyPvp = 6,
    Opening = 7
};

// `open` in the details of many.
enum ActivityOpenState : int
{
    ACTIVITY_OPEN_STATE_ENDED = -1,
    ACTIVITY_OPEN_STATE_WILL_OPEN = 0,
    ACTIVITY_OPEN_STATE_OPENING = 1
};

// `status` of the rewards of the activities 1 to 5.
enum ActivityStatus : int
{
    ACTIVITY_STATUS_1 = 1, // can be claimed, or bought
    ACTIVITY_STATUS_2 = 2, // has been
    ACTIVITY_STATUS_3 = 3  // not yet earned; of the seven days: missed
};
