#include "kit/tooltip.hpp"

#include "engine/scene/stage.hpp"
#include "kit/form.hpp"
#include "kit/layers.hpp"

namespace {

constexpr float WIDEST = 400;
constexpr float GAP = 12;    // to the widget, for the pointing corner
constexpr float MARGIN = 16; // to the edges of the screen

// Sees every touch first, ends with it, and lets it through to what lies beneath.
class TooltipLayer : public Panel
{
public:
    TooltipLayer() : Panel("Panel_tooltip")
    {
        setEnabled(true);
        setSwallowing(false);
    }
    Answer touch(Touch& touch) override
    {
        if (touch.phase == Phase::Began)
            remove();
        return Answer::Pass;
    }
};

} // namespace

bool placeBeside(Node& box, const Node& widget)
{
    const Size window = widget.stage()->size();
    const Size size = box.size();
    const Rect target = widget.boundsOnStage();
    const bool above = target.top() + GAP + size.height + MARGIN <= window.height;
    const float x = std::clamp(target.centre().x - size.width / 2, MARGIN,
                               std::max(MARGIN, window.width - size.width - MARGIN));
    box.setAnchor({0, 0});
    box.setPosition({x, above ? target.top() + GAP : std::max(MARGIN, target.y - GAP - size.height)});
    return above;
}

void showTooltip(const Node& beside, std::string_view text)
{
    showTooltip(beside, {rich::text(text)});
}

void showTooltip(const Node& beside, std::vector<RichRun> text)
{
    Stage* const stage = beside.stage();
    if (!stage)
        return;
    const Size window = stage->size();
    auto& layer = stage->scene().make<TooltipLayer>();
    layer.setZOrder(POPUPZODER);
    layer.setSize(window);

    Panel& box = layer.add(loadLayout("simpleTipsLayer"));
    const Form form(box);
    auto& words = form.the<RichText>("Text_Desc");
    words.show(std::move(text));
    if (words.size().width > WIDEST)
        words.setWrapWidth(WIDEST);
    const Size size{words.size().width + 48, words.size().height + 32};
    box.setSize(size);

    const bool above = placeBeside(box, beside);
    const Rect target = beside.boundsOnStage();

    auto& corner = form.the<Image>("Image_point");
    corner.setRotation(above ? 0 : 180);
    corner.setPosition({target.centre().x - box.position().x, above ? 0 : size.height});
}
