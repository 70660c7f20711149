#include "kit/banners.hpp"

#include "engine/scene/stage.hpp"
#include "kit/form.hpp"
#include "kit/layers.hpp"
#include "kit/screen.hpp"
#include "model/session.hpp"

#include <algorithm>
#include <deque>

namespace {

constexpr float SPEED = 40; // the strip's width by this is how many seconds a banner takes
constexpr Seconds CHECK_EVERY = 10s;
constexpr float GAP = 4; // from the middle to each of two strips

// While a screen is open, the strips lie side by side at the bottom, on a window's lower frame: its title,
// tabs and buttons stay free.
enum class Aside
{
    Left,
    Right
};

// One strip, where one banner runs at a time.
class Strip
{
public:
    Strip(std::string_view layout, Aside aside) : layout_(layout), aside_(aside) {}

    void add(Banner banner)
    {
        // Behind those of its own priority.
        const auto place =
            std::ranges::upper_bound(waiting_, banner.priority, std::greater(), &Banner::priority);
        waiting_.insert(place, std::move(banner));
        showNext();
        // A scene may have gone with the banner that ran on it.
        if (!check_)
            check_ = session().device.stage.scheduler().every(CHECK_EVERY, [this](Seconds) { showNext(); });
    }

    [[nodiscard]] const Node* shown() const
    {
        return running() ? node_->find("Panel_track")->parent() : nullptr;
    }

private:
    [[nodiscard]] bool running() const { return node_ && node_->stage(); }

    void showNext()
    {
        if (running())
            return;
        while (current_.times <= 0) {
            if (waiting_.empty())
                return check_.reset();
            current_ = std::move(waiting_.front());
            waiting_.pop_front();
        }
        --current_.times;
        run();
    }

    void run()
    {
        Stage& stage = session().device.stage;
        Node& layer = stage.scene().add(loadLayout(layout_));
        node_ = &layer;
        layer.setZOrder(GUIDEZODER);
        layer.setSize(stage.size());

        const Form form(layer);
        auto& track = form.the("Panel_track");
        auto& banner = form.the("Panel_banner");
        form.the<RichText>("Rich_text").show(richRuns(current_.text));
        if (!current_.picture.empty())
            form.setPicture("Image__weChat", current_.picture);
        const float width = track.size().width;
        layer.run(act::animate(Seconds(width / SPEED), [aside = aside_, &strip = *track.parent(),
                                                        usual = track.parent()->position()](Node&, float) {
            strip.setPosition(openScreens().empty() ? usual : atBottom(strip, aside));
        }));
        const float y = banner.position().y;
        banner.setAnchor({0, 0.5f});
        banner.setPosition({width, y});
        banner.run(
            act::sequence(act::moveTo(Seconds(width / SPEED), {-banner.size().width, y}), act::call([this] {
                              node_->remove();
                              node_ = {};
                              showNext();
                          })));
    }

    static Vec2 atBottom(const Node& strip, Aside aside)
    {
        const float step = strip.size().width / 2 + GAP;
        return {strip.parent()->size().width / 2 + (aside == Aside::Left ? -step : step),
                strip.size().height / 2};
    }

    const std::string_view layout_;
    const Aside aside_;
    std::deque<Banner> waiting_; // the highest priority first
    Banner current_{.text = {}, .times = 0};
    Weak<Node> node_;
    Scoped check_;
};

struct Announcements : Strip
{
    Announcements() : Strip("marqueeLayer", Aside::Left) {}
};
struct Trumpets : Strip
{
    Trumpets() : Strip("marqueeLayer_trumpet", Aside::Right) {}
};

} // namespace

void showBanner(Banner banner)
{
    session().part<Announcements>().add(std::move(banner));
}

void showTrumpet(Banner banner)
{
    banner.priority = 0; // in their order
    session().part<Trumpets>().add(std::move(banner));
}

const Node* runningAnnouncement()
{
    return session().part<Announcements>().shown();
}

void createMarquee(Panel& panel, std::string_view text, const TextStyle& style, Seconds speed)
{
    panel.removeChildren();
    auto& label = panel.make<Label>(text, style);
    label.setAnchor({0, 0.5f});
    const Size room = panel.size();
    const float width = label.size().width;
    const Vec2 start{width > room.width ? room.width : 0, room.height / 2};
    label.setPosition(start);
    if (width > room.width)
        label.run(act::forever(act::sequence(act::moveBy(speed * (2 * width / room.width), {-2 * width, 0}),
                                             act::call([&label, start] { label.setPosition(start); }))));
}
