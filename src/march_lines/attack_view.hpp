// A formation that breaks up before its target: its soldiers and its hero run to places around it and attack
// it again and again. No march does so yet; the gallery shows it.
#pragma once

#include "game/actors/formation.hpp"

namespace march_lines {

class SoliderAdvance;

class SoliderAttackView : public Node
{
public:
    static constexpr float DIS = 300; // before the target: here it takes the formation's place

    // Both places lie in the space of the parent that it gets. It is hidden until it plays.
    SoliderAttackView(const TroopsAniNode& formation, Vec2 origin, Vec2 target);
    void playActtack();

private:
    std::map<float, std::vector<SoliderAdvance*>> disTance_; // the attackers, by how far they keep off
    float angle_;                                            // of the march
};

} // namespace march_lines
