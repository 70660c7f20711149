// Plays the game from a shell: reads commands from standard input and answers each with one line, `ok …` or
// `error …`. The game goes on while it waits for the next one.
#pragma once

#include "engine/draw/window.hpp"
#include "start/client.hpp"

// Ends with `quit`, with the end of the input, or with the game. `pass` moves all clocks forward.
void drive(Client& client, Window& window, std::function<void(Millis)> pass);
