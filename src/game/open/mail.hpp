// The lord's mail, reports and event notices, and sharing.
#pragma once

#include "data/share.hpp"
#include "kit/opener.hpp"

inline constinit Opener<> openMailView;
// The same on its tab of reports.
inline constinit Opener<> openMailReports;
inline constinit Opener<> openEventNotices;
// A letter to that lord, by his name; with an empty one the player says to whom.
inline constinit Opener<std::string> popupMailView;
// The same for who may have changed his name since it was told: the letter takes the one that he has now.
inline constinit Opener<PlayerId, std::string> openLetterTo;

// Asks where it shall go: into a mail or a chat.
inline constinit Opener<Share> openShareSelect;
// Follows what was shared. The caller has asked first (LAYER_SHARESELECT_TIPS_P6), and then closes its own
// window unless it is a report.
inline constinit Opener<Share> shareJump;
// Hands a text to the phone's own share sheet.
inline constinit Opener<std::string> requestShareAction;

// A whole record, with `share`, `index1` and `index2`.
inline constinit Opener<Json> openBattleReport;
// What scouts have found, as the server tells it, and the `content` of its mail in one object.
inline constinit Opener<Json> openSpyReport;
