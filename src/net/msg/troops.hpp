// Training, healing and research.
#pragma once

#include "net/codes.hpp"
#include "net/process.hpp"
#include "net/request.hpp"

namespace thing {
struct Technology;
} // namespace thing
using TechnologyId = Id<thing::Technology>; // whatever its level: a row's `techid`

enum class Dismissal
{
    Healthy = 1,
    Wounded = 2
};

namespace msg {

inline Request techUpLevel(TechnologyId techId, int level, PlotId bid, bool quick = false)
{
    return Request(CITY_TECH_UPLEVEL)
        .with("tid", techId)
        .with("lv", level)
        .with("bid", bid)
        .with("quick", int(quick));
}
// CITY_SOLDIER_UPDATE answers what is done at once, and is news of every recruit. It names its cause.
inline bool isAnswerOrCausedBy(Process cause, const Json& content)
{
    return !content.has("process") || causeOf(content) == cause;
}
inline Request prodSoldier(SoldierId soldierId, int count, PlotId bid, bool quick = false)
{
    return Request(CITY_P_SOLDIER)
        .with("bid", bid)
        .with("num", count)
        .with("sid", soldierId)
        .with("quick", int(quick))
        .answeredIf([soldierId, quick](const Json& content) {
            if (!quick)
                return content.has("buildIndex");
            for (const Json kind : content["list"])
                if (SoldierId(kind["defId"].toInt()) == soldierId)
                    return true;
            return false;
        });
}
inline Request prodSoldierView(PlotId bid) { return Request(CITY_P_SOLDIER_VIEW).with("bid", bid); }
inline Request revertSoldierInit() { return Request(CITY_P_REVERT_SOLDIER_VIEW); }
inline Request armyinfo() { return Request(CITY_ARMY_INFO); }
inline Request Dismiss_wounded(int count, Dismissal kind, SoldierId defId)
{
    return Request(WOUNDED_SOLDIERS_DISBANDED)
        .with("num", count)
        .with("type", int(kind))
        .with("defId", defId)
        .answeredIf([](const Json& content) { return isAnswerOrCausedBy(Process::Dismissed, content); });
}

inline Request revertSoldier(const std::vector<Soldiers>& army, bool quick = false)
{
    return Request(CITY_P_REVERT_SOLDIER)
        .with("army", listOf(army))
        .with("quick", int(quick))
        .answeredIf([](const Json& content) { return isAnswerOrCausedBy(Process::HealedAtOnce, content); });
}

} // namespace msg
