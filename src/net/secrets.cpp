#include "net/secrets.hpp"

#include <algorithm>
#include <array>

namespace {

constexpr std::array<std::string_view, 12> SECRETS = {"pwd",           "npwd",   "token",  "sessionid",
                                                      "sessid",        "code",   "openid", "qqOpenId",
                                                      "qqAccessToken", "idCard", "tel",    "registerId"};

} // namespace

std::string withoutSecrets(const Json& value)
{
    std::string out;
    if (value.isObject()) {
        for (const auto& [name, member] : value.members()) {
            out += out.empty() ? "{" : ",";
            out += name;
            out += ':';
            out += std::ranges::count(SECRETS, name) > 0 ? "***" : withoutSecrets(member);
        }
        return out.empty() ? "{}" : out + '}';
    }
    if (value.isArray()) {
        for (const Json element : value)
            out += (out.empty() ? "[" : ",") + withoutSecrets(element);
        return out.empty() ? "[]" : out + ']';
    }
    return value.exists() ? value.dump() : "null";
}
