// What a server tells by single messages, such as soldiers or alarms, may have ended while the connection was
// lost. As it tells all that is left anew, the old record is forgotten when it takes the lord back:
//
//     const ForgottenOnReconnect army([](Session& session) {
//         return std::tie(armyOf(session).soldierData, armyOf(session).revertingSoldiers);
//     });
//
// From a server that tells nothing anew, and answers with ROLE_INFO alone, the lord gets the old record back.
#pragma once

#include "net/content.hpp"

#include <functional>
#include <tuple>
#include <vector>

class Session;

// Of AUTH_SIGN_RELOGIN.
[[nodiscard]] inline bool isTakenBack(const Content& answer)
{
    return answer["v"].toInt(-1) == 0;
}

class ForgottenOnReconnect
{
public:
    using GivesBack = std::function<void(Session&)>;
    using Forgets = std::function<GivesBack(Session&)>;

    // `find` ties what is forgotten.
    template<class Find>
    explicit ForgottenOnReconnect(Find find)
    {
        all().push_back([find](Session& session) {
            const auto old = valuesOf(find(session));
            find(session) = decltype(valuesOf(find(session)))();
            return [find, old](Session& later) { find(later) = old; };
        });
    }

    // Filled before main() by every ForgottenOnReconnect of the program.
    [[nodiscard]] static std::vector<Forgets>& all();

private:
    template<class... Things>
    [[nodiscard]] static std::tuple<Things...> valuesOf(const std::tuple<Things&...>& things)
    {
        return things;
    }
};
