// Screens announce what the tutorial may be waiting for, with the widget that it would point at next:
//
//     announce(GuideEvent::HealingOpened, &the<Node>("Button_All"));
//
// They do so always, and know no steps: whoever listens to GuideAnnounced decides what that advances. What
// the server's messages tell needs no announcement.
#pragma once

#include "engine/base/weak.hpp"

class Node;

// Behind each: the widget that goes with it.
enum class GuideEvent
{
    // The city.
    BuildShopOpened,   // the shop
    BuildScreenOpened, // optBtn_lvup
    OptionBarFilled,   // the bar, whose buttons go by their options' ids
    WorkersOpened,     // btn_add
    WorkerAdded,       // btn_ok; also when one more was refused
    BuildersOpened,    // Panel_guide
    SpeedUpOpened,     // Button_use
    HealingOpened,     // Button_All
    AllWoundedChosen,  // Button_Treat
    TradeBoardFilled,  // its first row

    // Heroes.
    CardDrawShown,   // Button_normalonece
    CardDrawTapped,  // before the request goes out
    CardDrawResult,  // Button_ok
    HeroesOpened,    // the screen
    HeroSummonShown, // the animation has ended

    // The maps.
    MapEntered,
    HomeTapped,
    CellMenuShown,   // the menu, with Button_Battle and Button_Spy
    MarchArmyFilled, // Button_Battle
    WarningsOpened,  // the jump of the first row
    WarningFollowed,

    // Mail.
    ReportsListed, // Image_bg of the first row
    ReportChosen,
    MailClosed,
    ReportOpened, // of a battle or of scouts
    ReportClosed
};

// A screen may announce itself while it is made: its widgets have their places from the next frame on.
struct GuideAnnounced
{
    GuideEvent event;
    Weak<Node> target;
};

void announce(GuideEvent event, Node* target = nullptr);
