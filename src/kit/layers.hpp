// Who lies above whom on a scene: the z-orders of what is added to it. The scene's own content stays below
// these.
#pragma once

inline constexpr int MAXZORDER = 9999;             // screens
inline constexpr int GUIDEZODER = MAXZORDER + 1;   // the tutorial, broadcasts, tips
inline constexpr int POPUPZODER = MAXZORDER + 100; // rewards, tooltips
inline constexpr int ANIMATION = MAXZORDER + 200;  // effects above everything that can be used
inline constexpr int WAIT_ORDER = 2 * MAXZORDER;   // the wait layer
inline constexpr int MESSAGE_ORDER = 999999;       // dialogs
