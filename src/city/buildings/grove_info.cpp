#include "city/buildings/grove_info.hpp"

#include "data/number_text.hpp"
#include "kit/countdown.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"

namespace {

using Work = CityRandResource::Work;

class ResInfoLayer : public Screen
{
public:
    // As high as a question, which leaves the options beneath it open.
    ResInfoLayer(const CityRandResource& point, std::string_view picture, std::string_view resource)
        : Screen("resInfoLayer", {.popIn = "bg", .layer = MESSAGE_ORDER})
    {
        const CityResourceRow& row = session().config[point.defid];
        setPicture("Image_point", picture);
        setPicture("production/rIcon", resource);
        setText("farmer/Text_value", concat('x', row.worker));
        if (point.work == Work::Gathering)
            showGathering(point, row);
        else
            showResting(point, row);
    }

private:
    void showGathering(const CityRandResource& point, const CityResourceRow& row) const
    {
        const auto yieldIn = [&row](Millis left) {
            return numberText(left * row.out / std::max<Millis>(row.time, 1ms));
        };
        countDown("needtime/Text_value", point.end);
        ::countDown(the<Node>("production/Text_value"), {.end = point.end, .format = yieldIn});
    }

    void showResting(const CityRandResource& point, const CityResourceRow& row) const
    {
        const std::int64_t left = std::max<std::int64_t>(0, row.out - point.value);
        const Millis time = point.work == Work::Idle ? Millis(row.time) * left / std::max(1, row.out) : 0ms;
        setText("production/Text_value", left);
        setText("needtime/Text_value", formartSecTime(time));
    }
};

} // namespace

void openGroveInfo(const CityRandResource& point, std::string_view picture, std::string_view resource)
{
    open<ResInfoLayer>(point, picture, resource);
}
