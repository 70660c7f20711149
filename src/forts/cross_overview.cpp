// What the overview shows of the cross-server map, where all is ours, theirs or nobody's.
#include "data/config/cross.hpp"
#include "engine/ui/lists.hpp"
#include "forts/chart.hpp"
#include "game/map_pictures.hpp"
#include "kit/colours.hpp"
#include "kit/form.hpp"
#include "model/cross_war.hpp"
#include "model/domain.hpp"
#include "model/fort_overview.hpp"
#include "model/session.hpp"

namespace forts {
namespace {

constexpr float FORT_SIDE = 34, THRONE_SIDE = 40, CROWN_SIDE = 24, LAND_SIDE = 11, BADGE_SIDE = 22,
                BADGE_LIFT = 24;
constexpr Colour OURS = Colour::hex(0x398EB6), THEIRS = Colour::hex(0xB83D3D);

const FortOverviewPart& known()
{
    return overviewOf(session(), MapKind::Cross);
}

void drawSites(Node& layer)
{
    for (const FortRow& fort : session().config.all<CrossFortRow>()) {
        const FortWorldData& holder = known().holderOf(fort.id);
        const Vec2 point = getMapPoint({fort.x, fort.y});
        Sprite& mark = addMark(layer, "chart/fort", FORT_SIDE, point);
        if (holder.vType != 0 && holder.mine >= 0)
            mark.setTint(holder.mine == 1 ? OURS : THEIRS);
        if (holder.start)
            addMark(layer, "icon/trial", BADGE_SIDE, point + Vec2{0, BADGE_LIFT});
    }
    for (const CrossPlacePart::Throne& throne : session().user.get<CrossPlacePart>().throne_plot) {
        addMark(layer, "ui/round", THRONE_SIDE, getMapPoint(throne.tile));
        addMark(layer, "icon/crown", CROWN_SIDE, getMapPoint(throne.tile));
    }
}

void drawLands(Node& layer)
{
    std::vector<Vec2> own, allied;
    for (const AllianceCity& plot : known().allianceplot.value_or(std::vector<AllianceCity>()))
        allied.push_back(getMapPoint(plot.place));
    std::ranges::transform(known().plotData, std::back_inserter(own), getMapPoint);
    layer.make<Dots>("chart/dot", LAND_SIDE, OURS, std::move(allied));
    layer.make<Dots>("chart/dot", LAND_SIDE, COLOR_YELLOW, std::move(own));
}

// The innermost first. Gives what takes the mark off the chosen one.
std::function<void()> showList(const Form& overview, const std::function<void(const FortRow&)>& chosen)
{
    std::vector<const FortRow*> forts;
    for (const FortRow& fort : session().config.all<CrossFortRow>())
        forts.push_back(&fort);
    std::ranges::stable_sort(forts, std::greater(), &FortRow::huan);
    const auto lit = std::make_shared<int>(-1);
    TableView& list = overview.the<TableView>("Table_cross");
    list.setVisible(true);
    list.show(int(forts.size()), [forts, lit](Node& node, int index) {
        const Form row(node);
        const FortRow& fort = *forts[std::size_t(index)];
        const int mine = known().holderOf(fort.id).mine;
        row.setPicture("fort_cell_icon", getFortIcon(fort));
        row.setText("fort_cell_name", fort.name);
        row.the<Text>("fort_cell_name").setColourName(mine == 1 ? "ours" : mine == 0 ? "bad" : "ink");
        row.setText("Text_bonus",
                    fort.desc.empty() ? "" : concat(fort.desc.front().label, ' ', fort.desc.front().value));
        row.setShown("Panel_lit", index == *lit);
    });
    list.onTap([forts, lit, chosen, &list](int index) {
        *lit = index;
        list.refresh();
        chosen(*forts[std::size_t(index)]);
    });
    return [lit, &list] {
        if (std::exchange(*lit, -1) != -1)
            list.refresh();
    };
}

} // namespace

std::function<void()> showCrossOverview(Node& overview, const std::function<void(const FortRow&)>& chosen)
{
    const Form form(overview);
    form.setPicture("map_bg", "chart/cross");
    form.setShown("Panel_crossLegend", true);
    form.the<Node>("Image_ours").setTint(OURS);
    form.the<Node>("Image_theirs").setTint(THEIRS);
    form.setText("landNum", landCountText());
    drawLands(form.the("Node_Fort_FightFort"));
    drawSites(form.the("Node_Fort_Swich"));
    return showList(form, chosen);
}

} // namespace forts
