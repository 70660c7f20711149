#include "city/buildings/buildings.hpp"

#include "city/buildings/decorations.hpp"
#include "city/buildings/harvest.hpp"
#include "city/buildings/kinds.hpp"
#include "city/buildings/option_bar.hpp"
#include "city/buildings/options.hpp"
#include "city/buildings/staff_signs.hpp"
#include "city/buildings/top_badge.hpp"
#include "city/city_view.hpp"
#include "data/player/guide.hpp"
#include "data/texts.hpp"
#include "engine/base/find.hpp"
#include "game/actors/effects.hpp"
#include "game/building_options.hpp"
#include "game/open/alliance.hpp"
#include "game/open/buildings.hpp"
#include "game/sound.hpp"
#include "kit/countdown.hpp"
#include "kit/dialogs.hpp"
#include "kit/form.hpp"
#include "kit/icons.hpp"
#include "kit/motion.hpp"
#include "kit/tips.hpp"
#include "model/alliance_help.hpp"
#include "model/city.hpp"
#include "model/cross_status.hpp"
#include "model/ships.hpp"
#include "net/msg/alliance.hpp"
#include "net/msg/city.hpp"

#include <algorithm>

namespace {

using enum BuildingState;

const InCity<Buildings> buildings;

constexpr float FIRST_STAGE = 0.3f; // of a construction, and how far the second one reaches
constexpr float SECOND_STAGE = 0.7f;
constexpr Size EFFECT_SIZE{281, 263}; // what the effect of a new level is drawn for

const CityPart& lordsCity()
{
    return session().user.city;
}

std::string pictureOf(const BuildingRow& building, const BuildingWork& work, int fields)
{
    if (work.state != BUILDINGSTATE_BUILD)
        return buildIcon(building);
    const float done = work.end.share(session().device.clock);
    return concat("building/site-", fields, '-', done < FIRST_STAGE ? 1 : done < SECOND_STAGE ? 2 : 3);
}

// It is drawn as wide as the buildings of its plot, and stands on the same ground.
void showScaffold(Node& picture, int fields, bool wanted)
{
    Node* const standing = picture.find("scaffold");
    if (standing && !wanted)
        standing->remove();
    if (standing || !wanted)
        return;
    Sprite& scaffold = picture.make<Sprite>(numbered("building/scaffold-", fields));
    scaffold.setName("scaffold");
    scaffold.setOpacity(0);
    scaffold.run(act::fadeIn(0.4s));
}

void showWork(const Form& signs, const BuildingRow& building, const BuildingWork& work)
{
    const bool busy = work.state != BUILDINGSTATE_NORMAL;
    signs.setShown("levelupLayer", busy);
    if (!busy)
        return;
    signs.setPicture("timeicon", iconOf(work.state, building.type));
    signs.countDown("time", work.end);
    signs.countDown("timebar", work.end);
}

// What is being built for the first time has no level yet.
std::string titleAt(PlotId plot)
{
    const BuildingRow* const standing = buildingAt(plot);
    return standing ? concat(standing->name, ' ', tr("USE_LEVEL", standing->level))
                    : buildingOrSiteAt(plot)->name;
}

void doOptcallback(const BuildingOption& option, PlotId plot)
{
    if (needsWorkers(option.id) && isInStopState(plot))
        showMessageDialog(tr("BUILDINGOBJ_TIPS_P1"), [](Choice) {}, {.oneButton = true});
    else
        option.open(plot);
}

BarContents optionsAt(PlotId plot, std::string_view highlighted)
{
    const BuildingRow* const building = buildingOrSiteAt(plot);
    if (!building)
        return {};
    BarContents contents{.title = titleAt(plot)};
    const BuildingWork work = workAt(plot);
    std::vector<std::string_view> ids = optionsOf(*building, work.state, canFree(work));
    if (ownShip()) // he has only one, and makes it better
        std::ranges::replace(ids, std::string_view(BTN_BUILDINGSHIP), std::string_view(BTN_REFORM));
    for (const std::string_view id : ids) {
        const BuildingOption* const option = buildingOption(id);
        if (option && (!option->shows || option->shows(plot)))
            contents.buttons.push_back(
                {.id = id,
                 .icon = option->icon,
                 .caption = option->captionNow ? option->captionNow(plot) : option->caption,
                 .price = option->price ? option->price(plot) : std::nullopt,
                 .end = option->end ? option->end(plot) : std::nullopt,
                 .highlighted = id == highlighted,
                 .then = [option, plot] { doOptcallback(*option, plot); }});
    }
    return contents;
}

const Provides visitor(goToBuilding, [](PlotId plot) {
    if (CityView* const city = mainCity())
        city->feature<Buildings>().visit(plot);
});
const Provides pointer(showBuildingMenu, [](PlotId plot, std::string_view option) {
    if (CityView* const city = mainCity(); city && buildingAt(plot) && cityMap().plot(plot))
        city->feature<Buildings>().offer(plot, option);
});

} // namespace

