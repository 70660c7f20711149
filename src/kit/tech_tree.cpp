#include "kit/tech_tree.hpp"

#include "data/config/lord.hpp"
#include "data/texts.hpp"
#include "engine/base/text.hpp"
#include "engine/ui/layout.hpp"
#include "kit/countdown.hpp"
#include "kit/form.hpp"
#include "model/session.hpp"

#include <cmath>
#include <numbers>

namespace {

constexpr float COLUMN = 160, LANE = 142;
constexpr float LOWEST_LANE = 130; // the middle of its discs; below hang name and time
constexpr float DISC_RADIUS = 44, LINK_WIDTH = 8;
constexpr float LONGEST_SCROLL = 0.5f; // seconds, from end to end
constexpr float TAP_REACH_ON_BOARD = 25;

Vec2 placeOf(const TechNode& node)
{
    const int lane = node.lane == 2 || node.lane == 3 ? node.lane : 1;
    return {COLUMN * (float(node.column) - 0.5f), LOWEST_LANE + LANE * float(lane - 1)};
}

void fill(const Form& cell, const TechNode& node)
{
    const bool locked = node.look == TechNode::Look::Locked, ready = node.look == TechNode::Look::Unlocked;
    cell.the("Image_frame")
        .setLook(locked                                ? "tech-off"
                 : node.look == TechNode::Look::Opened ? "tech-on"
                                                       : "tech-ready");
    cell.setShown("Node_Progress", node.percent > 0);
    cell.the<Ring>("Ring_progress").setProgress(node.percent / 100);
    cell.setShown("Panel_ani", ready);
    cell.setPicture("Image_icon", node.picture);
    cell.setPicture("Image_grey", node.picture);
    cell.setShown("Image_icon", !locked);
    cell.setShown("Image_grey", locked);
    cell.the("Image_plate").setLook(locked || ready ? "glass-label" : "badge");
    cell.setText("Text_level", concat(node.level, '/', node.maxLevel));
    cell.setText("Text_name", node.name);
    for (const std::string_view text : {"Text_level", "Text_name"})
        cell.the<Text>(text).setColourName(locked ? "mist" : "cream");
    cell.setShown("Panel_time", node.end.has_value());
    if (node.end)
        cell.countDown("Text_time", *node.end);
    else
        stopCountDown(cell.the<Node>("Text_time"));
}

} // namespace

TechTree::TechTree(ScrollView& board, std::function<void(int)> tapped)
    : board_(board), tapped_(std::move(tapped))
{
    board_.setTapReach(TAP_REACH_ON_BOARD);
}

void TechTree::show(const std::vector<TechNode>& nodes)
{
    const std::size_t known = cells_.size();
    int columns = 0;
    for (const TechNode& node : nodes) {
        fill(Form(cellOf(node)), node);
        for (const int need : node.needs)
            if (const auto from = std::ranges::find(nodes, need, &TechNode::id); from != nodes.end())
                showLink(*from, node);
        columns = std::max(columns, node.column);
    }
    if (cells_.size() != known)
        board_.setContentSize({COLUMN * float(columns), board_.size().height});
}

Node* TechTree::scrollTo(int id)
{
    const auto cell = cells_.find(id);
    if (cell == cells_.end())
        return nullptr;
    const float x = cell->second->position().x;
    board_.scrollTo({x - board_.size().width / 2, 0},
                    Seconds(LONGEST_SCROLL * x / board_.content().size().width));
    return cell->second;
}

Panel& TechTree::cellOf(const TechNode& node)
{
    Panel*& cell = cells_[node.id];
    if (cell)
        return *cell;
    auto made = loadLayout("techIconView");
    made->setPlacement(nullptr);
    cell = &board_.content().add(std::move(made));
    cell->setName(concat("Tech_", node.id));
    cell->setAnchor({0.5f, 1 - DISC_RADIUS / cell->size().height});
    cell->setPosition(placeOf(node));
    Form(*cell).onClick("Button_center", [tapped = tapped_, id = node.id] { tapped(id); });
    return *cell;
}

// Golden as far as the scholars have come.
void TechTree::showLink(const TechNode& from, const TechNode& to)
{
    Panel*& link = links_[{from.id, to.id}];
    const bool isNew = !link;
    if (isNew)
        link = &board_.content().add(std::make_unique<Panel>());
    link->setLook(to.look == TechNode::Look::Locked ? "tech-line-off" : "tech-line-on");
    if (!isNew)
        return;
    const Vec2 way = placeOf(to) - placeOf(from);
    link->setZOrder(-1);
    link->setSize({std::hypot(way.x, way.y), LINK_WIDTH});
    link->setAnchor({0, 0.5f});
    link->setPosition(placeOf(from));
    link->setRotation(-std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
}

void showTechSummary(const Form& window, const TechSummary& tech)
{
    window.setText("Text_title", tech.name);
    window.setText("Text_desc", tech.desc);
    window.setPicture("Image_tech", tech.picture);
    window.setText("Text_techLevel", concat(tech.level, '/', tech.maxLevel));
    if (const LordInfoRow* const property = session().config.all<LordInfoRow>().find(tech.property))
        window.setText("Text_property", property->name);
    window.setText("Text_now", tr("LABEL_AND_VALUE", tr("TID_TECH_CUR_LEVEL"), tech.now));
    window.setText("Text_next", tr("LABEL_AND_VALUE", tr("TID_TECH_NEXT_LEVEL"), tech.next));
    window.setShown("Text_next", !tech.next.empty());
}
