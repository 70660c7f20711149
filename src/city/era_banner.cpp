// A banner greets the era that the town centre has just reached.
#include "city/city_feature.hpp"
#include "game/actors/effects.hpp"
#include "game/rewards.hpp"
#include "net/codes.hpp"

#include <utility>

namespace {

constexpr std::string_view BANNERS[]{ALL_COMMON_TIMES_FEUD, ALL_COMMON_TIMES_CASTE, ALL_COMMON_TIMES_EMPEROR};

int era()
{
    const BuildIngData* const center = session().user.city.centerBuild(session().config);
    return center ? session().config[center->defid].era : 0;
}

class EraBanner : public CityFeature
{
public:
    using CityFeature::CityFeature;
    void build() override
    {
        shown_ = era();
        on(MsgCode::CITY_BUILDING_UPLEVEL_FINISH, [this](const Content&) { setTimesAmination(); });
    }

private:
    void setTimesAmination()
    {
        const int now = era();
        if (std::exchange(shown_, now) != now && now >= 1 && now <= std::ssize(BANNERS))
            showCommonAnimation(BANNERS[now - 1]);
    }

    int shown_ = 0;
};
const InCity<EraBanner> eraBanner;

} // namespace
