#include "kit/tips.hpp"

#include "engine/scene/stage.hpp"
#include "engine/ui/text_input.hpp"
#include "kit/form.hpp"
#include "kit/layers.hpp"
#include "model/session.hpp"

#include <deque>
#include <ranges>

namespace {

constexpr Seconds ONE_TIP_EVERY = 0.1s; // a burst is spread out
constexpr float LOWEST = 50;
constexpr float TIP_HEIGHT = 80;
constexpr float TIP_STEP = 70;   // from one to the next
constexpr float ABOVE_FORM = 64; // clear of its ribbon

struct TextTip
{
    std::string text;
    std::string_view look; // of its plate
    bool stays = false;
    std::string_view colour = "cream";
};

NodePtr makeTip(const TextTip& tip)
{
    NodePtr node = loadLayout("Node_textTip");
    const Form form(*node);
    form.setText("Text_tip", tip.text);
    form.the<Text>("Text_tip").setColourName(tip.colour);
    form.the("Panel_plate").setLook(tip.look);
    node->run(act::scaleTo(0.1s, 1));
    if (!tip.stays)
        node->run(act::sequence(act::delay(1.1s), act::fadeOut(0.6s), act::removeSelf()));
    return node;
}

// --- Where they come in ---

// The window around a field that the player can type into.
const Node* findForm(const Node& node, const Node* window = nullptr)
{
    if (!node.visible())
        return nullptr;
    if (dynamic_cast<const TextInput*>(&node))
        return window;
    if (const auto* const panel = dynamic_cast<const Panel*>(&node))
        if (panel->look() == "window" || panel->look() == "dialog")
            window = panel;
    for (const NodePtr& child : node.children() | std::views::reverse)
        if (const Node* const form = findForm(*child, window))
            return form;
    return nullptr;
}

// A tip about what was typed must not hide it: the lowest height for one while a form is open.
std::optional<float> aboveForm(Stage& stage)
{
    const Node* const form = findForm(stage.scene());
    if (!form)
        return std::nullopt;
    return std::min(form->boundsOnStage().top() + ABOVE_FORM, stage.size().height - TIP_HEIGHT / 2);
}

// In the middle of the window, or beneath the words of a banner that is there.
float firstHeight(Stage& stage)
{
    const Node* const caption = stage.scene().find(BANNER_CAPTION);
    return caption ? caption->boundsOnStage().y - TIP_HEIGHT / 2 : stage.size().height / 2;
}

// --- One after the other ---

class TipQueue
{
public:
    void add(std::function<NodePtr()> make)
    {
        waiting_.push_back(std::move(make));
        if (!drain_)
            drain_ = session().device.stage.scheduler().every(ONE_TIP_EVERY, [this](Seconds) { showNext(); });
    }

private:
    void showNext()
    {
        if (waiting_.empty())
            return drain_.reset();
        Stage& stage = session().device.stage;
        // Beneath the clouds a tip would be gone when they part.
        if (const Node* const clouds = stage.scene().find(CLOUDS); clouds && clouds->visible())
            return;
        if (!layer_ || !layer_->stage()) // another scene begins without tips
            layer_ = &stage.scene().make<Node>("Panel_tips");
        layer_->setZOrder(GUIDEZODER);
        NodePtr made = waiting_.front()();
        waiting_.pop_front();
        const std::optional<float> former = takeOutEqual(*made);
        const float height = former ? *former : liftOthers(stage, aboveForm(stage));
        Node& tip = layer_->add(std::move(made));
        tip.setAnchor({0.5f, 0.5f});
        tip.setPosition({stage.size().width / 2, height});
        tip.setScale(1.5f);
    }

    // One that still tells the same pops up anew, at its height.
    [[nodiscard]] std::optional<float> takeOutEqual(const Node& tip)
    {
        const Text* const words = tip.find<Text>("Text_tip");
        for (const NodePtr& other : layer_->children())
            if (const Text* const told = other->find<Text>("Text_tip");
                words && told && told->text() == words->text()) {
                const float height = other->position().y;
                other->remove();
                return height;
            }
        return std::nullopt;
    }

    // Makes room, and says at which height the next one comes in.
    float liftOthers(Stage& stage, std::optional<float> overForm)
    {
        const auto bottom = [this] {
            return std::ranges::min(layer_->children() | std::views::transform([](const NodePtr& tip) {
                                        return tip->position().y;
                                    }));
        };
        if (layer_->children().empty())
            return overForm.value_or(firstHeight(stage));
        float step = bottom() - TIP_HEIGHT < LOWEST ? TIP_HEIGHT + 10 : TIP_HEIGHT / 4 + 10;
        if (overForm)
            step = std::max(step, *overForm + TIP_STEP - bottom());
        std::vector<Node*> gone;
        for (const NodePtr& tip : layer_->children()) {
            tip->setPosition(tip->position() + Vec2{0, step});
            if (tip->position().y > stage.size().height + tip->size().height / 2)
                gone.push_back(tip.get());
        }
        const float next = bottom() - TIP_HEIGHT < LOWEST ? LOWEST : bottom() - TIP_STEP;
        for (Node* const tip : gone)
            tip->remove();
        return next;
    }

    std::deque<std::function<NodePtr()>> waiting_;
    Weak<Node> layer_;
    Scoped drain_;
};

} // namespace

void showTips(std::string_view text, Tip kind)
{
    const TextTip tip{.text = std::string(text),
                      .look = kind == Tip::Red ? "tip-red" : "tip",
                      .colour = kind == Tip::Orange ? "light-orange" : "cream"};
    queueTip([tip] { return makeTip(tip); });
}

void showErrorMsg(std::string_view text)
{
    queueTip([tip = TextTip{std::string(text), "tip-red", true}] { return makeTip(tip); });
}

void queueTip(std::function<NodePtr()> make)
{
    session().part<TipQueue>().add(std::move(make));
}
