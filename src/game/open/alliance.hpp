// The screens of an alliance. They share one place: while one is open, these open no other.
#pragma once

#include "kit/opener.hpp"

// Where a lord without an alliance begins.
enum class AllianceEntry
{
    None = 0, // the alliance's own screen in any case, as it was left
    ALLIANCECREATE = 1,
    ALLIANCELIST = 2
};
// A member gets the alliance's screen, with fresh contents.
inline constinit Opener<AllianceEntry> openAllianceView;

enum class AfterHelp
{
    BackToAlliance,
    BackToScene
};
// The members' calls for help; a lord without an alliance gets the list of alliances.
inline constinit Opener<AfterHelp> openAllianceHelpView;

// The management of the alliance's members.
inline constinit Opener<> openLairdManageView;
