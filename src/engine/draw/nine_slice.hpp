// A picture that fills any size: its corners stay as they are, edges and middle are stretched. The node's
// rectangle is the widget's; shadow and lip of the drawing lie outside of it.
#pragma once

#include "engine/draw/textures.hpp"
#include "engine/scene/node.hpp"

class NineSlice : public Node
{
public:
    NineSlice() { setPaints(true); }
    explicit NineSlice(std::string_view picture, Size size = {});

    // A node without a size gets the picture's.
    void setPicture(std::string_view name);
    [[nodiscard]] const Picture* picture() const { return picture_; }
    void setGrey(bool grey) { grey_ = grey; }

protected:
    NineSlice(const NineSlice&) = default;
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new NineSlice(*this)); }
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;

private:
    const Picture* picture_ = nullptr;
    bool grey_ = false;
};
