#include "kit/hold.hpp"

#include "engine/scene/stage.hpp"
#include "engine/ui/layout.hpp"
#include "kit/layers.hpp"
#include "kit/tooltip.hpp"

namespace {

// A press under way. As a child of the widget it ends with it, and outlasts a change of its call-backs.
class Press : public Node
{
public:
    Press() { setVisible(false); }
    virtual void release() {}
};

void onPress(Widget& widget, std::function<std::unique_ptr<Press>()> begin)
{
    widget.onHold([&node = widget.node(), begin = std::move(begin)](bool down) {
        if (down) {
            node.add(begin());
            return;
        }
        for (const NodePtr& child : node.children())
            if (auto* const press = dynamic_cast<Press*>(child.get())) {
                press->remove();
                return press->release();
            }
    });
}

class Showing : public Press
{
public:
    explicit Showing(Node& popUp) : popUp_(&popUp) {}

private:
    void onExit() override
    {
        // The scene may be taking its children off the stage: it goes with the next frame.
        if (popUp_) {
            popUp_->setVisible(false);
            popUp_->run(act::removeSelf());
        }
    }

    Weak<Node> popUp_;
};

class Ticking : public Press
{
public:
    explicit Ticking(Repeating repeating) : repeating_(std::move(repeating))
    {
        run(act::forever(act::sequence(act::delay(repeating_.interval),
                                       act::call([this] { repeating_.tick(ticks_++); }))));
    }
    void release() override
    {
        if (repeating_.released)
            repeating_.released(ticks_);
    }

private:
    const Repeating repeating_;
    int ticks_ = 0;
};

} // namespace

void showWhileHeld(Widget& widget, std::string layout, std::function<void(Node&)> fill)
{
    onPress(widget, [&node = widget.node(), layout = std::move(layout), fill = std::move(fill)] {
        Panel& popUp = node.stage()->scene().add(loadLayout(layout));
        fill(popUp);
        popUp.setZOrder(POPUPZODER);
        placeBeside(popUp, node);
        return std::make_unique<Showing>(popUp);
    });
}

void repeatWhileHeld(Widget& widget, Repeating repeating)
{
    onPress(widget, [repeating = std::move(repeating)] { return std::make_unique<Ticking>(repeating); });
}
