// The appointments while the player edits them. The server hears of them when he is done.
#pragma once

#include "model/city.hpp"
#include "net/msg/heroes.hpp"

namespace heroes {

// A kind of building, as it was when the appointments came.
struct Office
{
    const BuildingRow* def = nullptr;
    BuildingState state = BuildingState::BUILDINGSTATE_NORMAL;
    std::vector<HeroId> heros; // by slot; no id in an empty one

    // Then its heroes stay as they are.
    [[nodiscard]] bool isBusy() const { return state != BuildingState::BUILDINGSTATE_NORMAL; }
};

class Offices
{
public:
    // Leaves out what the lord lacks: kinds of buildings, slots, heroes.
    explicit Offices(const Appointments& appointments);

    [[nodiscard]] std::vector<Office*> ofTab(int militaryOrInter);
    // nullptr for a hero without a post.
    [[nodiscard]] Office* officeOf(HeroId hero);
    // The best first.
    [[nodiscard]] std::vector<HeroId> freeHeroes();
    [[nodiscard]] Appointments sendList() const;

    // The hero leaves his former post, and whoever had the slot becomes free.
    void appoint(HeroId hero, Office& office, std::size_t slot);
    void dismiss(HeroId hero);
    // Both leave busy buildings alone.
    void dismissAll();
    void appointAll(Office* first, int militaryOrInter);

private:
    std::vector<Office> offices_;
};

// Sends the whole set. What a lost connection swallows is told, and sent again with the next one.
void saveAppointments(const Appointments& appointments);

} // namespace heroes