Buildings::Buildings(CityView& theCity) : CityFeature(theCity)
{
    city().maplayer().onTouch([this](bool touched) {
        for (const auto& [plot, shown] : shown_)
            Form(shown.signs()).setShown("Image_nameAndLevel", touched);
    });
    on<DataChanged>([this](const DataChanged&) { refresh(); });
    every(Seconds(1), [this] { refresh(); }); // stages, free finishes and harvests come with time
    on(MsgCode::CITY_BUILDING_STRUCT, [this](const Content& c) {
        const PlotId index(c["index"].toInt());
        if (!c["quick"].toBool() && !lordsCity().buildingDateLine.contains(index))
            showTips(tr("BUILD_BUILDING_NOT_DATA"), Tip::Red);
        else if (const CityPlot* const plot = cityMap().plot(index))
            city().lookAt(plot->middle());
    });
    on(MsgCode::CITY_BUILDING_STRUCT_FINISH, [this](const Content& c) {
        celebrate(c, MUSIC_EFFECT_CITY_END_STUDY, "TID_BUILDINGOBJ_BUILD_COMPLETE"_key);
    });
    on(MsgCode::CITY_BUILDING_UPLEVEL_FINISH, [this](const Content& c) {
        celebrate(c, MUSIC_EFFECT_CITY_END_UPGRADE, "TID_BUILDINGOBJ_BUILD_LEVEL_UP"_key);
    });
    on(MsgCode::WONDER_CHANGE_FINISH, [this](const Content& c) {
        celebrate(c, MUSIC_EFFECT_CITY_END_UPGRADE, "TID_BUILDINGOBJ_CHANGE_COMPLETE"_key);
    });
}

// --- How they look ---

void Buildings::refresh()
{
    std::erase_if(shown_, [](auto& entry) { // a construction was called off
        const bool gone = !buildingOrSiteAt(entry.first);
        if (gone)
            entry.second.remove();
        return gone;
    });
    for (const auto& [plot, building] : lordsCity().building)
        show(plot);
    for (const auto& [plot, job] : lordsCity().buildingDateLine)
        show(plot);
}

void Buildings::show(PlotId plot)
{
    const BuildingRow* const row = buildingOrSiteAt(plot);
    const CityPlot* const ground = row ? groundAt(plot) : nullptr;
    if (!ground)
        return;
    const BuildingWork work = workAt(plot);
    noteWork(plot, work.state != BUILDINGSTATE_NORMAL);
    const bool stands = work.state != BUILDINGSTATE_BUILD;
    OnPlot& shown = place(*ground);
    shown.show(pictureOf(*row, work, ground->fields));
    decorate(shown.picture(), stands ? row : nullptr);
    showScaffold(shown.picture(), ground->fields, stands && work.building());

    const Form signs(shown.signs());
    signs.setShown("Panel_level", stands);
    signs.setText("Text_level", row->level);
    signs.setText("Text_nameAndLevel", titleAt(plot));
    showWork(signs, *row, work);
    showTopBadge(signs, plot);
    showStaffSigns(signs, plot);

    const std::string_view crop = city().feature<Harvest>().offerAt(plot);
    signs.setShown("gainBtn", !crop.empty());
    if (!crop.empty()) {
        signs.setPicture("gain_img", crop);
        bob(signs.the("gainBtn"));
    }
}

// The end of any work puts the options away: a finger on its way would meet other ones. But while the
// tutorial points at one of them, only work of the selected building does.
void Buildings::noteWork(PlotId plot, bool busy)
{
    if (busy) {
        busy_.insert(plot);
        return;
    }
    forgetCallForHelp(plot);
    OptionBar& options = city().feature<OptionBar>();
    const bool guided = session().user.get<GuidePart>().isCurrentInGuideState;
    if (busy_.erase(plot) > 0 && (!guided || options.selected() == pictureAt(plot)))
        options.clearnButton();
}

OnPlot& Buildings::place(const CityPlot& ground)
{
    const PlotId plot = ground.index;
    const auto [shown, isNew] = shown_.try_emplace(plot, city(), ground, "building", "building");
    if (isNew) {
        shown->second.picture().onClick([this, plot] { tap(plot); });
        shown->second.picture().setSound(""); // each kind has a voice of its own
        const Form signs(shown->second.signs());
        signs.onClick("Button_help", [this, plot] { tapTopBadge(plot); });
        bindStaffSigns(signs, plot);
        signs.onClick("gainBtn", [this, plot] {
            city().feature<Harvest>().collect(plot);
            refresh();
        });
    }
    return shown->second;
}

