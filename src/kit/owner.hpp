// What lives for a while and starts things: listeners, timers, jobs, requests. They all end with it, so that
// no late call-back reaches what is gone. Screens are owners; so are scenes and whatever else listens.
//
//     class Harbour : public Node, private Owner
//     {
//         Harbour() { on(MsgCode::SHIP_INFO, [this](const Content& c) { … }); }
//         void onExit() override { endAll(); }
#pragma once

#include "engine/scene/job.hpp"
#include "model/session.hpp"

// Something that an owner has started. It ends with its owner, so forgetting it is fine. A member that is
// given another one ends the former: a countdown begun anew runs once.
class Started
{
public:
    Started() = default;
    explicit Started(std::weak_ptr<Scoped> thing) : thing_(std::move(thing)) {}
    Started(Started&&) = default;
    Started& operator=(Started&& next) noexcept
    {
        if (this != &next)
            stop();
        thing_ = std::move(next.thing_);
        return *this;
    }
    ~Started() = default;

    void stop()
    {
        if (const auto thing = thing_.lock())
            thing->reset();
    }

private:
    std::weak_ptr<Scoped> thing_;
};

class Owner
{
public:
    Owner() = default;
    Owner(const Owner&) = delete;
    Owner& operator=(const Owner&) = delete;

    // A server's message, after the data has taken it in.
    Started on(MsgCode code, std::function<void(const Content&)> call);
    // An event such as ConnectionLost, by its type.
    template<class Event>
    Started on(std::function<void(const Event&)> call)
    {
        return keep(session().signals.on<Event>(std::move(call)));
    }
    // Now, and whenever data has changed: for whatever shows numbers, badges and red dots.
    Started keepFresh(std::function<void()> show);

    Started every(Seconds interval, std::function<void()> call); // 0: every frame
    Started after(Seconds delay, std::function<void()> call);
    // For what tells of today: `call` asks anew when the server's day ends, also after the game has slept.
    void onNewDay(std::function<void()> call);
    // `done` hears whether the job did its work.
    Started start(Job job, std::function<void(bool)> done = {});
    // An HTTP request, with the wait layer if it takes long. `then` is called in any case: see HttpReply::ok.
    Started get(const std::string& url, std::function<void(const HttpReply&)> then);

    // Anything else that ends with its handle.
    Started keep(Scoped thing);

protected:
    ~Owner() { endAll(); }
    // For nodes, which may leave the scene before they are freed.
    void endAll();

    // For what ends by itself: `begin` gets what to call when it is over.
    template<class Begin>
    Started keepUntilOver(Begin begin)
    {
        const auto thing = std::make_shared<Scoped>();
        things_.push_back(thing);
        *thing = begin([thing = std::weak_ptr(thing)] { Started(thing).stop(); });
        return Started(thing);
    }

private:
    std::vector<std::shared_ptr<Scoped>> things_;
};
