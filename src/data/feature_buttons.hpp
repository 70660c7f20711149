// The features that the server opens for a lord, one by one: by tasks, by levels, or for as long as an event
// runs. The numbers travel in messages and stand in the tables of tasks and buttons.
#pragma once

enum OpenButtonID : int
{
    OpenButtonID_None = 0,
    OpenButtonID_Month = 1,                // month card
    OpenButtonID_Activity = 2,             // activities
    OpenButtonID_Battle = 3,               // leaving the city for the world map
    OpenButtonID_Arch = 4,                 // archaeology
    OpenButtonID_Event = 5,                // events
    OpenButtonID_Collection = 6,           // gathering points in the city
    OpenButtonID_Tax = 7,                  // tax
    OpenButtonID_Iap = 8,                  // payment
    OpenButtonID_Ranking = 9,              // ranks
    OpenButtonID_Pay = 10,                 // recharge activities
    OpenButtonID_HelpCenter = 11,          // help centre
    OpenButtonID_MonthlySignIn = 13,       // monthly sign-in
    OpenButtonID_MisteryShop = 14,         // mystery shop
    OpenButtonID_Hero = 15,                // heroes
    OpenButtonID_WeeklyCard = 16,          // week card
    OpenButtonID_VipPremium = 17,          // VIP premium packs
    OpenButtonID_GrowthFund = 18,          // growth fund
    OpenButtonID_TimeLimitStore = 19,      // time-limited shop
    OpenButtonID_Turntable = 20,           // turntable
    OpenButtonID_Pve = 21,                 // PvE activity
    OpenButtonID_Bonus = 22,               // welfare
    OpenButtonID_Faq = 23,                 // questions and answers
    OpenButtonID_PVP_WeekAction = 24,      // weekly PvP activity packs
    OpenButtonID_SevenLogin = 25,          // seven-day login rewards
    OpenButtonID_ChinaZeroLogin = 26,      // new-year login
    OpenButtonID_GlobelZeroLogin = 27,     // festival login
    OpenButtonID_AchieveBtn = 28,          // achievements
    OpenButtonID_InviteCode = 29,          // invite code
    OpenButtonID_OceanViewBtn = 30,        // sea war
    OpenButtonID_RechargeWelfare = 31,     // accumulated recharge packs
    OpenButtonID_DailyPack = 32,           // daily packs
    OpenButtonID_Half_MonthCard = 33,      // half-month card
    OpenButtonID_crossServerBtn = 34,      // cross-server war
    OpenButtonID_EverydayTaskBtn = 35,     // daily tasks
    OpenButtonID_BigBrotherLeader = 36,    // team-leader tab of the welfare window
    OpenButtonID_NewDouble11Activity = 37, // festival activity window
    OpenButtonID_OpenActivity = 38,        // server-opening activities
    OpenButtonID_QQPackage = 1001,         // QQ member packs
    OpenButtonID_OnilneRbt = 1002,         // online rewards
};
