// Marching columns as small formations. They show which kinds of soldiers march, not how many. The origin of
// each is where its leader stands.
//
//     auto& column = layer.make<TroopsAniNode>(getHeroInTroopsFront(line.hero), line.army);
//     column.setAniPosition(from, to);
//     column.doAction(MANI_STATE_MOVE, getDirPTP(from, to));
#pragma once

#include "data/map/cells.hpp"
#include "game/actors/actor.hpp"
#include "kit/node_pool.hpp"

// The first of a march's heroes, if the tables know him; else none.
[[nodiscard]] HeroId getHeroInTroopsFront(const std::vector<HeroId>& heroes);

class TroopsAniNode : public Node
{
public:
    struct Slot
    {
        std::int64_t id = 0; // the soldier's row; the hero's model number
        Vec2 place{};        // while the formation goes down the screen
        float scale = 1;
        Actor* model = nullptr;
    };

    // With an id of none there is no such leader.
    TroopsAniNode(HeroId hero, const std::optional<std::vector<SoldierId>>& armys, SoldierId godGeneral = {});

    // The soldiers trail behind their leader on that way, and all stay upright.
    void setAniPosition(Vec2 origin, Vec2 destination);
    void doAction(std::string_view action, std::optional<Facing> direction = {});
    // Leaves the figures to the next formation; this one is empty then.
    void purge();

    [[nodiscard]] const std::vector<Slot>& troops() const { return troops_; }
    [[nodiscard]] const std::optional<Slot>& general() const { return general_; }

private:
    void addModel(Slot& slot, PoolKind kind, std::string_view armature);

    std::vector<Slot> troops_;
    std::optional<Slot> general_;
};

// One side of a god-generals' battle: the god-general, and six armies in two files behind him.
class HeroTroopsAniNode : public Node
{
public:
    struct Army
    {
        std::vector<SoldierId> soldiers;
        std::string name{}; // "[OAK]Rowan"; without one it has no plate
        FlagId flag{};
    };

    // The god-general is hidden until the column sets out.
    HeroTroopsAniNode(SoldierId godGeneral, Vec2 ori, Vec2 tag);

    // Each takes the place with its number, if that is free.
    void addArmys(const std::vector<Army>& armies);
    void armyMoveEffect(); // nameless armies fill the places that are left
    void doAction(std::string_view action, std::optional<Facing> direction = {});
    void heroOutAni(); // the burst in which the god-general appears
    // All close in on the enemy, who stands at that angle from the right, against the clock.
    void armyMove(Seconds time, float degrees);

    [[nodiscard]] Node& heroNode() { return heroNode_; }
    [[nodiscard]] Actor* heroAni() const { return heroAni_; } // nullptr for a god-general without a row

private:
    struct Group
    {
        TroopsAniNode* troops;
        Node* plate;
    };
    void addGroup(const Army& army);

    const Vec2 ori_;
    const Vec2 tag_;
    Node& heroNode_;
    Actor* heroAni_ = nullptr;
    std::vector<Group> groups_;
};
