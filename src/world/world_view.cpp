#include "world/world_view.hpp"

#include "data/map/floor.hpp"
#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "engine/scene/stage.hpp"
#include "kit/guide.hpp"
#include "kit/motion.hpp"
#include "kit/tips.hpp"
#include "model/cross_war.hpp"
#include "model/domain.hpp"
#include "world/objects/cell_objects.hpp"

namespace {

constexpr Seconds SETTLING = 1s; // after the clouds have parted, before taps count
constexpr Millis BETWEEN_TAPS = 800ms;
constexpr Millis STANDSTILL = 60ms; // a land that hasn't moved for so long rests
constexpr Seconds TAP_GLIDE = 0.25s;

const MapFloor& loadTiledMap(const MapProfile& profile, MapState& state)
{
    const int openRims = profile.walls ? session().user.get<WorldPart>().fortRimState : LAST_RIM;
    return state.get<MapFloor>() = MapFloor(profile.terrain(), openRims);
}

Millis now()
{
    return session().device.clock.elapsed();
}

} // namespace

WorldMapView* pWorldMap()
{
    return dynamic_cast<WorldMapView*>(&session().device.stage.scene());
}

Tile majorCityCrood()
{
    return shownDomain().city();
}

WorldMapView::WorldMapView(Size window, const MapProfile& profile, const MapEntry& entry)
    : CloudedScene("worldMapView", window), profile_(profile),
      state_(mapOf(session(), profile.kind)), places_{state_.grid, cellSize},
      shown_(showGameMap(session(), profile.kind)),
      land_(make<WorldLand>(places_, loadTiledMap(profile, state_))),
      display_(make<Display>(window, profile.scene)),
      objects_(std::make_unique<CellObjects>(land_, places_, state_)), entry_(entry)
{
    setSize(window);
    land_.lookAt(placeOf({state_.grid.width() / 2, state_.grid.width() / 2}));
    land_.onMove([this] {
        movedAt_ = now();
        moved_ = true;
    });
    land_.onTouch([this](bool down) { touchLand(down); });
    land_.onTap([this](Vec2 place) { tap(places_.convertToTiledCoord(place)); });
}

WorldMapView::~WorldMapView() = default;

void WorldMapView::onEnter()
{
    initUser();
    features_.make(*this, profile_.scene);
    keepFresh([this] { objects_->refresh(); });
    every(0s, [this] { followCamera(); });
    followCamera();
    rest();
    announce(GuideEvent::MapEntered);
    cloudOpen([this] { after(SETTLING, [this] { onCloudOpen(); }); });
}

void WorldMapView::onExit()
{
    features_.clear();
    endAll();
    objects_.reset();
    state_.get<CellsPart>().mapCellDatas.clear();
    shown_.reset();
}

void WorldMapView::onResize()
{
    land_.setSize(size());
    display_.setSize(size());
    CloudedScene::onResize();
}

void WorldMapView::initUser()
{
    const Tile first = entry_.warningPoint.value_or(majorCityCrood());
    if (!isPointLegal(state_.grid, first))
        return showTips(tr("FORTw_POINT_ILLEGAL"));
    land_.lookAt(placeOf(first));
    if (entry_.showMark)
        showPositionMark(first);
}

void WorldMapView::onCloudOpen()
{
    opened_ = true;
    session().signals.raise(MapOpened{});
}

// --- Places ---

Rect WorldMapView::getWindowRect() const
{
    return land_.seen();
}

Tile WorldMapView::centre() const
{
    return places_.convertToTiledCoord(land_.seen().centre());
}

Node& WorldMapView::groundLayer()
{
    return land_.groundLayer();
}

Node& WorldMapView::skyLayer()
{
    return land_.skyLayer();
}

Node* WorldMapView::objectAt(Tile tile) const
{
    return objects_ ? objects_->objectAt(tile) : nullptr;
}

// --- The camera ---

void WorldMapView::followCamera()
{
    objects_->follow();
    if (std::exchange(moved_, false))
        session().signals.raise(MapMoved{});
    if (movedAt_ && !touched_ && now() - *movedAt_ >= STANDSTILL)
        rest();
}

