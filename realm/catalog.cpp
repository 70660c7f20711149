#include "realm/catalog.hpp"

#include <cstdlib>
#include <cxxabi.h>

namespace realm {
namespace {

std::string spelling(std::type_index kind)
{
    const std::unique_ptr<char, void (*)(void*)> name(
        abi::__cxa_demangle(kind.name(), nullptr, nullptr, nullptr), std::free);
    return name ? name.get() : kind.name();
}

// All that only one feature may declare, in words.
std::vector<std::string> claimsOf(const FeatureParts& feature)
{
    std::vector<std::string> claims{concat("the name '", feature.name, "'")};
    for (const ServedRequest& request : feature.requests)
        claims.push_back(concat("the request ", nameOf(request.code)));
    for (const Page& page : feature.pages)
        claims.push_back(concat("the page ", page.path));
    for (const auto& [name, timer] : feature.timers)
        claims.push_back(concat("the timer '", name, "'"));
    for (const auto& [name, timer] : feature.realmTimers)
        claims.push_back(concat("the timer '", name, "'"));
    for (const Hook& hook : feature.hooks)
        if (!hook.key.empty())
            claims.push_back(concat("the hook ", spelling(hook.kind), " for ", hook.key));
    return claims;
}

std::string firstMistake()
{
    std::map<std::string, std::string_view> owners;
    for (const FeatureParts& feature : Feature::all()) {
        if (feature.name.empty())
            return "a feature has no name";
        for (const std::string& claim : claimsOf(feature))
            if (const auto [owner, isFirst] = owners.emplace(claim, feature.name); !isFirst)
                return concat(claim, " is declared twice, by ", owner->second, " and by ", feature.name);
        for (const ServedRequest& request : feature.requests)
            if (!infoOf(request.code).sent)
                return concat(feature.name, " waits for ", nameOf(request.code), ", which no client sends");
    }
    return "";
}

} // namespace

Catalog::Catalog() : problem(firstMistake())
{
    for (const FeatureParts& feature : Feature::all()) {
        for (const ServedRequest& request : feature.requests)
            requests.emplace(request.code, request);
        timers.insert(feature.timers.begin(), feature.timers.end());
        realmTimers.insert(feature.realmTimers.begin(), feature.realmTimers.end());
        pages.insert(pages.end(), feature.pages.begin(), feature.pages.end());
    }
}

const Page* Catalog::findPage(std::string_view path) const
{
    const Page* best = nullptr;
    for (const Page& page : pages) {
        const bool serves = page.path == path || (page.path.ends_with('_') && path.starts_with(page.path));
        if (serves && (!best || page.path.size() > best->path.size()))
            best = &page;
    }
    return best;
}

} // namespace realm
