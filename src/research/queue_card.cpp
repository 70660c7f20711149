// The scholars' card on the display: their research, or that they have none. A tap leads to their college.
#include "data/texts.hpp"
#include "display/display.hpp"
#include "game/open/buildings.hpp"
#include "game/sound.hpp"
#include "kit/icons.hpp"
#include "kit/tips.hpp"
#include "model/city.hpp"
#include "model/plots.hpp"
#include "model/research.hpp"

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

class ResearchCard : public DisplayPart
{
public:
    explicit ResearchCard(Display& display)
        : DisplayPart(display), card_(addTo(Holder::Queues, "researchQueue"))
    {
        Display::onTap(card_, [] { goToBuilding(college()); });
        on(MsgCode::CITY_TECH_FINISH, celebrate);
        keepFresh([this] { refresh(); });
    }

private:
    void refresh()
    {
        const Teching* const running = techingIn(BUILDING_TYPE_COLLEGE);
        const Form card(card_);
        card_.setVisible(bool(college()));
        card.setShown("Image_TimeBoard", running);
        card.setShown("Text_free", !running);
        card.setPicture("Image_kind",
                        running ? techIcon(session().config[running->defid]) : "icon/option-research");
        if (!running)
            return;
        card.countDown("Text_Time", running->end);
        card.countDown("Node_Progress", running->end);
    }

    Panel& card_;
};
const OnDisplay<ResearchCard> researchCard(IN_CITY);

} // namespace
} // namespace research
