#include "kit/pointer.hpp"

#include "data/player/guide.hpp"
#include "engine/anim/armature.hpp"
#include "engine/scene/stage.hpp"
#include "kit/form.hpp"
#include "kit/layers.hpp"
#include "kit/owner.hpp"

namespace {

constexpr std::string_view POINTER = "pointer";
constexpr float SMALLEST_RING = 96;
constexpr float LARGEST_RING = 304;
constexpr float RING_ROOM = 1.6f; // of the target's shorter side
constexpr float HAND_REACH = 150;
constexpr float FARTHEST_TIP = 30; // from the middle
constexpr Vec2 LIFT{25, 25};
constexpr Seconds DEAF(0.3); // the tap that led here may be a double one

class Pointer : public Panel, private Owner
{
public:
    explicit Pointer(Node& target) : Panel(POINTER), target_(&target), hand_(make<Hand>())
    {
        setZOrder(GUIDEZODER);
        hand_.setVisible(false);
        every(0s, [this] { follow(); });
        setSwallowing(false);
        after(DEAF, [this] { setEnabled(true); });
    }

private:
    void follow()
    {
        if (!target_ || !target_->stage())
            return remove();
        setSize(stage()->size());
        const Rect area = target_->boundsOnStage();
        hand_.place(area, size());
        hand_.setVisible(reaches(area.centre(), *target_, *this));
    }

    Answer touch(Touch&) override
    {
        remove();
        return Answer::Pass;
    }
    Answer wheel(WheelTurn&) override { return Answer::Pass; }
    void onExit() override { endAll(); }

    const Weak<Node> target_;
    Hand& hand_;
};

} // namespace

void pointAt(Node& target)
{
    if (session().user.get<GuidePart>().isCurrentInGuideState)
        return;
    Node& scene = session().device.stage.scene();
    if (Node* const former = scene.find(POINTER))
        former->remove();
    scene.make<Pointer>(target);
}

Hand::Hand()
    : Node("Panel_highlight"), ring_(Form(add(loadLayout("guideHand"))).the<Node>("Image_target")),
      arm_(Form(*this).the<Node>("Panel_arm"))
{
    ring_.moveAnchor({0.5f, 0.5f});
    ring_.run(act::forever(act::rotateBy(12s, 360)));
    Armature& ripple = make<Armature>("ani_guide_circle");
    ripple.setZOrder(-1);
    Form(arm_)
        .the<Node>("Image_hand")
        .run(act::forever(
            act::sequence(act::moveBy(0.5s, LIFT, ease::sineOut), act::moveBy(0.3s, -LIFT, ease::sineIn),
                          act::call([&ripple] { ripple.play("Animation"); }), act::delay(0.2s))));
}

void Hand::place(const Rect& target, Size window)
{
    // On a strip it leaves the words free.
    const bool isStrip = target.width > 5 * target.height && target.width < 8 * target.height;
    const Vec2 middle =
        isStrip ? Vec2{target.right() - target.height * 0.6f, target.centre().y} : target.centre();
    const float ring =
        std::clamp(std::min(target.width, target.height) * RING_ROOM, SMALLEST_RING, LARGEST_RING);
    setPosition(middle);
    ring_.setScale(ring / ring_.size().width);
    // It comes from below at the right, and leaves what stands in the middle free.
    const Vec2 side{middle.x + HAND_REACH > window.width ? -1.f : 1.f, middle.y < HAND_REACH ? 1.f : -1.f};
    arm_.setScale(side);
    arm_.setPosition({side.x * std::min(target.width / 4, FARTHEST_TIP),
                      side.y * std::min(target.height / 4, FARTHEST_TIP)});
}

bool reaches(Vec2 place, const Node& target, const Node& layer)
{
    Stage* const stage = target.stage();
    if (!stage || !target.isShown() || !layer.bounds().contains(place))
        return false;
    for (Node* const hit : touchablesAt(stage->scene(), place)) {
        const auto* const widget = hit->asWidget();
        if (target.isInside(*hit))
            return true;
        if (hit->isInside(target))
            return !dynamic_cast<const Button*>(hit); // a row's own button leads elsewhere
        if (!hit->isInside(layer) && (!widget || widget->swallowing()))
            return false;
    }
    return false;
}
