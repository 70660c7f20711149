// What the screen of enhancing opens above itself.
#pragma once

#include "data/player/items.hpp"
#include "kit/screen.hpp"
#include "kit/selection_grid.hpp"

namespace archaeology {

// One hole after the other.
class AdditionRefinedView : public Screen
{
public:
    explicit AdditionRefinedView(StackId artifact);

private:
    void updateEquipDetail();
    void refine();
    void playAnimation();

    const StackId uid_;
};

// A scroll rolls new magic, which the player takes or leaves.
class AdditionAttribView : public Screen
{
public:
    AdditionAttribView(StackId artifact, ItemId scroll);

private:
    enum class State
    {
        Ready,
        Rolling,
        Deciding
    };

    void enter(State state);
    void updateEquipAttributes();
    void showList(std::string_view list, const std::vector<Attribute>& attributes);
    void roll();
    void playAdditionAnimation(std::size_t step);

    const StackId uid_;
    const ItemId scroll_;
    State state_ = State::Ready;
    bool showsRolled_ = false;
};

// Artifacts become materials again.
class AdditionBreakView : public Screen
{
public:
    AdditionBreakView();

private:
    void updateEquipDetail(std::optional<StackId> uid);
    void decompose(StackId uid);
    void showItemsAddEffect(const ItemAmounts& items);

    SelectionGrid<StackId> grid_;
};

} // namespace archaeology
