#include "data/share.hpp"

#include "data/reading.hpp"
#include "engine/base/text.hpp"

namespace {

constexpr std::size_t LONGEST_NAME = 40;

std::string nameIn(const Json& value)
{
    return toUtf8(fromUtf8(value.toText()).substr(0, LONGEST_NAME));
}

JsonWriter writtenTile(Tile tile)
{
    return JsonWriter().member("x", tile.x).member("y", tile.y);
}

void write(JsonWriter& out, const SharedActivity& share)
{
    out.member("activityId", share.activityId).member("groupId", share.groupId);
}

void write(JsonWriter& out, const SharedEvent& share)
{
    out.member("position", writtenTile(share.position)).member("leftNum", share.leftNum);
    out.member("resTypeId", share.resTypeId).member("eventId", share.eventId);
}

void write(JsonWriter& out, const SharedReport& share)
{
    out.member("attacker", share.attacker).member("defender", share.defender).member("uid", share.uid);
    for (const char* part : {"share", "index1", "index2"})
        if (share.record.has(part))
            out.member(part, share.record[part]);
}

void write(JsonWriter& out, const SharedRank& share)
{
    out.member("uid", share.uid).member("name", share.name).member("rankType", share.rankType);
    if (!share.familyName.empty())
        out.member("familyName", share.familyName);
}

void write(JsonWriter& out, const SharedLand& share)
{
    out.member("position", writtenTile(share.position));
}

void write(JsonWriter& out, const SharedCity& share)
{
    out.member("position", writtenTile(share.position)).member("playerName", share.playerName);
    if (!share.familyName.empty())
        out.member("familyName", share.familyName).member("familyFlag", share.familyFlag);
}

std::optional<Share> readPlace(std::int64_t kind, const Json& data)
{
    if (!data["position"].has("x") || !data["position"].has("y"))
        return std::nullopt;
    const Tile position = readTile(data["position"]);
    if (kind == SET_SHARE_EVENT_TYPE_COLLECTING_EVENT)
        return SharedEvent{position, data["leftNum"].toInt(), ItemId(data["resTypeId"].toInt()),
                           MapEventId(data["eventId"].toInt())};
    if (kind == SET_SHARE_EVENT_TYPE_PLAYER_CITY)
        return SharedCity{position, nameIn(data["playerName"]), nameIn(data["familyName"]),
                          FlagId(data["familyFlag"].toInt())};
    return SharedLand{position};
}

} // namespace

ShareKind kindOf(const Share& share)
{
    return ShareKind(SET_SHARE_EVENT_TYPE_EVENT + int(share.index()));
}

JsonWriter written(const Share& share)
{
    JsonWriter out;
    out.member("shareId", int(kindOf(share)));
    std::visit([&out](const auto& kind) { write(out, kind); }, share);
    return out;
}

std::optional<Share> readShare(const Json& data)
{
    if (data.isText())
        return parseShare(data.textView());
    switch (const std::int64_t kind = data["shareId"].toInt()) {
    case SET_SHARE_EVENT_TYPE_EVENT:
        return SharedActivity{data["activityId"].toInt(), int(data["groupId"].toInt())};
    case SET_SHARE_EVENT_TYPE_BATTLE_REPORT:
        return SharedReport{nameIn(data["attacker"]), nameIn(data["defender"]), MailId(data["uid"].toInt()),
                            data};
    case SET_SHARE_EVENT_TYPE_RANK_INFOMATION:
        return SharedRank{PlayerId(data["uid"].toInt()), nameIn(data["name"]), int(data["rankType"].toInt()),
                          nameIn(data["familyName"])};
    default:
        return isShareKind(kind) ? readPlace(kind, data) : std::nullopt;
    }
}

std::optional<Share> parseShare(std::string_view text)
{
    const std::optional<Json> data = Json::parse(text);
    return data && data->isObject() ? readShare(*data) : std::nullopt;
}
