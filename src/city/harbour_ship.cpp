#include "city/harbour_ship.hpp"

#include "game/actors/behaviour.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/screen.hpp"

#include <algorithm>

namespace {

struct Wake
{
    std::string_view icon;
    Vec2 post[5]; // where the wave lies, for each drawing; it is mirrored with the hull
};
constexpr Wake WAKES[] = {{"10001", {{-2, 13}, {37, 12}, {43, -21}, {49, -60}, {0, -55}}},
                          {"10002", {{0, 6}, {42, -9}, {39, -32}, {45, -72}, {-4, -58}}},
                          {"10003", {{0, -12}, {30, -17}, {35, -32}, {36, -63}, {1, -62}}}};

void follow(Armature& wave, const Actor& hull, const Wake& wake)
{
    const int drawing = drawingOf(hull.direction());
    wave.setVisible(hull.state() == MANI_STATE_MOVE);
    wave.setPosition(wake.post[drawing - 1]);
    if (const std::string movement = concat(MANI_STATE_MOVE, drawing); wave.movement() != movement)
        wave.play(movement);
}

class Regatta : public Screen
{
public:
    Regatta() : Screen("harbourShips", {.popIn = "bg"})
    {
        Actor::Path course{{200, 120}, {640, 90}, {760, 240}, {560, 340}, {160, 300}};
        for (const Wake& wake : WAKES) {
            patrol(addHarbourShip(the("Panel_sea"), wake.icon, course.back()), course);
            std::ranges::rotate(course, course.begin() + 2);
        }
    }
};
const GalleryEntry entry("Harbour ships", [] { open<Regatta>(); });

} // namespace

Actor& addHarbourShip(Node& layer, std::string_view icon, Vec2 place)
{
    Actor& hull = layer.make<Actor>(concat("bing_", icon));
    hull.setPosition(place);
    hull.doAction(MANI_STATE_IDLE, DIR_LEFT_TOP);
    const auto* const wake = std::ranges::find(WAKES, icon, &Wake::icon);
    if (wake == std::end(WAKES))
        return hull;
    Armature& wave = hull.make<Armature>("waveEffect");
    wave.setName("waveEffect");
    wave.setZOrder(-1);
    wave.setVisible(false);
    wave.run(
        act::forever(act::animate(1s, [&wave, &hull, wake](Node&, float) { follow(wave, hull, *wake); })));
    return hull;
}
