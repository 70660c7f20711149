// What features tell everybody, or a whole alliance. The words are rows of res/config/sysNotice/FEATURE.json;
// game/notice_text.cpp says which values each id takes, and which of them name rows by their ids.
//
//     chat::broadcast(world, NoticeId(501), {nameOf(lord), alliance.name, concat(fort.id.number())});
#pragma once

#include "data/config/notices.hpp"
#include "realm/language.hpp"

namespace realm::chat {

// A banner for all who are signed in, or for those of them whom it `concerns`, and a line in the system's
// channel.
void broadcast(World& world, NoticeId notice, const std::vector<Wording>& values = {},
               bool (*concerns)(const Player&) = nullptr);
// A line in the channel of that lord's alliance, under his name; nothing if he has none. The calls to a
// rally, 1002 and 1003, take the enemy's alliance, its lord and "x,y".
void tellAlliance(const Player& lord, NoticeId notice, const std::vector<std::string>& values = {});

// On one of the four channels for typed lines, by the code of its messages. It refuses as it refuses a
// client.
void say(const Player& speaker, MsgCode channel, const Wording& words);

// A hook: a feature's members of every line that a lord says and of his card, such as faceIcon, fall, or
// titleName with titleColor and contentColor.
struct InLine
{
    void (*write)(const Player& speaker, JsonWriter& line);
};

} // namespace realm::chat
