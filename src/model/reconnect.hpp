// What a server tells by single messages, such as soldiers or alarms, may have ended while the connection was
// lost. As it tells all that is left anew, the old record is forgotten when it takes the lord back:
//
//     const ForgottenOnReconnect soldiers(
//         [](Session& session) -> auto& { return armyOf(session).soldierData; });
//
// From a server that tells nothing anew, and answers with ROLE_INFO alone, the lord gets the old record back.
#pragma once

#include "net/content.hpp"

#include <functional>
#include <utility>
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

    // Each of them finds a part of the record.
    template<class... Finds>
    explicit ForgottenOnReconnect(Finds... finds)
    {
        const auto add = [](auto find) {
            all().push_back([find](Session& session) {
                return [find, old = std::exchange(find(session), {})](Session& later) { find(later) = old; };
            });
        };
        (add(finds), ...);
    }

    // Filled before main() by every ForgottenOnReconnect of the program.
    [[nodiscard]] static std::vector<Forgets>& all();
};
