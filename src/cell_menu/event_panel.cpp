#include "cell_menu/panels.hpp"
#include "data/config/constants.hpp"
#include "data/number_text.hpp"
#include "data/resources.hpp"
#include "data/texts.hpp"
#include "game/map_pictures.hpp"
#include "kit/countdown.hpp"
#include "kit/icons.hpp"
#include "model/session.hpp"
#include "rules/troops.hpp"

#include <cmath>

namespace cell_menu {
namespace {

using Gathering = CellNews::Gathering;

void addHead(Lines& lines, std::string_view picture, std::string_view name, std::string_view kind)
{
    const Form head = lines.add("eventInfo");
    head.setPicture("Image_EventIcon", picture);
    head.setText("Text_EventName", name);
    head.setText("Text_kind", kind);
}

// It stays at zero.
void addTimeLeft(Lines& lines, const EndTime& end)
{
    lines.fact("icon/time", tr("MAPOPTMENULAYER_DISAPPEAR_TIME"), "").countDown("Text_value", end);
}

void constructRewardItem(Lines& lines, std::string_view heading, const std::vector<ItemId>& lootInfo)
{
    ItemAmounts loot;
    for (const ItemId item : lootInfo)
        if (session().config.find(item))
            loot.emplace_back(item, 0);
    if (loot.empty())
        return;
    lines.heading(heading);
    lines.items(loot);
}

void initBossInfo(Lines& lines, const BossData& boss, const BossRow& row)
{
    addHead(lines, getBossIcon(row), row.name, tr("USE_LEVEL", row.level));
    lines.note(row.desc);
    lines.divide();
    addTimeLeft(lines, boss.bossTime);
}

void initUnionCityInfoData(Lines& lines, const UnionCityRow& row)
{
    addHead(lines, getCityStateIcon(row), row.name, tr("MAPOPTMENU_TEXT_CITYSTATE"));
    lines.note(tr(concat("CELL_CITY_STATE_", row.icon)));
}

void initHeroTaskEventInfo(Lines& lines, const PveBuildRow& row, const EndTime& end)
{
    addHead(lines, getHeroTaskIcon(row), row.name, tr("PVETASKVIEW_HEROTASK"));
    lines.note(row.desc);
    lines.divide();
    addTimeLeft(lines, end);
    constructRewardItem(lines, tr("MAPOPTMENULAYER_CHANCE_DROP"), row.lootInfo);
}

std::int64_t gatheredBy(const Gathering& march)
{
    const double seconds = Seconds(session().device.clock.elapsed() - march.revTime).count();
    return std::min(march.cTotalData,
                    march.cData + wholePart(std::ceil(seconds * (march.cSpeed + march.aSpeed))));
}

// The figures follow the clock, until the carriage is empty.
void addGathering(Lines& lines, const Gathering& march)
{
    const auto anHour = [](double speed) { return numberText(std::int64_t(speed * 3600)); };
    const double speed = march.cSpeed + march.aSpeed;
    const EndTime emptied(session().device.clock,
                          Millis(speed > 0 ? std::llround(double(march.cTotalData) / speed * 1000) : 0));
    const auto follow = [&emptied](Node& text, std::function<std::string()> words) {
        countDown(text, {.end = emptied, .format = [words = std::move(words)](Millis) { return words(); }});
    };
    const auto figure = [&lines](std::string_view picture, std::string_view key) -> Node& {
        return lines.fact(picture, tr(key), "").the<Node>("Text_value");
    };

    lines.fact("icon/lord", tr("TID_MAP_COLLECTER"), march.name);
    lines.fact("icon/speed", tr("TID_MAP_COLLECT_VALUE"),
               concat(anHour(march.cSpeed), march.aSpeed > 0 ? '+' + anHour(march.aSpeed) : "", '/',
                      tr("USE_HOUR")));
    follow(figure("icon/coach", "MAPOPTMENULAYER_LEFT_NUM"_key),
           [march] { return numberText(march.cTotalData - gatheredBy(march)); });
    follow(figure("icon/gather", "MAPOPTMENULAYER_TIPS_P4"_key),
           [march] { return numberText(gatheredBy(march)); });
    const double plunderPercent = constant(session().config, ConstKey::CK_GATHER_STRIKE_RESOURCE_PERCENT);
    follow(lines.add("Panel_note").the<Node>("Text_Info"), [march, plunderPercent] {
        return tr("MAPOPTMENULAYER_TIPS_P3",
                  wholePart(std::ceil(double(gatheredBy(march)) * plunderPercent)));
    });
}

void initRandEventInfo(Lines& lines, const Facts& facts)
{
    const MapEventRow& row = *facts.event;
    addHead(lines, getMapRandEventIcon(row), row.name, tr("USE_LEVEL", row.level));
    lines.note(row.desc);
    lines.divide();
    if (facts.owner)
        lines.fact("icon/flag", tr("CELL_LAND_OF"), facts.owner->name);
    if (facts.news.gathering) {
        addGathering(lines, *facts.news.gathering);
        return;
    }
    addTimeLeft(lines, facts.cell->etime);
    if (row.isCarriage()) {
        lines.fact(getItemIcon(row.reward), session().config[row.reward].name,
                   numberText(facts.cell->eventData), "good");
        if (facts.state == OCC_STATE_HOSTILE)
            lines.note(hostileBonusText(), "good");
    } else if (row.type != EVENTSKIPLAYER_BAOPXIANG) { // a chest keeps its secret
        constructRewardItem(lines, tr("MAPOPTMENULAYER_REWARD"), row.lootInfo);
    }
}

} // namespace

bool initEventInfo(Lines& lines, const Facts& facts)
{
    const Config& config = session().config;
    const MapCellData* const cell = facts.cell;
    if (facts.type() == POINT_UNIONCITY) {
        if (const UnionCityRow* const row = config.find(UnionCityId(cell->buildingId)))
            initUnionCityInfoData(lines, *row);
    } else if (facts.type() == POINT_HERO_TASK_SET) {
        if (const PveBuildRow* const row = config.find(PveBuildId(cell->buildingId));
            row && facts.news.heroTask)
            initHeroTaskEventInfo(lines, *row, *facts.news.heroTask);
    } else if (facts.type() == POINT_NORMAL && cell->boss) {
        if (const BossRow* const row = config.find(cell->boss->bossId); row && !cell->boss->newType)
            initBossInfo(lines, *cell->boss, *row);
    } else if (facts.type() == POINT_NORMAL && facts.event) {
        initRandEventInfo(lines, facts);
    }
    return !lines.isEmpty();
}

} // namespace cell_menu
