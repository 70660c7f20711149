// The way into the game and back.
#pragma once

#include "kit/opener.hpp"

// The first screen of a session.
inline constinit Opener<> openLogin;

// Ends the session and begins a new one: after logging out, with another account or language, or when the
// server no longer knows us.
inline constinit Opener<> backToLogin;

// Quits, where the platform lets a game do so.
inline constinit Opener<> endGame;
