// Using the items of a stack: the question how many, and the warnings before some are used.
#pragma once

#include "data/player/items.hpp"
#include "kit/screen.hpp"

namespace bag {

// What uses so many of them, or breaks them down.
[[nodiscard]] Request useOf(const EtcItemData& stack, int count);
// What so many of a hero's fragments are broken down to; nothing for other items.
[[nodiscard]] ItemAmounts partsOf(ItemId fragment, int count);

class BackpackUse : public Screen
{
public:
    using Ended = std::function<void(Outcome)>;
    // `begins` hears of a use as it is sent, and gives who hears how that ended.
    explicit BackpackUse(const EtcItemData& stack, std::function<Ended(int count)> begins = {});

private:
    void showCompound();
    void showCount(int count);
    void agree();
    void finish();

    const EtcItemData stack_;
    const std::function<Ended(int)> begins_;
    int count_ = 0;
};

} // namespace bag
