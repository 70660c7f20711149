// What one frame looks like: quads in the order in which the tree drew them, cut into batches that each go to
// the graphics card in one call. Plain data, filled by the nodes, drawn by the renderer.
#pragma once

#include "engine/base/colour.hpp"
#include "engine/base/geometry.hpp"

#include <algorithm>
#include <array>
#include <cstdint>
#include <memory>
#include <span>
#include <vector>

class Texture;
class Shader;

enum class Look : std::uint8_t
{
    Plain,
    Grey, // 0.299 r + 0.587 g + 0.114 b
};

struct Vertex
{
    float x, y;
    float u, v;
    Colour colour; // multiplied by its alpha
};

// A shader program of somebody's own, with what it reads besides the picture.
struct Effect
{
    const Shader* shader = nullptr; // none: the renderer's own
    Texture* texture = nullptr;
    std::array<float, 4> values{};

    friend bool operator==(const Effect&, const Effect&) = default;
};

class Canvas
{
public:
    // One texture each: choosing among several for every pixel costs more than another call does.
    struct Batch
    {
        Texture* texture = nullptr;
        bool grey = false;
        Effect effect;
        Rect clip;
        std::uint32_t firstQuad = 0;
        std::uint32_t quadCount = 0;

        friend bool operator==(const Batch&, const Batch&) = default;
    };

    // Forgets the last frame. `view` is the visible rectangle in design units, `density` the pixels of each.
    void begin(const Rect& view, float density = 1);
    [[nodiscard]] const Rect& view() const { return clips_.front(); }
    [[nodiscard]] float density() const { return density_; }

    // Without a texture the quad is plain colour.
    void quad(Texture* texture, const Transform& place, const Rect& where, const Rect& uv, Colour colour,
              Look look = Look::Plain)
    {
        Vertex* corner = nextQuad(texture, look == Look::Grey);
        const Colour paint = multiplied(colour);
        const Vec2 origin = place({where.x, where.y});
        const Vec2 along{place.a * where.width, place.b * where.width};
        const Vec2 up{place.c * where.height, place.d * where.height};
        corner[0] = {origin.x, origin.y, uv.x, uv.y, paint};
        corner[1] = {origin.x + along.x, origin.y + along.y, uv.right(), uv.y, paint};
        corner[2] = {origin.x + along.x + up.x, origin.y + along.y + up.y, uv.right(), uv.top(), paint};
        corner[3] = {origin.x + up.x, origin.y + up.y, uv.x, uv.top(), paint};
    }
    // Four corners of any shape, counter-clockwise from the lower left.
    void quad(Texture* texture, const std::array<Vertex, 4>& corners, bool grey = false)
    {
        std::copy(corners.begin(), corners.end(), nextQuad(texture, grey));
    }
    // As a vertex has it.
    [[nodiscard]] static Colour multiplied(Colour colour)
    {
        const auto part = [&](std::uint8_t channel) {
            return std::uint8_t((channel * colour.a * 257 + 32768) >> 16);
        };
        return {part(colour.r), part(colour.g), part(colour.b), colour.a};
    }

    // Everything until the matching pop is cut at this rectangle too.
    void pushClip(const Rect& clip);
    void popClip();
    [[nodiscard]] const Rect& clip() const { return clips_.back(); }
    [[nodiscard]] bool shows(const Rect& bounds) const { return clips_.back().overlaps(bounds); }

    // What was drawn so far can't be seen any more.
    void cover();

    // Quads go through this shader until the next call; {} for the renderer's own.
    void useEffect(const Effect& effect);

    [[nodiscard]] std::span<const Vertex> vertices() const
    {
        return {vertices_.get(), std::size_t(quads_) * 4};
    }
    [[nodiscard]] std::span<const Batch> batches() const { return batches_; }

private:
    Vertex* nextQuad(Texture* texture, bool grey)
    {
        if (texture != batches_.back().texture || grey != batches_.back().grey)
            changeTexture(texture, grey);
        if (quads_ == room_)
            makeRoom();
        ++batches_.back().quadCount;
        return &vertices_[std::size_t(quads_++) * 4];
    }
    void changeTexture(Texture* texture, bool grey);
    void startBatch();
    void makeRoom();

    std::unique_ptr<Vertex[]> vertices_;
    std::uint32_t quads_ = 0;
    std::uint32_t room_ = 0;
    std::vector<Batch> batches_{1};
    std::vector<Rect> clips_{1};
    Effect effect_;
    float density_ = 1;
};
