// The heroes and the pet of an expedition: their five slots, the two boxes, and the lists to pick from.
#pragma once

#include "expedition/expedition.hpp"
#include "kit/form.hpp"

namespace expedition {

class Company : private Form
{
public:
    // It proposes who goes along. `changed` hears of every later choice, and whether it was one of heroes.
    Company(Node& screen, Expedition& march, std::function<void(bool heroes)> changed);

    // By their slots. Who is gone is skipped, who is busy leaves his slot empty.
    void takePreset(const std::map<int, HeroId>& preset);

private:
    [[nodiscard]] ItemId usualPet() const;
    void bindSlots();
    void bindBoxes();
    void initHeros(const std::vector<HeroId>& wanted);
    void showSlots() const;
    void change(bool heroes = true);

    void initHeroList();
    void heroClick(HeroId hero);
    void initAnimalsList();
    void animalClick(ItemId pet);

    Expedition& march_;
    const std::function<void(bool heroes)> changed_;
    std::vector<HeroId> heroes_; // the free ones first, and among them the best
    const ItemAmounts pets_;
};

} // namespace expedition
