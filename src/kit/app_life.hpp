// What the game does when its window leaves the screen and comes back.
#pragma once

void onApplicationDidEnterBackground();
// `playing`: a scene of the game is shown, not the sign-in or a loading screen.
void applicationWillEnterForeground(bool playing);
