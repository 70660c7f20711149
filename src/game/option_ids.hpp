// The options that a building or a grove of the city can have. Their texts are those of the table of
// buildings, and the names of their buttons.
#pragma once

#include <string_view>

// A bare text is none, so that a misspelt one doesn't compile.
class OptionId
{
public:
    constexpr explicit OptionId(std::string_view text) : text_(text) {}
    constexpr operator std::string_view() const { return text_; }

private:
    std::string_view text_;
};

inline constexpr OptionId BTN_INFO("info");
inline constexpr OptionId BTN_UPGRADE("upgrade");
inline constexpr OptionId BTN_DEFENSE("defense");
inline constexpr OptionId BTN_BUILD("build"); // traps
inline constexpr OptionId BTN_SPY("spy");
inline constexpr OptionId BTN_TRAIN("train");
inline constexpr OptionId BTN_STUDY("study");
inline constexpr OptionId BTN_TREAT("treat");
inline constexpr OptionId BTN_COLLECT("collect");
inline constexpr OptionId BTN_LOG("log");
inline constexpr OptionId BTN_CHANGE("change"); // of a wonder
inline constexpr OptionId BTN_GAHTER("gather");
inline constexpr OptionId BTN_MINING("mining");
inline constexpr OptionId BTN_STOP("stop");
inline constexpr OptionId BTN_FASTER("faster"); // for diamonds
inline constexpr OptionId BTN_FASTER_ITEM("faster_item");
inline constexpr OptionId BTN_FARMER("farmer");
inline constexpr OptionId BTN_INBUILDING("inbuilding"); // workers
inline constexpr OptionId BTN_HORSE("horse");           // the market's gift
inline constexpr OptionId BTN_TAX("tax");
inline constexpr OptionId BTN_ALLIANCESHOP("shop");
inline constexpr OptionId BTN_GUARD("guard");
inline constexpr OptionId BTN_WAR("war");
inline constexpr OptionId BTN_FOODSPEED("foodspeed");
inline constexpr OptionId BTN_WOODSPEED("woodspeed");
inline constexpr OptionId BTN_STONESPEED("stonespeed");
inline constexpr OptionId BTN_BUFFFARMER("bufffarmer");
inline constexpr OptionId BTN_BUFFCOACH("buffCoach");
inline constexpr OptionId BTN_DETAILS("details");
inline constexpr OptionId BTN_FORGE("forge");
inline constexpr OptionId BTN_GOLDTRADE("goldTrade");
inline constexpr OptionId BTN_HEROENTER("HeroEnter");
inline constexpr OptionId BTN_DRAWCARD("DrawCard");
inline constexpr OptionId BTN_ADDITION("addition"); // enchanting
inline constexpr OptionId BTN_BUILDINGSHIP("buildingship");
inline constexpr OptionId BTN_REFORM("reform");
inline constexpr OptionId BTN_REPAIR("repair");
