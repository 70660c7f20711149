// A banner greets the era that the town centre has just reached.
#include "city/city_feature.hpp"
#include "game/actors/effects.hpp"
#include "game/rewards.hpp"
#include "model/lord.hpp"
#include "net/codes.hpp"

#include <utility>

namespace {

constexpr std::string_view BANNERS[]{ALL_COMMON_TIMES_FEUD, ALL_COMMON_TIMES_CASTE, ALL_COMMON_TIMES_EMPEROR};

class EraBanner : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        shown_ = getCenterBuildingTime();
        on(MsgCode::CITY_BUILDING_UPLEVEL_FINISH, [this](const Content&) { setTimesAmination(); });
    }

private:
    void setTimesAmination()
    {
        const int now = getCenterBuildingTime();
        if (std::exchange(shown_, now) != now && now >= 1 && now <= std::ssize(BANNERS))
            showCommonAnimation(BANNERS[now - 1]);
    }

    int shown_ = 0;
};
const InCity<EraBanner> eraBanner;

} // namespace
