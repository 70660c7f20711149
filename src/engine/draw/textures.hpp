// All pictures of the game, by name: "icon/food" is first sought in the sheets, then as a file. A picture
// that is nowhere shows its name on a plain tile and is listed once in the log.
//
// Only names and measures are known at first; the pixels come from the disk when a picture is first drawn, or
// before that through `preload`, which decodes on other threads. All of this works without a window too.
#pragma once

#include "engine/base/geometry.hpp"
#include "engine/scene/job.hpp"

#include <cstddef>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class Texture;
namespace art {
struct Frame;
}

// One picture and where it lies in its texture. References stay good for as long as the program runs.
struct Picture
{
    Texture* texture = nullptr;
    Rect uv;       // upside down, since rows in a texture run from the top
    Size size;     // in units; shadows and the like may reach beyond it
    Rect drawn;    // what the texture holds of it, seen from the lower left corner of `size`
    float air = 0; // how far the whole drawing reaches beyond `size` on every side
    Vec2 slice; // what stays unstretched at left and right, below and above, counted from the drawing's edge
    bool sliced = false;
    std::string_view missing; // the name, where there is no such picture
    const art::Frame* frame = nullptr;

    // Whether a point, seen from the lower left corner, lies on something that can be seen.
    [[nodiscard]] bool hit(Vec2 point) const;
};

class Textures
{
public:
    Textures();
    ~Textures();
    Textures(const Textures&) = delete;
    Textures& operator=(const Textures&) = delete;

    [[nodiscard]] const Picture& picture(std::string_view name);
    [[nodiscard]] bool has(std::string_view name);

    // Brings the pixels of these pictures to the graphics card; false if one of them could not be had.
    // "icon/*" stands for all whose names begin so. Start it with stage.jobs().start(…).
    [[nodiscard]] Job preload(std::vector<std::string> names);
    // A window leaves out what isn't loaded yet, and says here whether its last frame did.
    void setLagging(bool lagging) { lagging_ = lagging; }
    [[nodiscard]] bool lagging() const { return lagging_; }

    // Frees the pixels; who draws the picture again loads them again.
    void drop(std::string_view name);
    void dropAll();
    // Frees what has gone through so many calls, this one included, without being drawn or loaded ahead.
    void dropUnused(int calls);
    [[nodiscard]] std::size_t bytes() const;

private:
    struct Store;
    std::unique_ptr<Store> store_;
    bool lagging_ = false;
};

// The pictures that all windows share.
[[nodiscard]] Textures& textures();

// As Textures::preload. A texture may be named twice; nullptr is passed over.
[[nodiscard]] Job preloadTextures(std::vector<Texture*> wanted);
