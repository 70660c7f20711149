// What the screens about soldiers share.
#pragma once

#include "data/player/army.hpp"
#include "net/msg/troops.hpp"

namespace troops {

[[nodiscard]] ArmyPart& army();
// "Infantry", "Traps"; empty for what is no line of soldiers.
[[nodiscard]] std::string soldierBigType(SoldierKind kind);
// "Militia x 50"
[[nodiscard]] std::string orderText(const TrainData& order);
// In whole per cent, of the unit that is being trained.
[[nodiscard]] int unitPercent(const TrainData& order);
// nullptr while that building trains nobody.
[[nodiscard]] const TrainData* orderAt(PlotId plot);
// The dialog that gives up some of so many soldiers.
void offerDismissal(SoldierId soldier, std::int64_t count, Dismissal kind);

} // namespace troops
