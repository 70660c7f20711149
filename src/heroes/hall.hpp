// The hall that four screens share: cards at the left, and the selected hero at the right.
#pragma once

#include "data/player/heroes.hpp"
#include "kit/screen.hpp"

namespace heroes {

class Hall : public Screen
{
protected:
    Hall();

    // Fills the grid, as often as anything changes. The selection stays with its hero, or goes to the first.
    // With `others`, both groups get their headings.
    void showCards(std::vector<HeroId> first, std::optional<std::vector<HeroId>> others = {});
    // Also brings the card into view. Nothing happens for a hero who isn't listed.
    void setAppoint(HeroId hero);
    [[nodiscard]] HeroId selected() const { return selected_; }
    [[nodiscard]] Node* cardOf(HeroId hero) const;

    virtual void fillCard(Node& card, HeroId hero);
    // What a screen shows of the selected hero besides his picture, figures and skills.
    virtual void showActions(HeroId) {}

private:
    void showGroup(std::string_view name, const std::vector<HeroId>& heroes);
    void onSelectCell(HeroId hero);
    void setHeroInfoPanel();

    std::map<HeroId, Node*> cards_;
    HeroId selected_;
};

// The lord's heroes and those whom he could have, with nothing to do but look.
void openGallery();

} // namespace heroes
