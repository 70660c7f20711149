#include "game/share_text.hpp"

#include "data/config/mail.hpp"
#include "data/config/map.hpp"
#include "data/map/floor.hpp"
#include "data/resources.hpp"
#include "data/texts.hpp"
#include "engine/base/log.hpp"
#include "engine/ui/style.hpp"
#include "game/coordinates.hpp"
#include "game/row_names.hpp"
#include "model/map.hpp"

namespace {

using Runs = std::vector<MarkupRun>;

MarkupRun words(std::string_view text, std::string_view look = "text warn")
{
    return plainRun(text, textLook(look).colour);
}

// As high as the words beside it.
constexpr float FLAG_SCALE = 0.24f, ICON_SCALE = 0.5f;

MarkupRun picture(std::string_view name, float scale)
{
    MarkupRun run = plainRun(name);
    run.kind = MarkupRun::Kind::Picture;
    run.scale = {scale, scale};
    return run;
}

MarkupRun invitation(Tile place)
{
    return words(tr("F_GLOBAL_FORMATSHARERICHTEXTSTRING_P1", coordinatesText(place)), "text teal");
}

std::string allianceOr(const std::string& name)
{
    return name.empty() ? tr("F_GLOBAL_FORMATSHARERICHTEXTSTRING_P5") : name;
}

Runs runsOf(const SharedActivity& share)
{
    const RowName name = rowName(CfgType::ACTIVITY_LIST, concat(share.activityId));
    return name ? Runs{words(concat('[', *name, ']'))} : Runs();
}

Runs runsOf(const SharedEvent& share)
{
    Runs runs;
    if (const Resource* const resource = findResource(&Resource::item, share.resTypeId))
        runs.push_back(picture(resource->picture, ICON_SCALE));
    else if (share.resTypeId == DIAMOND_GET)
        runs.push_back(picture("icon/diamond", ICON_SCALE));
    if (const MapEventRow* const event = getEventDataById(session().config, share.eventId)) {
        runs.push_back(words(concat(event->name, share.leftNum > 0 ? concat('[', share.leftNum, ']') : "")));
        runs.push_back(invitation(share.position));
    }
    return runs;
}

Runs runsOf(const SharedReport& share)
{
    return {words("["), words(getNPCNameByType(share.attacker), "text bad"), words(" vs "),
            words(getNPCNameByType(share.defender), "text good"), words("]")};
}

Runs runsOf(const SharedRank& share)
{
    if (share.rankType != SharedRank::PERSONAL && share.rankType != SharedRank::PLUNDER)
        return {};
    const std::string kind = share.rankType == SharedRank::PERSONAL
                                 ? tr("F_GLOBAL_FORMATSHARERICHTEXTSTRING_P3")
                                 : tr("F_GLOBAL_FORMATSHARERICHTEXTSTRING_P4");
    return {
        words(tr("F_GLOBAL_FORMATSHARERICHTEXTSTRING_P2", allianceOr(share.familyName), share.name, kind))};
}

Runs runsOf(const SharedLand& share)
{
    const MapFloor& floor = gameMap().get<MapFloor>();
    if (!floor.terrain().grid().contains(share.position.x, share.position.y))
        return {};
    const LandRow& land = getMapConfigData(session().config, floor, share.position);
    return {words(concat(land.name, ' ', tr("USE_LEVEL", land.landlv), ' ')),
            words(coordinatesText(share.position), "text teal")};
}

Runs runsOf(const SharedCity& share)
{
    Runs runs;
    if (session().config.find(share.familyFlag))
        runs.push_back(picture(concat("heraldry/flag-", share.familyFlag.number()), FLAG_SCALE));
    runs.push_back(words(concat('[', allianceOr(share.familyName), ']', share.playerName)));
    runs.push_back(invitation(share.position));
    return runs;
}

} // namespace

std::vector<MarkupRun> formatShareRichTextString(const Share& share)
{
    const ChatNoticeRow* const frame = session().config.all<ChatNoticeRow>().find(int(kindOf(share)));
    if (!frame) {
        logError("showNoticeWithCfg : id = ", int(kindOf(share)), " is nil !");
        return {};
    }
    const std::string_view pieces = frame->data;
    const std::size_t gap = std::min(pieces.find('|'), pieces.size());
    Runs runs = parseRichText(pieces.substr(0, gap));
    const auto append = [&runs](const Runs& more) { runs.insert(runs.end(), more.begin(), more.end()); };
    append(std::visit([](const auto& kind) { return runsOf(kind); }, share));
    append(parseRichText(pieces.substr(std::min(gap + 1, pieces.size()))));
    return runs;
}

std::string plainShareText(const Share& share)
{
    return plainText(formatShareRichTextString(share));
}
