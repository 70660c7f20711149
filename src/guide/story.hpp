// The battle story's map, on which a baron attacks the city and loses his own. It is the world map's scene
// with a state of its own: nothing of it is sent, and nothing is written into the lord's record but the
// warning, for as long as it stands.
#pragma once

#include "kit/map_geometry.hpp"

namespace guide {

// What the story can be told to play. Each ends by itself.
enum class StoryScene
{
    LookAtEnemy,
    EnemySetsOut, // and halts before the gate
    Defence,
    Scouting,
    Conquest
};
void runStory(StoryScene scene);
[[nodiscard]] bool hasBegun(StoryScene scene);
[[nodiscard]] bool isOver(StoryScene scene);

// The baron's town.
[[nodiscard]] Tile ucCrood();
void showAttackAlert(bool shown);
void goStoryWorld();

// story_reports.cpp
enum class StoryMail
{
    Defence = 100,
    Scouting = 200,
    Conquest = 300
};
void addStoryMail(StoryMail mail);
void showDefenceReport();
void showScoutReport();

} // namespace guide
