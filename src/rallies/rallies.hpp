// What the screens of rallies and reinforcements share.
#pragma once

#include "kit/screen.hpp"
#include "model/rallies.hpp"

struct FortRow;
struct TechRow;

namespace rallies {

[[nodiscard]] inline const RalliesPart& records()
{
    return session().user.get<RalliesPart>();
}

// --- The pages of the board ---

class RallyList : public Screen
{
public:
    RallyList();

private:
    void setData();

    std::vector<allianceConverge> rallies_;
    Started nextEnd_;
};

class CityReinforcements : public Screen
{
public:
    CityReinforcements();

private:
    void setHaveAid();
};

class TowerTechs : public Screen
{
public:
    TowerTechs();

private:
    void showRows();
    void bindDetails(const Form& details);
    void showDetails();

    const PlotId tower_;
    std::vector<const TechRow*> techs_; // their first levels
    Weak<Node> details_;
    const TechRow* unfolded_ = nullptr;
};

// --- Screens over it; the record holds what they show ---

// `attackId` is 0 for a rally that the lord's alliance has called.
void showRallyDetail(bool attacks, std::int64_t attackId);
void showRallyRecords();
void showAidCapacity(Tile city, std::int64_t current, std::int64_t capacity);

// --- Pieces ---

[[nodiscard]] bool isMarching(MarchStatus rally);
[[nodiscard]] std::string nameOf(const RallyTarget& target);
[[nodiscard]] const FortRow& fortOf(const RallyTarget& target); // on either map
[[nodiscard]] std::string pictureOf(const RallyTarget& target);
[[nodiscard]] std::int64_t soldiersIn(const TeamArmyData& army);
// "Assembling" over what is left of its way, and then "Assembled".
void showArrival(const Form& row, std::string_view state, std::string_view time, const TeamArmyData& army);

} // namespace rallies
