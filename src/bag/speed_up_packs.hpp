// Beside the speed-up items: the packs of them that are on sale for money, one after the other.
#pragma once

#include "kit/form.hpp"
#include "kit/owner.hpp"

namespace bag {

class SpeedUpPacks : private Owner, private Form
{
public:
    explicit SpeedUpPacks(Node& panel);

private:
    struct Pack
    {
        std::int64_t product = 0;
        ItemId title;
        std::int64_t left = 0; // purchases

        bool operator==(const Pack&) const = default;
    };
    [[nodiscard]] static std::vector<Pack> onSale();
    void begin(std::vector<Pack> packs);
    void turn();
    void show(const Pack& pack);

    Node& panel_;
    std::vector<Pack> packs_;
    std::size_t shown_ = 0;
    Started turning_;
};

} // namespace bag
