// What the screens of an alliance share.
#pragma once

#include "kit/fraction.hpp"
#include "kit/tabbed_screen.hpp"
#include "model/alliance.hpp"

namespace alliance {

// One that can be the first on the scene. It closes, with all that lies over it, when the lord is out of his
// alliance.
class AllianceScreen : public TabbedScreen
{
public:
    explicit AllianceScreen(std::string_view layout);
};

// `refreshes`: the server is asked for its record anew.
void openMainScreen(bool refreshes);

// Those that the lord may answer.
[[nodiscard]] int waitingApplications();

// Of the lord's alliance; blank until the server has told it.
[[nodiscard]] FamilyData ownRecord();
void showNotice(const Form& form, std::string_view text, const FamilyData& alliance);
[[nodiscard]] std::string taggedName(const FamilyData& alliance); // "[OAK] Oakwardens"
// A property of the lord by its key: its name, and "+5%".
[[nodiscard]] std::string bonusName(const std::string& property);
[[nodiscard]] std::string bonusValue(const std::string& property, double value);

// The records of a list that is kept by ids.
template<class Map>
[[nodiscard]] std::vector<typename Map::mapped_type> recordsOf(const Map& map)
{
    std::vector<typename Map::mapped_type> records;
    for (const auto& [id, record] : map)
        records.push_back(record);
    return records;
}

} // namespace alliance
