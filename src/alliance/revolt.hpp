// What the lord of a fallen city means to give for its revolt: a share of each resource, and no more than
// the revolt needs. Rows are those of RESOURCES.
#pragma once

#include "data/config.hpp"
#include "data/player/alliance.hpp"
#include "data/resources.hpp"

namespace alliance {

class Revolt
{
public:
    struct Row
    {
        std::int64_t owned = 0;
        double rate = 0;  // points of one; without any, nothing can be given
        int position = 0; // of its slider, in percent
        std::int64_t amount = 0;
    };

    Revolt(const Config& config, const MasterInfo& master, const Stock& owned);

    // While the revolt has all that it needs, a slider only moves down.
    void move(std::size_t row, int position);

    [[nodiscard]] const Row& row(std::size_t index) const { return rows_[index]; }
    [[nodiscard]] double points() const; // that are chosen, as far as they count

private:
    [[nodiscard]] double chosen() const;

    const double missing_;
    std::array<Row, RESOURCES.size()> rows_;
};

} // namespace alliance