const CityPlot* Buildings::groundAt(PlotId plot)
{
    const CityPlot* const ground = cityMap().plot(plot);
    if (!ground && homeless_.insert(plot).second)
        showTips(tr("TID_BUILD_NO_TILED"));
    return ground;
}

Node* Buildings::pictureAt(PlotId plot) const
{
    const auto* const shown = findIn(shown_, plot);
    return shown ? &shown->picture() : nullptr;
}

const OnPlot* Buildings::ensure(PlotId plot)
{
    if (!shown_.contains(plot))
        show(plot);
    return findIn(shown_, plot);
}

// A new level shines, and then says what it is.
void Buildings::celebrate(const Content& finish, std::string_view sound, std::string_view words)
{
    refresh();
    playEffect(sound);
    Node* const building = pictureAt(PlotId(finish["index"].toInt()));
    if (!building)
        return;
    Armature& light = city().maplayer().skyLayer().add(createAnimation("scene_tech_update", UpGarde));
    light.setPosition(building->convertTo(city().maplayer().skyLayer(), building->bounds().centre()));
    light.setScale(
        std::min(building->size().width / EFFECT_SIZE.width, building->size().height / EFFECT_SIZE.height));
    const BuildingRow& row = session().config[BuildingId(finish["defId"].toInt())];
    after(light.length(), [text = tr(words, row.name, row.level)] { showTips(text); });
}

// --- What a tap does ---

void Buildings::tap(PlotId plot)
{
    if (const BuildingRow* const row = buildingOrSiteAt(plot))
        playUnlessFresh(soundOf(row->type, workAt(plot).state));
    offer(plot);
}

void Buildings::offer(PlotId plot, std::string_view aniTag)
{
    const auto arrived = [this, plot, option = std::string(aniTag)](Arrival arrival) {
        Node* const picture = pictureAt(plot);
        if (arrival == Arrival::Arrived)
            showOptions(plot, option);
        else if (picture && picture != city().feature<OptionBar>().selected())
            stopClickAni(*picture);
    };
    if (Node* const picture = pictureAt(plot)) // the finger is answered before the camera is there
        clickAni(*picture);
    city().lookAt(cityMap().plot(plot)->middle(), arrived);
}

void Buildings::visit(PlotId plot)
{
    if (!pictureAt(plot))
        return;
    const auto arrived = [this, plot](Arrival arrival) {
        if (arrival == Arrival::Arrived)
            canFree(workAt(plot)) ? finishFree(plot) : showOptions(plot);
    };
    city().lookAt(cityMap().plot(plot)->middle(), arrived);
}

void Buildings::showOptions(PlotId plot, std::string_view aniTag)
{
    const std::string highlighted(aniTag.empty() ? std::string_view(BTN_FASTER_ITEM) : aniTag);
    const OnPlot* const shown = findIn(shown_, plot);
    if (shown && city().feature<OptionBar>().show(
                     *shown, [plot, highlighted] { return optionsAt(plot, highlighted); }))
        askForHarvest(plot);
}

void Buildings::tapTopBadge(PlotId plot)
{
    city().feature<OptionBar>().clearnButton();
    switch (topBadgeAt(plot)) {
    case TopBadge::Free:
        return finishFree(plot);
    case TopBadge::AskForHelp:
        return askForHelp(plot);
    case TopBadge::HelpAll:
        return sendFromBadge(plot, msg::allHelp());
    case TopBadge::Captive:
        if (!session().user.get<CrossStatusPart>().isAway())
            openCaptiveView();
        return;
    case TopBadge::None:
        return;
    }
}

// The badge goes at once, and comes back if the call isn't taken, wherever the lord is by then.
void Buildings::askForHelp(PlotId plot)
{
    noteCallForHelp(plot);
    show(plot);
    const auto waits = std::make_shared<Scoped>();
    *waits = session().send(msg::requestHelpFamily(plot), {.ended = [plot, waits](Outcome outcome) {
                                if (outcome != Outcome::Answered)
                                    forgetCallForHelp(plot);
                            }});
}

void Buildings::finishFree(PlotId plot)
{
    sendFromBadge(plot, msg::buildQuickFree(plot));
}

void Buildings::sendFromBadge(PlotId plot, const Request& request)
{
    Widget& badge = *shown_.at(plot).signs().find<Widget>("Button_help");
    keep(session().send(request, {.lock = badge.lock()}));
}
