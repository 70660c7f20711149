// Prices in resources, held against what the lord has.
//
//     keepFresh([this] { showCosts(the("Panel_costs"), price()); });
//     onClick("Button_train", [this] { if (checkEnough(price())) send(…); });
#pragma once

#include "data/resources.hpp"
#include "kit/opener.hpp"
#include "kit/pieces.hpp"

class Screen;

// The things that bring a resource, by its key.
inline constinit Opener<std::string_view> openResourceItems;

// A line for each resource that the price holds; its plus leads to more.
[[nodiscard]] std::vector<Cost> costsOf(const Stock& price);
// Fills a column or grid with them. `layout` may be any that has the widgets of costLine.
void showCosts(Node& holder, const Stock& price, std::string_view layout = "costLine");

// Asked where a resource is lacking: whoever knows of some that only has to be collected says so.
struct ResourceLacking
{
    const Resource& resource;
    bool& waits;
};

[[nodiscard]] bool isEnough(const Stock& price);
// The dialog that names the first resource that is lacking; nullptr when there is enough.
Screen* tellShortage(const Stock& price);
