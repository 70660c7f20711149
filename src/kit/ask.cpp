#include "kit/ask.hpp"

#include "data/texts.hpp"
#include "engine/scene/stage.hpp"
#include "engine/ui/widget.hpp"
#include "kit/form.hpp"
#include "kit/owner.hpp"
#include "kit/tips.hpp"
#include "kit/wait.hpp"

namespace {

// What a request holds while it waits.
struct Held
{
    std::vector<Scoped> guards;
    // A request ends right after its answer was heard, so the last one is its own.
    std::optional<Content> reply;
};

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

void listenForReply(const Request& request, Held& held)
{
    const auto answers = infoOf(request.code()).answeredWith();
    if (answers.empty())
        logError("nothing answers ", nameOf(request.code()), ", so no reply can be waited for");
    for (const MsgCode code : answers)
        held.guards.push_back(
            session().messages.on(code, [&held](const Content& reply) { held.reply = reply; }));
}

} // namespace

Scoped askServer(const Request& request, OnReply then, Node* locks, Sending sending)
{
    const auto held = std::make_shared<Held>();
    if (Widget* const locked = locks ? locks->asWidget() : nullptr)
        held->guards.push_back(locked->lock());
    if (sending.waits)
        held->guards.push_back(showWait(Wait::GameSocket));
    if (then)
        listenForReply(request, *held);
    const auto ended = [held, then = std::move(then), call = std::move(sending.ended)](Outcome outcome) {
        if (outcome == Outcome::TimedOut)
            showTips(tr("USE_REQUEST_OVERTIME"));
        if (call)
            call(outcome);
        if (outcome == Outcome::Answered && held->reply)
            then(*held->reply);
    };
    return session().send(request, {.lock = Scoped([held] { held->guards.clear(); }), .ended = ended});
}

void askInScene(const Request& request, OnReply then)
{
    const auto over = std::make_shared<Started>();
    *over = requestsOfScene().keep(askServer(request, std::move(then), tappedWidget().get(),
                                             {.waits = true, .ended = [over](Outcome) { over->stop(); }}));
}
