#include "net/secrets.hpp"

#include <algorithm>
#include <array>

namespace {

// `param` fills the gaps in the words of a mail, such as the code for a phone.
constexpr std::array<std::string_view, 14> SECRETS = {
    "pwd",    "npwd",     "token",         "sessionid", "sessid", "code",       "openid",
    "openId", "qqOpenId", "qqAccessToken", "idCard",    "tel",    "registerId", "param"};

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
    if (const std::string text = value.toText(); text.starts_with('{')) // a record that travels as a text
        if (const std::optional<Json> record = Json::parse(text))
            return withoutSecrets(*record);
    return value.exists() ? value.dump() : "null";
}
