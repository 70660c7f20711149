#include "game/rewards.hpp"

#include "data/config/currencies.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "engine/scene/stage.hpp"
#include "game/actors/effects.hpp"
#include "game/scenes.hpp"
#include "kit/form.hpp"
#include "kit/icons.hpp"
#include "kit/layers.hpp"
#include "kit/owner.hpp"
#include "kit/pieces.hpp"
#include "kit/tips.hpp"
#include "model/events.hpp"

#include <deque>

namespace {

constexpr Seconds FADE(0.25);
constexpr Seconds STAYS(2);
constexpr Seconds FLIGHTS_APART(0.5);
constexpr float SHAKE = 30;
constexpr Vec2 ABOVE_THE_MIDDLE{0, 100};
constexpr Vec2 BELOW_THE_MEDAL{0, -170};
constexpr Seconds BANNER_STAYS(2.1); // it has faded when its wreath has
constexpr std::string_view DEFEAT = "ui_battle_defeat";

constexpr std::pair<std::string_view, std::string_view> CAPTIONS[]{
    {ALL_COMMON_SKIP_FORT, "BANNER_FORT"_key},     {ALL_COMMON_LEVELUP, "BANNER_LEVEL"_key},
    {ALL_COMMON_TASK, "BANNER_TASK"_key},          {ALL_COMMON_TIMES_FEUD, "BANNER_FEUDAL"_key},
    {ALL_COMMON_TIMES_CASTE, "BANNER_CASTLE"_key}, {ALL_COMMON_TIMES_EMPEROR, "BANNER_IMPERIAL"_key},
    {ALL_COMMON_VICTORY, "BANNER_VICTORY"_key},    {ALL_COMMON_VIPLEVELUP, "BANNER_VIP"_key},
    {ALL_COMMON_HEROLEVELUP, "BANNER_STAGE"_key},  {ALL_COMMON_OPEN_EXPER, "BANNER_TRIAL"_key},
};

Stage& stage()
{
    return session().device.stage;
}

void addCaption(Node& banner, std::string_view words)
{
    Panel& caption = banner.add(loadLayout(BANNER_CAPTION));
    Form(caption).setText("Text_occasion", words);
    caption.setAnchor({0.5f, 0.5f});
    caption.setPosition(BELOW_THE_MEDAL);
}

class Rewards : public Owner
{
public:
    Rewards()
    {
        on<ItemsReceived>([this](const ItemsReceived& received) { add(received.items, {}); });
        on<LevelReached>([](const LevelReached& reached) {
            showCommonAnimation(reached.of == LevelReached::Lord ? ALL_COMMON_LEVELUP
                                                                 : ALL_COMMON_VIPLEVELUP);
        });
        // What a scene took away with it doesn't hold up the others.
        every(FADE, [this] { goOn(); });
    }

    void add(const ItemAmounts& items, RewardShow show)
    {
        for (const auto& [item, count] : items)
            if (item != SETTLERS)
                waiting_.push_back({item, count, show.needColorLayer});
        if (show.then)
            then_ = std::move(show.then);
        goOn();
    }

    void callBack()
    {
        if (const auto then = std::exchange(then_, nullptr))
            then();
    }

    bool onAnyScene = false;

private:
    struct Entry
    {
        ItemId item;
        std::int64_t count;
        bool needColorLayer;
    };

    void goOn()
    {
        if (shown_ && shown_->stage())
            return;
        if (waiting_.empty())
            return callBack();
        if (!isInGameState() && !onAnyScene)
            return;
        show(waiting_.front());
        waiting_.pop_front();
    }

