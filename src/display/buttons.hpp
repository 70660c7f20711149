// The buttons of the head-up display and their dots. A feature adds its own in its own file, with what
// they show and when; the display names none of them, so only those stand there that lead somewhere.
//
//     const DisplayButtons button({{.name = "mailBtn",
//                                   .place = DisplayPlace::Menu,
//                                   .order = 40,
//                                   .icon = "mail",
//                                   .caption = "IMG_CITY_MAIL"_key,
//                                   .open = [] { openMailView(); }}});
//     const DisplayHints dot({{"mailBtn", [] { return Hint::dot(hasNewMail()); }}});
//
// All functions but `open` and `made` are asked again whenever data has changed or a button's time is over.
// src/gallery/full_display.cpp has a row for every button that the display has room for.
#pragma once

#include "data/end_time.hpp"
#include "data/feature_buttons.hpp"
#include "model/tip_states.hpp"

#include <initializer_list>
#include <string>
#include <vector>

class Node;

// Several are joined by |.
enum DisplayScenes : unsigned
{
    IN_CITY = 1,
    ON_WORLD_MAP = 2,
    ON_CROSS_MAP = 4, // of the cross-server war
    ON_STORY_MAP = 8, // of the tutorial
    ON_OCEAN = 16,
    ON_MAPS = ON_WORLD_MAP | ON_CROSS_MAP | ON_STORY_MAP | ON_OCEAN,
    EVERYWHERE = IN_CITY | ON_MAPS
};

enum class DisplayPlace
{
    Menu,       // gold rings at the lower right, from the left: six at most
    Way,        // the large one at the lower left, which leads to another scene
    Alarm,      // red, above that
    Activities, // the tray below the resources, from the right: nine at most
    Offers,     // purple discs with their time at the right edge, from the top: four at most
    Tools,      // the tray above the menu, from the top
    Buffs,      // the tray below the lord, from the left: small icons, with a time if they have one
    Frame       // stands in cityScene.layout already, such as a resource: only the tap is new
};

// What changes of a button's look.
struct ButtonFace
{
    std::string picture{};        // in place of its icon
    std::optional<EndTime> end{}; // counted down on offers and buffs
    bool endless = false;         // dashes stand in place of a time
    int quality = 0;              // a buff gets the frame of an item of that quality
};

struct DisplayButton
{
    std::string_view name;
    DisplayPlace place = DisplayPlace::Frame;
    int order = 0; // within its place
    unsigned scenes = EVERYWHERE;
    std::string_view icon{};    // "mail" is the picture icon/mail
    std::string_view caption{}; // a text's key
    // Hidden until the server has opened that feature. When a task does so, its icon comes flying.
    OpenButtonID feature = OpenButtonID_None;
    void (*open)() = nullptr;
    bool (*shows)() = nullptr; // always, if there is none
    ButtonFace (*face)() = nullptr;
    void (*made)(Node& button) = nullptr; // once, for a glow or a movement of its own
};

class DisplayButtons
{
public:
    DisplayButtons(std::initializer_list<DisplayButton> buttons);
};

// --- Dots ---

struct Hint
{
    enum Kind : int // the later one wins where a button has several; numbers of one kind add up
    {
        None,
        Quiet, // a number that asks for nothing, such as of the running tasks
        New,   // a quieter dot: nothing waits there, but the player hasn't seen it
        Dot,
        Number
    };
    [[nodiscard]] static Hint dot(bool lit) { return {lit ? Dot : None}; }
    [[nodiscard]] static Hint of(PageMark mark)
    {
        return {mark == MARK_WAITS ? Dot : mark == MARK_UNSEEN ? New : None};
    }
    [[nodiscard]] static Hint number(int count) { return {count > 0 ? Number : None, count}; }
    [[nodiscard]] static Hint quiet(int count) { return {count > 0 ? Quiet : None, count}; }

    Kind kind = None;
    int count = 0;
};

struct DisplayHint
{
    std::string_view button; // of any feature, or "Panel_chatBoard"
    Hint (*ask)();
};

class DisplayHints
{
public:
    DisplayHints(std::initializer_list<DisplayHint> hints);
};

// --- For the display ---

struct DisplayContents
{
    std::vector<DisplayButton> buttons;
    std::vector<DisplayHint> hints;
};
// All that the features have added.
[[nodiscard]] const DisplayContents& displayContents();
