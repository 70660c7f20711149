// Which notifications a lord has switched off. His phone does the rest.
#include "data/config/notices.hpp"
#include "net/codes.hpp"
#include "realm/player.hpp"

namespace realm {
namespace {

void describeChoice(Player& player, JsonWriter& record)
{
    std::vector<std::int64_t> off;
    for (const DbRow& row : player.db().query("SELECT switch FROM push_off WHERE player = ?", player.id()))
        off.push_back(row.integer(0));
    record.member("notificationPushState", off);
}

void choose(Player& player, const Json& content)
{
    player.db().run("DELETE FROM push_off WHERE player = ?", player.id());
    const std::string list = content["notificationPushState"].toText();
    const std::vector<std::string_view> off = split(list, ',');
    for (const PushSwitchRow& row : player.config().all<PushSwitchRow>())
        if (std::ranges::count(off, concat(row.id)) > 0)
            player.db().run("INSERT INTO push_off VALUES (?, ?)", player.id(), row.id);
    JsonWriter answer;
    describeChoice(player, answer);
    player.send(MsgCode::NOTIFICATION_STATES, answer);
}

const Feature notifications({
    .name = "notifications",
    .tables = {"CREATE TABLE push_off (player INTEGER, switch INTEGER, PRIMARY KEY (player, switch))"},
    .requests = {{MsgCode::NOTIFICATION_STATES, choose}},
    .describe = describeChoice,
});

} // namespace
} // namespace realm
