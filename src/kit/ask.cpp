#include "kit/ask.hpp"

#include "data/texts.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/widget.hpp"
#include "kit/form.hpp"
#include "kit/owner.hpp"
#include "kit/tips.hpp"
#include "kit/wait.hpp"

#include <algorithm>

namespace {

// A double tap takes not quite half a second. Who waits longer for the answer taps again, and stops later.
constexpr Seconds DOUBLE_TAP = 0.48s, LONGEST_REST = 1s;

// Leaves the stage with its scene, and takes its requests along.
class SceneRequests : public Node, public Owner
{
    void onExit() override { endAll(); }
};

Owner& requestsOfScene()
{
    Node& scene = session().device.stage.scene();
    for (const NodePtr& child : scene.children())
        if (auto* const requests = dynamic_cast<SceneRequests*>(child.get()))
            return *requests;
    return scene.make<SceneRequests>();
}

} // namespace

Scoped askServer(const Request& request, OnReply then, Node* locks, Sending sending)
{
    if (then && infoOf(request.code()).answerCount == 0)
        logError("nothing answers ", nameOf(request.code()), ", so no reply can be waited for");
    const auto locked = std::make_shared<std::vector<Scoped>>();
    if (Widget* const widget = locks ? locks->asWidget() : nullptr)
        locked->push_back(widget->lock());
    if (sending.waits)
        locked->push_back(showWait(Wait::GameSocket));
    if (sending.wheelOver)
        locked->push_back(showWheel(*sending.wheelOver));
    const auto ended = [rests = Weak<Node>(sending.rests ? locks : nullptr),
                        asked = session().device.clock.elapsed(),
                        call = std::move(sending.ended)](Outcome outcome) {
        if (Widget* const widget = rests ? rests->asWidget() : nullptr;
            widget && outcome == Outcome::Answered) {
            const Seconds waited = session().device.clock.elapsed() - asked;
            widget->lock(std::clamp(waited, DOUBLE_TAP - waited, LONGEST_REST));
        }
        if (outcome == Outcome::TimedOut)
            showTips(tr("USE_REQUEST_OVERTIME"));
        if (call)
            call(outcome);
    };
    return session().send(
        request,
        {.lock = Scoped([locked] { locked->clear(); }), .ended = ended, .answered = std::move(then)});
}

void askInScene(const Request& request, OnReply then)
{
    const auto over = std::make_shared<Started>();
    *over = requestsOfScene().keep(askServer(request, std::move(then), tappedWidget().get(),
                                             {.waits = true, .ended = [over](Outcome) { over->stop(); }}));
}
