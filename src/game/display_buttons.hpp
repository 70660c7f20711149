// The buttons of the head-up display that every scene of the game has. A feature adds its own in its own
// file, with what it shows and when, and no scene names them:
//
//     const DisplayButtons mail({{.name = "mailBtn",
//                                 .place = DisplayPlace::Menu,
//                                 .order = 40,
//                                 .icon = "mail",
//                                 .caption = "IMG_CITY_MAIL"_key,
//                                 .open = [] { open<MailView>(); },
//                                 .news = unreadMails}});
#pragma once

#include <initializer_list>
#include <string_view>
#include <vector>

enum class DisplayPlace
{
    Menu,   // the row at the lower right: 10 quests, 20 backpack, 30 heroes, 40 mail, 50 alliance
    World,  // the large one at the lower left, which leads to another scene
    Events, // the column below the resources, for what comes and goes
    Layout  // stands in the layout file already, such as a resource: only the tap is new
};

struct DisplayButton
{
    std::string_view name;
    DisplayPlace place = DisplayPlace::Layout;
    int order = 0; // within its place
    std::string_view icon{};
    std::string_view caption{}; // a text's key
    void (*open)() = nullptr;
    // Both are asked again whenever data has changed.
    bool (*shows)() = nullptr; // always, if there is none
    int (*news)() = nullptr;   // the number on its red dot; none for 0, a dot alone for less
};

class DisplayButtons
{
public:
    DisplayButtons(std::initializer_list<DisplayButton> buttons);
};

// All of a place, in their order.
[[nodiscard]] std::vector<DisplayButton> displayButtons(DisplayPlace place);
