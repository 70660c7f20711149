/*
 * Works out where a picture lies in its node and draws it there: whole, cut to the node, or as a
 * sector. A new picture, fit or size goes through updateReach, so that the margin told to the node
 * keeps up with the picture's place. Painting and hit tests ask pictureRect afresh. RadialProgress
 * writes its vertices itself, and preloadPictures walks a tree to gather the textures to load.
 */
#include "engine/draw/sprite.hpp"

#include "engine/draw/paint.hpp"

#include <array>
#include <numbers>

Sprite::Sprite(std::string_view picture) : Sprite()
{
    setPicture(picture);
}

void Sprite::setPicture(std::string_view name)
{
    picture_ = name.empty() ? nullptr : &textures().picture(name);
    if (picture_ && size() == Size{})
        setSize(picture_->size);
    updateReach();
}

void Sprite::setPictureAndSize(std::string_view name)
{
    setPicture(name);
    if (picture_)
        setSize(picture_->size);
}

void Sprite::setFit(Fit fit)
{
    fit_ = fit;
    updateReach();
}

void Sprite::onResize()
{
    updateReach();
}

Rect Sprite::pictureRect() const
{
    const float across = size().width / picture_->size.width;
    const float down = size().height / picture_->size.height;
    if (fit_ == Fit::Stretch)
        return bounds();
    // A picture of 50 by 50 in a node of 200 by 100 has the factors 4 and 2. Inside gives 100 by
    // 100 at (50, 0), Cover 200 by 200 at (0, -50).
    const Size shown =
        picture_->size * (fit_ == Fit::Inside ? std::min(across, down) : std::max(across, down));
    return {(size().width - shown.width) / 2, (size().height - shown.height) / 2, shown.width, shown.height};
}

void Sprite::updateReach()
{
    if (!picture_)
        return;
    const Rect shown = pictureRect();
    // The larger factor counts, so that a stretched picture has margin enough both ways: air 4
    // with the factors 2 and 3 becomes 12.
    const float air =
        picture_->air * std::max(shown.width / picture_->size.width, shown.height / picture_->size.height);
    setPaints(true, air);
}

bool Sprite::hit(Vec2 own) const
{
    if (!hitsPicture_ || !picture_)
        return Node::hit(own);
    const Rect shown = pictureRect();
    // Scales the point back to the picture's own measure. The test for an empty rectangle comes
    // first, as its sides are divisors.
    return !shown.empty() && picture_->hit({(own.x - shown.x) * picture_->size.width / shown.width,
                                            (own.y - shown.y) * picture_->size.height / shown.height});
}

void Sprite::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    if (!picture_)
        return;
    const Look look = grey_ ? Look::Grey : Look::Plain;
    const Rect shown = pictureRect();
    if (fit_ == Fit::Cover || radius_ > 0)
        paintCutOut(canvas, place, *picture_, shown, {shown.intersection(bounds()), radius_}, colour, look);
    else
        paintPicture(canvas, place, *picture_, shown, colour, look);
}

void RadialProgress::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    if (!picture() || !picture()->texture || progress_ <= 0)
        return;
    const Rect shown = drawnRect(*picture(), pictureRect());
    const Vec2 middle = shown.centre();
    const Rect& uv = picture()->uv;
    const Colour paint = Canvas::multiplied(colour);
    const auto corner = [&](Vec2 own) -> Vertex {
        const float across = (own.x - shown.x) / shown.width;
        const float up = (own.y - shown.y) / shown.height;
        const Vec2 at = place(own);
        return {at.x, at.y, uv.x + uv.width * across, uv.y + uv.height * up, paint};
    };
    // Where the hand of the clock meets the rectangle's edge.
    const auto edge = [&](float turn) {
        const float angle = turn * 2 * std::numbers::pi_v<float>;
        const Vec2 way{std::sin(angle), std::cos(angle)};
        // A hand that points along an axis doesn't meet the sides parallel to it; 1e9 then loses
        // against the other distance, and nothing is divided by almost zero.
        const float steps = std::min(std::abs(way.x) < 1e-6f ? 1e9f : shown.width / 2 / std::abs(way.x),
                                     std::abs(way.y) < 1e-6f ? 1e9f : shown.height / 2 / std::abs(way.y));
        return middle + way * steps;
    };
    const float diagonal = std::atan2(shown.width, shown.height) / (2 * std::numbers::pi_v<float>);
    // From corner to corner, so that each piece is a triangle.
    const std::array turns{0.f, diagonal, 0.5f - diagonal, 0.5f, 0.5f + diagonal, 1 - diagonal, 1.f};
    // In a square the diagonal is 0.125. Progress 0.25 draws the pieces 0 to 0.125 and 0.125 to
    // 0.25, the second one cut short by the min, and stops before 0.375.
    for (std::size_t i = 0; i + 1 < turns.size() && turns[i] < progress_; ++i) {
        const Vertex centre = corner(middle);
        const Vertex end = corner(edge(std::min(turns[i + 1], progress_)));
        canvas.quad(picture()->texture, {centre, end, corner(edge(turns[i])), centre}, grey());
    }
}

static void collectTextures(const Node& node, std::vector<Texture*>& found)
{
    if (const auto* const sprite = dynamic_cast<const Sprite*>(&node); sprite && sprite->picture())
        found.push_back(sprite->picture()->texture);
    for (const NodePtr& child : node.children())
        collectTextures(*child, found);
}

Job preloadPictures(const Node& root)
{
    std::vector<Texture*> found;
    collectTextures(root, found);
    return preloadTextures(std::move(found));
}
