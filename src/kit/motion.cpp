#include "kit/motion.hpp"

#include "data/number_text.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/widgets.hpp"
#include "kit/chance.hpp"
#include "kit/form.hpp"
#include "kit/icons.hpp"
#include "kit/layers.hpp"
#include "model/session.hpp"

#include <cmath>

namespace {

constexpr Seconds POP_IN = 0.19s;
constexpr int CLICK_ANI = 0xC11C; // the key of the action
constexpr int PULSE = 100;

// While panels move nothing can be tapped. The blocker ends by itself, whatever becomes of them.
void blockTouches(const Node& node, Seconds time)
{
    Stage* const stage = node.stage();
    if (!stage)
        return;
    auto& blocker = stage->scene().make<Panel>();
    blocker.setSize(stage->size());
    blocker.setZOrder(WAIT_ORDER);
    blocker.setEnabled(true);
    blocker.run(act::sequence(act::delay(time), act::removeSelf()));
}

float leftOutside(const Node& node)
{
    return -node.size().width * (1 - node.anchor().x);
}
float rightOutside(const Node& node)
{
    return node.parent()->size().width + node.size().width * node.anchor().x;
}
float inTheMiddle(const Node& node)
{
    return (node.parent()->size().width - node.size().width) / 2 + node.size().width * node.anchor().x;
}

void slideOut(Node& node, Seconds time)
{
    node.run(act::sequence(act::moveTo(time, {leftOutside(node), node.position().y}), act::hide()));
}

void slideIn(Node& node, Seconds delay)
{
    node.setPosition({rightOutside(node), node.position().y});
    node.setVisible(true);
    // The window may change its size meanwhile.
    const auto slide = [](Node& moving, float way) {
        const float x = std::lerp(rightOutside(moving), inTheMiddle(moving), way);
        moving.setPosition({x, moving.position().y});
    };
    node.run(act::sequence(act::delay(delay), act::animate(0.5s, slide, ease::elasticOut)));
}

} // namespace

void showLayer(Widget& screen, Node& panel)
{
    screen.node().setVisible(true);
    screen.lock(POP_IN);
    panel.setScale(1);
    panel.run(act::sequence(act::scaleTo(0.06s, 1.05f), act::scaleTo(0.08s, 0.95f), act::scaleTo(0.05s, 1)));
}

void hideLayer(Widget& screen, Node& panel, std::function<void()> then)
{
    screen.lock(2 * POP_IN);
    panel.run(act::sequence(act::scaleTo(0.06s, 1.05f), act::scaleTo(0.08s, 0.95f),
                            act::scaleTo(0.05s, 1.05f), act::call([&panel, then = std::move(then)] {
                                panel.setScale(1);
                                then();
                            })));
}

void leftOut(Node& out)
{
    blockTouches(out, 0.1s);
    slideOut(out, 0.1s);
}

void RightIn(Node& in)
{
    blockTouches(in, 0.5s);
    slideIn(in, Seconds(0));
}

void leftOutRightIn(Node& out, Node& in)
{
    blockTouches(out, 0.7s);
    slideOut(out, 0.4s);
    slideIn(in, 0.2s);
}

void turnNode(Node& node, Node& back)
{
    node.run(act::sequence(act::turn(0.6s, 0, 90), act::call([back = Weak<Node>(&back)] {
                               if (back)
                                   back->setVisible(true);
                           }),
                           act::turn(0.6s, 90, 180)));
}

void blink(Node& node)
{
    node.run(act::forever(act::sequence(act::fadeIn(0.7s), act::fadeOut(0.7s))));
}

void nod(Node& badge)
{
    if (badge.acting())
        return;
    const auto shake = [](float degrees) {
        return act::sequence(act::rotateBy(0.06s, degrees), act::rotateBy(0.12s, -2 * degrees),
                             act::rotateBy(0.06s, degrees));
    };
    badge.run(act::forever(act::sequence(shake(18), shake(10), act::delay(3s))));
}

void wobble(Node& node)
{
    node.run(act::forever(act::sequence(act::rotateTo(0.12s, -15), act::rotateTo(0.12s, 15),
                                        act::rotateTo(0.08s, -12.5f), act::rotateTo(0.08s, 12.5f),
                                        act::rotateTo(0.08s, 0), act::delay(2s))));
}

void orbitFlip(Node& node)
{
    const auto pause = [] { return act::delay(Seconds(getRandom(10) - 1)); };
    node.run(act::forever(act::sequence(pause(), act::turn(2s, 0, 180), pause())));
}

void aroundNodeMove(Node& node, const Node& around)
{
    const Rect box = around.boundsInParent();
    node.setPosition({box.x, box.top()});
    node.run(act::forever(act::sequence(act::moveTo(1s, {box.right(), box.top()}),
                                        act::moveTo(1s, {box.right(), box.y}), act::moveTo(1s, box.origin()),
                                        act::moveTo(1s, {box.x, box.top()}))));
}

void clickAni(Node& node)
{
    if (node.acting(CLICK_ANI))
        return;
    node.setTint(WHITE);
    node.run(act::forever(act::sequence(act::tintBy(0.7s, -PULSE, -PULSE, -PULSE),
                                        act::tintBy(0.7s, PULSE, PULSE, PULSE))),
             CLICK_ANI);
}

void stopClickAni(Node& node)
{
    node.stopAction(CLICK_ANI);
    node.setTint(WHITE);
}

void clickAni(Node& node, std::function<void()> then)
{
    stopClickAni(node);
    node.run(act::sequence(act::repeat(3, act::sequence(act::tintBy(2s, -166, -126, -213),
                                                        act::tintBy(2s, 166, 126, 213))),
                           act::call(std::move(then))),
             CLICK_ANI);
}

void GoodsSpecific(Node& from, ItemId item, std::int64_t count)
{
    Node& reward = from.add(loadLayout("Node_rewards_bg"));
    const Form form(reward);
    form.setPicture("rewards_icon", getItemIcon(item));
    form.setText("rewards_num", concat('x', numberText(count)));
    reward.setAnchor({0.5f, 0.5f});
    reward.setPosition(from.bounds().centre());
    reward.run(
        act::sequence(act::parallel(act::moveBy(0.8s, {0, 90}), act::fadeOut(0.8s)), act::removeSelf()));
}
