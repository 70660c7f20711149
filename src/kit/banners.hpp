// Announcements to everybody run across a strip in the upper half: what the server tells, the highest
// priority first, and below it the trumpets of players, in their order. Those that wait are kept when the
// scene changes.
#pragma once

#include "kit/rich_markup.hpp"

struct Banner
{
    std::vector<MarkupRun> text;
    int priority = 1;
    int times = 1;         // in a row
    std::string picture{}; // of a trumpet
};
void showBanner(Banner banner);
void showTrumpet(Banner banner);
// The strip on which the server's announcement runs now, or nullptr.
[[nodiscard]] const Node* runningAnnouncement();

// A text in a panel that clips. If it is too wide, it runs through the panel for ever; one panel's width
// takes `speed`.
void createMarquee(Panel& panel, std::string_view text, const TextStyle& style, Seconds speed = 2s);
