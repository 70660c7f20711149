// The pictures of what the tables hold, and the frames around them. Servers may name items and heroes that
// this client has no row or no picture of: those get `UNKNOWN_ICON`.
#pragma once

#include "data/ids.hpp"

#include <string>
#include <string_view>

struct BuildingRow;
struct CityResourceRow;
struct HeroSkillRow;
struct SoldierRow;
struct TechRow;

inline constexpr std::string_view UNKNOWN_ICON = "icon/unknown";

// The large drawing of that name where there is one, else the icon.
[[nodiscard]] std::string getItemIcon(ItemId item);
// As it lies in a cell or on a card: resources come in sacks.
[[nodiscard]] std::string getGoodsPicture(ItemId item);
[[nodiscard]] std::string getServantHeadIcon(HeroId hero);
[[nodiscard]] std::string getServantImage(HeroId hero); // as on a card
[[nodiscard]] std::string getHeroSkillIcon(const HeroSkillRow& skill);
[[nodiscard]] std::string buildIcon(const BuildingRow& building);
// What a card shows behind it.
[[nodiscard]] std::string_view buildingGround(const BuildingRow& building);
[[nodiscard]] std::string buildSmallIcon(const BuildingRow& building);
[[nodiscard]] std::string resSmallIcon(const CityResourceRow& resource);
[[nodiscard]] std::string techIcon(const TechRow& tech);
[[nodiscard]] std::string soldierIcon(const SoldierRow& soldier);
// A god-general by its number: whole, and the head.
[[nodiscard]] std::string heroBgHeadIcon(int icon);
[[nodiscard]] std::string heroSmallHeadIcon(int icon);

// --- Frames, as styles for `setLook` ---
// By an item's quality, 1 to 7: "cell-grey" to "cell-red".
[[nodiscard]] std::string_view getQuality(int quality);
// By a hero's quality, 1 to 4: "cell-green" to "cell-orange".
[[nodiscard]] std::string_view getHeroQuality(int quality);
