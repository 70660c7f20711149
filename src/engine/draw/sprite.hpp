// One picture as a node.
#pragma once

#include "engine/draw/textures.hpp"
#include "engine/scene/node.hpp"

// How a picture lies in a node of another size. Its proportions stay, unless it is stretched.
enum class Fit : std::uint8_t
{
    Inside, // as large as fits, in the middle
    Cover,  // no part of the node stays free; the rest of the picture is cut off
    Stretch,
};

class Sprite : public Node
{
public:
    Sprite() { setPaints(true); }
    // As large as the picture is.
    explicit Sprite(std::string_view picture);

    // The node keeps its size; a node without one gets the picture's.
    void setPicture(std::string_view name);
    // The node becomes as large as the picture.
    void setPictureAndSize(std::string_view name);
    // nullptr while the sprite shows nothing.
    [[nodiscard]] const Picture* picture() const { return picture_; }
    void setFit(Fit fit);
    // Cuts the corners off; half of the shorter side, or more, makes a circle of a square.
    void setRadius(float radius) { radius_ = radius; }
    void setGrey(bool grey) { grey_ = grey; }
    [[nodiscard]] bool grey() const { return grey_; }
    // Only what can be seen of the picture is hit, not the clear parts of its rectangle.
    void setHitsPicture(bool picture) { hitsPicture_ = picture; }
    [[nodiscard]] bool hit(Vec2 own) const override;

protected:
    Sprite(const Sprite&) = default;
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new Sprite(*this)); }
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;
    void onResize() override;
    // Where the picture's own rectangle lies in the node.
    [[nodiscard]] Rect pictureRect() const;

private:
    void updateReach();

    const Picture* picture_ = nullptr;
    Fit fit_ = Fit::Inside;
    float radius_ = 0;
    bool grey_ = false;
    bool hitsPicture_ = false;
};

// Shows a sector of its picture: from the top, clockwise.
class RadialProgress : public Sprite
{
public:
    using Sprite::Sprite;
    void setProgress(float progress) { progress_ = std::clamp(progress, 0.f, 1.f); }
    [[nodiscard]] float progress() const { return progress_; }

protected:
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new RadialProgress(*this)); }
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;

private:
    float progress_ = 1;
};

// Loads the pictures of all sprites in and below a node ahead, the hidden ones too.
[[nodiscard]] Job preloadPictures(const Node& root);
