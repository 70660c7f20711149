#include "realm/world.hpp"

#include "engine/base/log.hpp"
#include "realm/frame.hpp"
#include "realm/player.hpp"

#include <algorithm>
#include <exception>
#include <sodium.h>

namespace realm {
namespace {

constexpr Millis NOTED_EVERY = 1min;  // how often the realm notes how far its time has come
constexpr Millis LONGEST_WAIT = 1min; // until the next look at the timers
constexpr Millis DOUBLE_TAP = 300ms;

} // namespace

std::unique_ptr<World> World::open(WorldOptions options, const Config& config, const Clock& clock,
                                   std::string* problem)
{
    if (sodium_init() < 0) { // on this thread, before others draw their random numbers
        *problem = "there is no source of randomness";
        return nullptr;
    }
    auto db = Database::open(options.file, problem);
    if (!db)
        return nullptr;
    std::unique_ptr<World> world(new World(std::move(options), std::move(db), config, clock));
    if (!world->prepareTables()) {
        *problem = world->db_->problem();
        return nullptr;
    }
    world->wallAtStart_ = std::max(clock.wall(), world->notedTime_);
    world->advance();
    return world;
}

World::World(WorldOptions options, std::unique_ptr<Database> db, const Config& config, const Clock& clock)
    : options_(std::move(options)), db_(std::move(db)), config_(config), clock_(clock),
      elapsedAtStart_(clock.elapsed()), chance_(options_.seed)
{
    for (const FeatureParts& feature : Feature::all()) {
        pages_.insert(feature.pages.begin(), feature.pages.end());
        requests_.insert(feature.requests.begin(), feature.requests.end());
        timers_.insert(feature.timers.begin(), feature.timers.end());
    }
}

bool World::prepareTables()
{
    DbTransaction preparation(*db_);
    db_->run("CREATE TABLE IF NOT EXISTS realm_time (id INTEGER PRIMARY KEY, noted INTEGER)");
    db_->run("CREATE TABLE IF NOT EXISTS timer (due INTEGER, name TEXT, player INTEGER, subject INTEGER,"
             " PRIMARY KEY (name, player, subject)) WITHOUT ROWID");
    db_->run("CREATE INDEX IF NOT EXISTS timer_due ON timer (due)");
    for (const FeatureParts& feature : Feature::all())
        for (const char* statement : feature.tables)
            db_->run(statement);
    {
        DbRows rows = db_->query("SELECT noted FROM realm_time");
        if (rows.first())
            notedTime_ = Millis(rows.first()->integer(0));
    }
    return preparation.commit();
}

Millis World::advance()
{
    const Millis present = wallAtStart_ + clock_.elapsed() - elapsedAtStart_;
    auto timer = firstTimer();
    while (timer && timer->due <= present) {
        now_ = std::max(now_, timer->due); // it happens at its own moment, however late anybody looks
        if (!carryOut(*timer))
            return LONGEST_WAIT;
        timer = firstTimer();
    }
    now_ = present;
    if (now_ - notedTime_ >= NOTED_EVERY &&
        db_->run("INSERT OR REPLACE INTO realm_time VALUES (1, ?)", now_.count()))
        notedTime_ = now_;
    return timer ? std::min(timer->due - now_, LONGEST_WAIT) : LONGEST_WAIT;
}

std::optional<World::DueTimer> World::firstTimer() const
{
    DbRows rows = db_->query("SELECT due, name, player, subject FROM timer ORDER BY due LIMIT 1");
    const DbRow* row = rows.first();
    if (!row)
        return std::nullopt;
    return DueTimer{Millis(row->integer(0)), std::string(row->text(1)), row->integer(2), row->integer(3)};
}

// A timer goes together with what it does. One that fails goes alone, or it would fail for ever.
bool World::carryOut(const DueTimer& timer)
{
    const auto remove = [&] {
        db_->run("DELETE FROM timer WHERE name = ? AND player = ? AND subject = ?", timer.name, timer.player,
                 timer.subject);
    };
    const auto refusal = transact([&] {
        remove();
        const auto known = timers_.find(timer.name);
        if (known == timers_.end())
            return;
        Player player(*this, timer.player);
        known->second(player, timer.subject);
        settle(player);
    });
    if (!refusal)
        return true;
    fault(concat("the timer ", timer.name, " failed: ", refusal->alert));
    return !transact(remove);
}

void World::settle(Player& player) const
{
    for (const FeatureParts& feature : Feature::all())
        if (feature.settle)
            feature.settle(player);
}

std::optional<Refusal> World::transact(const std::function<void()>& work)
{
    outbox_.clear();
    try {
        DbTransaction change(*db_);
        work();
        if (!change.commit()) {
            logError("The realm could not save: ", db_->problem());
            return Refusal{"SYSTEM_BUSY"};
        }
    } catch (const Refusal& reason) {
        return reason;
    } catch (const std::exception& error) {
        logError("The realm took a change back: ", error.what());
        return Refusal{"SYSTEM_BUSY"};
    }
    for (Letter& letter : std::exchange(outbox_, {}))
        letter.to->send(std::move(letter.text));
    return std::nullopt;
}

ServerHandlers World::handlers()
{
    return {.get = [this](std::string_view target) { return get(target); },
            .accept = [this](std::shared_ptr<ServerSocket> socket) { accept(std::move(socket)); }};
}

HttpReply World::get(std::string_view target)
{
    advance();
    const std::size_t question = std::min(target.find('?'), target.size());
    const std::string_view path = target.substr(0, question);
    auto page = pages_.upper_bound(path); // behind the only one that may serve it
    const bool served =
        page != pages_.begin() &&
        ((--page)->first == path || (page->first.ends_with('_') && path.starts_with(page->first)));
    if (!served)
        return {404, ""};
    const Query query(target.substr(std::min(question + 1, target.size())));
    HttpReply reply{200, ""};
    if (transact([&] { reply.body = page->second(*this, query); }))
        return {503, ""};
    return reply;
}

void World::accept(std::shared_ptr<ServerSocket> socket)
{
    ServerSocket* const key = socket.get();
    socket->onMessage = [this, key](std::string_view text) { received(key, text); };
    socket->onClose = [this, key] { sessions_.erase(key); };
    sessions_[key].socket = std::move(socket);
}

void World::received(ServerSocket* socket, std::string_view text)
{
    const auto session = sessions_.find(socket);
    if (session == sessions_.end())
        return; // closed already
    advance();
    const std::optional<Json> message = Json::parse(text);
    if (!message || !(*message)["t"].isNumber() || !(*message)["c"].isObject()) {
        fault("a frame is no message");
        const auto last = std::move(session->second.socket);
        sessions_.erase(session);
        last->close();
        return;
    }
    const std::int64_t number = (*message)["t"].toInt();
    const Json content = (*message)["c"];
    const MsgInfo* info = findMessage(number);
    const std::string wrong = !info || !info->sent ? "no such request" : misfit(*info, content);
    if (!wrong.empty()) {
        fault(concat("message ", number, ": ", wrong));
        socket->send(alertFrame({"SYSTEM_BUSY"}));
    } else if (info->code == MsgCode::PING) {
        socket->send(frame(MsgCode::PONG, JsonWriter().member("t", now_.count())));
    } else if (session->second.player == 0) {
        signIn(session->second, info->code, content);
    } else {
        handle(session->second, *info, content);
    }
}

void World::handle(Session& session, const MsgInfo& info, const Json& content)
{
    const auto request = requests_.find(info.code);
    if (request == requests_.end()) {
        if (info.answeredWith().empty())
            return; // statistics and the like
        fault(concat("nobody answers ", info.name));
        session.socket->send(alertFrame({"PROCESS_NOT_OPEN"}));
        return;
    }
    asking_ = &session;
    request_ = concat(info.name, content.dump());
    const auto refusal = transact([&] {
        Player player(*this, session.player);
        request->second(player, content);
        settle(player);
        answer(session, info);
    });
    asking_ = nullptr;
    if (refusal)
        session.socket->send(alertFrame(*refusal));
}

// The client waits for a message of the request's own code, even where there is nothing more to tell.
void World::answer(const Session& session, const MsgInfo& info)
{
    const auto answers = info.answeredWith();
    const bool answered =
        answers.empty() || std::any_of(outbox_.begin(), outbox_.end(), [&](const Letter& l) {
            return l.to == session.socket &&
                   std::find(answers.begin(), answers.end(), l.code) != answers.end();
        });
    if (!answered)
        send(session.player, info.code, {});
}

int World::random(int below)
{
    return int(chance_() % std::uint64_t(below));
}

void World::refuseDoubleTap()
{
    if (!asking_)
        return;
    if (asking_->paidRequest == request_ && now_ - asking_->paidAt < DOUBLE_TAP)
        throw Refusal{"SERVICE_BUSY"};
    asking_->paidRequest = request_;
    asking_->paidAt = now_;
}

void World::send(std::int64_t player, MsgCode code, const JsonWriter& content)
{
    for (const auto& [key, session] : sessions_)
        if (session.player == player)
            outbox_.push_back({session.socket, code, frame(code, content)});
}

void World::fault(std::string_view what) const
{
    if (options_.onFault)
        options_.onFault(what);
    else
        logWarning("A client of the realm: ", what);
}

} // namespace realm
