#include "realm/feature.hpp"

#include <algorithm>

namespace realm {
namespace {

struct Declared
{
    std::vector<FeatureParts> features;
    std::map<std::type_index, std::vector<const void*>> hooks;

    void arrange()
    {
        std::ranges::stable_sort(features, {},
                                 [](const FeatureParts& f) { return std::pair(-f.comesFirst, f.name); });
        hooks.clear();
        for (const FeatureParts& feature : features)
            for (const Hook& hook : feature.hooks)
                hooks[hook.kind].push_back(hook.value.get());
    }
};

// Features declare themselves before main begins, in whatever order.
Declared& declared()
{
    static Declared all;
    return all;
}

} // namespace

Feature::Feature(FeatureParts parts) : name_(parts.name)
{
    declared().features.push_back(std::move(parts));
    declared().arrange();
}

Feature::~Feature()
{
    auto& features = declared().features;
    features.erase(std::ranges::find(features, name_, &FeatureParts::name));
    declared().arrange();
}

const std::vector<FeatureParts>& Feature::all()
{
    return declared().features;
}

std::span<const void* const> hooksOfKind(std::type_index kind)
{
    const auto found = declared().hooks.find(kind);
    return found == declared().hooks.end() ? std::span<const void* const>() : found->second;
}

} // namespace realm
