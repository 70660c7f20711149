#include "engine/ui/placement.hpp"

std::optional<float> AxisPlacement::length(float whole) const
{
    if (near && far)
        return std::max(0.f, whole - near->of(whole) - far->of(whole));
    if (size)
        return size->of(whole);
    if (fills)
        return std::max(0.f, whole - (near ? near->of(whole) : far ? far->of(whole) : 0));
    return std::nullopt;
}

AxisPlacement AxisPlacement::over(const AxisPlacement& other) const
{
    AxisPlacement both = near || far || centre ? *this : other;
    both.size = size ? size : other.size;
    return both;
}

AxisPlacement::Span AxisPlacement::in(float whole, float ownLength) const
{
    const float length = this->length(whole).value_or(ownLength);
    if (near)
        return {near->of(whole), length};
    if (far)
        return {whole - far->of(whole) - length, length};
    return {(whole - length) / 2 + (centre ? centre->of(whole) : 0), length};
}

std::shared_ptr<const Placement> fillsParent()
{
    auto placement = std::make_shared<Placement>();
    placement->across.fills = placement->up.fills = true;
    return placement;
}
