// The screens of an alliance. They lie over its main screen, which waits beneath them, and all close when the
// lord is out of the alliance.
#pragma once

#include "data/ids.hpp"
#include "kit/opener.hpp"

// Where a lord without an alliance begins.
enum class AllianceEntry
{
    ALLIANCECREATE = 1,
    ALLIANCELIST = 2
};
// A member gets the alliance's screen, with fresh contents. Nothing happens while one of an alliance is open.
inline constinit Opener<AllianceEntry> openAllianceView;

// The members' calls for help; a lord without an alliance gets the list of alliances.
inline constinit Opener<> openAllianceHelpView;

// The management of the alliance's members.
inline constinit Opener<> openLairdManageView;

// What anybody may know of an alliance.
inline constinit Opener<AllianceId> openAllianceInfo;

// --- Where else the main screen leads; each asks the server for what it shows ---
inline constinit Opener<> openAllianceTechView;
inline constinit Opener<> openAllianceFortView;
inline constinit Opener<> openAllianceBounsLayer;
inline constinit Opener<> openAllianceQQGroup; // offered only in the editions that sign in with QQ

// The revolt of a fallen city.
inline constinit Opener<> openCaptiveView;
