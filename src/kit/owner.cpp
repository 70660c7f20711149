#include "kit/owner.hpp"

#include "engine/scene/stage.hpp"
#include "kit/time_text.hpp"
#include "kit/wait.hpp"

namespace {

// The two clocks differ by a moment, and the server must be past midnight too.
constexpr Seconds ASKS_AFTER_MIDNIGHT = 2s;

} // namespace

Started Owner::keep(Scoped thing)
{
    std::erase_if(things_, [](const auto& held) { return !*held; }); // what has ended since
    things_.push_back(std::make_shared<Scoped>(std::move(thing)));
    return Started(things_.back());
}

void Owner::endAll()
{
    while (!things_.empty())
        std::exchange(things_, {}).clear(); // what ends may still start something
}

Started Owner::on(MsgCode code, std::function<void(const Content&)> call)
{
    return keep(session().messages.on(code, std::move(call)));
}

Started Owner::keepFresh(std::function<void()> show)
{
    show();
    return on<DataChanged>([show = std::move(show)](const DataChanged&) { show(); });
}

Started Owner::every(Seconds interval, std::function<void()> call)
{
    return keep(
        session().device.stage.scheduler().every(interval, [call = std::move(call)](Seconds) { call(); }));
}

Started Owner::after(Seconds delay, std::function<void()> call)
{
    return keepUntilOver([&](auto over) {
        return session().device.stage.scheduler().after(delay, [over, call = std::move(call)]() {
            over();
            call();
        });
    });
}

void Owner::onNewDay(std::function<void()> call)
{
    every(1s, [this, call = std::move(call), day = getEventTimeMark()]() mutable {
        const auto last = std::exchange(day, getEventTimeMark());
        if (last && last != day)
            after(ASKS_AFTER_MIDNIGHT, call);
    });
}

Started Owner::start(Job job, std::function<void(bool)> done)
{
    return keepUntilOver([&](auto over) {
        return session().device.stage.jobs().start(std::move(job),
                                                   [over, done = std::move(done)](bool worked) {
                                                       over();
                                                       if (done)
                                                           done(worked);
                                                   });
    });
}

Started Owner::get(const std::string& url, std::function<void(const HttpReply&)> then)
{
    return keepUntilOver([&](auto over) {
        return getHttpString(url, [over, then = std::move(then)](const HttpReply& reply) {
            over();
            then(reply);
        });
    });
}
