// Short messages that need no answer. They float up in the middle of the scene, one after the other, and
// fade.
#pragma once

#include <functional>
#include <memory>
#include <string_view>

class Node;

enum class Tip
{
    White,
    Red,
    Orange // a stroke of luck
};
void showTips(std::string_view text, Tip kind = Tip::White);
// A red one that stays until later tips push it off the screen.
void showErrorMsg(std::string_view text);
// One with a look of its own, which is made when its turn comes.
void queueTip(std::function<std::unique_ptr<Node>()> make);

// Nodes of a scene that tips heed: they wait until its clouds have parted, and begin beneath a banner's
// words.
inline constexpr std::string_view CLOUDS = "Panel_Cloud", BANNER_CAPTION = "bannerCaption";
