#include "land/help.hpp"

#include "data/texts.hpp"
#include "game/open/backpack.hpp"
#include "game/open/land.hpp"
#include "kit/screen.hpp"

namespace land {
namespace {

class LandInfoabout : public Screen
{
public:
    LandInfoabout(std::string_view words, std::string_view picture)
        : Screen("LandInfo_about", {.popIn = "msgBox"})
    {
        setText("msg", words);
        setPicture("Image_subject", picture);
        onClick("btn_ok", [this] { close(); });
    }
};

class FortInfoLayer : public Screen
{
public:
    FortInfoLayer() : Screen("moveCityInfoLayer", {.popIn = "bg"}) {}
};

const Provides forts(openFortListHelp,
                     [] { open<LandInfoabout>(tr("ALLIANCEFORTVIEW_ABOUT"), "map/fort-1"); });
const Provides moving(openMoveCityInfo, [] { open<FortInfoLayer>(); });

} // namespace

void openLandListHelp()
{
    open<LandInfoabout>(concat(tr("LANDINFO_ABOUT1"), '\n', tr("LANDINFO_ABOUT2"), '\n',
                               tr("LANDINFO_ABOUT3"), '\n', tr("LANDINFO_ABOUT4"), '\n',
                               tr("LANDINFO_ABOUT5")),
                        "map/stronghold");
}

} // namespace land
