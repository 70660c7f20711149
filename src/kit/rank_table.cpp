#include "kit/rank_table.hpp"

namespace {

constexpr int MEDALS = 3;
constexpr int ROWS_ABOVE = 2; // the one that is pointed at
constexpr Seconds SCROLLING = 0.3s;
constexpr Seconds HALF_A_BLINK = 0.225s;
constexpr Seconds REST_AFTER_JUMP = 1.2s;

// The own row is dark.
void brighten(const Node& node)
{
    for (const NodePtr& child : node.children())
        if (auto* const text = dynamic_cast<Text*>(child.get()))
            text->setColourName("cream");
        else
            brighten(*child);
}

void showOwnRow(Node& rankTable, const Ranks& ranks)
{
    const Form form(rankTable);
    form.setShown("rank_not_bg", ranks.hasOwnRow && !ranks.own && ranks.count > 0);
    form.setShown("rank_onself_Btn", ranks.hasOwnRow && ranks.own);
    if (!ranks.hasOwnRow || !ranks.own)
        return;
    const int index = *ranks.own;
    Panel& row = form.the("rank_onself_Btn");
    ranks.fill(Form(row), index);
    brighten(row);
    showPlace(row, index + 1);
    if (index < MEDALS)
        Form(row).the<Text>("Text_rank").setColourName("ink");
    row.onClick([&rankTable, &row, index] {
        row.lock(REST_AFTER_JUMP);
        pointAtRank(rankTable, index);
    });
}

} // namespace

void showPlace(Node& place, int rank)
{
    const Form form(place);
    const bool medal = rank >= 1 && rank <= MEDALS;
    form.setText("Text_rank", rank);
    form.setShown("Image_medal", medal);
    if (medal)
        form.setPicture("Image_medal", numbered("heraldry/medal-", rank));
}

void showRanks(Node& rankTable, Ranks ranks)
{
    const Form form(rankTable);
    showOwnRow(rankTable, ranks);
    form.setShown("Panel_nobody", ranks.count == 0);
    auto& table = form.the<TableView>("Table_ranks");
    table.onTap(std::move(ranks.tapped));
    table.mark(ranks.own.value_or(-1));
    table.show(ranks.count, [fill = std::move(ranks.fill)](Node& row, int index) {
        showPlace(row, index + 1);
        fill(Form(row), index);
    });
    if (ranks.isAnother)
        table.scrollToStart();
}

void pointAtRank(Node& rankTable, int index)
{
    const Form form(rankTable);
    auto& table = form.the<TableView>("Table_ranks");
    table.scrollToCell(std::min(index, table.count() - 1), SCROLLING, ROWS_ABOVE);
    table.mark(index);
    Node& frame = form.the<Node>("rank_pitch_hint");
    frame.stopActions();
    frame.run(act::repeat(2, act::sequence(act::fadeOut(HALF_A_BLINK), act::fadeIn(HALF_A_BLINK))));
}
