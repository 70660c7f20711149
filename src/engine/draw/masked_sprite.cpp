/*
 * Shows a picture through the shape of another node. The stencil is first drawn into a canvas of
 * its own, and its quads are then repeated on the real canvas with a shader that looks up the
 * picture by screen position.
 */
#include "engine/draw/masked_sprite.hpp"

#include "engine/draw/paint.hpp"
#include "engine/draw/shader.hpp"

namespace {

// `picture` is the stencil's; `values` leads from a pixel of the screen to its place in `second`.
const Shader THROUGH_STENCIL(R"(
    float cover = texture(picture, uv).a;
    return cover > 0.5 ? texture(second, gl_FragCoord.xy * values.xy + values.zw) * cover * colour.a : vec4(0.0);
)");

Effect projection(const Canvas& canvas, const Picture& picture, const Rect& onStage)
{
    // With a picture 200 wide at 100 on the stage, 0.5 wide in its texture, a density of 2 and a
    // view from 0, pixel 300 is unit 150. That is 50 into the picture, so 0.125 from its left edge
    // in the texture.
    const float across = picture.uv.width / onStage.width;
    const float up = picture.uv.height / onStage.height;
    return {.shader = &THROUGH_STENCIL,
            .texture = picture.texture,
            .values = {across / canvas.density(), up / canvas.density(),
                       picture.uv.x + (canvas.view().x - onStage.x) * across,
                       picture.uv.y + (canvas.view().y - onStage.y) * up}};
}

} // namespace

// The stencil's quads are drawn once more, with this picture's colours.
void MaskedSprite::paint(Canvas& canvas, const Transform& place, Colour colour) const
{
    // The stencil may have gone, or hang nowhere and so have no parent to give its place on the
    // stage.
    if (!stencil_ || !stencil_->parent() || !picture() || !picture()->texture)
        return;
    const Rect onStage = place.bounds(drawnRect(*picture(), pictureRect()));
    if (onStage.empty())
        return;
    static thread_local Canvas shape;
    shape.begin(canvas.view(), canvas.density());
    stencil_->draw(shape, stencil_->parent()->toStage(), colour);

    canvas.useEffect(projection(canvas, *picture(), onStage));
    for (const Canvas::Batch& batch : shape.batches()) {
        // Beyond the picture's rectangle the lookup would leave its part of the texture.
        canvas.pushClip(batch.clip.intersection(onStage));
        for (std::size_t quad = batch.firstQuad; quad < batch.firstQuad + batch.quadCount; ++quad) {
            const auto corners = shape.vertices().subspan(quad * 4, 4);
            canvas.quad(batch.texture, {corners[0], corners[1], corners[2], corners[3]});
        }
        canvas.popClip();
    }
    // Without this, what is drawn next would still go through the stencil's shader.
    canvas.useEffect({});
}
