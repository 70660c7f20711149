#include "net/connection.hpp"

#include "engine/base/guard.hpp"
#include "engine/base/log.hpp"
#include "engine/io/url.hpp"
#include "net/activity_ids.hpp"
#include "net/msg/session.hpp"
#include "net/secrets.hpp"

#include <algorithm>

namespace {

constexpr Millis PING_EVERY = 10s;
constexpr Millis CHECK_EVERY = 1s;
constexpr int SUSPICIOUS = 1; // more unanswered pings than this: ask every second, and let the player see it
constexpr int HOPELESS = 5;
constexpr Millis ANSWER_WITHIN = 30s;

// Four activities may leave out whose ACTIVITY_UPDATE_DETAIL that is. Each has a member that the other three
// lack; all other activities name themselves.
Json namingItsActivity(const Json& update)
{
    constexpr std::pair<std::string_view, ActivityId> UNNAMED[]{{"receiveNum", ACTIVITY_ONECE_PAY},
                                                                {"itemDefId", ACTIVITY_EXCHANGE_SHOP},
                                                                {"limitBuyNum", ACTIVITY_DOUBLE_PACKAGE},
                                                                {"stage", ACTIVITY_ID_CITYLEVEL}};
    const auto own = std::ranges::find_if(UNNAMED, [&](const auto& each) { return update.has(each.first); });
    if (update.has("activityId") || own == std::end(UNNAMED))
        return update;
    JsonWriter named = JsonWriter().member("activityId", own->second);
    for (const auto& [name, value] : update.members())
        named.member(name, value);
    return Json::parse(named.text()).value_or(update);
}

bool isSame(const Request& a, const Request& b)
{
    return a.code() == b.code() && a.content() == b.content();
}

} // namespace

template<class... Parts>
void Connection::log(const Parts&... parts) const
{
    logInfo(server_ == Server::Game ? "LOCAL_SOCKET " : "CROSS_SOCKET ", parts...);
}

Connection::Connection(Server server, const Clock& clock, Network& network, Events events)
    : server_(server), clock_(clock), network_(network), events_(std::move(events))
{
    log("netWorkManager:ctor()");
}

void Connection::connect(const std::string& url, std::function<void(bool)> then)
{
    close();
    log("netWorkManager:connect = ", withoutValues(url));
    state_ = State::Connecting;
    waiting_ = true;
    connectEnded_ = std::move(then);
    socket_ = network_.connect(
        url, {.onOpen = [this] { opened(); },
              .onMessage = [this](std::string_view text) { received(text); },
              .onError = [this](const std::string& why) { log("websocketError !!!! ", why); },
              .onClose = [this] { ended(); }});
}

void Connection::close()
{
    socket_.reset();
    state_ = State::Disconnected;
    waiting_ = false;
    connectEnded_ = nullptr;
    beating_ = false;
    unanswered_ = 0;
    loseAll();
}

// The senders hear of it in the next update, when whoever closed the link is done.
void Connection::loseAll()
{
    for (const auto& request : sent_)
        if (!request->outcome)
            request->outcome = Outcome::Lost;
}

void Connection::opened()
{
    log("websocketOpen");
    state_ = State::Connected;
    waiting_ = false;
    beating_ = true;
    pings_ = pongs_ = 0;
    awaitNextBeat();
    if (const auto then = std::exchange(connectEnded_, nullptr))
        then(true);
}

void Connection::ended()
{
    log("websocketClose !!!!");
    const bool wasOpen = state_ == State::Connected;
    state_ = State::Disconnected;
    waiting_ = false;
    loseAll();
    if (const auto then = std::exchange(connectEnded_, nullptr))
        then(false);
    if (wasOpen)
        events_.lost();
}

void Connection::received(std::string_view text)
{
    unanswered_ = 0; // whatever it says, the link works
    const auto envelope = Json::parse(text);
    const Json number = envelope ? (*envelope)["t"] : Json();
    Json content = envelope ? (*envelope)["c"] : Json();
    if (!number.isNumber() || !content.isObject())
        return log("dropped a frame that is no message, of ", text.size(), " bytes");
    const MsgInfo* const message = findMessage(number.toInt());
    if (!message)
        return log("dropped a message with the unknown code ", number.toInt());
    if (logsFrames_)
        log("rev msg:", message->name, ' ', withoutSecrets(content));
    if (message->code == MsgCode::ACTIVITY_UPDATE_DETAIL)
        content = namingItsActivity(content);
    if (message->code == MsgCode::PONG) {
        waiting_ = false;
        pongs_ = std::min(pongs_ + 1, pings_); // a server may send more than it was asked for
    }

    // The request is taken out first: a listener may send the same one again, and that one waits for its own
    // answer. Its lock opens when everybody has heard the answer.
    const auto answered = takeAnswered(message->code, content);
    const Content heard(message->code, server_, content, answered != nullptr);
    events_.message(heard);
    if (answered)
        finish(*answered, message->code == MsgCode::ERROR_ALERT ? Outcome::Refused : Outcome::Answered,
               &heard);
}

bool Connection::isAwaited(const Sent& request)
{
    return std::ranges::any_of(request.waiting, [](const auto& waits) { return bool(waits->ended); });
}

