#include "cell_menu/menu.hpp"

#include "cell_menu/explanations.hpp"
#include "cell_menu/panels.hpp"
#include "cell_menu/title.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "game/coordinates.hpp"
#include "game/open/mail.hpp"
#include "kit/guide.hpp"
#include "model/kingdom.hpp"

namespace cell_menu {
namespace {

ThroneState homeThrone()
{
    return session().user.get<ThronePart>().throne_create.Thronr_type;
}

// While a king rules, his throne is under truce, and leads to his kingdom.
int weightOf(CellButton button, const Facts& facts)
{
    const bool isRuled =
        facts.type() == POINT_THRONE && facts.map == MapKind::Home && homeThrone() == THRONE_RULED;
    return isRuled ? int(button == CellButton::Kingdom) : lookOf(button).weight;
}

// That of work on a stronghold, or of a city's shield, unless that is a newcomer's.
bool hasTimeBelowItsName(const Facts& facts)
{
    const Clock& clock = session().device.clock;
    if (facts.type() == POINT_STRONG_HOLD)
        return facts.cell->stronghold && !facts.cell->stronghold->strongHoldtime.over(clock);
    return facts.type() == POINT_CITY && facts.owner && facts.owner->isProtected() &&
           facts.owner->protectedType != ProtectedType::PROTECTED_TYPE_NEWPLAYER &&
           !facts.owner->protectedTime.over(clock);
}

} // namespace

MapOptMenuLayer::MapOptMenuLayer(const Facts& facts, Vec2 middle) : Screen("mapOptMenuLayer"), cp_(facts.tile)
{
    showTitle(facts);
    if (facts.cell || facts.land->isTaken) {
        if (!facts.cell || !facts.cell->origin)
            showPanel(facts);
        showButtons(facts);
    }
    initStationInfo(*this, cp_);
    adjust(facts, middle);
    announce(GuideEvent::CellMenuShown, this);
}

void MapOptMenuLayer::onEnter()
{
    Screen::onEnter();
    if (Display* const display = currentDisplay())
        display->makeRoom(true);
}

void MapOptMenuLayer::onExit()
{
    Screen::onExit();
    if (Display* const display = currentDisplay())
        display->makeRoom(false);
}

void MapOptMenuLayer::showTitle(const Facts& facts)
{
    const Title title = initTitle(session().config, facts);
    setText("Text_name", title.name);
    setText("Text_level", tr("USE_LEVEL", title.level));
    setShown("Text_level", title.level > 0);
    setText("Text_LordCrood", coordinatesText(cp_));
    the<Bar>("LoadingBar_Hp").setPercent(title.percent);
    setText("Text_Hp", title.defence);
    const bool isSea = !facts.cell && !facts.land->isTaken; // which nobody defends
    setShown("LoadingBar_Hp", !isSea && !title.defence.empty());
}

void MapOptMenuLayer::showPanel(const Facts& facts)
{
    Lines lines(the<Panel>("info"));
    const bool isEvent = initFortHeroRank(lines, facts) || initmumboRank(lines, facts) ||
                         initCrossScoreRank(lines, facts) || ThroneInfo(lines, facts) ||
                         initEventInfo(lines, facts);
    setShown("info", isEvent || initInfo(lines, facts));

    const PointType type = facts.type();
    const OverLordData* const owner = facts.owner;
    const bool writes = popupMailView && !isEvent && owner && owner->uid != session().user.lord.uid &&
                        type != POINT_STRONG_HOLD;
    setShown("contactBtn", writes);
    if (writes)
        onClick("contactBtn", [lord = owner->name] { popupMailView(lord); });
    setShown("Button_smallTips", !writes && facts.map != MapKind::Cross && type != POINT_HERO_TASK_SET);
    onClick("Button_smallTips", [this, type] {
        type == POINT_THRONE ? openThroneInfo(cp_) : explain(type);
        close();
    });
}

void MapOptMenuLayer::showButtons(const Facts& facts)
{
    Buttons buttons = initOptBtns(facts);
    std::erase_if(buttons, [&facts](const auto& entry) { return !cellAction(entry.first, facts.map); });
    const auto likeliest = std::ranges::max_element(
        buttons, {}, [&facts](const auto& entry) { return weightOf(entry.first, facts); });
    for (const auto& [button, caption] : buttons)
        addButton(*cellAction(button, facts.map), caption,
                  button == likeliest->first && weightOf(button, facts) > 0);
}

void MapOptMenuLayer::addButton(const CellAction& action, std::string_view caption, bool likeliest)
{
    const ButtonLook& look = lookOf(action.button);
    const bool inColumn = standsInColumn(action.button);
    Node& node = the<Panel>(inColumn ? "optMenus" : "Panel_small")
                     .add(copyOf(the<Node>(inColumn ? "Button_option" : "Button_small")));
    node.setName(look.name);
    const Form button(node);
    button.setPicture("Image_icon", look.icon);
    button.setText("Text_title", tr(caption.empty() ? look.caption : caption));
    if (action.price) {
        button.setShown("Text_price", true);
        const auto showPrice = [this, button, &action] { button.setText("Text_price", action.price(cp_)); };
        showPrice();
        every(1s, showPrice); // it may fall with the time that is left
    }
    if (likeliest)
        the<Button>(look.name).setLook("gold");
    onClick(look.name, [this, &action] {
        if (action.attempt && !action.attempt(cp_))
            return;
        close(); // first: what a button asks doesn't go with the menu
        if (action.run)
            action.run(cp_);
    });
}

// What covers several tiles or stands high is given more room, so that the menu hides little of it. There it
// hangs lower: clear of the display above, and below of the name of a city or a stronghold and of the time
// under it.
void MapOptMenuLayer::adjust(const Facts& facts, Vec2 middle)
{
    constexpr float LOWER = 30, LOWEST = 50, TIME = 42;
    const PointType type = facts.type();
    const bool isBuilding =
        type == POINT_CITY || type == POINT_UNIONCITY || type == POINT_FORT || type == POINT_THRONE;
    const bool isStronghold = type == POINT_STRONG_HOLD;
    const float tileHeight = the<Node>("Panel_cell").size().height;
    const float lowered = type == POINT_THRONE ? LOWEST : isBuilding || isStronghold ? LOWER : 0;
    const float time = hasTimeBelowItsName(facts) ? TIME : 0;
    Panel& room = the<Panel>("Panel_cell");
    if (isBuilding || isStronghold)
        room.setSize(the<Node>(isBuilding ? "Panel_building" : "Panel_stronghold").size());
    room.setSize({room.size().width, room.size().height + time});
    room.setPlacement(nullptr);
    room.setCorner(middle - Vec2{room.size().width / 2, tileHeight / 2 + lowered + time});
}

void initOptMenu(Tile tile, Vec2 middle, bool fortRank)
{
    hideOptMenu();
    Facts facts = factsOf(tile);
    facts.fortRank = fortRank;
    if (facts.type() == POINT_THRONE && facts.map == MapKind::Home && homeThrone() == THRONE_NORMAL)
        openThroneInfo(tile);
    else if (facts.map == MapKind::Cross || !explainFirstVisit(facts)) // those tell of the home world
        open<MapOptMenuLayer>(facts, middle);
}

void hideOptMenu()
{
    if (MapOptMenuLayer* const menu = openScreen<MapOptMenuLayer>())
        menu->close();
}

} // namespace cell_menu
