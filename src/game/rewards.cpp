// Great moments of a player, on whatever scene there is: what has been received stands in the middle, one
// thing after the other, and a banner tells of a new level.
#include "data/texts.hpp"
#include "engine/scene/stage.hpp"
#include "game/actors/effects.hpp"
#include "game/scenes.hpp"
#include "kit/form.hpp"
#include "kit/layers.hpp"
#include "kit/owner.hpp"
#include "kit/pieces.hpp"
#include "model/events.hpp"

#include <deque>

namespace {

constexpr Seconds FADE(0.25);
constexpr Seconds STAYS(2);
constexpr Vec2 ABOVE_THE_MIDDLE{0, 100};

class Rewards : public Owner
{
public:
    Rewards()
    {
        on<ItemsReceived>([this](const ItemsReceived& received) {
            waiting_.insert(waiting_.end(), received.items.begin(), received.items.end());
        });
        on<LevelReached>([](const LevelReached& reached) {
            showCommonAnimation(reached.of == LevelReached::Lord ? ALL_COMMON_LEVELUP
                                                                 : ALL_COMMON_VIPLEVELUP);
        });
        // What a scene took away with it doesn't hold up the others.
        every(FADE, [this] {
            if (!waiting_.empty() && !shown_ && isInGameState())
                getItemAnim();
        });
    }

private:
    static Stage& stage() { return session().device.stage; }

    void getItemAnim()
    {
        const auto [item, count] = waiting_.front();
        waiting_.pop_front();
        Panel& screen = stage().scene().add(loadLayout("Node_rewardItem"));
        shown_ = Weak<Node>(&screen);
        doLayout(screen, stage().size());
        screen.setZOrder(GUIDEZODER);
        screen.onClick([&screen] { screen.remove(); }); // on to the next
        const Form form(screen);
        showItem(form.the("rewardItem"), item, count);
        form.widget("rewardItem").setEnabled(false);
        form.setText("Text_name", session().config[item].name);
        screen.setOpacity(0);
        screen.run(
            act::sequence(act::fadeIn(FADE), act::delay(STAYS), act::fadeOut(FADE), act::removeSelf()));
    }

    static void showCommonAnimation(std::string_view picture)
    {
        Node& scene = stage().scene();
        Armature& banner = scene.add(createBanner("ui_battle_victory", picture));
        banner.setPosition(scene.bounds().centre() + ABOVE_THE_MIDDLE);
        banner.setZOrder(ANIMATION);
    }

    std::deque<ItemAmounts::value_type> waiting_;
    Weak<Node> shown_;
};
const InEverySession<Rewards> rewards;

} // namespace
