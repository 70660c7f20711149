// What the realm knows of one feature of the game. A feature declares itself; nothing else names it:
//
//     const Feature tax({
//         .name = "tax",
//         .tables = {"CREATE TABLE tax (player INTEGER PRIMARY KEY, collected INTEGER)"},
//         .requests = {{MsgCode::CITY_TAX_INFO, showTax}, {MsgCode::CITY_TAX_GET, collectTax}},
//         .timers = {{"tax", refillTax}},
//     });
//
// Whatever a request, a page or a timer does is one transaction. Where it can't be granted it throws a
// Refusal. A name, code, page, timer or hook that is declared twice keeps the realm from starting.
//
// The realm runs beside a client in one program, so its names have a namespace of their own. Within it, a
// feature keeps its types anonymous, and what its header offers in a namespace of the feature's.
#pragma once

#include "engine/base/clock.hpp"
#include "engine/base/json.hpp"
#include "engine/base/text.hpp"
#include "net/message.hpp"
#include "realm/hook.hpp"
#include "realm/refusal.hpp"
#include "rules/properties.hpp"

#include <list>
#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace realm {

class Player;
class World;

// The values of an HTTP address, decoded.
class Query
{
public:
    explicit Query(std::string_view text);
    [[nodiscard]] std::string operator[](std::string_view key) const;

private:
    std::map<std::string, std::string, std::less<>> values_;
};

struct Page
{
    std::string_view path; // one that ends in "_" serves all that begin so
    std::string (*write)(World&, const Query&);
    std::string_view contentType = "application/json";
};

using Request = void (*)(Player&, const Json& content);
// How soon a lord may be granted such a request again.
struct Pace
{
    Millis apart{0};
    const char* refusal = "SERVICE_BUSY";
};
struct ServedRequest
{
    MsgCode code{};
    Request serve = nullptr;
    Pace pace{};
};
using Timer = void (*)(Player&, std::int64_t subject);
using RealmTimer = void (*)(World&, std::int64_t subject);

struct FeatureParts
{
    std::string_view name; // as saves know it: it never changes
    // Steps of one statement each. A save notes how many it has taken, so they are only ever appended: also
    // to add a column, or to rename a timer or the id of a row.
    std::vector<const char*> tables{};
    std::vector<Page> pages{};
    std::vector<ServedRequest> requests{};
    std::vector<std::pair<std::string_view, Timer>> timers{};           // see Player::setTimer
    std::vector<std::pair<std::string_view, RealmTimer>> realmTimers{}; // see World::setTimer
    std::vector<Hook> hooks{};                                          // what other features ask of it

    void (*open)(World&) = nullptr;   // whenever the realm starts
    void (*found)(Player&) = nullptr; // what a lord begins with; once for each, also who is older than this
    void (*tell)(Player&) = nullptr;  // the lists that a client needs before it builds the city
    void (*describe)(Player&, JsonWriter& record) = nullptr; // the feature's members of ROLE_INFO
    void (*grant)(Player&, Properties&) = nullptr;           // what it adds to the lord's properties
    std::int64_t (*power)(const Player&) = nullptr;          // what it adds to the lord's power
    void (*settle)(Player&) = nullptr; // what follows from a change of the lord: badges, goals reached
    int comesFirst = 0; // the higher, the earlier in all of this: others refer to what it makes and tells
};

// Most last as long as the program; one of a test ends after its world.
class Feature
{
public:
    explicit Feature(FeatureParts parts);
    ~Feature();
    Feature(const Feature&) = delete;
    Feature& operator=(const Feature&) = delete;

    // By `comesFirst`, then by name.
    [[nodiscard]] static const std::list<FeatureParts>& all();

private:
    std::list<FeatureParts>::iterator place_;
};

} // namespace realm
