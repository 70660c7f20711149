// The sea's areas: their buoys, the colours of who holds them, and the tap that sends the fleet there.
#pragma once

#include "kit/owner.hpp"
#include "model/ocean.hpp"
#include "ocean/sea_map.hpp"

namespace ocean {

// The ruler's colour; or two that take turns while the area is fought over; none before its first battle.
[[nodiscard]] std::vector<std::string_view> coloursOf(const OceanManger& war, SeaAreaId area);

class SeaAreas : public Owner
{
public:
    explicit SeaAreas(SeaMap& map);

private:
    struct Area
    {
        const OceanAreaRow& row;
        Image& water;
        Image& overlay;
        float opacity; // of the overlay, when it is fully there
        Node& buoy;
        std::vector<std::string_view> colours{};
    };
    void show();
    static void setAreaBox(const Area& area);
    void select(const Area& area);
    void endPulse();

    SeaMap& map_;
    std::vector<Area> areas_;
    Node* pulsing_ = nullptr;
    SeaAreaId current_;
};

} // namespace ocean
