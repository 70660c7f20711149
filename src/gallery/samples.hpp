// What the sample screens show.
#pragma once

class Node;

namespace gallery {

// Items of all qualities, for tables of galleryCell.
void fillItem(Node& cell, int index);
// Text_amount follows Slider_amount.
void showAmount(const Node& screen);
// Finds the tables of a sample screen and fills them; any other screen gets a few rows in every list.
void fillSample(Node& screen);

} // namespace gallery
