// Small corrections that reach players without a new build. The login server hands out one text with up to
// six sections; each runs once, when what it corrects has just been loaded.
//
// The first line is "-- signature" and the mark of whoever holds the build's key, in hexadecimal:
// tools/signhotfix writes it. The second says for which edition and version the text is, and its number:
// "-- zoxComQkDezeroZiveveVizuz 2.9 17". A text for others, one with a lower number than the device has had,
// and one without a right signature change nothing. What follows are Lua scripts, which can only
//
//     set("item", 9101, "price", 50)        -- a column of a row in res/config
//     set("const", 1, "data", "60:1,120:2") -- texts as in the file
//     get("item", 9101, "price")
//     text("USE_LEVEL", "Level %d")
//     print("…")                            -- into the log
//
// A section with nothing to do is a line break; where there isn't even that, the text ends. What a section
// does holds as a whole or, where it fails, not at all. A new session begins without any.
#pragma once

#include <string_view>

enum class HotFixSection
{
    MAIN,  // the tables are loaded
    CITY,  // before the city is made
    OCEAN, // and before each of the other scenes is made for the first time
    WORLD, // before the first of all maps, the ocean among them
    CROSS,
    DUMMY
};

void setHotFixes(std::string_view downloaded);
void excuteHotFix(HotFixSection section);
