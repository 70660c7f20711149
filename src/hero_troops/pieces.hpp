// What the screens of the troop of heroes have in common.
#pragma once

#include "data/config/hero_tasks.hpp"
#include "data/map/marches.hpp"
#include "data/player/hero_tasks.hpp"
#include "kit/screen.hpp"
#include "rules/marches.hpp"

namespace hero_troops {

inline constexpr Seconds GLIDE = 0.25s;

// Both give nullptr while the lord has none.
[[nodiscard]] const HeroTroopLineData* ownTroop();
[[nodiscard]] const PveTaskData* ownTask();
[[nodiscard]] bool troopDoes(HeroTroopAction action);

using HeroSlots = std::array<HeroId, HEROES_IN_A_MARCH>; // a place may be empty
enum class Preferring
{
    Best,
    Humblest
};
// The heroes of the troop; without one, the free heroes who would be offered for it.
[[nodiscard]] HeroSlots companyOf(Preferring preferring = Preferring::Best);
[[nodiscard]] std::int64_t powerOf(const HeroSlots& company);

// What the lord's heroes are to do: see msg::servantTroopsStateChange.
[[nodiscard]] Request orderTo(std::string_view heroes, Tile tile, Tile from, HeroTroopAction action,
                              std::optional<HeroTroopAction> onArrival = {}, int digs = 0);
// The lord's troop, which must stand by, goes there.
[[nodiscard]] Request moveTo(Tile tile, std::optional<HeroTroopAction> onArrival = {});
[[nodiscard]] Request returnHome(std::string_view heroes);

// Fills a column with a task's goals; with `progress` they tell how far each has come.
enum class Counting
{
    AsTold,
    UpToTheGoal
};
void showGoals(Node& column, const HeroTaskRow& task, const Json* progress,
               Counting counting = Counting::AsTold);

// A screen with a troopStage.layout. Its heroes can be changed as long as the lord has no troop.
class TroopScreen : public Screen
{
protected:
    TroopScreen(std::string_view layout, const ScreenSetup& setup, Preferring preferring);

    [[nodiscard]] const HeroSlots& company() const { return company_; }
    [[nodiscard]] bool canMarch() const { return company_ != HeroSlots{}; }
    virtual void companyChanged() {}

private:
    void showCompany();
    void tapSlot(std::size_t slot);
    void setHeroItem(std::size_t slot, HeroId hero);
    [[nodiscard]] std::vector<HeroId> candidates() const;

    HeroSlots company_;
};

void openTaskBoard(Tile cityState);
// Closes when the troop has been sent, or has ended its digs. `tile` is where it is to dig next, if anywhere.
void openDigging(std::optional<Tile> tile);
[[nodiscard]] bool isWorkShown();

} // namespace hero_troops
