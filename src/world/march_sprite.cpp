/*
 * Shows one march on a world map: its path, a flag at its goal, the moving figures and a plate
 * with its owner's name. The place is worked out from the clock at each tick, so nothing adds up
 * errors. Figures exist only while they are near the window, and move makes or purges them. The
 * plate is placed anew when the map comes to rest, and retime bends the journey when its end
 * changes.
 */
#include "world/march_sprite.hpp"

#include "engine/ui/layout.hpp"
#include "game/actors/formation.hpp"
#include "game/exped_load_bar.hpp"
#include "kit/form.hpp"
#include "world/world_view.hpp"

namespace {

constexpr float REACH = 320;               // of the longest formation, beyond its leader
constexpr Millis WORTH_A_JUMP = 5s;        // a difference in the time of arrival
constexpr std::size_t ROOM_FOR_A_NAME = 7; // dots in the window
constexpr Vec2 CLOCK{0, 103};              // above the leader

// In the sky, all below what others put there. Of two marches the lower one hides the higher one, but no
// name.
constexpr int FLAG_ORDER = -1'000'000;
// Figures take the order -y, so this lies over those with a y of 2 or more, while FLAG_ORDER lies
// under them.
constexpr int PLATE_ORDER = -1;

// Of two labels at these places, names or clocks.
bool overlaps(Vec2 one, Vec2 other)
{
    constexpr Size LABEL{130, 38};
    return std::abs(one.x - other.x) < LABEL.width && std::abs(one.y - other.y) < LABEL.height;
}

const Clock& deviceClock()
{
    return session().device.clock;
}

bool isNear(const Rect& window, Vec2 place)
{
    // The square has sides of 640, so figures appear before their leader enters the window.
    return window.overlaps({place.x - REACH, place.y - REACH, 2 * REACH, 2 * REACH});
}

void removeIfThere(Node* node)
{
    if (node)
        node->remove();
}

} // namespace

TroopMartix::TroopMartix(WorldMapView& world, const MarchLine& line, MarchLook look)
    : world_(world), look_(std::move(look)), name_(line.name), ori_(world.placeOf(line.ori)),
      tag_(world.placeOf(line.tag)), from_(ori_), leg_(line.end)
{
    if (look_.path) {
        std::vector<Vec2> points{ori_};
        for (const Tile tile : line.list)
            points.push_back(world.placeOf(tile));
        points.push_back(tag_);
        path_ = &world.groundLayer().make<ExpedPath>(points, *look_.path);
    }
    if (look_.figures && look_.hasFlag)
        addFlag(line.occ);
    updatePos();
    on<MapRests>([this](const MapRests&) { updatePos(); });
    every(0s, [this] { move(); });
}

TroopMartix::~TroopMartix()
{
    // These nodes live in the world's layers and would stay there after the march; some may never
    // have been made.
    removeIfThere(figures_.get());
    removeIfThere(path_.get());
    removeIfThere(plate_.get());
    removeIfThere(flag_.get());
}

void TroopMartix::addFlag(MarchRelation occ)
{
    Armature& flag = world_.skyLayer().make<Armature>("qizi_1");
    flag.setName("tagFlag");
    flag.play(sideOf(occ));
    flag.setScale(0.8f);
    flag.setPosition(tag_);
    flag.setZOrder(FLAG_ORDER);
    flag_ = &flag;
}

Vec2 TroopMartix::getToopPosition() const
{
    // A straight line from from_ to the goal, whatever tiles the drawn path passes.
    return mix(from_, tag_, leg_.share(deviceClock()));
}

