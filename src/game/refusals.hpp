// What the player reads when the server refuses something. It is a dialog or a tip, as the server wishes. For
// some there is more to say or to do when they come in one of these ways: whoever knows it registers it, and
// no list names it.
//
//     const OnRefusal noTime(Alert::RedTip, {"NOT_ENOUGH_TIME"}, [](const Refusal& refusal) {
//         …
//         return true; // false: show it in the usual way after all
//     });
#pragma once

#include "net/alert.hpp"

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

struct Refusal
{
    std::string name;                   // as the server calls it
    std::string text;                   // for the player; the name where there are no words for it
    std::vector<std::string> arguments; // which the text holds already
};

class OnRefusal
{
public:
    OnRefusal(Alert way, std::initializer_list<std::string_view> names, bool (*handle)(const Refusal&));
};
