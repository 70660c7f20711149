// Many small pictures that fly, turn and fade; `art/particles/<name>.txt` says how. They start anywhere in
// the node's rectangle. A burst removes its node when the last one is gone; a stream goes on until the node
// is removed.
#pragma once

#include "engine/scene/node.hpp"

#include <vector>

struct ParticleKind;

class Particles : public Node
{
public:
    explicit Particles(std::string_view kind);
    // Laid over the pictures' own colours.
    void setColour(Colour colour) { colour_ = colour; }

protected:
    Particles(const Particles& other);
    [[nodiscard]] NodePtr copy() const override { return NodePtr(new Particles(*this)); }
    void paint(Canvas& canvas, const Transform& place, Colour colour) const override;

private:
    struct Particle
    {
        Vec2 position;
        Vec2 speed;
        float age = 0;
        float life = 1;
        float size = 1;
        float angle = 0; // in degrees, anticlockwise
        float spin = 0;
    };
    class Flight;
    void advance(float seconds);
    void throwOne();

    const ParticleKind* kind_; // kept until the program ends
    std::vector<Particle> particles_;
    Colour colour_ = WHITE;
    float due_ = 0; // particles that a stream owes
};
