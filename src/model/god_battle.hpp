// The god-generals' battle on the home world, as its server has told of it.
#pragma once

#include "data/config/god_generals.hpp"
#include "data/map/marches.hpp"
#include "data/tagged_name.hpp"

// The armies that have gathered around one god-general.
struct GodGeneralHost
{
    struct Army
    {
        std::string fsn; // its alliance's short name
        std::string na;
        FlagId flag;
        std::vector<std::pair<SoldierId, std::int64_t>> ls;

        [[nodiscard]] std::string taggedName() const { return ::taggedName(fsn, na); }
    };

    MarchId tid; // of his column
    SoldierId hid;
    std::int64_t num = 0;
    std::vector<Army> list;
};

// `session().user.get<GodBattlePart>()`
struct GodBattlePart
{
    const GodFightRow* fight = nullptr; // none while no battle is announced
    bool isEnd = true;
    SoldierId heroId; // whom the lord's alliance supports
    std::vector<GodGeneralHost> hosts;

    [[nodiscard]] bool runs() const { return fight && !isEnd; }
    // nullptr while he supports nobody.
    [[nodiscard]] const GodGeneralHost* godGeneralArmyList() const;
};
