#include "game/exped_path.hpp"

#include "engine/base/text.hpp"
#include "engine/scene/canvas.hpp"

namespace {

constexpr float SPACING = 50;
constexpr float BATTLE_SPACING = 70;
constexpr float FLEET_SPACING = 35;
constexpr float DOT_REACH = 80; // beyond its place, with the step that it may have streamed

bool isBattle(const PathStyle& style)
{
    return style.occ == MARCH_GOD_BATTLE && style.drawing == PathStyle::Ordinary;
}

bool goesBack(const PathStyle& style)
{
    if (style.status == HERO_FIGHT_LINE_BACK)
        return style.drawing == PathStyle::Ordinary && sideOf(style.occ) != "enemy";
    return style.status == EXPED_STATE_BACKHOME || style.status == CITY_TRADING_BACK;
}

std::string pictureOf(const PathStyle& style)
{
    return isBattle(style) ? "map/path-king"
                           : concat("map/path-", sideOf(style.occ), goesBack(style) ? "-back" : "");
}

float spacingOf(const PathStyle& style)
{
    if (style.drawing == PathStyle::Fleet)
        return FLEET_SPACING;
    return isBattle(style) ? BATTLE_SPACING : SPACING;
}

float scaleOf(const PathStyle& style)
{
    if (style.drawing == PathStyle::Workers)
        return 0.5f;
    if (style.drawing == PathStyle::Fleet)
        return 0.6f;
    return isBattle(style) || style.drawing == PathStyle::Planned ? 1 : 0.8f;
}

// Narrows the numbers from `first` to `last` to those for which start + number × step lies in a range.
void keepWithin(float start, float step, float low, float high, float& first, float& last)
{
    if (step == 0) {
        if (start < low || start > high)
            last = -1;
        return;
    }
    const float a = (low - start) / step;
    const float b = (high - start) / step;
    first = std::max(first, std::ceil(std::min(a, b)));
    last = std::min(last, std::floor(std::max(a, b)));
}

} // namespace

std::string_view sideOf(MarchRelation occ)
{
    if (occ == MARCH_AGAINST_PLAYER || occ == MARCH_AGAINST_ALLY)
        return "enemy";
    return occ == MARCH_OWN ? "own" : occ == MARCH_ALLIED ? "ally" : "other";
}

ExpedPath::ExpedPath(const std::vector<Vec2>& points, const PathStyle& style)
    : Node("expedPath"), dot_(pictureOf(style))
{
    const float spacing = spacingOf(style);
    float reach = 0;
    for (std::size_t i = 0; i < points.size(); ++i) {
        reach = std::max(reach, points[i].length());
        const Vec2 way = i > 0 ? points[i] - points[i - 1] : Vec2{};
        if (const float length = way.length(); length >= spacing)
            segments_.push_back({points[i], way * (spacing / length), int(length / spacing)});
    }
    setPaints(true, reach + DOT_REACH);
    dot_.setAnchor({0.5f, 0.5f});
    dot_.setScale(scaleOf(style));

    if (isBattle(style))
        setOpacity(0.9f);
    if (style.drawing == PathStyle::Planned)
        run(act::forever(act::sequence(act::fadeOut(2s), act::fadeIn(2s))));
    if (style.drawing == PathStyle::Workers)
        run(act::forever(act::animate(1s, [this](Node&, float share) { streamed_ = share; })));
}

void ExpedPath::forDotsIn(const Rect& area, const std::function<void(Vec2, Vec2)>& visit) const
{
    for (const auto& [end, step, dots] : segments_) {
        float first = 1;
        float last = float(dots);
        keepWithin(end.x, -step.x, area.x, area.right(), first, last);
        keepWithin(end.y, -step.y, area.y, area.top(), first, last);
        for (float dot = first; dot <= last; ++dot)
            visit(end - step * dot, step);
    }
}

std::vector<Vec2> ExpedPath::dotsIn(const Rect& area) const
{
    std::vector<Vec2> dots;
    forDotsIn(area, [&dots](Vec2 dot, Vec2) { dots.push_back(dot); });
    return dots;
}

void ExpedPath::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    const Rect window = place.inverse().bounds(canvas.clip());
    const Rect seen{window.x - DOT_REACH, window.y - DOT_REACH, window.width + 2 * DOT_REACH,
                    window.height + 2 * DOT_REACH};
    forDotsIn(seen, [&](Vec2 dot, Vec2 step) {
        const Vec2 at = dot + step * streamed_;
        const Vec2 ahead = step / step.length();
        dot_.draw(canvas, place * Transform{ahead.x, ahead.y, -ahead.y, ahead.x, at.x, at.y}, colour);
    });
}
