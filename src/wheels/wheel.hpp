// A wheel of prizes. Plate and pointer make whole turns against each other; then the pointer alone goes on to
// the prize that the server has chosen.
#pragma once

#include "data/config/items.hpp"
#include "kit/form.hpp"

#include <span>

namespace wheels {

using Prize = ItemAmounts::value_type;

struct WheelKind
{
    int slots;
    std::span<const float> turns; // the seconds of each
    Seconds landing;
    int offsets; // the pointer rests less than so many degrees from the middle of a slot
};

class Wheel
{
public:
    // `panel` holds "Panel_plate" with the slots "Node_1" and on, clockwise from the top, and
    // "Image_pointer".
    Wheel(Panel& panel, const WheelKind& kind, ItemAmounts prizes);

    // A prize that no slot holds has no landing. `stopped` isn't called once the panel is gone.
    void spinTo(const Prize& prize, std::function<void()> stopped);
    [[nodiscard]] bool isTurning() const { return turning_; }

private:
    [[nodiscard]] std::optional<int> getIndexByItemId(const Prize& prize) const;
    [[nodiscard]] ActionPtr rotationAnim(float degrees) const;
    [[nodiscard]] ActionPtr rotationToTarget(int target);
    [[nodiscard]] Node& lightOf(int slot) const;

    const Form form_;
    const WheelKind kind_;
    const ItemAmounts prizes_;
    std::optional<int> lit_;
    int preIndex_ = 0; // slots count from 0
    int lastRotationOff_ = 0;
    bool turning_ = false;
};

} // namespace wheels
