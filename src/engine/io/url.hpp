// Addresses: taking them apart, and building queries whose values may hold anything.
#pragma once

#include "engine/base/text.hpp"

struct Url
{
    std::string scheme; // http, https, ws or wss
    std::string host;
    std::string port;   // the scheme's own where the address names none
    std::string target; // from the first slash on, at least "/"

    [[nodiscard]] bool secure() const { return scheme == "https" || scheme == "wss"; }
};

[[nodiscard]] std::optional<Url> parseUrl(std::string_view text);

[[nodiscard]] bool isThisMachine(std::string_view host);
// Passwords may go there: the way is encrypted, or never leaves this machine.
[[nodiscard]] bool keepsSecrets(const Url& url);

// Every byte that could mean something in a query becomes %XX.
[[nodiscard]] std::string escapeUrl(std::string_view value);
// Without values, which may be secrets: "http://host/login?account&pwd".
[[nodiscard]] std::string withoutValues(std::string_view url);

// UrlWriter("http://host/login").with("account", name).with("sid", 3).text()
class UrlWriter
{
public:
    explicit UrlWriter(std::string address) : text_(std::move(address)) {}

    template<class Value>
    [[nodiscard]] UrlWriter&& with(std::string_view key, const Value& value) &&
    {
        if (!text_.ends_with('?'))
            text_ += text_.find('?') == std::string::npos ? '?' : '&';
        text_ += concat(key, '=', escapeUrl(concat(value)));
        return std::move(*this);
    }
    [[nodiscard]] std::string text() const { return text_; }

private:
    std::string text_;
};
