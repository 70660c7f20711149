#include "kit/node_pool.hpp"

#include "model/session.hpp"

#include <algorithm>
#include <map>

namespace {

struct NodePool
{
    std::multimap<PoolTag, NodePtr> nodes;
};

auto& pooled()
{
    return session().part<NodePool>().nodes;
}

} // namespace

void addGlobalPoolItem(PoolTag tag, NodePtr node)
{
    if (node)
        pooled().emplace(tag, std::move(node));
}

NodePtr getGlobalPoolItem(PoolTag tag)
{
    auto found = pooled().extract(tag);
    return found ? std::move(found.mapped()) : nullptr;
}

std::ptrdiff_t pooledItems(PoolKind kind)
{
    return std::ranges::count(pooled(), kind, [](const auto& entry) { return entry.first.kind; });
}

void cleanUpGlobalItemsPoolByTag(PoolKind kind)
{
    std::erase_if(pooled(), [kind](const auto& entry) { return entry.first.kind == kind; });
}
