// A hand that shows where to tap.
//
//     pointAt(the<Button>("Button_go"));
#pragma once

#include "engine/base/weak.hpp"
#include "engine/scene/node.hpp"

// It forces nothing: the next touch, wherever it lands, does its work and sends the hand away. So does the
// end of the target. There is at most one, and none while the tutorial leads.
void pointAt(Node& target);

// The hand and its ring alone, for a layer that fills the scene.
class Hand : public Node
{
public:
    Hand();
    // In the units of the stage. Near an edge the hand comes from the other side.
    void place(const Rect& target, Size window);

private:
    Node& ring_;
    Node& arm_;
};

// Whether a finger at that place would get to the target or what holds it, were it not for `layer` above it.
[[nodiscard]] bool reaches(Vec2 place, const Node& target, const Node& layer);
