#include "ocean/strongholds.hpp"

#include "data/number_text.hpp"
#include "engine/base/find.hpp"
#include "game/actors/actor.hpp"
#include "game/actors/battle_ani.hpp"
#include "game/coordinates.hpp"
#include "game/rewards.hpp"
#include "kit/layers.hpp"
#include "model/ocean.hpp"
#include "net/codes.hpp"

#include <cmath>

namespace ocean {
namespace {

constexpr float FIGURE_SPEED = 0.6f;
constexpr Vec2 ABOVE_THE_ROCK{0, 40};

void setPoints(Node& node, ShipNpcId id)
{
    const OceanManger& war = oceanManger();
    const auto* const live = findIn(war.pointOccupyData, id);
    node.setVisible(live != nullptr);
    if (!node.visible())
        return;
    const SeaStronghold& state = *live;
    const auto* const holder = findIn(war.forceData, state.group);
    const Form marker(node);
    marker.the<Text>("Text_name").setColourName(holder ? areaColor(holder->color) : "cream");
    Bar& bar = marker.the<Bar>("LoadingBar_Hp");
    bar.setLook(state.group == war.groupId ? "bar-thin" : "bar-thin-orange");
    bar.setPercent(float(state.hp));
    marker.setText("Text_Hp", percentText(std::ceil(state.hp)));
}

} // namespace

void showFigureOf(Node& holder, const ShipNpcRow& stronghold)
{
    holder.removeChildren();
    Actor& figure = holder.make<Actor>(concat("bing_", stronghold.icon));
    figure.setPosition(holder.bounds().centre());
    figure.setSpeed(FIGURE_SPEED);
    figure.doAction(MANI_STATE_IDLE, DIR_LEFT_BOTTOM);
}

SeaStrongholds::SeaStrongholds(SeaMap& map) : map_(map)
{
    for (const OceanAreaRow& area : session().config.all<OceanAreaRow>())
        for (const auto& [id, point] : area.defenders)
            addMarker(id, point);
    on(MsgCode::MSG_OCEAN_WAR_BATTLE_POINT_RESULT, [this](const Content& c) { playBattle(c); });
    keepFresh([this] {
        for (const auto& [id, marker] : markers_)
            setPoints(*marker, id);
    });
}

void SeaStrongholds::addMarker(ShipNpcId id, Tile point)
{
    Panel& node = map_.put("Node_shipItem", placeOf(point));
    node.setName(concat("stronghold_", id.number()));
    const Form marker(node);
    showFigureOf(marker.the("Node_ani"), session().config[id]);
    marker.setText("Text_name", session().config[id].name);
    marker.setText("Text_LordCrood", coordinatesText(point));
    marker.onClick("Panel_ship", [this, id, point] {
        session().signals.raise(StrongholdTapped{id, point});
        map_.glideTo(placeOf(point));
    });
    markers_[id] = &node;
}

void SeaStrongholds::playBattle(const Json& result)
{
    if (PlayerId(result["uid"].toInt()) != session().user.lord.uid)
        return;
    if (const auto* const marker = findIn(markers_, ShipNpcId(result["strongholdId"].toInt()))) {
        Node& battle = map_.floor().make<BattleAni>();
        battle.setPosition((*marker)->position() + ABOVE_THE_ROCK);
        battle.setZOrder(MAXZORDER);
    }
    showBattleResult(result["isWin"].toInt() > 0);
}

} // namespace ocean
