// What a claimed task brings flies from the middle of the scene to where the lord keeps it.
#include "data/config/items.hpp"
#include "display/display.hpp"
#include "engine/scene/stage.hpp"
#include "kit/icons.hpp"
#include "kit/layers.hpp"
#include "net/codes.hpp"

#include <algorithm>

namespace {

constexpr float GAP = 200;          // between the kinds
constexpr std::int64_t WORTH = 100; // of one picture
constexpr std::int64_t MOST = 10;
constexpr float SIZE = 64;
constexpr Seconds APART(0.1);
constexpr Seconds FLIGHT(3.5); // until the last one has landed and its number has run up

constexpr ItemId EXPERIENCE{9006}; // isn't kept anywhere

// Where what an item brings is kept, in the display. All others go into the backpack.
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

Node& scene()
{
    return session().device.stage.scene();
}

Vec2 placeOf(const Node& node)
{
    return node.convertTo(scene(), node.bounds().centre());
}

Sprite& addPicture(ItemId item, Vec2 place)
{
    Sprite& picture = scene().make<Sprite>();
    picture.setName("Image_flyingReward");
    picture.setSize({SIZE, SIZE});
    picture.setPicture(getItemIcon(item));
    picture.setAnchor({0.5f, 0.5f});
    picture.setPosition(place);
    picture.setZOrder(POPUPZODER);
    return picture;
}

class TaskRewards : public DisplayPart
{
public:
    explicit TaskRewards(Display& display) : DisplayPart(display)
    {
        on(MsgCode::TASKVIEW_ALLREWARDS, [this](const Content& c) { addTaskRewards(c["awards"]); });
    }

private:
    void addTaskRewards(const Json& awards)
    {
        for (std::size_t i = 0; i < awards.size(); ++i) {
            const ItemId item(awards.at(i).at(0).toInt());
            const Vec2 from = placeOf(display()) + Vec2{GAP * (float(i) - float(awards.size() - 1) / 2), 0};
            if (const auto keeper = std::ranges::find(KEEPERS, item, &Keeper::item);
                keeper != std::end(KEEPERS))
                stream(*keeper, awards.at(i).at(1).toInt(), from);
            else if (item != EXPERIENCE)
                pack(item, from);
        }
    }

    // One after the other, to the left and to the right in turn.
    void stream(const Keeper& keeper, std::int64_t count, Vec2 from)
    {
        display().showArrivals(FLIGHT);
        const Vec2 middle = placeOf(display());
        const Vec2 to = placeOf(the<Node>(keeper.icon));
        for (int copy = 0; copy < MOST && copy * WORTH < count; ++copy) {
            const Vec2 bend = mix(middle, to, 0.5f) + Vec2{copy % 2 == 0 ? -GAP : GAP, 0};
            Sprite& picture = addPicture(keeper.item, from);
            picture.setOpacity(0);
            picture.run(act::sequence(act::delay(APART * copy), act::fadeIn(0.25s),
                                      act::bezierTo(1s, middle, bend, to, ease::quadOut),
                                      act::parallel(act::fadeOut(0.5s), act::scaleTo(0.5s, 1.5f)),
                                      act::removeSelf()));
        }
    }

    void pack(ItemId item, Vec2 from)
    {
        const Node* const bag = display().find("bagBtn");
        addPicture(item, from)
            .run(act::sequence(act::delay(1s), bag ? act::moveTo(0.5s, placeOf(*bag)) : act::fadeOut(0.5s),
                               act::removeSelf()));
    }
};
const OnDisplay<TaskRewards> taskRewards(EVERYWHERE);

} // namespace
