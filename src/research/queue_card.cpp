// The scholars' card on the display: their research, or that they have none. A tap leads to their college.
#include "data/texts.hpp"
#include "display/work_card.hpp"
#include "game/open/buildings.hpp"
#include "game/sound.hpp"
#include "kit/icons.hpp"
#include "kit/tips.hpp"
#include "model/city.hpp"
#include "model/plots.hpp"
#include "model/research.hpp"
#include "net/codes.hpp"

namespace research {
namespace {

// The building that researches, or else the college; none where none stands.
PlotId college()
{
    if (const Teching* const running = techingIn(BUILDING_TYPE_COLLEGE))
        return running->index;
    return plotOf(BUILDING_TYPE_COLLEGE);
}

void celebrate(const Content& c)
{
    const TechRow& tech = session().config[TechId(c["defId"].toInt())];
    playEffect(MUSIC_EFFECT_CITY_END_STUDY);
    showTips(tr("TID_BUILDINGOBJ_BUILD_LEVEL_UP", tech.name, tech.level));
}

class ResearchCard : public WorkCard
{
public:
    explicit ResearchCard(Display& display)
        : WorkCard(display, "researchQueue", [] { goToBuilding(college()); })
    {
        on(MsgCode::CITY_TECH_FINISH, celebrate);
        keepFresh([this] { refresh(); });
    }

private:
    void refresh()
    {
        if (!college())
            return hide();
        if (const Teching* const running = techingIn(BUILDING_TYPE_COLLEGE))
            show(techIcon(session().config[running->defid]), running->end);
        else
            show("icon/option-research", std::nullopt);
    }
};
const OnDisplay<ResearchCard> researchCard(IN_CITY);

} // namespace
} // namespace research
