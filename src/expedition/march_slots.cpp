// All march slots are busy: the dialog that leads to another one.
#include "data/config/vip.hpp"
#include "data/texts.hpp"
#include "expedition/starts.hpp"
#include "game/open/research.hpp"
#include "game/open/vip.hpp"
#include "game/refusals.hpp"
#include "game/tech_needs.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "model/city.hpp"
#include "model/research.hpp"

namespace expedition {
namespace {

// The technology that would add a slot; 0 for none.
int researchForSlot()
{
    const Config& config = session().config;
    for (const TechTypeRow& field : config.all<TechTypeRow>())
        for (const TechData& tech : getTechTypeDatas(field.id))
            if (tech.first->exttype == PROPERTYVALUE_TROOPSADD && tech.next)
                return tech.first->techid;
    return 0;
}

void goToResearch(int techid)
{
    for (const auto& [plot, building] : session().user.city.building)
        if (const BuildingRow* const row = buildingAt(plot); row && row->type == BUILDING_TYPE_COLLEGE)
            return openTechnology(plot, techid);
    if (const TechRow* const tech = findTech(session().config, techid, 1, session().user.lord.countryId))
        goToScholars(*tech, BUILDING_TYPE_COLLEGE);
}

class MarchSlots : public Screen
{
public:
    MarchSlots(int vip, int techid) : Screen("MessageBox_MarchSlots", {.popIn = "msgBox"})
    {
        const std::string byVip = vip != 0 ? tr("MESSAGEBOX_MARCHSLOTS_TEXT_CONTENT_P1", vip) : "";
        const std::string lead = vip != 0 ? byVip : std::string(errorText("TROOP_FULL").value_or(""));
        setText("Text_content",
                techid != 0 ? concat(lead, "\n\n", tr("MESSAGEBOX_MARCHSLOTS_TEXT_CONTENT_P2")) : lead);
        setShown("Button_activateVip", vip != 0);
        setShown("Button_goToUniversity", techid != 0);
        onClick("Button_activateVip", [this] {
            close();
            showVipView();
        });
        onClick("Button_goToUniversity", [this, techid] {
            close();
            goToResearch(techid);
        });
    }
};

const OnRefusal full(Alert::Dialog, {"TROOP_FULL"}, [](const Refusal&) {
    showSlotsAreFull();
    return true;
});

} // namespace

void showSlotsAreFull()
{
    const int vip = nextVipWithMarchSlot(session().config, session().user.vip.vip);
    const int techid = researchForSlot();
    if (vip == 0 && techid == 0)
        showTips(errorText("TROOP_FULL").value_or(""), Tip::Red);
    else
        open<MarchSlots>(vip, techid);
}

} // namespace expedition
