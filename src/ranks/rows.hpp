// How a row of each ranking looks, in the table and on the podium.
#pragma once

#include "kit/form.hpp"
#include "model/ranks.hpp"

namespace ranks {

void showRow(const Form& row, const RankData& lord);
void showRow(const Form& row, const RankAllianceData& alliance);
void showRow(const Form& row, const RankPlunderData& lord);
void showRow(const Form& row, const ScoreData& lord);
void showRow(const Form& row, const LimitData& lord);

struct Winner
{
    std::string picture;
    std::string name;
    std::string figure;
};
[[nodiscard]] Winner winnerOf(const RankData& lord);
[[nodiscard]] Winner winnerOf(const RankAllianceData& alliance);
[[nodiscard]] Winner winnerOf(const ScoreData& lord);
[[nodiscard]] Winner winnerOf(const LimitData& lord);

} // namespace ranks
