#include "forts/chart.hpp"

#include "data/config/troops.hpp"
#include "engine/base/text.hpp"
#include "game/coordinates.hpp"
#include "kit/form.hpp"
#include "kit/icons.hpp"
#include "model/god_battle.hpp"
#include "model/map.hpp"
#include "model/session.hpp"

#include <cmath>
#include <numbers>

namespace forts {
namespace {

constexpr Vec2 NORTH{500, 504};       // the tile (0, 0) on the picture chart/world
constexpr Vec2 STEP{0.405f, 0.2033f}; // of one of its tiles, across and down
constexpr float CHART_REACH = 1200;

constexpr float DOTS_APART = 8, GOD_SIDE = 30;
constexpr int GODS_ORDER = 99;

// Every map fills its chart.
Vec2 step()
{
    return STEP * (float(HOME_GRID.width() - 1) / float(gameMap().grid.width() - 1));
}

void initPath(Node& layer, Vec2 from, Vec2 to)
{
    const float length = (to - from).length();
    std::vector<Vec2> dots;
    for (float back = DOTS_APART; back <= length; back += DOTS_APART)
        dots.push_back(mix(to, from, back / length));
    const float degrees = std::atan2(to.y - from.y, to.x - from.x) * 180 / std::numbers::pi_v<float>;
    layer.make<Dots>("map/path-king", DOTS_APART + 2, WHITE, std::move(dots), -degrees);
}

} // namespace

Vec2 getMapPoint(Tile tile)
{
    return NORTH + Vec2{float(tile.x - tile.y) * step().x, -float(tile.x + tile.y) * step().y};
}

std::optional<Tile> getfortPoint(Vec2 point)
{
    const float across = (point.x - NORTH.x) / step().x, down = (NORTH.y - point.y) / step().y;
    const Tile tile{int(std::lround((down + across) / 2)), int(std::lround((down - across) / 2))};
    return gameMap().grid.contains(tile.x, tile.y) ? std::optional(tile) : std::nullopt;
}

Sprite& addMark(Node& layer, std::string_view picture, float side, Vec2 point)
{
    Sprite& mark = layer.make<Sprite>(picture);
    mark.setSize({side, side});
    mark.setAnchor({0.5f, 0.5f});
    mark.setPosition(point);
    return mark;
}

Dots::Dots(std::string_view picture, float side, Colour tint, std::vector<Vec2> points, float degrees)
    : Node("dots"), dot_(picture), points_(std::move(points))
{
    dot_.setSize({side, side});
    dot_.setAnchor({0.5f, 0.5f});
    dot_.setRotation(degrees);
    setTint(tint);
    setPaints(true, CHART_REACH);
}

void Dots::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    for (const Vec2 point : points_)
        dot_.draw(canvas, place * Transform{1, 0, 0, 1, point.x, point.y}, colour);
}

void showGodGeneralRoute(Node& overview, const std::function<void(Tile)>& jump)
{
    const Form form(overview);
    const GodBattlePart& battle = session().user.get<GodBattlePart>();
    form.setShown("Panel_godGeneral_brief", battle.runs());
    if (!battle.runs())
        return;
    const Clock& clock = session().device.clock;
    const auto& columns = gameMap().get<MarchesPart>().heroFightTroopData;
    const EndTime march = columns.empty() ? EndTime() : columns.begin()->second.end;
    const Vec2 field =
        mix(getMapPoint(battle.fight->sides[0].pos), getMapPoint(battle.fight->sides[1].pos), 0.5f);
    Node& layer = form.the("Node_UserLand");
    if (!march.over(clock))
        addMark(layer, "hero_fight_icon", GOD_SIDE, field).setName("Image_tag");

    int number = 0;
    for (const GodFightRow::Side& side : battle.fight->sides) {
        const Vec2 start = getMapPoint(side.pos);
        Sprite& god = addMark(layer, soldierIcon(session().config[side.heroId]), GOD_SIDE, start);
        god.setName(++number == 1 ? "Image_attack" : "Image_defence");
        god.setZOrder(GODS_ORDER);
        if (!march.over(clock)) {
            initPath(layer, start, field);
            god.setPosition(mix(start, field, march.share(clock)));
            god.run(act::moveTo(march.left(clock), field));
        }
        form.setText(concat("Text_godGeneral_name_", number), side.name);
        form.setText(concat("Text_godGeneral_pos_", number), coordinatesText(side.pos));
        form.onClick(concat("Button_godGeneral_", number), [jump, place = side.pos] { jump(place); });
    }
}

} // namespace forts
