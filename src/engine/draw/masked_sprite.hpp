// An upright picture that is seen only where another node is more than half opaque.
#pragma once

#include "engine/draw/sprite.hpp"

class MaskedSprite : public Sprite
{
public:
    MaskedSprite(std::string_view picture, Node& stencil) : Sprite(picture), stencil_(&stencil) {}

protected:
    MaskedSprite(const MaskedSprite&) = default;
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new MaskedSprite(*this)); }
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;

private:
    Weak<Node> stencil_;
};
