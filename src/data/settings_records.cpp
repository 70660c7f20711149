#include "data/settings_records.hpp"

#include "data/player/army.hpp"

namespace {

// JSON names are texts, in memory they are numbers.
template<class Key>
Key fromName(std::string_view name)
{
    return Key(parseInt(name).value_or(0));
}
template<class Thing>
std::int64_t plain(Id<Thing> id)
{
    return id.number();
}
std::int64_t plain(std::int64_t number)
{
    return number;
}

template<class Key, class Value>
JsonWriter toJson(const std::map<Key, Value>& map)
{
    JsonWriter json;
    for (const auto& [key, value] : map)
        if constexpr (requires { value.begin(); })
            json.member(concat(plain(key)), toJson(value));
        else
            json.member(concat(plain(key)), plain(value));
    return json;
}

template<class Key, class Value>
void fromJson(const Json& json, std::map<Key, Value>& map)
{
    map.clear();
    for (const auto& [name, value] : json.members())
        if constexpr (requires(Value inner) { inner.begin(); })
            fromJson(value, map[fromName<Key>(name)]);
        else
            map[fromName<Key>(name)] = Value(value.toInt());
}

constexpr std::pair<std::string_view, int EventPopAction::*> POP_UPS[] = {
    {"firstPop", &EventPopAction::firstPop},       {"limitPop", &EventPopAction::limitPop},
    {"checkInPop", &EventPopAction::checkInPop},   {"farmerBuff", &EventPopAction::farmerBuff},
    {"servenLogin", &EventPopAction::servenLogin}, {"activityPop", &EventPopAction::activityPop}};

} // namespace

std::vector<HistoryAccount> getUserHistoryAccounts(const Settings& settings)
{
    std::vector<HistoryAccount> accounts;
    for (const Json entry : settings.getJson(keys::userHistoryAccounts))
        accounts.push_back({entry["account"].toText(), entry["pwd"].toText(), entry["pid"].toInt()});
    return accounts;
}

void setUserHistoryAccounts(Settings& settings, const std::vector<HistoryAccount>& accounts)
{
    const std::string list = joined(accounts, ",", [](const HistoryAccount& entry) {
        return JsonWriter()
            .member("account", entry.account)
            .member("pwd", entry.pwd)
            .member("pid", entry.pid)
            .text();
    });
    settings.set(keys::userHistoryAccounts, concat('[', list, ']'));
}

void loadTroopPresets(const Settings& settings, ArmyPart& army)
{
    fromJson(settings.getJson(keys::QUICKTROOPS), army.quickTroops);
    fromJson(settings.getJson(keys::QUICKHEROS), army.quickHeros);
    fromJson(settings.getJson(keys::ExpedlayerTroopsState), army.expedlayerTroopsState);
}

void saveTroopPresets(Settings& settings, const ArmyPart& army)
{
    settings.set(keys::QUICKTROOPS, toJson(army.quickTroops).text());
    settings.set(keys::QUICKHEROS, toJson(army.quickHeros).text());
    settings.set(keys::ExpedlayerTroopsState, toJson(army.expedlayerTroopsState).text());
}

EventPopAction getEventPopAction(const Settings& settings, std::string_view today)
{
    const Json kept = settings.getJson(keys::EventPopAction);
    EventPopAction action{.mark = std::string(today)};
    if (kept["mark"].toText() != today)
        return action; // another day, everything is due anew
    for (const auto& [name, state] : POP_UPS)
        action.*state = int(kept[name].toInt());
    return action;
}

void setEventPopAction(Settings& settings, const EventPopAction& action)
{
    JsonWriter json;
    json.member("mark", action.mark);
    for (const auto& [name, state] : POP_UPS)
        json.member(name, action.*state);
    settings.set(keys::EventPopAction, json.text());
}
