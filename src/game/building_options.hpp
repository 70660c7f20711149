// What a player can do with a building of the city: the buttons that a tap on it shows. Each feature adds its
// own in its own file, and what nobody has added isn't offered:
//
//     const BuildingOptions research({{.id = BTN_STUDY,
//                                      .icon = "icon/option-research",
//                                      .caption = "IMG_BUILDMENU_RESEARCH"_key,
//                                      .open = [](PlotId plot) { open<TechSelectView>(plot); }}});
//
// Which building has which of them, and when, is decided in city/buildings/options.hpp by these ids.
#pragma once

#include "data/end_time.hpp"
#include "data/ids.hpp"
#include "game/option_ids.hpp"

#include <initializer_list>
#include <optional>
#include <string_view>

struct OptionCaption
{
    // Most have the usual colour: then the key alone will do.
    constexpr OptionCaption(std::string_view aKey, std::string_view aColour = "cream")
        : key(aKey), colour(aColour)
    {}

    std::string_view key; // of a text
    std::string_view colour;
};

struct BuildingOption
{
    OptionId id;
    std::string_view icon;
    OptionCaption caption;
    void (*open)(PlotId) = nullptr;
    // All these are asked again whenever data has changed.
    bool (*shows)(PlotId) = nullptr;                        // always, if there is none
    std::optional<std::int64_t> (*price)(PlotId) = nullptr; // in diamonds, to be seen on the button
    std::optional<EndTime> (*end)(PlotId) = nullptr;        // counted down in place of the caption
    OptionCaption (*captionNow)(PlotId) = nullptr;          // where the caption tells a state
};

class BuildingOptions
{
public:
    BuildingOptions(std::initializer_list<BuildingOption> options);
};

// nullptr while no feature has added it.
[[nodiscard]] const BuildingOption* buildingOption(std::string_view id);
