// What the profile opens above itself.
#pragma once

#include "data/player/items.hpp"
#include "kit/screen.hpp"
#include "kit/selection_grid.hpp"

namespace lord {

// All of the lord's properties, in sections.
class LordMoreInfoView : public Screen
{
public:
    LordMoreInfoView();
};

// The plain portrait or a hero's head. The choice goes to the server when it closes.
class SelectLeaderIconsView : public Screen
{
public:
    SelectLeaderIconsView();

private:
    void onExit() override;
    void showEntry(const Form& entry, HeroId hero) const;

    HeroId selection_;
    bool hasChosen_ = false;
};

// What a people is good at.
class CountyInfoLayer : public Screen
{
public:
    explicit CountyInfoLayer(CountryId country);

private:
    void playCountryMusic(CountryId country);
};

struct GearSlot
{
    ItemUse use;
    std::string_view widget; // in the profile
    std::string_view label;  // a text's key
    std::string_view shade;  // of what belongs there
};

// Which piece is worn in a slot.
class LordChooseEquipView : public Screen
{
public:
    explicit LordChooseEquipView(const GearSlot& slot);

private:
    void setEquipInfo(std::optional<StackId> uid);
    void toggle();
    void tellChange(const EtcItemData& piece) const;

    const ItemUse use_;
    bool takesOff_ = false; // what the last tap on the button has asked for
    SelectionGrid<StackId> grid_;
};

} // namespace lord
