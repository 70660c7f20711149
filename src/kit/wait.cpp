#include "kit/wait.hpp"

#include "data/texts.hpp"
#include "engine/scene/stage.hpp"
#include "kit/form.hpp"
#include "kit/layers.hpp"
#include "kit/tips.hpp"
#include "model/session.hpp"

#include <array>
#include <numeric>

namespace {

constexpr Millis LAYER_AFTER = 100ms;
constexpr Seconds WHEEL_AFTER = 1s;
constexpr Millis TIP_AFTER = 30s; // from then on

Panel& addLayer(Node& holder)
{
    Panel& layer = holder.add(loadLayout("netLoadingLayer"));
    layer.setZOrder(WAIT_ORDER);
    Form(layer).the<Image>("Image_Load").run(act::forever(act::rotateBy(1s, 360)));
    return layer;
}

class WaitLayer : public Tracked
{
public:
    [[nodiscard]] Scoped hold(Wait reason)
    {
        ++holders_[std::size_t(reason)];
        refresh();
        return Scoped([here = Weak<WaitLayer>(this), reason] {
            if (!here)
                return;
            --here->holders_[std::size_t(reason)];
            here->refresh();
        });
    }

private:
    [[nodiscard]] int holders() const { return std::accumulate(holders_.begin(), holders_.end(), 0); }

    void refresh()
    {
        if (holders() == 0) {
            watch_.reset();
            if (node_)
                node_->remove();
            node_ = {};
            return;
        }
        if (!watch_) // another scene begins without the layer
            watch_ = session().device.stage.scheduler().every(Seconds(0), [this](Seconds) { refresh(); });
        if (!node_ || !node_->stage())
            node_ = &addLayer(session().device.stage.scene());
        node_->setSize(session().device.stage.size());
        Form(*node_).setShown("Panel_load", holders() > holders_[std::size_t(Wait::Guide)]);
    }

    std::array<int, 4> holders_{};
    Weak<Node> node_;
    Scoped watch_;
};

} // namespace

Scoped showWait(Wait reason)
{
    return session().part<WaitLayer>().hold(reason);
}

Scoped showWheel(Panel& screen)
{
    Panel& wheel = addLayer(screen);
    wheel.setEnabled(false);
    wheel.setVisible(false);
    wheel.run(act::sequence(act::delay(WHEEL_AFTER), act::show()));
    screen.arrange();
    return Scoped([wheel = Weak<Node>(&wheel)] {
        if (wheel)
            wheel->remove();
    });
}

Scoped showHttpWait()
{
    struct Stages
    {
        Scoped timer;
        Scoped layer;
    };
    const auto stages = std::make_shared<Stages>();
    Scheduler& scheduler = session().device.stage.scheduler();
    stages->timer = scheduler.after(LAYER_AFTER, [now = stages.get(), &scheduler] {
        now->layer = showWait(Wait::Http);
        now->timer = scheduler.after(TIP_AFTER, [now] {
            now->layer.reset();
            showTips(tr("USE_REQUEST_OVERTIME"));
        });
    });
    return Scoped([stages] { *stages = {}; });
}

Scoped getHttpString(const std::string& url, Network::Reply then)
{
    const auto wait = std::make_shared<Scoped>(showHttpWait());
    const auto request = std::make_shared<Scoped>();
    *request = session().device.network.get(url, [wait, then = std::move(then)](const HttpReply& reply) {
        wait->reset();
        then(reply);
    });
    return Scoped([wait, request] {
        wait->reset();
        request->reset();
    });
}
