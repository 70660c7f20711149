#include "city/city_view.hpp"

#include "city/review_look.hpp"
#include "data/settings_keys.hpp"
#include "display/display.hpp"
#include "engine/draw/textures.hpp"
#include "engine/scene/stage.hpp"
#include "kit/wait.hpp"
#include "model/city.hpp"
#include "net/codes.hpp"

namespace {

constexpr Vec2 FACADE{0, 30}; // the middle of a town centre's picture, seen from that of its plot
constexpr Seconds REST(0.2);  // after a glide, before anything else happens
constexpr float LEAVING_ZOOM = 0.7f;
constexpr Seconds LEAVING_TIME(0.5);

Vec2 townCenter()
{
    return cityMap().center() + FACADE;
}

// What is drawn for the first time loads its pictures. That happens beneath the closed clouds, which then
// part without a hitch.
Job drawOnce()
{
    co_await nextFrame();
    co_await nextFrame();
    while (textures().lagging())
        co_await nextFrame();
    co_return true;
}

} // namespace

CityView* mainCity()
{
    return dynamic_cast<CityView*>(&session().device.stage.scene());
}

CityView::CityView(Size window)
    : CloudedScene("cityView", window), maplayer_(make<MapLayer>()), display_(make<Display>(window, IN_CITY))
{
    maplayer_.setZOrder(-1);
    setSize(window);
    maplayer_.setCenterLevel(int(session().device.settings.get(keys::centerLevel))); // as far as is known yet
    maplayer_.lookAt(townCenter());
    features_.make(*this);
    // Listens before the request is sent whose answer builds the city.
    for (const MsgCode answer : {MsgCode::ROLE_INFO, MsgCode::ROLE_DATELINE_DATA})
        on(answer, [this](const Content&) { initializeCity(); });
}

void CityView::onResize()
{
    maplayer_.setSize(size());
    display_.setSize(size());
    CloudedScene::onResize();
}

void CityView::onExit()
{
    features_.clear();
    growing_.reset();
    endAll();
}

void CityView::initializeCity()
{
    if (std::exchange(built_, true))
        return;
    for (const auto& feature : features_)
        guarded("a feature of the city", [&feature] { feature->build(); });
    keepFresh([this] { showLand(); });
    prepareReviewLook(maplayer_);
    start(drawOnce(), [this](bool) { cloudOpen([this] { showReviewLook([this] { begin(); }); }); });
}

// The land grows with the town centre. The device remembers how far, for the pictures to load at the next
// start.
void CityView::showLand()
{
    const Session& now = session();
    const int level = std::max(1, townCentreLevel());
    if (level != now.device.settings.get(keys::centerLevel))
        now.device.settings.set(keys::centerLevel, level);
    if (!opened_)
        maplayer_.setCenterLevel(level);
    else if (level != maplayer_.centerLevel()) // the old land stays until the new one is loaded
        growing_ = now.device.stage.jobs().start(textures().preload(MapLayer::groundPictures(level)),
                                                 [this, level](bool) { maplayer_.setCenterLevel(level); });
}

void CityView::begin()
{
    opened_ = true;
    // The rest of the land comes, and what most windows show, so that neither a drag nor a tap misses a
    // picture.
    std::vector<std::string> ahead = MapLayer::groundPictures(maplayer_.centerLevel());
    ahead.insert(ahead.end(), {"city/water-*", "icon/*", "ui/rim-*", "screen/*", "effect/*", "face/*"});
    start(textures().preload(std::move(ahead)));
    session().signals.raise(CityOpened{});
}

void CityView::lookAt(Vec2 onLand, MapView::Report then)
{
    const auto wait = std::make_shared<Scoped>(showWait(Wait::Guide));
    const auto arrived = [this, wait, then = std::move(then)](Arrival arrival) {
        after(arrival == Arrival::Arrived ? REST : Seconds(0), [wait, then, arrival] {
            wait->reset();
            if (then)
                then(arrival);
        });
    };
    maplayer_.travelTo(onLand, arrived, {.waits = true});
}

void CityView::cloudClose(std::function<void()> then)
{
    maplayer_.travelTo(townCenter(), [this, then = std::move(then)](Arrival) {
        maplayer_.zoomTo(LEAVING_ZOOM, LEAVING_TIME);
        CloudedScene::cloudClose(then);
    });
}