// Messages carry no request ids: an answer belongs to the oldest request that it can answer. A refusal names
// none, and belongs to the oldest of all; but what others have overtaken may never be answered.
std::shared_ptr<Connection::Sent> Connection::takeAnswered(MsgCode code, const Json& content)
{
    const auto oldest = [this](auto fits) {
        return std::ranges::find_if(sent_, [&](const auto& sent) { return !sent->outcome && fits(*sent); });
    };
    auto found = oldest([&](const Sent& sent) {
        if (code == MsgCode::ERROR_ALERT)
            return !sent.overtaken;
        return sent.echo > 0 ? code == MsgCode::PONG && sent.echo == pongs_
                             : sent.request.isAnsweredBy(code, content);
    });
    if (code == MsgCode::ERROR_ALERT && found == sent_.end())
        found = oldest([](const Sent&) { return true; });
    if (found == sent_.end())
        return nullptr;
    // Who closes a screen and asks the same again is heard, even if the first question is never answered.
    if (!isAwaited(**found) && code != MsgCode::ERROR_ALERT) {
        const auto again = oldest([&first = (*found)->request](const Sent& sent) {
            return isAwaited(sent) && isSame(sent.request, first);
        });
        found = again == sent_.end() ? found : again;
    }
    for (auto earlier = sent_.begin(); earlier != found; ++earlier)
        (*earlier)->overtaken = true;
    const auto sent = *found;
    sent_.erase(found);
    return sent;
}

void Connection::finish(Sent& request, Outcome outcome, const Content* answer)
{
    for (const auto& waits : std::exchange(request.waiting, {})) {
        Waiting waiting = std::exchange(*waits, {});
        waiting.lock.reset();
        if (waiting.ended)
            guarded("the end of a request", [&] { waiting.ended(outcome); });
        if (outcome == Outcome::Answered && waiting.answered)
            guarded("an answer", [&] { waiting.answered(*answer); });
    }
}

void Connection::finishWhatHasEnded(Millis now)
{
    for (const auto& request : sent_)
        if (!request->outcome && now >= request->deadline)
            request->outcome = Outcome::TimedOut;
    const auto ended =
        std::ranges::stable_partition(sent_, [](const auto& request) { return !request->outcome; });
    const std::vector<std::shared_ptr<Sent>> done(ended.begin(), ended.end());
    sent_.erase(ended.begin(), ended.end());
    for (const auto& request : done)
        finish(*request, *request->outcome);
}

void Connection::send(const Request& request)
{
    // It waits all the same: a refusal of this one must not end the wait of another.
    static_cast<void>(send(request, {}));
}

Scoped Connection::send(const Request& request, Waiting waiting)
{
    auto sent = sameOrder(request);
    if (!sent) {
        sent = std::make_shared<Sent>(Sent{request, clock_.elapsed() + ANSWER_WITHIN});
        if (!transmit(request))
            sent->outcome = Outcome::Lost;
        else if (infoOf(request.code()).answerCount == 0 && transmit(msg::pingMsg()))
            sent->echo = pings_; // its refusal would come first
        sent_.push_back(sent);
    }
    const auto waits = std::make_shared<Waiting>(std::move(waiting));
    sent->waiting.push_back(waits);
    return Scoped([weak = std::weak_ptr(waits)] {
        if (const auto there = weak.lock())
            *there = {};
    });
}

// The last order of its kind, if that is the same and still waits. After another choice it is a new wish,
// such as to have the first one back.
std::shared_ptr<Connection::Sent> Connection::sameOrder(const Request& request) const
{
    if (!infoOf(request.code()).once)
        return nullptr;
    const auto last = std::ranges::find_if(sent_.rbegin(), sent_.rend(), [&request](const auto& sent) {
        return sent->request.code() == request.code() && !sent->outcome;
    });
    return last != sent_.rend() && isSame((*last)->request, request) ? *last : nullptr;
}

bool Connection::transmit(const Request& request)
{
    const std::string content = request.content();
    if (socket_ && socket_->isOpen()) {
        if (request.code() == MsgCode::PING)
            ++pings_;
        socket_->send(concat(R"({"t":)", int(request.code()), R"(,"v":1,"c":)", content, '}'));
        if (logsFrames_)
            log("send --msg ", nameOf(request.code()), ' ', withoutSecrets(*Json::parse(content)));
        return true;
    }
    log("将要重连 ", nameOf(request.code())); // "about to reconnect"
    if (state_ == State::Disconnected) {
        events_.lost();
        log("netWorkManager:Error!");
    }
    return false;
}

void Connection::awaitNextBeat()
{
    nextPing_ = clock_.elapsed() + PING_EVERY;
    nextCheck_ = clock_.elapsed() + CHECK_EVERY;
}

void Connection::ping()
{
    ++unanswered_;
    static_cast<void>(transmit(msg::pingMsg()));
}

void Connection::check()
{
    ping();
    if (!beating_)
        return; // there was no link, or whoever heard so has closed it
    waiting_ = true;
    unanswered_ = SUSPICIOUS + 1;
    awaitNextBeat(); // after a sleep both are overdue, and would count as unanswered at once
}

void Connection::update()
{
    const Millis now = clock_.elapsed();
    finishWhatHasEnded(now);
    if (beating_ && now >= nextPing_) {
        nextPing_ = now + PING_EVERY;
        ping();
    }
    if (!beating_ || now < nextCheck_)
        return;
    nextCheck_ = now + CHECK_EVERY;
    if (unanswered_ <= SUSPICIOUS)
        return;
    waiting_ = true;
    ping();
    if (beating_ && unanswered_ > HOPELESS) {
        waiting_ = false;
        events_.lost();
    }
}
