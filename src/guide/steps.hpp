// What the chains are put together from: conditions, targets, and the steps that several of them have.
#pragma once

#include "data/config/buildings.hpp"
#include "game/option_ids.hpp"
#include "guide/chain.hpp"

namespace guide {

// Its reward has been taken, and the main line has gone on.
[[nodiscard]] Condition isPast(TaskId task);
// That, or its reward waits.
[[nodiscard]] Condition isDone(TaskId task);
[[nodiscard]] Condition either(Condition one, Condition other);
// On the scene, by a name or a path.
[[nodiscard]] Node* onScene(std::string_view path);
[[nodiscard]] Condition isGone(std::string_view screen);

// The first of a kind, also one under construction; none if the city has none.
[[nodiscard]] PlotId siteOf(std::string_view type);
[[nodiscard]] std::function<void()> cameraTo(std::string_view type);
void closeOptions(); // of whatever building shows its own
void clearScene();   // of those and of all windows; questions stay

[[nodiscard]] Target named(std::string path);
[[nodiscard]] Node* handed(Node* widget);
[[nodiscard]] Target inHanded(std::string_view name);
// The widget that was handed, and then the "Yes" of the question that it may lead to.
[[nodiscard]] Node* handedAndConfirmed(Node* widget);
[[nodiscard]] Target signOf(std::string_view type, std::string_view sign);

// A dialog that begins a lesson.
[[nodiscard]] Step talk(std::string name, int dialog, Condition passed = {}, Where where = Where::City);
[[nodiscard]] Step saved(Step step);
[[nodiscard]] Step clickBuilding(std::string name, std::string_view type, Condition passed = {});
[[nodiscard]] Step clickOption(std::string name, OptionId option, GuideEvent opens, Condition passed = {});
// From the task on the display, through the shop, to the free finish. `name` ends the names of three of them.
[[nodiscard]] std::vector<Step> construction(std::string shopStep, std::string_view name,
                                             std::string_view type, TaskId task);
// From the town centre to the beginning of its upgrade.
[[nodiscard]] std::vector<Step> centreUpgrade(TaskId task);
[[nodiscard]] Step freeFinish(std::string name, std::string_view type, TaskId task);
[[nodiscard]] Step chooseLand(std::string name, Where where, std::optional<Tile> (*tile)());
[[nodiscard]] Step clickBattle(std::string name, Where where);
[[nodiscard]] Node* firstReport(Node* handed);

[[nodiscard]] std::vector<Step> joined(std::initializer_list<std::vector<Step>> runs);

} // namespace guide