void WorldMapView::rest()
{
    movedAt_.reset();
    rested_ = centre();
    session().signals.raise(MapRests{rested_});
}

void WorldMapView::lookMapAt(Tile tile, Seconds time, std::function<void()> then)
{
    const int width = state_.grid.width();
    if (tile.x < 0 || tile.y < 0 || tile.x > width || tile.y > width)
        return showTips(tr("CN2_161"), Tip::Red);
    const Vec2 goal = placeOf({std::clamp(tile.x, 1, width - 1), std::clamp(tile.y, 1, width - 1)});
    const auto ended = [this, then = std::move(then)](Arrival arrival) {
        if (arrival != Arrival::Arrived)
            return;
        rest();
        if (then)
            then();
    };
    const bool glides =
        profile_.kind == MapKind::Story || session().device.settings.get(keys::userMapScrollEffect);
    if (time > 0s && glides) {
        const float way = std::max(1.f, distance(land_.seen().centre(), goal));
        return land_.travelTo(goal, ended, {.speed = way / float(time.count())});
    }
    land_.jumpTo(goal);
    objects_->follow();
    ended(Arrival::Arrived);
}

Scoped WorldMapView::hold()
{
    return land_.hold();
}

// --- Choosing a tile ---

void WorldMapView::touchLand(bool down)
{
    touched_ = down;
    if (!down) {
        movedAt_ = now();
        return;
    }
    rest();
    if (isTooSoon())
        return; // what the last tap has opened stays
    objects_->buildingClickAni({});
    session().signals.raise(MapTouched{});
}

bool WorldMapView::isTooSoon() const
{
    return lastClickTime_ && now() - *lastClickTime_ < BETWEEN_TAPS;
}

void WorldMapView::tap(Tile tile)
{
    if (!opened_ || isTooSoon())
        return;
    lastClickTime_ = now();
    visit(tile);
}

void WorldMapView::visit(Tile tile)
{
    bool taken = false;
    session().signals.raise(TileTapped{tile, taken});
    if (!taken)
        doClickEvent(tile);
}

void WorldMapView::doClickEvent(Tile tile, bool fortRank)
{
    const Tile chosen = buildingTileOf(state_, tile);
    lookMapAt(chosen, TAP_GLIDE, [this, chosen, fortRank] {
        setLinkWithPos(chosen);
        objects_->buildingClickAni(chosen);
        session().signals.raise(CellSelected{chosen, fortRank});
    });
}

Node& WorldMapView::setLinkWithPos(Tile tile)
{
    if (!cursor_) {
        cursor_ = &groundLayer().make<Sprite>("map/cursor");
        cursor_->setName("cursor");
        cursor_->setAnchor({0.5f, 0.5f});
        blink(*cursor_);
    }
    cursor_->setPosition(placeOf(tile));
    return *cursor_;
}

void WorldMapView::showPositionMark(Tile tile)
{
    constexpr Vec2 ABOVE{0, 100};
    if (!mark_) {
        mark_ = &skyLayer().make<Sprite>("map/pin-star");
        mark_->setName("positionMark");
        mark_->setAnchor({0.5f, 0.5f});
    }
    mark_->setPosition(placeOf(tile) + ABOVE);
    mark_->setOpacity(0);
    mark_->stopActions();
    std::vector<ActionPtr> steps;
    for (const float opacity : {0.5f, 1.f, 0.5f, 1.f, 0.5f, 0.f})
        steps.push_back(act::fadeTo(1s, opacity));
    mark_->run(act::sequence(std::move(steps)));
    setLinkWithPos(tile);
}

std::optional<Tile> WorldMapView::getEventCell()
{
    for (const auto& [id, cell] : state_.get<CellsPart>().mapCellDatas)
        if (cell.ownerId == session().user.lord.uid && cell.bHaveEvent()) {
            setLinkWithPos(cell.crood);
            return cell.crood;
        }
    return {};
}
