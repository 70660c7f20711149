#include "game/clouds.hpp"

#include "engine/draw/sprite.hpp"
#include "engine/scene/stage.hpp"
#include "game/open/city.hpp"
#include "game/scenes.hpp"
#include "kit/layers.hpp"
#include "kit/tips.hpp"

#include <algorithm>

static constexpr Seconds MOVE(0.5);
// From the middle to the middle of a closed bank, of its width: there they are drawn to meet without a seam.
static constexpr float APART = 0.085f;

Clouds::Clouds(Size window) : Node(CLOUDS)
{
    const auto bank = [this](std::string_view name, std::string_view picture) {
        Sprite& made = make<Sprite>(picture);
        made.setName(name);
        made.setAnchor({0.5f, 0.5f});
        return &made;
    };
    left_ = bank("cloud_left", "title/clouds-left");
    right_ = bank("cloud_right", "title/clouds-right");
    setTouchable(true);
    setVisible(false);
    setSize(window);
}

void Clouds::onResize()
{
    // So large that together they cover every shape of window.
    const Size bank = left_->size();
    const float scale = std::max(size().width * 0.98f / bank.width, size().height * 1.3f / bank.height);
    left_->setScale(scale);
    right_->setScale(scale);
    place(closed_);
}

void Clouds::place(float closed)
{
    closed_ = closed;
    const float middle = size().width / 2;
    const float bank = left_->size().width * left_->scale().x;
    const float gone = middle + bank / 2;
    const float now = gone + (APART * bank - gone) * closed;
    left_->setPosition({middle - now, size().height / 2});
    right_->setPosition({middle + now, size().height / 2});
}

void Clouds::move(float from, float to, std::function<void()> then)
{
    stopActions();
    setVisible(true);
    place(from);
    const auto step = [this, from, to](Node&, float share) { place(from + (to - from) * share); };
    run(act::sequence(act::animate(MOVE, step, ease::sineInOut), act::call(std::move(then))));
}

void Clouds::cloudClose(std::function<void()> then)
{
    move(0, 1, std::move(then));
}

void Clouds::cloudOpen(std::function<void()> then)
{
    move(1, 0, [this, then = std::move(then)] {
        setVisible(false);
        if (then)
            then();
    });
}

void Clouds::shut()
{
    stopActions();
    setVisible(true);
    place(1);
}

// --- Scenes under clouds ---

CloudedScene::CloudedScene(std::string_view name, Size window) : Node(name), clouds_(make<Clouds>(window))
{
    clouds_.setZOrder(WAIT_ORDER - 1);
    clouds_.shut();
    // A switch that waits for the server is given up with the connection.
    on<ConnectionLost>([this](const ConnectionLost& lost) {
        if (lost.server == Server::Game && std::exchange(leaving_, false))
            cloudOpen({});
    });
}

void CloudedScene::cloudClose(std::function<void()> then)
{
    if (!std::exchange(leaving_, true))
        clouds_.cloudClose(std::move(then));
}

void CloudedScene::cloudOpen(std::function<void()> then)
{
    clouds_.cloudOpen(std::move(then));
}

void CloudedScene::onResize()
{
    clouds_.setSize(size());
}

void leaveScene(std::function<void()> load)
{
    if (auto* const scene = dynamic_cast<CloudedScene*>(&session().device.stage.scene()))
        scene->cloudClose([load = std::move(load)] { switchOnAnswer(load); });
}

void goCityView()
{
    leaveScene([] { enterCity(CityEntry::Return); });
}
