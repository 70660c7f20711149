// What one frame looks like: quads in the order in which the tree drew them, cut into batches that each go to
// the graphics card in one call. Plain data, filled by the nodes, drawn by the renderer.
#pragma once

#include "engine/base/colour.hpp"
#include "engine/base/geometry.hpp"

#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

class Texture;
class Shader;

enum class Look : std::uint8_t {
    Plain,
    Grey,  // 0.299 r + 0.587 g + 0.114 b
    Glyph, // the texture holds only coverage; the vertex gives the colour
};

struct Vertex
{
    float x, y;
    float u, v;
    Colour colour;
    std::uint8_t slot; // which of the batch's textures
    Look look;
    std::uint16_t unused;
};

class Canvas
{
public:
    static constexpr std::size_t SLOTS = 8;

    struct Batch
    {
        std::array<const Texture*, SLOTS> textures{};
        std::uint8_t textureCount = 0;
        const Shader* shader = nullptr; // none: the renderer's own
        Rect clip;
        std::uint32_t firstQuad = 0;
        std::uint32_t quadCount = 0;
    };

    // Forgets the last frame. `view` is the visible rectangle in design units.
    void begin(const Rect& view);

    void quad(const Texture* texture, const Transform& place, const Rect& where, const Rect& uv, Colour colour,
              Look look = Look::Plain)
    {
        const std::uint8_t slot = slotOf(texture);
        Vertex* corner = nextQuad();
        const Vec2 origin = place({where.x, where.y});
        const Vec2 along{place.a * where.width, place.b * where.width};
        const Vec2 up{place.c * where.height, place.d * where.height};
        corner[0] = {origin.x, origin.y, uv.x, uv.y, colour, slot, look, 0};
        corner[1] = {origin.x + along.x, origin.y + along.y, uv.right(), uv.y, colour, slot, look, 0};
        corner[2] = {origin.x + along.x + up.x, origin.y + along.y + up.y, uv.right(), uv.top(), colour, slot,
                     look, 0};
        corner[3] = {origin.x + up.x, origin.y + up.y, uv.x, uv.top(), colour, slot, look, 0};
    }
    // Four corners of any shape, counter-clockwise from the lower left; their slot is set here.
    void quad(const Texture* texture, const std::array<Vertex, 4>& corners);

    // Everything until the matching pop is cut at this rectangle too.
    void pushClip(const Rect& clip);
    void popClip();
    [[nodiscard]] const Rect& clip() const { return clips_.back(); }
    [[nodiscard]] bool shows(const Rect& bounds) const { return clips_.back().overlaps(bounds); }

    // Quads go through this shader until the next call; nullptr for the renderer's own.
    void useShader(const Shader* shader);

    [[nodiscard]] std::span<const Vertex> vertices() const { return {vertices_.get(), std::size_t(quads_) * 4}; }
    [[nodiscard]] std::span<const Batch> batches() const { return batches_; }

private:
    std::uint8_t slotOf(const Texture* texture)
    {
        Batch& batch = batches_.back();
        for (std::uint8_t i = 0; i < batch.textureCount; ++i)
            if (batch.textures[i] == texture)
                return i;
        return addTexture(texture);
    }
    Vertex* nextQuad()
    {
        if (quads_ == room_)
            makeRoom();
        ++batches_.back().quadCount;
        return &vertices_[std::size_t(quads_++) * 4];
    }
    std::uint8_t addTexture(const Texture* texture);
    void startBatch();
    void makeRoom();

    std::unique_ptr<Vertex[]> vertices_;
    std::uint32_t quads_ = 0;
    std::uint32_t room_ = 0;
    std::vector<Batch> batches_{1};
    std::vector<Rect> clips_{1};
    const Shader* shader_ = nullptr;
};
