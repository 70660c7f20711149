// How a world opens. Its transactions and timers have files of their own, and its connections are the gate's.
#include "realm/world.hpp"

#include "engine/base/log.hpp"
#include "realm/catalog.hpp"
#include "realm/gate.hpp"
#include "realm/lord.hpp"
#include "realm/save.hpp"

#include <algorithm>
#include <sodium.h>

namespace realm {
namespace {

// Each bit of the result depends on every bit that goes in. Saves rely on it: it never changes.
std::uint64_t stir(std::uint64_t state, std::uint64_t more)
{
    state = (state ^ more) + 0x9e3779b97f4a7c15;
    state = (state ^ (state >> 30)) * 0xbf58476d1ce4e5b9;
    state = (state ^ (state >> 27)) * 0x94d049bb133111eb;
    return state ^ (state >> 31);
}

void openFeatures(World& world)
{
    for (Player& player : allLords(world))
        foundFeatures(player);
    for (const FeatureParts& feature : Feature::all())
        if (feature.open)
            feature.open(world);
}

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
    if (std::string obstacle = world->start(); !obstacle.empty()) {
        *problem = std::move(obstacle);
        return nullptr;
    }
    return world;
}

World::World(WorldOptions options, std::unique_ptr<Database> db, const Config& config, const Clock& clock)
    : options_(std::move(options)), db_(std::move(db)), config_(config), clock_(clock),
      catalog_(std::make_unique<Catalog>()), gate_(std::make_unique<Gate>(*this)),
      elapsedAtStart_(clock.elapsed())
{}

World::~World() = default;

// Returns what keeps it from starting.
std::string World::start()
{
    if (!catalog_->problem.empty())
        return catalog_->problem;
    if (const std::string problem = upgradeSave(*db_); !problem.empty())
        return concat(options_.file.string(), ": ", problem);
    db_->onFailure = [this](std::string_view what) { fault(concat("a statement failed: ", what)); };
    readOrigins();
    if (const auto refusal = transact([this] { openFeatures(*this); }))
        return concat(options_.file.string(), ": ",
                      db_->diskFull() ? db_->problem() : "its features could not begin: " + refusal->alert);
    advance();
    return "";
}

void World::readOrigins()
{
    skipped_ = skippedTime();
    now_ = wallAtStart_ = clock_.wall() + skipped_;
    if (const Millis leftOff(db_->integer("SELECT max(noted) FROM realm_time")); leftOff > 0ms) {
        now_ = leftOff; // the timers that have come due since then may need what is new
        // The device's date may be wrong, now or when it was noted. So what has passed counts from the latest
        // one that isn't still to come, and is never less than nothing. A date in the past takes nothing
        // away; the hours that one in the future has brought too early are missing once, when it has come,
        // and never if it has been forgotten by then.
        wallAtStart_ =
            std::max(leftOff, Millis(db_->integer("SELECT noted + ?1 - device FROM realm_time"
                                                  " WHERE device <= ?1 ORDER BY device DESC LIMIT 1",
                                                  clock_.wall().count())));
    }
    // A save that has no day of founding yet is as old as its first lord.
    db_->run("INSERT OR IGNORE INTO realm SELECT 1, ?, coalesce(min(created), ?) FROM lord", options_.seed,
             wallAtStart_.count());
    for (const DbRow& row : db_->query("SELECT seed, founded FROM realm")) {
        seed_ = std::uint64_t(row.integer(0));
        foundedAt_ = Millis(row.integer(1));
    }
    chance_.seed(dice("start", wallAtStart_.count())); // or each start would draw the same lots again
}

ServerHandlers World::handlers()
{
    return gate_->handlers();
}

std::vector<std::int64_t> World::signedIn(Link link) const
{
    return gate_->signedIn(link);
}

int World::random(int below)
{
    return int(chance_() % std::uint64_t(below));
}

std::uint64_t World::dice(std::string_view purpose, std::int64_t a, std::int64_t b) const
{
    std::uint64_t state = stir(seed_, purpose.size());
    for (const unsigned char letter : purpose)
        state = stir(state, letter);
    return stir(stir(state, std::uint64_t(a)), std::uint64_t(b));
}

void World::fault(std::string_view what) const
{
    if (options_.onFault)
        options_.onFault(what);
    else
        logWarning("In the realm: ", what);
}

} // namespace realm
