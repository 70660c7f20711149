#include "kit/costs.hpp"

#include "kit/copies.hpp"
#include "kit/screen.hpp"

static const Stock& owned()
{
    return session().user.wealth.stock;
}

static Cost costOf(const Resource& resource, std::int64_t need)
{
    Cost cost{.picture = resource.picture,
              .name = tr(resource.name),
              .need = need,
              .have = owned().*resource.amount};
    if (openResourceItems)
        cost.getMore = [&resource] { openResourceItems(resource.key); };
    return cost;
}

std::vector<Cost> costsOf(const Stock& price)
{
    std::vector<Cost> costs;
    for (const Resource& resource : RESOURCES)
        if (const std::int64_t need = price.*resource.amount; need > 0)
            costs.push_back(costOf(resource, need));
    return costs;
}

void showCosts(Node& holder, const Stock& price, std::string_view layout)
{
    const std::vector<Cost> costs = costsOf(price);
    showCopies(holder, layout, costs.size(),
               [&costs](Node& line, std::size_t i) { showCost(line, costs[i]); });
}

bool isEnough(const Stock& price)
{
    return owned().covers(price);
}

Screen* tellShortage(const Stock& price)
{
    const Resource* const lacking = firstLacking(owned(), price);
    if (!lacking)
        return nullptr;
    if (!openResourceItems)
        return &showMessageDialog(errorText(lacking->refusal).value_or(""), {});
    bool waits = false;
    session().signals.raise(ResourceLacking{*lacking, waits});
    const std::string question =
        waits ? concat(tr(lacking->shortage), ' ', tr("RESOURCE_WAITS")) : tr(lacking->shortage);
    return &confirm(question, [lacking] { openResourceItems(lacking->key); });
}
