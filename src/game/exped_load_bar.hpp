// What floats above a march: its heroes' faces, its time, and for the heroes of others whose they are.
#pragma once

#include "data/map/marches.hpp"
#include "engine/scene/node.hpp"

class Form;

// Its origin is the middle of its lower edge.
class ExpedLoadBar : public Node
{
public:
    explicit ExpedLoadBar(const MarchLine& line);
    // `pet` goes with the lord's own heroes.
    ExpedLoadBar(const HeroTroopLineData& troop, ItemId pet);

    void updateTime(const EndTime& end);

private:
    Node& layout_;
};

// Fills a marchOwner.layout. A flag that the table lacks is left out.
void showOwnerPlate(Node& plate, std::string_view name, FlagId flag = {});
// How long the present round of an exploration has lasted, in a text and a bar; it begins anew by itself.
void showExploreTime(const Form& form, std::string_view text, std::string_view bar,
                     const HeroTroopLineData& troop);
