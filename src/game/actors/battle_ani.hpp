// The flash of a battle: dust and swords, twice, and then it is gone by itself.
#pragma once

#include "engine/anim/armature.hpp"

class BattleAni : public Armature
{
public:
    BattleAni() : Armature("scene_battle1")
    {
        setName("battleAni");
        setScale(1.3f);
        play(0, Repeat::Loop);
        onLoop([this] {
            if (++loopnum_ == 2)
                remove();
        });
    }

private:
    int loopnum_ = 0;
};
