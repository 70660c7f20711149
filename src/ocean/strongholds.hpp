// The strongholds of the area where the player's fleet lies, and his own battles for them.
#pragma once

#include "kit/owner.hpp"
#include "ocean/sea_map.hpp"

namespace ocean {

struct StrongholdTapped
{
    ShipNpcId id;
    Tile point;
};

// Its figure, in place of what `holder` held.
void showFigureOf(Node& holder, const ShipNpcRow& stronghold);

class SeaStrongholds : public Owner
{
public:
    explicit SeaStrongholds(SeaMap& map);

private:
    void addMarker(ShipNpcId id, Tile point);
    void playBattle(const Json& result);

    SeaMap& map_;
    std::map<ShipNpcId, Node*> markers_;
};

} // namespace ocean
