#include "kit/income_tips.hpp"

#include "data/number_text.hpp"
#include "data/resources.hpp"
#include "kit/form.hpp"
#include "kit/tips.hpp"
#include "model/session.hpp"
#include "rules/troops.hpp"

namespace {

struct IncomeTip
{
    struct Cell
    {
        std::string_view picture;
        std::string text;
    };
    std::string title{};
    std::vector<Cell> cells{};
    std::function<void()> then{}; // when it has gone
};

NodePtr makeTip(const IncomeTip& tip)
{
    NodePtr node = loadLayout("Node_incomeItem");
    const Form form(*node);
    form.setText("Text_title", tip.title);
    form.setShown("Text_title", !tip.title.empty());
    for (const auto& [picture, text] : tip.cells) {
        Node& cell = form.the("incomeItem_small").add(copyOf(form.the("Panel_typeItem")));
        Form(cell).setPicture("Image_typeIcon", picture);
        Form(cell).setText("Text_income", text);
    }
    node->run(act::sequence(act::scaleTo(0.1s, 1.1f), act::delay(1s), act::fadeOut(0.4s),
                            act::call(tip.then ? tip.then : [] {}), act::removeSelf()));
    return node;
}

void queue(IncomeTip tip)
{
    queueTip([tip = std::move(tip)] { return makeTip(tip); });
}

} // namespace

std::string IncomeEntry::rate() const
{
    return isHourly() ? concat(amount, '/', tr("LANDINFO_ADD")) : amount;
}

std::vector<IncomeEntry> initIncomeTipsData(const std::vector<std::pair<std::string, double>>& land)
{
    std::vector<IncomeEntry> income;
    for (const auto& [key, value] : land) {
        const IncomeKind* const kind = findIncomeKind(key);
        const LordInfoRow* const property = session().config.all<LordInfoRow>().find(key);
        if (kind && kind->way == IncomeKind::Collect)
            income.push_back({kind, tr(kind->name), numberText(wholePart(std::ceil(value)))});
        else if (kind)
            income.push_back({kind, tr(kind->name), percentText(value * 100)});
        else if (property)
            income.push_back(
                {nullptr, property->name, percentText(property->isPercent ? value * 100 : value)});
    }
    return income;
}

void showIncomeTips(const Stock& received)
{
    IncomeTip tip;
    for (const Resource& resource : RESOURCES)
        if (const std::int64_t amount = received.*resource.amount; amount > 0)
            tip.cells.push_back({resource.picture, "+ " + numberText(amount)});
    if (!tip.cells.empty())
        queue(std::move(tip));
}

void showIncomeTips(const std::vector<IncomeEntry>& land)
{
    IncomeTip collected{tr("LABEL", tr("LANDINFO_ADDTITLE"))};
    IncomeTip output{tr("LABEL", tr("TAXVIEW_GET_OUTPUT"))};
    for (const IncomeEntry& entry : land)
        if (entry.kind)
            (entry.isHourly() ? collected : output)
                .cells.push_back({entry.kind->resource().picture, "+ " + entry.amount});

    if (output.cells.empty()) {
        if (!collected.cells.empty())
            queue(std::move(collected));
        return;
    }
    if (!collected.cells.empty())
        output.then = [collected = std::move(collected)] { queue(collected); };
    queue(std::move(output));
}
