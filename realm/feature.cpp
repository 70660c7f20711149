#include "realm/feature.hpp"

namespace realm {
namespace {

struct Declared
{
    std::list<FeatureParts> features; // too heavy to be moved about
    std::map<std::type_index, std::vector<const void*>> hooks;
    bool isArranged = false;

    void arrange()
    {
        features.sort([](const FeatureParts& a, const FeatureParts& b) {
            return std::pair(-a.comesFirst, a.name) < std::pair(-b.comesFirst, b.name);
        });
        hooks.clear();
        for (const FeatureParts& feature : features)
            for (const Hook& hook : feature.hooks)
                hooks[hook.kind].push_back(hook.value.get());
        isArranged = true;
    }
};

// Features declare themselves before main begins, in whatever order.
Declared& declared()
{
    static Declared all;
    return all;
}

// A world asks before its thread begins.
const Declared& arranged()
{
    if (!declared().isArranged)
        declared().arrange();
    return declared();
}

} // namespace

Feature::Feature(FeatureParts parts)
    : place_(declared().features.insert(declared().features.end(), std::move(parts)))
{
    declared().isArranged = false;
}

Feature::~Feature()
{
    declared().features.erase(place_);
    declared().isArranged = false;
}

const std::list<FeatureParts>& Feature::all()
{
    return arranged().features;
}

std::span<const void* const> hooksOfKind(std::type_index kind)
{
    const auto& hooks = arranged().hooks;
    const auto found = hooks.find(kind);
    return found == hooks.end() ? std::span<const void* const>() : found->second;
}

} // namespace realm
