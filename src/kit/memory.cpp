#include "kit/memory.hpp"

#include "engine/base/log.hpp"
#include "engine/draw/textures.hpp"
#include "kit/node_pool.hpp"
#include "kit/owner.hpp"

namespace {

void logMemory()
{
    constexpr std::size_t MEGABYTE = 1024 * 1024;
    logInfo("memory: pictures take ", textures().bytes() / MEGABYTE, " MB; kept are ",
            pooledItems(PoolKind::SERVANT_CELL), " cells of heroes and the figures of ",
            pooledItems(PoolKind::ARMY_MODEL), " soldiers and ", pooledItems(PoolKind::HERO_MODEL), " heroes");
}

struct MemoryReports : Owner
{
    MemoryReports()
    {
        logMemory();
        every(10s, logMemory);
    }
};

} // namespace

void showMemory()
{
    static_cast<void>(session().part<MemoryReports>());
}
