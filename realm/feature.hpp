// What the realm knows of one feature of the game. A feature is one file that declares itself; nothing else
// names it:
//
//     const Feature tax({
//         .tables = {"CREATE TABLE IF NOT EXISTS tax (player INTEGER PRIMARY KEY, collected INTEGER)"},
//         .requests = {{MsgCode::CITY_TAX_INFO, showTax}, {MsgCode::CITY_TAX_GET, collectTax}},
//         .timers = {{"tax", refillTax}},
//     });
//
// Whatever a request or a timer does is one transaction. Where it can't be granted it throws a Refusal: then
// nothing of it has happened, and nobody hears of it but the player who asked.
//
// The realm runs beside a client in one program, so its names have a namespace of their own.
#pragma once

#include "engine/base/json.hpp"
#include "engine/base/text.hpp"
#include "net/codes.hpp"
#include "rules/price.hpp"

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace realm {

class Player;
class World;
struct Work;

enum class AlertKind
{
    Dialog = 1,
    RedTip = 2
};

struct Refusal
{
    std::string alert; // the client has the words for it
    AlertKind kind = AlertKind::RedTip;
};

// The values of an HTTP address, decoded.
class Query
{
public:
    explicit Query(std::string_view text);
    [[nodiscard]] std::string operator[](std::string_view key) const;

private:
    std::map<std::string, std::string, std::less<>> values_;
};

using Page = std::string (*)(World&, const Query&);
using Request = void (*)(Player&, const Json& content);
using Timer = void (*)(Player&, std::int64_t subject);

// What follows when a building's work is done, and when it is called off; see city/work.hpp.
struct WorkRules
{
    void (*finish)(Player&, const Work&);
    void (*callOff)(Player&, const Work&);
};

struct FeatureParts
{
    std::vector<const char*> tables{};                      // statements that may run at every start
    std::vector<std::pair<std::string_view, Page>> pages{}; // by path; one that ends in "_" serves all beyond
    std::vector<std::pair<MsgCode, Request>> requests{};
    std::vector<std::pair<std::string_view, Timer>> timers{};
    std::vector<std::pair<WorkKind, WorkRules>> work{};

    void (*found)(Player&) = nullptr; // what a new player begins with
    void (*tell)(Player&) = nullptr;  // the lists that a client needs before it builds the city
    void (*describe)(Player&, JsonWriter& record) = nullptr; // the feature's members of ROLE_INFO
    void (*grant)(Player&, Properties&) = nullptr;           // what it adds to the lord's properties
    void (*settle)(Player&) = nullptr; // what follows from whatever has just happened to a player
    bool comesFirst = false;           // others refer to what this one tells and founds
};

class Feature
{
public:
    explicit Feature(FeatureParts parts);
    [[nodiscard]] static const std::vector<FeatureParts>& all();
};

} // namespace realm
