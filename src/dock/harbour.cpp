// The dock on the city's land: its work and its call for repairs, the ship that cruises before it, and the
// buoy of the ocean war.
#include "city/city_view.hpp"
#include "city/custom_button.hpp"
#include "city/harbour_ship.hpp"
#include "city/work_signs.hpp"
#include "data/config/troops.hpp"
#include "dock/openers.hpp"
#include "engine/ui/layout.hpp"
#include "game/sound.hpp"
#include "kit/form.hpp"
#include "kit/icons.hpp"
#include "model/feature_buttons.hpp"
#include "model/ships.hpp"
#include "net/codes.hpp"

namespace dock {
namespace {

constexpr Seconds EACH_LEG = 30s;
constexpr Vec2 SWELL{0, 6};

// Shows on the dock's plot what goes on there: the progress of a ship being built, a light during
// repairs, and a button that calls for repair when the ship exists but its maxHP is 0.
class DockAtWork : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        keepFresh([this] { show(); });
        // Progress moves with the clock and so runs on a timer; what show() sets doesn't depend on
        // the time.
        every(0s, updateProduct);
        on(MsgCode::MSG_SHIP_END, [](const Content&) { playEffect(MUSIC_EFFECT_CITY_INFANTRY); });
        on(MsgCode::MSG_REPAIR_END, [](const Content&) { playEffect(MUSIC_EFFECT_CITY_END_STUDY); });
        on(MsgCode::MSG_REPAIR_END_QUICK, [](const Content& c) {
            flashHealingLight(PlotId(c["bid"].toInt()));
            playEffect(MUSIC_EFFECT_CITY_END_STUDY);
        });
    }

private:
    // Draws nothing without a job, during a repair, or for a ship that the config doesn't know.
    // The share is cut to whole percent: 0.375 gives 37.
    static void updateProduct()
    {
        const std::optional<ShipJob>& job = ships().produceShipData;
        if (const ShipRow* const ship =
                job && !job->isRepair ? findShip(session().config, job->defId) : nullptr)
            showProduceLayer(job->bid, soldierIcon(session().config[ship->soldierId]),
                             concat(ship->name, " x 1"), int(100 * job->end.share(session().device.clock)));
    }

    void show()
    {
        // The job names the plot if there is one, else the ship does. If the name is empty, dock_
        // keeps the last plot, so that its signs can still be taken off.
        const auto& [ship, job] = ships();
        if (const PlotId named = job ? job->bid : ship.bid)
            dock_ = named;
        if (!job || job->isRepair)
            hideProduceLayer(dock_);
        showHealingLight(dock_, job && job->isRepair);
        if (ship.exists() && !ship.maxHP)
            showCustomBtnAction(dock_, "icon/option-repair", openRepair);
        else
            hideCustomBtnAction(dock_);
    }

    PlotId dock_; // remembered for work that is called off
};
const InCity<DockAtWork> dockAtWork;

// Lets the player's ship sail to and fro on a path of the city map. A change of kind replaces the
// actor, and without a ship there is none.
class HarbourShip : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        keepFresh([this] { showShip(ships().shipData.exists() ? ownShip() : nullptr); });
    }

private:
    void showShip(const ShipRow* kind)
    {
        // Kinds are compared by the address of their row. The same kind leaves the ship on its
        // way; otherwise each refresh would put it back to the start.
        if (std::exchange(kind_, kind) == kind)
            return;
        // The timer stops first, because repeatMove() uses ship_, which is null from here until a
        // new ship is made.
        shipTime_.stop();
        if (ship_)
            std::exchange(ship_, nullptr)->remove();
        if (!kind)
            return;
        course_ = cityMap().path({38, 39, 40});
        ship_ = &addHarbourShip(city().maplayer().floor(), kind->icon, course_.front());
        ship_->setName("harbourShip");
        shipTime_ = every(EACH_LEG, [this] { repeatMove(); });
    }

    // Sails one leg from the front of the course, then turns the course round for the next: A, B,
    // C is followed by C, B, A. Setting the position first makes each leg begin exactly at its end
    // of the path.
    void repeatMove()
    {
        ship_->setPosition(course_.front());
        ship_->moveOnPaths(course_);
        std::ranges::reverse(course_);
    }

    const ShipRow* kind_ = nullptr;
    Actor* ship_ = nullptr;
    Actor::Path course_; // of the next leg
    Started shipTime_;
};
const InCity<HarbourShip> harbourShip;

// A buoy that bobs between 6 below and 6 above its point on the map and leads to the ocean war.
class SeaWarButton : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        const Vec2 place = cityMap().point("Button_SeaWar");
        Node& buoy = city().maplayer().skyLayer().add(loadLayout("seaWarButton"));
        doLayout(buoy, buoy.size());
        buoy.setAnchor({0.5f, 0.5f});
        buoy.setPosition(place);
        buoy.run(act::forever(act::sequence(act::moveTo(1.5s, place - SWELL, ease::sineInOut),
                                            act::moveTo(1.5s, place + SWELL, ease::sineInOut))));
        Form(buoy).onClick("Button_SeaWar", openSignUp);
        // Hidden to match wasOpen_, which begins as false; if the feature is open already, the
        // first refresh sees a change and shows the buoy.
        buoy.setVisible(false);
        // Whichever has changed last decides: the list of features, or the war's door.
        keepFresh([this, &buoy] {
            // Acts only when the feature opens or closes, so that other refreshes don't undo what
            // the war's message has set.
            if (const bool isOpen = isFeatureOpen(OpenButtonID_OceanViewBtn);
                std::exchange(wasOpen_, isOpen) != isOpen)
                buoy.setVisible(isOpen);
        });
        on(MsgCode::MSG_OCEAN_WAR_FORCE_DOOR_STATE,
           [&buoy](const Content& c) { buoy.setVisible(c["navalBattleState"].toInt() == 1); });
    }

private:
    bool wasOpen_ = false;
};
const InCity<SeaWarButton> seaWarButton;

} // namespace
} // namespace dock
