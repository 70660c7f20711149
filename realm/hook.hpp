// How one feature asks something of all others without knowing them. A kind of hook is a plain struct in the
// header of whoever asks, so a new kind touches nobody else:
//
//     struct WorkRules { WorkKind kind; void (*finish)(Player&, const Work&); auto key() const {…} };
//
//     .hooks = {WorkRules{WorkKind::Research, finishResearch}},    // in any feature
//     for (const WorkRules& rules : hooks<WorkRules>())            // in the order of the features
//
// A kind with a `key()`, a number or a text, has one hook for each key at most.
#pragma once

#include "engine/base/text.hpp"

#include <memory>
#include <ranges>
#include <span>
#include <typeindex>

namespace realm {

struct Hook
{
    template<class Kind>
    Hook(Kind hook) : kind(typeid(Kind))
    {
        if constexpr (requires { hook.key(); })
            key = concat(hook.key());
        value = std::make_shared<const Kind>(std::move(hook));
    }

    std::type_index kind;
    std::string key; // empty where the kind has none
    std::shared_ptr<const void> value;
};

[[nodiscard]] std::span<const void* const> hooksOfKind(std::type_index kind);

template<class Kind>
[[nodiscard]] auto hooks()
{
    return hooksOfKind(typeid(Kind)) | std::views::transform([](const void* hook) -> const Kind& {
               return *static_cast<const Kind*>(hook);
           });
}

// Nothing where no feature has brought one for that key.
template<class Kind>
[[nodiscard]] const Kind* findHook(const auto& key)
{
    for (const Kind& hook : hooks<Kind>())
        if (hook.key() == key)
            return &hook;
    return nullptr;
}

} // namespace realm
