// How one feature opens a screen of another without knowing it. A header in game/open/ declares what may be
// opened,
//
//     inline constinit Opener<HeroId> openHero;
//
// the screen's own file provides it,
//
//     const Provides hero(openHero, [](HeroId id) { open<HeroView>(id); });
//
// and everybody calls openHero(id). While nobody provides it, nothing that leads there should be shown: see
// Form::leadsTo. A second Provides stops the start; tests put their own in with provide().
#pragma once

#include <source_location>
#include <type_traits>

template<class... Arguments>
class Opener
{
public:
    constexpr Opener() = default;
    Opener(const Opener&) = delete;
    Opener& operator=(const Opener&) = delete;

    [[nodiscard]] explicit operator bool() const { return open_ != nullptr; }
    void operator()(const Arguments&... arguments) const
    {
        if (open_)
            open_(arguments...);
    }

private:
    friend class Provides;
    template<class... Same, class Open>
    friend void provide(Opener<Same...>& opener, Open);
    void (*open_)(const Arguments&...) = nullptr;
    std::source_location provider_;
};

template<class... Arguments, class Open>
void provide(Opener<Arguments...>& opener, Open)
{
    // Without captures there is nothing to keep of it but its type.
    static_assert(std::is_empty_v<Open>, "give it a lambda without captures");
    opener.open_ = [](const Arguments&... arguments) { Open()(arguments...); };
}

class Provides
{
public:
    template<class... Arguments, class Open>
    Provides(Opener<Arguments...>& opener, Open open,
             std::source_location place = std::source_location::current())
    {
        if (opener)
            stopAtSecond(opener.provider_, place);
        opener.provider_ = place;
        provide(opener, open);
    }

private:
    [[noreturn]] static void stopAtSecond(std::source_location first, std::source_location second);
};
