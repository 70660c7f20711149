// Heroes in the city's scene: their statue leads to them, and the Heroes' Hall tells of a free draw.
#include "city/city_feature.hpp"
#include "city/city_map.hpp"
#include "city/city_view.hpp"
#include "city/custom_button.hpp"
#include "city/map_layer.hpp"
#include "game/open/heroes.hpp"
#include "kit/form.hpp"
#include "kit/icons.hpp"
#include "kit/motion.hpp"
#include "model/city.hpp"
#include "model/heroes.hpp"

namespace heroes {
namespace {

class HeroSigns : public CityFeature
{
public:
    using CityFeature::CityFeature;

    void build() override
    {
        Panel& statue = city().maplayer().buildLayer().add(loadLayout("heroStatue"));
        statue.setAnchor({0.5f, 0});
        statue.setPosition(cityMap().point("Button_servant") -
                           Vec2{0, CITY_FIELD.height + 1}); // just before it
        const Form form(statue);
        form.onClick("Button_servant", [] { showServantInfoView(); });
        nod(form.the<Button>("Button_servantMark"));
        keepFresh([form] {
            checkServantMark(form);
            castleAction();
        });
    }

private:
    static void checkServantMark(const Form& statue)
    {
        const HeroId toSummon = getServantWhoCanSummon();
        const HeroId hero = toSummon ? toSummon : getServantWhoCanStageUp();
        statue.setShown("Button_servantMark", bool(hero));
        if (!hero)
            return;
        statue.setPicture("Image_servantMarkIcon", getServantHeadIcon(hero));
        statue.onClick("Button_servantMark", [hero, toSummon] {
            openHero(hero, toSummon ? HeroJump::SUMMON : HeroJump::SERVANTSTAGEUP);
        });
    }

    static void castleAction()
    {
        for (const auto& [plot, building] : session().user.city.building) {
            if (session().config[building.defid].type != BUILDING_TYPE_CASTLE)
                continue;
            if (session().user.get<HeroesPart>().drawCardData.isFree)
                showCustomBtnAction(plot, "thing/summons", [] { openDrawCard(); });
            else
                hideCustomBtnAction(plot);
        }
    }
};
const InCity<HeroSigns> signs;

} // namespace
} // namespace heroes
