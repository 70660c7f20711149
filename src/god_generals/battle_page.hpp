// The battle's page of the hall: both god-generals, the state of their battle, and the way into it.
#pragma once

#include "data/config/god_generals.hpp"
#include "kit/screen.hpp"
#include "net/march_status.hpp"

namespace god_generals {

class GodGeneralBattle : public Screen
{
public:
    // From the answer to msg::godGeneralBattle, in the hall of that fort. It asks again by itself.
    GodGeneralBattle(const Json& reply, FortId fort);

private:
    void show(const Json& reply);
    void showSide(std::size_t side, const Json& sides);
    void showResult(const Json& sides);
    void signUp(SoldierId godGeneral);
    void join(Tile target);

    MarchStatus status_ = GODGENERAL_OVER;
};

// A god-general whole, and his sky, by his row of the soldiers.
[[nodiscard]] std::string figureOf(SoldierId godGeneral);
[[nodiscard]] std::string skyOf(SoldierId godGeneral);

} // namespace god_generals
