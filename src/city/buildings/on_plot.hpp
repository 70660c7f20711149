// What stands on a plot of the city: its picture, and the signs over it. These have a layer of their own, so
// that no neighbour covers them.
#pragma once

#include "engine/ui/image.hpp"
#include "engine/ui/panel.hpp"

class CityView;
struct CityPlot;

class OnPlot
{
public:
    // The nodes are called "building_30001001" and "signs_30001001" in tests and for the tutorial.
    OnPlot(CityView& city, const CityPlot& plot, std::string_view name, std::string_view signs);

    void show(std::string_view picture);
    void remove() const;

    [[nodiscard]] Image& picture() const { return *picture_; }
    [[nodiscard]] Panel& signs() const { return *signs_; }

private:
    const CityPlot* plot_;
    Image* picture_;
    Panel* signs_;
};

// A badge over the first building of a kind, beside those of its work; nullptr while none stands.
[[nodiscard]] Node* badgeOver(std::string_view type, std::string_view layout);

// How a bubble calls for a tap, for ever.
void bob(Node& bubble);
