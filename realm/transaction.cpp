// All that happens in the realm happens whole or not at all, and nobody hears of it before it is saved.
#include "realm/catalog.hpp"
#include "realm/frame.hpp"
#include "realm/gate.hpp"
#include "realm/pace.hpp"
#include "realm/player.hpp"

#include <algorithm>
#include <stdexcept>

namespace realm {
namespace {

constexpr Millis DOUBLE_TAP = 300ms;
constexpr int MOST_SETTLINGS = 100; // rounds: a reward may reach a goal, but not for ever

// The client keeps the tapped button locked until one of the answers in the table of codes arrives.
bool isAnswered(const MsgInfo& request, std::span<const Letter> letters, std::int64_t lord)
{
    const auto answers = request.answeredWith();
    return answers.empty() || std::ranges::any_of(letters, [&](const Letter& letter) {
               return letter.lord == lord && std::ranges::find(answers, letter.code) != answers.end();
           });
}

} // namespace

std::optional<Refusal> World::transact(const std::function<void()>& work)
{
    const std::size_t lettersBefore = outbox_.size();
    // Those are in the middle of an outer change, which settles them itself.
    std::set<std::int64_t> unsettledBefore = std::exchange(unsettled_, {});
    ++depth_;
    std::optional<Refusal> refusal = attempt(work);
    --depth_;
    unsettled_ = std::move(unsettledBefore);
    if (refusal)
        outbox_.resize(lettersBefore);
    else if (depth_ == 0)
        for (Letter& letter : std::exchange(outbox_, {}))
            gate_->deliver(std::move(letter));
    return refusal;
}

std::optional<Refusal> World::attempt(const std::function<void()>& work)
{
    try {
        DbTransaction change(*db_);
        work();
        settle();
        if (change.commit())
            return std::nullopt;
    } catch (const Refusal& reason) {
        return reason;
    } catch (const std::exception& error) {
        fault(concat("a change was taken back: ", error.what()));
    }
    return Refusal{db_->diskFull() ? "DISK_FULL" : "SYSTEM_BUSY"};
}

// A mere look changes nobody.
void World::runFor(std::int64_t lord, const std::function<void()>& work)
{
    const std::int64_t written = db_->rowsWritten();
    work();
    if (db_->rowsWritten() != written)
        changed(lord);
}

void World::settle()
{
    for (int round = 0; !unsettled_.empty(); ++round) {
        if (round == MOST_SETTLINGS)
            throw std::logic_error("a feature's settle changes a lord again and again");
        for (const std::int64_t lord : std::exchange(unsettled_, {})) {
            Player player(*this, lord);
            for (const FeatureParts& feature : Feature::all())
                if (feature.settle)
                    feature.settle(player);
        }
    }
}

std::optional<Refusal> World::act(std::int64_t lord, MsgCode code, const JsonWriter& content, Link link)
{
    const Json parsed = Json::parse(content.text()).value();
    if (const std::string wrong = misfit(infoOf(code), parsed); !wrong.empty()) {
        fault(concat(nameOf(code), ": ", wrong));
        return Refusal{"SYSTEM_BUSY"};
    }
    return serve(lord, link, infoOf(code), parsed, nullptr);
}

std::optional<Refusal> World::serve(std::int64_t lord, Link link, const MsgInfo& info, const Json& content,
                                    Purchase* last)
{
    const auto found = catalog_->requests.find(info.code);
    if (found == catalog_->requests.end()) {
        fault(concat("no feature serves ", info.name));
        return Refusal{"PROCESS_NOT_OPEN"};
    }
    Asking outer = std::exchange(asking_, {concat(info.name, content.dump()), last});
    const std::size_t lettersBefore = outbox_.size();
    auto refusal = transact([&] {
        Player player(*this, lord, link);
        const ServedRequest& request = found->second;
        if (request.pace.apart > 0ms)
            keepPace(player, info.name, request.pace.apart, request.pace.refusal);
        runFor(lord, [&] { request.serve(player, content); });
        settle();
        if (!isAnswered(info, std::span(outbox_).subspan(lettersBefore), lord))
            fault(concat(info.name, " was granted without the answer that the table of codes promises"));
    });
    asking_ = std::move(outer);
    return refusal;
}

void World::refuseDoubleTap()
{
    if (!asking_.last)
        return;
    if (asking_.last->request == asking_.request && now_ - asking_.last->at < DOUBLE_TAP)
        throw Refusal{"SERVICE_BUSY"};
    *asking_.last = {asking_.request, now_};
}

std::string World::slowly(const std::string& name, const std::function<std::string()>& work,
                          const std::string& forWhom)
{
    if (!options_.hasHelper || !page_)
        return work();
    if (const auto found = page_->done.find(name); found != page_->done.end())
        return found->second;
    page_->name = name;
    page_->forWhom = forWhom;
    page_->next = work;
    throw Refusal{"SYSTEM_BUSY"};
}

void World::send(std::int64_t lord, MsgCode code, const JsonWriter& content, Link link)
{
    outbox_.push_back({lord, link, code, frame(code, content)});
}

void World::sendIfNew(std::int64_t lord, MsgCode code, const JsonWriter& content, Link link)
{
    outbox_.push_back({lord, link, code, frame(code, content), true});
}

void World::sendToAll(std::span<const std::int64_t> lords, MsgCode code, const JsonWriter& content, Link link)
{
    const std::string text = frame(code, content);
    for (const std::int64_t lord : lords)
        outbox_.push_back({lord, link, code, text});
}

} // namespace realm