    void show(const Entry& entry)
    {
        Panel& screen = stage().scene().add(loadLayout("Node_rewardItem"));
        shown_ = Weak<Node>(&screen);
        doLayout(screen, stage().size());
        screen.setZOrder(GUIDEZODER);
        const Form form(screen);
        Panel& cell = form.the("rewardItem");
        showItem(cell, entry.item, entry.count, ItemTap::Nothing);
        form.setShown("Text_count", true);
        form.setText("Text_name", session().config[entry.item].name);

        // Quick taps go through them all, but not on to what is beneath: it may buy the same again.
        stage().trustNextTap();
        const auto next = [this, &screen] {
            screen.remove();
            stage().windowsChanged();
            goOn();
        };
        screen.setEnabled(entry.needColorLayer);
        (entry.needColorLayer ? screen : cell).onClick(next);
        screen.setOpacity(0);
        screen.run(act::sequence(act::fadeIn(FADE), act::delay(STAYS), act::fadeOut(FADE), act::call(next)));
    }

    std::deque<Entry> waiting_;
    std::function<void()> then_;
    Weak<Node> shown_;
};
const InEverySession<Rewards> rewards;

} // namespace

void getItemAnim(const ItemAmounts& items, RewardShow show)
{
    session().part<Rewards>().add(items, std::move(show));
}

void packageAni(std::string_view picture, std::int64_t count)
{
    const bool hasBag = isInGameState() && currentGameState() != GameState::GAME_STATE_OCEAN;
    if (!hasBag && !session().part<Rewards>().onAnyScene)
        return;
    Node& scene = stage().scene();
    const Size window = stage().size();
    const Node* const bag = scene.find("bagBtn");
    const Vec2 target = bag ? bag->convertTo(scene, bag->bounds().centre()) : Vec2{window.width, 0};

    Panel& item = scene.add(loadLayout("flyingItem"));
    Form(item).setPicture("Image_icon", picture);
    Form(item).setText("Text_count", concat("x ", numberText(count)));
    item.setZOrder(GUIDEZODER); // also above a screen that opens meanwhile
    item.setPosition({window.width / 2, window.height / 4});
    item.setScale(0.1f);
    item.run(
        act::sequence(act::parallel(act::moveBy(0.4s, {0, window.height / 3 + 110}), act::scaleTo(0.4s, 1)),
                      act::moveBy(0.1s, {0, -SHAKE}), act::moveBy(0.1s, {0, SHAKE}),
                      act::moveBy(0.1s, {0, -SHAKE}), act::delay(0.2s),
                      act::parallel(act::moveTo(0.5s, target), act::scaleTo(0.5s, 0.3f)), act::removeSelf()));
    session().part<Rewards>().callBack();
}

void playPackMoveToBackAni(const ItemAmounts& items)
{
    Seconds delay(0);
    for (const auto& [item, count] : items) {
        const auto fly = [picture = getItemIcon(item), many = count] { packageAni(picture, many); };
        if (delay == Seconds(0))
            fly();
        else
            stage().scene().run(act::sequence(act::delay(delay), act::call(fly)));
        delay += FLIGHTS_APART;
    }
}

void showRewardsOnAnyScene(bool on)
{
    session().part<Rewards>().onAnyScene = on;
}

void showCommonAnimation(std::string_view picture)
{
    Node& scene = stage().scene();
    Armature& banner = scene.add(createBanner("ui_battle_victory", picture));
    banner.setPosition(scene.bounds().centre() + ABOVE_THE_MIDDLE);
    banner.setZOrder(ANIMATION);
    for (const auto& [medal, words] : CAPTIONS)
        if (medal == picture)
            addCaption(banner, tr(words));
    banner.setOpacity(0);
    banner.run(act::sequence(act::fadeIn(FADE), act::delay(BANNER_STAYS), act::fadeOut(FADE)));
}

void showBattleResult(bool won)
{
    if (won)
        return showCommonAnimation(ALL_COMMON_VICTORY);
    Node& scene = stage().scene();
    Armature& shield = scene.add(createAnimation(DEFEAT, FailMapAniamtion));
    shield.setName(DEFEAT);
    shield.setPosition(scene.bounds().centre());
    shield.setZOrder(MAXZORDER);
    addCaption(shield, tr("BANNER_DEFEAT"));
    shield.run(act::sequence(act::delay(BANNER_STAYS), act::fadeOut(FADE)));
}

bool isBattleResultShown()
{
    const Node& scene = stage().scene();
    return scene.find(DEFEAT) || scene.find(ALL_COMMON_VICTORY);
}
