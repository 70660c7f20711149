#include "guide/chain.hpp"

namespace guide {
namespace {

std::vector<Chain>& chains()
{
    static std::vector<Chain> all;
    return all;
}

} // namespace

Chains::Chains(std::initializer_list<Chain (*)()> makers)
{
    for (const auto make : makers)
        chains().push_back(make());
}

const Chain* findChain(int base)
{
    const auto found = std::ranges::find(chains(), base, &Chain::base);
    return found == chains().end() ? nullptr : &*found;
}

} // namespace guide
