// Great moments of a player, on whatever scene there is: what has been received stands in the middle, one
// thing after the other; a banner tells of a new level, and a number of more power.
#include "data/texts.hpp"
#include "engine/scene/stage.hpp"
#include "game/actors/effects.hpp"
#include "game/scenes.hpp"
#include "kit/form.hpp"
#include "kit/layers.hpp"
#include "kit/number_text.hpp"
#include "kit/owner.hpp"
#include "kit/pieces.hpp"
#include "model/events.hpp"

#include <deque>

namespace {

constexpr Seconds FADE(0.25);
constexpr Seconds STAYS(2);
constexpr Vec2 ABOVE_THE_MIDDLE{0, 100};
constexpr Vec2 PLACE_OF_POWER{312, 0.875f}; // of the stage's height
constexpr float RISE = 60;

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
        on(MsgCode::ROLE_INFO, [this](const Content&) { power_ = session().user.lord.grade; });
        on(MsgCode::ROLE_FIGHT_UPDATE, [this](const Content&) { moveAtlasText(); });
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

    // Rises beside the lord, at the upper left.
    void moveAtlasText()
    {
        const std::int64_t power = session().user.lord.grade;
        const std::int64_t gain = power - std::exchange(power_, power);
        if (gain == 0 || !isInGameState())
            return;
        const std::string change = concat(tr("TID_ATTACK"), gain > 0 ? " +" : " ", numberText(gain));
        Text& text = stage().scene().make<Text>(change, "count");
        text.setPosition({PLACE_OF_POWER.x, stage().size().height * PLACE_OF_POWER.y});
        text.run(
            act::sequence(act::delay(1s), act::moveBy(2s, {0, RISE}), act::fadeOut(1s), act::removeSelf()));
    }

    std::int64_t power_ = 0; // as shown last
    std::deque<ItemAmounts::value_type> waiting_;
    Weak<Node> shown_;
};
const InEverySession<Rewards> rewards;

} // namespace
