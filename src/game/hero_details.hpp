// What a skill or a material is, for heroes and god-generals. The panel is the layout Layer_HeroSkillDetail:
//
//     showWhileHeld(icon, "Layer_HeroSkillDetail", [skill](Node& panel) { showHeroSkillDetail(panel, skill);
//     });
#pragma once

#include "data/config/heroes.hpp"

class Node;
class Panel;
struct GodSkillRow;

// `isArchived`: the skill is at work. `desc` is one more line. Without a skill it tells how skills are
// unlocked.
void showHeroSkillDetail(Node& panel, HeroSkillId skill, bool isArchived = true, std::string_view desc = {});
void showSkillDetail(Node& panel, std::string_view picture, std::string_view title, std::string_view text);
[[nodiscard]] std::string godSkillIcon(const GodSkillRow& skill);
void showHeroMaterialDetail(Node& panel, ItemId item);
// An item's cell that tells this while it is held. A tap on it is still for what it lies in.
void showHeldMaterial(Panel& cell, ItemId item, std::optional<std::int64_t> count);

// Fills a row with that many stars, four at most.
void setHeroSkillStars(Node& row, int count);