void TroopMartix::move()
{
    const Vec2 place = getToopPosition();
    const bool isSeen = look_.figures && isNear(world_.getWindowRect(), place);
    // The plate makes way only for this march's own clock, and comes back when the figures are out
    // of sight.
    if (plate_)
        plate_->setVisible(!isSeen || !overlaps(place + CLOCK, plate_->position()));
    if (!isSeen)
        return purge();
    if (!figures_)
        figures_ = &world_.skyLayer().add(look_.figures(ori_, tag_));
    figures_->setPosition(place);
    figures_->setZOrder(-int(place.y));
    // At the ends of the way marches stand on top of each other.
    constexpr float CROWDED = 130;
    // Near both ends the clock is hidden: on a way of 600 it shows for the middle 340. Below 520
    // little would remain, so there it stays on.
    const bool isShort = distance(ori_, tag_) < 4 * CROWDED;
    if (Node* const clock = figures_->find("loadBar"))
        clock->setVisible(isShort || std::min(distance(place, ori_), distance(place, tag_)) > CROWDED);
}

void TroopMartix::updatePos()
{
    if (!path_ || look_.path->drawing != PathStyle::Ordinary || name_.empty())
        return;
    const std::vector<Vec2> dots = path_->dotsIn(world_.getWindowRect());
    // The member is emptied before the node goes, so a later rest of the map can make a new plate.
    if (dots.size() < ROOM_FOR_A_NAME)
        return removeIfThere(std::exchange(plate_, {}).get());
    if (!plate_) {
        plate_ = &world_.skyLayer().add(loadLayout("marchOwner"));
        showOwnerPlate(*plate_, name_);
        plate_->setAnchor({0.5f, 0.5f});
        plate_->setZOrder(PLATE_ORDER);
    }
    plate_->setPosition(placeOfName(dots));
}

// The dot nearest to the middle that no other march's name covers.
Vec2 TroopMartix::placeOfName(const std::vector<Vec2>& dots) const
{
    const auto isFree = [this](Vec2 dot) {
        return std::ranges::none_of(world_.skyLayer().children(), [this, dot](const NodePtr& other) {
            return other.get() != plate_.get() && other->name() == plate_->name() &&
                   overlaps(dot, other->position());
        });
    };
    // Needs at least two dots, or the subtraction wraps around; updatePos sees to seven. With
    // seven the middle is 2, and the search tries 2, 1, 3, 0, 4. If all are covered, the middle is
    // taken anyway.
    const std::size_t middle = dots.size() / 2 - 1;
    for (std::size_t aside = 0; aside <= middle; ++aside)
        for (const std::size_t dot : {middle - aside, middle + aside})
            if (isFree(dots[dot]))
                return dots[dot];
    return dots[middle];
}

void TroopMartix::retime(const EndTime& end)
{
    const Millis left = end.left(deviceClock());
    const Millis difference = std::chrono::abs(left - leg_.left(deviceClock()));
    const bool haltsOrResumes = end.halted() != leg_.halted();
    if (difference == 0ms && !haltsOrResumes)
        return;
    const bool jumps = difference > WORTH_A_JUMP;
    // The place must be read before leg_ changes, as it is worked out from it. If 60 s were left
    // and now 62 s are, the march goes on from where it is and takes 62 s for the rest. A
    // difference above 5 s sets it on the line from its origin by the new end.
    from_ = jumps ? ori_ : getToopPosition();
    leg_ = jumps ? end : EndTime(deviceClock(), left);
    // The leg made from the time left is running, so a halt has to be carried over.
    if (end.halted())
        leg_.halt(deviceClock());
    if (auto* const bar = figures_ ? figures_->find<ExpedLoadBar>("loadBar") : nullptr) {
        bar->updateTime(end);
        if (haltsOrResumes)
            Form(*bar).setShown("Imag_timeBar", !end.halted());
    }
}

void TroopMartix::purge()
{
    if (!figures_)
        return;
    // The formation is purged while its node still exists. With figures_ emptied, move makes new
    // figures once the march is near again.
    if (auto* const formation = figures_->find<TroopsAniNode>("troopsNode"))
        formation->purge();
    std::exchange(figures_, {})->remove();
}
