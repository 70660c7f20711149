// What one player shows another, in a chat line or a mail.
#pragma once

#include "data/map/cells.hpp"
#include "engine/base/json.hpp"

#include <variant>

// A share's `shareId`, and the `noticeId` of the chat line that carries it.
enum ShareKind : int
{
    SET_SHARE_EVENT_TYPE_EVENT = 1101,
    SET_SHARE_EVENT_TYPE_COLLECTING_EVENT = 1102,
    SET_SHARE_EVENT_TYPE_BATTLE_REPORT = 1103,
    SET_SHARE_EVENT_TYPE_RANK_INFOMATION = 1104,
    SET_SHARE_EVENT_TYPE_LAND_INFOMATION = 1105,
    SET_SHARE_EVENT_TYPE_PLAYER_CITY = 1106
};
[[nodiscard]] constexpr bool isShareKind(std::int64_t noticeId)
{
    return noticeId >= SET_SHARE_EVENT_TYPE_EVENT && noticeId <= SET_SHARE_EVENT_TYPE_PLAYER_CITY;
}

inline constexpr Millis SHARE_COOL_DOWN = 10s; // one for all ways

struct SharedActivity
{
    std::int64_t activityId = 0;
    int groupId = 0; // 1 the activity centre, 3 the recharge activities, 4 festivals, 7 the opening
};
struct SharedEvent
{
    Tile position;
    std::int64_t leftNum = 0;
    ItemId resTypeId;
    MapEventId eventId;
};
struct SharedReport
{
    std::string attacker;
    std::string defender;
    MailId uid;
    Json record{}; // with `share`, `index1` and `index2`, once the server has added them
};
struct SharedRank
{
    static constexpr int PERSONAL = 1, PLUNDER = 3;

    PlayerId uid;
    std::string name;
    int rankType = PERSONAL;
    std::string familyName{}; // empty without an alliance
};
struct SharedLand
{
    Tile position;
};
struct SharedCity
{
    Tile position;
    std::string playerName;
    std::string familyName{}; // empty without an alliance
    FlagId familyFlag{};
};
// In the order of their kinds.
using Share = std::variant<SharedActivity, SharedEvent, SharedReport, SharedRank, SharedLand, SharedCity>;

[[nodiscard]] ShareKind kindOf(const Share& share);
[[nodiscard]] JsonWriter written(const Share& share);
// From an object or its JSON text. It comes from another player's client: what is no share gives nothing, and
// overlong names are cut.
[[nodiscard]] std::optional<Share> readShare(const Json& data);
[[nodiscard]] std::optional<Share> parseShare(std::string_view text);
