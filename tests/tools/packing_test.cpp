#include "artpack/packing.hpp"

#include <gtest/gtest.h>

#include <random>

TEST(Packing, KeepsRectanglesApart)
{
    std::mt19937 random(7);
    std::vector<Size> sizes{{2500, 30}, {1, 1}};
    for (int i = 0; i < 300; ++i)
        sizes.push_back({static_cast<int>(random() % 400 + 1), static_cast<int>(random() % 300 + 1)});
    const Packing packing = pack(sizes);
    ASSERT_EQ(packing.places.size(), sizes.size());
    for (std::size_t i = 0; i < sizes.size(); ++i) {
        const Place& a = packing.places[i];
        EXPECT_EQ(a.x % GAP + a.y % GAP, 0);
        EXPECT_LE(a.x + sizes[i].width, packing.pages[a.page].width);
        EXPECT_LE(a.y + sizes[i].height, packing.pages[a.page].height);
        for (std::size_t k = 0; k < i; ++k) {
            const Place& b = packing.places[k];
            const bool apart = a.page != b.page || a.x >= b.x + sizes[k].width + GAP ||
                               b.x >= a.x + sizes[i].width + GAP || a.y >= b.y + sizes[k].height + GAP ||
                               b.y >= a.y + sizes[i].height + GAP;
            ASSERT_TRUE(apart) << i << " lies on " << k;
        }
    }
}
