#include "troops/pieces.hpp"

#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/base/find.hpp"
#include "model/session.hpp"

namespace troops {

ArmyPart& army()
{
    return session().user.get<ArmyPart>();
}

std::string soldierBigType(SoldierKind kind)
{
    constexpr std::pair<SoldierKind, std::string_view> CAPTIONS[] = {
        {SoldierKind::Infantry, "USE_INFANTY"_key}, {SoldierKind::Cavalry, "USE_CAVALRY"_key},
        {SoldierKind::Archers, "USE_ARCHER"_key},   {SoldierKind::Siege, "USE_VECHICU"_key},
        {SoldierKind::Trap, "USSE_TRAP"_key},       {SoldierKind::Ship, "SHIP_TEXT_TYPE"_key}};
    for (const auto& [line, caption] : CAPTIONS)
        if (line == kind)
            return tr(caption);
    return {};
}

std::string orderText(const TrainData& order)
{
    return concat(session().config[order.sid].name, " x ", numberText(order.num));
}

int unitPercent(const TrainData& order)
{
    return int(100 * order.unitShare(session().device.clock));
}

const TrainData* orderAt(PlotId plot)
{
    return findIn(army().produceSoldierData, plot);
}

} // namespace troops
