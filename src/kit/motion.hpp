// How screens and their parts move. All of it lives in the nodes' actions and ends with them.
#pragma once

#include "data/ids.hpp"
#include "engine/ui/widget.hpp"

// A panel pops up; `screen` takes no taps until it stands. And the way back, after which `then` is called.
void showLayer(Widget& screen, Node& panel);
void hideLayer(Widget& screen, Node& panel, std::function<void()> then);

// A panel leaves to the left, another one comes in from the right. Nothing can be tapped meanwhile.
void leftOut(Node& out);
void RightIn(Node& in);
void leftOutRightIn(Node& out, Node& in);

// The node turns like a card; `back` appears when its edge is seen.
void turnNode(Node& node, Node& back);

// For ever, until the node's actions are stopped:
void blink(Node& node);
void nod(Node& badge);      // now and then
void wobble(Node& node);    // shakes now and then
void orbitFlip(Node& node); // turns now and then
void aroundNodeMove(Node& node, const Node& around);

// What is selected gets darker and brighter, until stopClickAni.
void clickAni(Node& node);
void stopClickAni(Node& node);
// Three slow pulses, then `then`.
void clickAni(Node& node, std::function<void()> then);

// A reward rises from the node that earned it: its picture and "x12".
void GoodsSpecific(Node& from, ItemId item, std::int64_t count);
