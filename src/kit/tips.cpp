#include "kit/tips.hpp"

#include "data/income_kinds.hpp"
#include "data/number_text.hpp"
#include "data/resources.hpp"
#include "data/texts.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/text_input.hpp"
#include "kit/form.hpp"
#include "kit/layers.hpp"
#include "model/session.hpp"
#include "rules/troops.hpp"

#include <array>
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
struct IncomeTip
{
    struct Cell
    {
        std::string_view picture;
        std::string text;
    };
    std::string title{};
    std::vector<Cell> cells{};
    std::function<void()> then{}; // when it has gone
};

// --- How they look ---

ActionPtr arrive(float size)
{
    return act::scaleTo(0.1s, size);
}

NodePtr makeTip(const TextTip& tip)
{
    NodePtr node = loadLayout("Node_textTip");
    const Form form(*node);
    form.setText("Text_tip", tip.text);
    form.the<Text>("Text_tip").setColourName(tip.colour);
    form.the("Panel_plate").setLook(tip.look);
    if (tip.stays)
        node->run(arrive(1));
    else
        node->run(act::sequence(arrive(1), act::delay(1s), act::fadeOut(0.6s), act::removeSelf()));
    return node;
}

NodePtr makeTip(const IncomeTip& tip)
{
    NodePtr node = loadLayout("Node_incomeItem");
    const Form form(*node);
    form.setText("Text_title", tip.title);
    form.setShown("Text_title", !tip.title.empty());
    for (const auto& [picture, text] : tip.cells) {
        Node& cell = form.the("incomeItem_small").add(copyOf(form.the("Panel_typeItem")));
        Form(cell).setPicture("Image_typeIcon", picture);
        Form(cell).setText("Text_income", text);
    }
    node->run(act::sequence(arrive(1.1f), act::delay(1s), act::fadeOut(0.4s),
                            act::call(tip.then ? tip.then : [] {}), act::removeSelf()));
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
    return std::min(form->toStage().bounds(form->bounds()).top() + ABOVE_FORM,
                    stage.size().height - TIP_HEIGHT / 2);
}

// In the middle of the window, or beneath the words of a banner that is there.
float firstHeight(Stage& stage)
{
    const Node* const caption = stage.scene().find("bannerCaption");
    return caption ? caption->toStage().bounds(caption->bounds()).y - TIP_HEIGHT / 2
                   : stage.size().height / 2;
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
        if (const Node* const clouds = stage.scene().find("Panel_Cloud"); clouds && clouds->visible())
            return;
        if (!layer_ || !layer_->stage()) // another scene begins without tips
            layer_ = &stage.scene().make<Node>("Panel_tips");
        layer_->setZOrder(GUIDEZODER);
        const float height = liftOthers(stage, aboveForm(stage));
        Node& tip = layer_->add(waiting_.front()());
        waiting_.pop_front();
        tip.setAnchor({0.5f, 0.5f});
        tip.setPosition({stage.size().width / 2, height});
        tip.setScale(1.5f);
    }

    // Makes room, and says at which height the next one comes in.
    float liftOthers(Stage& stage, std::optional<float> overForm)
    {
        const auto newest = [this] { return layer_->children().back()->position().y; };
        if (layer_->children().empty())
            return overForm.value_or(firstHeight(stage));
        float step = newest() - TIP_HEIGHT < LOWEST ? TIP_HEIGHT + 10 : TIP_HEIGHT / 4 + 10;
        if (overForm)
            step = std::max(step, *overForm + TIP_STEP - newest());
        std::vector<Node*> gone;
        for (const NodePtr& tip : layer_->children()) {
            tip->setPosition(tip->position() + Vec2{0, step});
            if (tip->position().y > stage.size().height + tip->size().height / 2)
                gone.push_back(tip.get());
        }
        const float next = newest() - TIP_HEIGHT < LOWEST ? LOWEST : newest() - TIP_STEP;
        for (Node* const tip : gone)
            tip->remove();
        return next;
    }

    std::deque<std::function<NodePtr()>> waiting_;
    Weak<Node> layer_;
    Scoped drain_;
};

template<class Kind>
void queueTip(Kind tip)
{
    session().part<TipQueue>().add([tip = std::move(tip)] { return makeTip(tip); });
}

} // namespace

void showTips(std::string_view text, Tip kind)
{
    queueTip(TextTip{.text = std::string(text),
                     .look = kind == Tip::Red ? "tip-red" : "tip",
                     .colour = kind == Tip::Orange ? "light-orange" : "cream"});
}

void showErrorMsg(std::string_view text)
{
    queueTip(TextTip{std::string(text), "tip-red", true});
}

// --- Income ---

std::string IncomeEntry::rate() const
{
    return isHourly() ? concat(amount, '/', tr("LANDINFO_ADD")) : amount;
}

std::vector<IncomeEntry> initIncomeTipsData(const std::vector<std::pair<std::string, double>>& land)
{
    std::vector<IncomeEntry> income;
    for (const auto& [key, value] : land) {
        const IncomeKind* const kind = findIncomeKind(key);
        const LordInfoRow* const property = session().config.all<LordInfoRow>().find(key);
        if (kind && kind->way == IncomeKind::Collect)
            income.push_back({kind, tr(kind->name), numberText(wholePart(std::ceil(value)))});
        else if (kind)
            income.push_back({kind, tr(kind->name), percentText(value * 100)});
        else if (property)
            income.push_back(
                {nullptr, property->name, percentText(property->isPercent ? value * 100 : value)});
    }
    return income;
}

void showIncomeTips(const Stock& received)
{
    IncomeTip tip;
    for (const Resource& resource : RESOURCES)
        if (const std::int64_t amount = received.*resource.amount; amount > 0)
            tip.cells.push_back({resource.picture, "+ " + numberText(amount)});
    if (!tip.cells.empty())
        queueTip(std::move(tip));
}

void showIncomeTips(const std::vector<IncomeEntry>& land)
{
    IncomeTip collected{tr("LABEL", tr("LANDINFO_ADDTITLE"))};
    IncomeTip output{tr("LABEL", tr("TAXVIEW_GET_OUTPUT"))};
    for (const IncomeEntry& entry : land)
        if (entry.kind)
            (entry.isHourly() ? collected : output)
                .cells.push_back({entry.kind->resource().picture, "+ " + entry.amount});

    if (output.cells.empty()) {
        if (!collected.cells.empty())
            queueTip(std::move(collected));
        return;
    }
    if (!collected.cells.empty())
        output.then = [collected = std::move(collected)] { queueTip(collected); };
    queueTip(std::move(output));
}
