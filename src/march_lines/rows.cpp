#include "march_lines/rows.hpp"

#include "data/texts.hpp"
#include "display/display.hpp"
#include "game/coordinates.hpp"
#include "game/exped_load_bar.hpp"
#include "game/open/hero_troops.hpp"
#include "kit/icons.hpp"
#include "kit/tips.hpp"
#include "world/world_view.hpp"

namespace march_lines {
namespace {

constexpr Seconds GLIDE = 0.25s;

const HeroTroopLineData* ownTroop()
{
    return playerHeroTroopData(gameMap(), session().user.lord.uid);
}

std::string doingOf(const HeroTroopLineData& troop)
{
    if (troop.walks())
        return concat(tr("GLOBALITEMS_TROOPLINEITEM_TO"), ' ', coordinatesText(troop.tag));
    if (troop.status == HERO_TROOP_ACTION_ARCHAEOLOGY)
        return tr("SERVANT_TEXT_ARCH");
    return troop.status == HERO_TROOP_ACTION_EXPLORE ? tr("SERVANT_TEXT_SEARCH") : tr("SERVANT_TEXT_WAIT");
}

void openHeroTroop()
{
    const HeroTroopLineData* const troop = ownTroop();
    if (!troop)
        return;
    if (troop->status == HERO_TROOP_ACTION_ARCHAEOLOGY)
        openPveExploreView(PveExploreView::VIEW_TYPE_ARCHAEOLOGY);
    else if (troop->status == HERO_TROOP_ACTION_EXPLORE)
        lookAt(troop->tag, [] { openPveExploreView(PveExploreView::VIEW_TYPE_EXPLORE); });
    else
        openServantAdventureView(troop->tag);
}

void visitHeroTroop()
{
    const HeroTroopLineData* const troop = ownTroop();
    if (!troop)
        return;
    if (troop->walks())
        return lookAt(troop->tileNow(session().device.clock));
    if (troop->status == HERO_TROOP_ACTION_EXPLORE)
        return lookAt(troop->tag);
    lookAt(troop->tag, [tile = troop->tag] {
        if (getUnionCityData(gameMap(), tile))
            return pWorldMap()->doClickEvent(tile);
        session().signals.raise(HeroTroopVisited{tile});
        pWorldMap()->showPositionMark(tile);
    });
}

} // namespace

void showRow(const Form& row, const RowWords& words)
{
    row.setPicture("troopline_icon", words.icon);
    row.setText("Text_troopIndex", words.number);
    row.setText("Text_state", words.doing);
    row.setPicture("Image_deed", words.button);
    row.setText("Text_deed", tr(words.title));
}

void showHeroTroop(Node& node, const HeroTroopLineData& troop)
{
    const Form row(node);
    const bool known = !troop.hero.empty() && session().user.get<HeroesPart>().find(troop.hero.front());
    const bool returns = troop.status == HERO_TROOP_ACTION_RETURN;
    const bool waits = troop.status == HERO_TROOP_ACTION_WAIT;
    showRow(row, {.icon = known ? getServantHeadIcon(troop.hero.front()) : "",
                  .doing = doingOf(troop),
                  .button = returns ? "icon/home" : "icon/info",
                  .title = returns ? "TID_RETURN_NOW"_key : "CN2_158"_key});
    row.setShown("troopline_time", !waits);
    if (troop.status == HERO_TROOP_ACTION_EXPLORE) {
        showExploreTime(row, "troopline_time", "LoadingBar_Time", troop);
    } else {
        row.countDown("troopline_time", troop.end);
        row.countDown("LoadingBar_Time", waits ? EndTime() : troop.end);
    }
    row.setActive("Button_Farter", !returns);
    Display::onTap(row.the<Node>("Button_Farter"), openHeroTroop);
    Display::onTap(row.the<Node>("Panel_row"), visitHeroTroop);
}

void lookAt(Tile tile, std::function<void()> then)
{
    WorldMapView* const map = pWorldMap();
    if (!map)
        return;
    if (!isPointLegal(map->state().grid, tile))
        return showTips(tr("FORTw_POINT_ILLEGAL"));
    map->lookMapAt(tile, GLIDE, std::move(then));
}

} // namespace march_lines
