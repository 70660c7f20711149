/*
 * Draws a picture at any size of its node. A sliced picture becomes up to nine quads, from three
 * parts across and three up, whose cuts in the node and in the texture are worked out side by
 * side. An unsliced one is fitted in whole and centred. The drawing may reach beyond the node by
 * the picture's air, which is why that margin is also reported when the picture is set.
 */
#include "engine/draw/nine_slice.hpp"

#include "engine/draw/paint.hpp"

#include <array>

namespace {

// One direction of the picture, cut in three: places in the node, and the same places in the texture.
struct Cuts
{
    std::array<float, 4> place;
    std::array<float, 4> texture;
};

Cuts cut(float from, float length, float corner, float textureFrom, float textureLength, float textureCorner)
{
    // From -10 with a length of 120 and corners of 30 the cuts lie at -10, 20, 80 and 110.
    return {{from, from + corner, from + length - corner, from + length},
            {textureFrom, textureFrom + textureCorner, textureFrom + textureLength - textureCorner,
             textureFrom + textureLength}};
}

} // namespace

NineSlice::NineSlice(std::string_view picture, Size size) : NineSlice()
{
    setSize(size);
    setPicture(picture);
}

void NineSlice::setPicture(std::string_view name)
{
    picture_ = name.empty() ? nullptr : &textures().picture(name);
    // Only a node without width and height takes the picture's size, so a size set earlier stays.
    // The constructor relies on this and sets the size first.
    if (picture_ && size() == Size{})
        setSize(picture_->size);
    setPaints(true, picture_ ? picture_->air : 0);
}

void NineSlice::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    if (!picture_)
        return;
    const Look look = grey_ ? Look::Grey : Look::Plain;
    // The smaller ratio keeps the proportions: 100 by 50 in a node of 200 by 200 is shown as 200
    // by 100, with 50 free below and above.
    if (!picture_->sliced) {
        const float scale =
            std::min(size().width / picture_->size.width, size().height / picture_->size.height);
        const Size shown = picture_->size * scale;
        paintPicture(
            canvas, place, *picture_,
            {(size().width - shown.width) / 2, (size().height - shown.height) / 2, shown.width, shown.height},
            colour, look);
        return;
    }
    // Where the node is smaller both ways, the whole drawing is: a crushed middle would show as a bump.
    const float scale =
        std::min(1.f, std::max(size().width / picture_->size.width, size().height / picture_->size.height));
    // A picture of 100 by 60 in a node of 50 by 45 has the ratios 0.5 and 0.75, so the scale is
    // 0.75. A node larger in either direction leaves it at 1.
    const float air = picture_->air * scale;
    const Size whole{size().width + 2 * air, size().height + 2 * air};
    const Vec2 corner = picture_->slice;
    // Where there is no room for the corners, all four shrink evenly.
    const float squeeze = std::min({scale, corner.x > 0 ? whole.width / (2 * corner.x) : 1,
                                    corner.y > 0 ? whole.height / (2 * corner.y) : 1});
    // The texture is cut at the full corner whatever the squeeze, so a shrunken corner still shows
    // all of its drawing. With corners of 20 in a height of 30 the squeeze is at most 0.75, and
    // they just meet.
    const Rect& uv = picture_->uv;
    const Cuts across = cut(-air, whole.width, corner.x * squeeze, uv.x, uv.width,
                            uv.width * corner.x / picture_->drawn.width);
    const Cuts up = cut(-air, whole.height, corner.y * squeeze, uv.y, uv.height,
                        uv.height * corner.y / picture_->drawn.height);
    for (std::size_t row = 0; row < 3; ++row) {
        for (std::size_t column = 0; column < 3; ++column) {
            // A part without width or height, such as the middle between corners that meet, is
            // left out.
            const Rect where{across.place[column], up.place[row],
                             across.place[column + 1] - across.place[column],
                             up.place[row + 1] - up.place[row]};
            if (!where.empty())
                canvas.quad(picture_->texture, place, where,
                            {across.texture[column], up.texture[row],
                             across.texture[column + 1] - across.texture[column],
                             up.texture[row + 1] - up.texture[row]},
                            colour, look);
        }
    }
}
