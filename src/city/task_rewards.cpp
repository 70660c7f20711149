// What a claimed task brings flies from the middle of the scene to where the lord keeps it.
#include "city/city_display.hpp"
#include "city/city_view.hpp"
#include "data/config/items.hpp"
#include "engine/draw/sprite.hpp"
#include "kit/layers.hpp"

#include <algorithm>

namespace {

constexpr float GAP = 200;          // between the kinds
constexpr std::int64_t WORTH = 100; // of one picture
constexpr std::int64_t MOST = 10;
constexpr float SIZE = 64;
constexpr Seconds APART(0.1);

constexpr ItemId EXPERIENCE{9006}; // isn't kept anywhere

// Where what an item brings is kept, in the display.
struct Keeper
{
    ItemId item;
    std::string_view icon;
};
constexpr Keeper KEEPERS[] = {{FOOD_GET, "icon_food"},
                              {WOOD_GET, "icon_lumber"},
                              {STONE_GET, "icon_stone"},
                              {GOLD_GET, "icon_gold"},
                              {DIAMOND_GET, "icon_diamond"}};

class TaskRewards : public CityFeature
{
public:
    explicit TaskRewards(CityView& theCity) : CityFeature(theCity)
    {
        on(MsgCode::TASKVIEW_ALLREWARDS, [this](const Content& c) { addTaskRewards(c["awards"]); });
    }

private:
    void addTaskRewards(const Json& awards)
    {
        const Vec2 middle = city().bounds().centre();
        for (std::size_t i = 0; i < awards.size(); ++i) {
            const Json award = awards.at(i);
            const Vec2 from = middle + Vec2{GAP * (float(i) - float(awards.size() - 1) / 2), 0};
            const std::int64_t copies = std::clamp<std::int64_t>(award.at(1).toInt() / WORTH, 1, MOST);
            for (int copy = 0; copy < copies; ++copy)
                fly(ItemId(award.at(0).toInt()), from, copy);
        }
    }

    // One after the other, to the left and to the right in turn.
    void fly(ItemId item, Vec2 from, int copy)
    {
        const auto keeper = std::ranges::find(KEEPERS, item, &Keeper::item);
        const Node* const icon = city().display().find(keeper == std::end(KEEPERS) ? "bagBtn" : keeper->icon);
        if (!icon || item == EXPERIENCE)
            return;
        const Vec2 to = icon->convertTo(city(), icon->bounds().centre());
        const Vec2 aside{copy % 2 == 0 ? GAP : -GAP, 0};
        Sprite& picture = city().make<Sprite>();
        picture.setSize({SIZE, SIZE});
        picture.setPicture(concat("icon/", session().config[item].icon));
        picture.setAnchor({0.5f, 0.5f});
        picture.setPosition(from);
        picture.setZOrder(MAXZORDER);
        picture.setOpacity(0);
        picture.run(
            act::sequence(act::delay(APART * copy), act::fadeIn(0.25s),
                          act::bezierTo(1s, city().bounds().centre(),
                                        mix(city().bounds().centre(), to, 0.5f) + aside, to, ease::quadOut),
                          act::parallel(act::fadeOut(0.5s), act::scaleTo(0.5s, 1.5f)), act::removeSelf()));
    }
};
const InCity<TaskRewards> taskRewards;

} // namespace
