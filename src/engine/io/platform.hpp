// What kind of device the game is built for.
#pragma once

enum class Platform
{
    Desktop,
    Android,
    Ios
};
