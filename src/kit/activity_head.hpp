// What every page of an activity begins with: its banner, its name, its rules and its time.
//
//     <use layout="activityHead" name="Panel_head" top="0" figure="diamond"/>
//
//     showActivityHead(the("Panel_head"), row.banner, row.name, row.desc);
//     showTimeToEnd(the("Panel_head"), detail.end);
//     showHeadFigure(the("Panel_head"), tr("RECHARGED", detail.num));
#pragma once

#include "kit/countdown.hpp"
#include "net/activity_ids.hpp"

#include <string_view>

// `banner` is a name of tools/art/offers/banners.txt. The rules may be markup; long ones scroll.
void showActivityHead(Node& head, std::string_view banner, std::string_view name, std::string_view rules);

// --- Its clock, which is hidden until one of these is called ---
// "Ends in: 1d 02:03:04", and then that it is over.
void showTimeToEnd(Node& head, const EndTime& end);
// "Starts in: 02:03:04", and then that it has begun.
void showTimeToStart(Node& head, const EndTime& start);
// Either of the two, or that it is over.
void showTimeOfRun(Node& head, ActivityOpenState state, const EndTime& end);
// In words of your own.
void showHeadClock(Node& head, Countdown countdown);
void showHeadState(Node& head, std::string_view words);

// Beside the clock: what the player has scored.
void showHeadFigure(Node& head, std::string_view words);
