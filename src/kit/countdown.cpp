#include "kit/countdown.hpp"

#include "data/texts.hpp"
#include "engine/ui/widgets.hpp"
#include "kit/pieces.hpp"
#include "kit/time_text.hpp"
#include "model/session.hpp"

namespace {

constexpr int COUNTDOWN = 0xC0D0; // the key of the action

class CountdownAction : public Action
{
public:
    explicit CountdownAction(Countdown countdown) : countdown_(std::move(countdown)) {}

    void show(Node& node)
    {
        const Clock& clock = session().device.clock;
        if (auto* const ring = dynamic_cast<Ring*>(&node))
            ring->setProgress(countdown_.end.share(clock));
        else if (auto* const bar = dynamic_cast<Bar*>(&node))
            bar->setPercent(100 * countdown_.end.share(clock));
        else
            showTime(node, countdown_.end.left(clock));
    }

    std::optional<Seconds> advance(Node& node, Seconds time) override
    {
        show(node);
        if (!countdown_.end.over(session().device.clock))
            return std::nullopt;
        if (const auto then = std::exchange(countdown_.then, nullptr))
            then();
        return time;
    }
    void rewind() override {}

private:
    // Full seconds: the last one is over when the text says zero.
    void showTime(Node& node, Millis left)
    {
        const Millis seconds = std::chrono::ceil<std::chrono::seconds>(left);
        if (std::exchange(shown_, seconds) != seconds)
            setTextOf(node, countdown_.format ? countdown_.format(seconds) : formartSecTime(seconds));
    }

    Countdown countdown_;
    Millis shown_{-1};
};

} // namespace

void countDown(Node& node, Countdown countdown)
{
    auto action = std::make_unique<CountdownAction>(std::move(countdown));
    action->show(node);
    node.run(std::move(action), COUNTDOWN);
}

std::function<std::string(Millis left)> labelledTime(std::string_view label)
{
    return [words = std::string(label)](Millis left) {
        return tr("LABEL_AND_VALUE", words, formartSecTime(left));
    };
}

void stopCountDown(Node& node)
{
    node.stopAction(COUNTDOWN);
}
