#include "city/review_look.hpp"

#include "data/profile.hpp"
#include "engine/map/map_view.hpp"
#include "kit/chance.hpp"
#include "kit/motion.hpp"
#include "kit/screen.hpp"

namespace {

constexpr int MOST_SHRINKING = 30; // percent
constexpr Seconds SHRINKS_IN(0.1);
constexpr int LEAST_TINT = 230, TINT_SPREAD = 15; // of 255
constexpr Seconds STAYS(3.1);

class ReviewLayer : public Screen
{
public:
    ReviewLayer() : Screen("iosReviewLayer")
    {
        the("Panel_randomColor").setOpacity(float(LEAST_TINT + getRandom(TINT_SPREAD)) / 255);
        setShown("Image_dummyTips", false);
    }

    void greet(std::function<void()> then)
    {
        session().device.iosReviewLayerPopMark = true;
        setShown("Image_dummyTips", true);
        showLayer(*this, the<Node>("Image_dummyTips"));
        after(STAYS, [this, then = std::move(then)] {
            close(); // or it counts as a window that is open, and the day's pop-up stays away
            then();
        });
    }
};

} // namespace

void prepareReviewLook(MapView& land)
{
    const Device& device = session().device;
    if (!device.profile.IS_IOS_IN_REVIEW_STATE || device.iosReviewLayerPopMark)
        return;
    land.zoomTo(1 - float(getRandom(MOST_SHRINKING)) / 100, SHRINKS_IN);
    open<ReviewLayer>();
}

void showReviewLook(std::function<void()> then)
{
    if (auto* const layer = openScreen<ReviewLayer>())
        layer->greet(std::move(then));
    else
        then();
}
