// A march while it is put together: who goes, and what follows from that. The screen only shows it.
#pragma once

#include "expedition/selection.hpp"
#include "game/open/marches.hpp"
#include "net/request.hpp"
#include "rules/marches.hpp"

namespace expedition {

class Expedition
{
public:
    explicit Expedition(MarchPlan wanted);

    const MarchPlan plan;
    Selection soldiers;
    std::array<HeroId, HEROES_IN_A_MARCH> heroes{}; // by their slots; diggers take none, and no pet
    ItemId pet;
    int digs = 0; // none until a count is chosen

    [[nodiscard]] bool isDig() const { return plan.status == EXPED_STATE_ARCH; }
    [[nodiscard]] bool joinsRally() const;
    [[nodiscard]] bool isRally() const;
    // What lies at the target, as far as the shown map knows.
    [[nodiscard]] const MapCellData* cell() const;
    [[nodiscard]] const MapEventRow* event() const;

    // Of the lord's marches; the room of a stronghold or a rally; and the less of the two.
    [[nodiscard]] std::int64_t maxArmy() const;
    [[nodiscard]] std::optional<std::int64_t> room() const;
    [[nodiscard]] std::int64_t limit() const;

    [[nodiscard]] double distance() const;
    [[nodiscard]] int speed() const;
    [[nodiscard]] double getSpeedAddByMarchType() const;
    [[nodiscard]] std::chrono::seconds getMarchTime() const;
    [[nodiscard]] std::int64_t load() const;
    [[nodiscard]] std::int64_t stamina() const;

    // Who stand at its start change while it is put together: others attack, train and come home. Tells
    // whether they have.
    bool followArmy();
    // As many as the carriage or the digs need, else all that find room.
    void autoSelectArmyByExpedType();
    void saveTroopsState() const;
    [[nodiscard]] Request request(bool endsProtection) const;

private:
    [[nodiscard]] SoldierCounts armyAtStart() const;
    [[nodiscard]] std::int64_t wantedLoad() const;

    const bool leavesStronghold_;
    SoldierCounts army_;
};

[[nodiscard]] std::int64_t marchSlots();
[[nodiscard]] std::int64_t freeMarchSlots();
// The lord's, and how many of each.
[[nodiscard]] ItemAmounts ownPets();

} // namespace expedition
