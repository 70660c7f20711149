#include "data/config/cross.hpp"
#include "data/texts.hpp"
#include "game/map_pictures.hpp"
#include "game/row_names.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "rallies/rallies.hpp"

namespace rallies {

bool isMarching(MarchStatus rally)
{
    return rally == TEAM_RUN || rally == THRONE_TEAM_RUN;
}

std::string nameOf(const RallyTarget& target)
{
    const BossRow* const legion = target.ConergeType == RallyKind::RoamingLegion
                                      ? session().config.find(BossId(target.centerId))
                                      : nullptr;
    return legion ? legion->name : getNPCNameByType(target.CaptainName);
}

const FortRow& fortOf(const RallyTarget& target)
{
    static const FortRow UNKNOWN;
    const FortRow* const fort = GFortData(session().config, target.ffrId);
    return fort ? *fort : UNKNOWN;
}

std::string pictureOf(const RallyTarget& target)
{
    const Config& config = session().config;
    switch (target.ConergeType) {
    case RallyKind::City:
        return getCityIcon(config[BuildingId(target.centerId)]);
    case RallyKind::RoamingLegion:
        return getBossIcon(config[BossId(target.centerId)]);
    case RallyKind::GodGeneral:
        return heroBgHeadIcon(int(target.centerId / 100));
    case RallyKind::Fort:
        return getFortIcon(fortOf(target));
    default:
        return "map/throne";
    }
}

std::int64_t soldiersIn(const TeamArmyData& army)
{
    std::int64_t soldiers = 0;
    for (const auto& [kind, count] : army.army)
        soldiers += count;
    return soldiers;
}

void showArrival(const Form& row, std::string_view state, std::string_view time, const TeamArmyData& army)
{
    const auto show = [&label = row.the<Text>(state), &left = row.the<Text>(time)](bool isThere) {
        setTextOf(label, tr(isThere ? "TID_ASSEMBLED"_key : "TID_ASSEMBLE"_key));
        label.setColourName(isThere ? "good" : "soft");
        left.setVisible(!isThere);
    };
    const bool waits = army.status == TEAM_ARMY_WAIT || army.status == THRONE_TEAM_WAIT ||
                       army.status == TEAM_ARMY_DEFENS_WAIT;
    const bool hasArrived = waits || army.end.over(session().device.clock);
    show(hasArrived);
    if (!hasArrived)
        row.countDown(time, army.end, [show] { show(true); });
}

} // namespace rallies
