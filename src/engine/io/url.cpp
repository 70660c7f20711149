/*
 * Splits addresses into their parts, judges whether a host is this machine, and prepares query
 * values for sending and whole addresses for showing. parseUrl gives nothing unless scheme, host
 * and port all hold up.
 */
#include "engine/io/url.hpp"

#include <algorithm>

std::optional<Url> parseUrl(std::string_view text)
{
    const auto colon = text.find("://");
    if (colon == std::string_view::npos)
        return {};
    Url url{.scheme = std::string(text.substr(0, colon)), .host{}, .port{}, .target = "/"};
    if (url.scheme != "http" && url.scheme != "https" && url.scheme != "ws" && url.scheme != "wss")
        return {};
    text.remove_prefix(colon + 3);
    const auto slash = std::min(text.find('/'), text.size());
    if (slash < text.size())
        url.target = text.substr(slash);
    text = text.substr(0, slash);

    // An IPv6 host stands in brackets, colons and all.
    const auto port = text.find(':', text.starts_with('[') ? std::min(text.find(']'), text.size()) : 0);
    // In "[::1]:8080" the search for the port began at the bracket's end, so the host becomes
    // "::1" and the port "8080". Without a port the whole text is the host.
    url.host = text.substr(0, port);
    if (url.host.starts_with('[') && url.host.ends_with(']'))
        url.host = url.host.substr(1, url.host.size() - 2);
    url.port = port < text.size() ? std::string(text.substr(port + 1)) : url.secure() ? "443" : "80";
    const auto number = parseInt(url.port);
    if (url.host.empty() || !number || *number < 1 || *number > 65535)
        return {};
    return url;
}

bool isThisMachine(std::string_view host)
{
    // A name such as "127.example.com" begins like a loopback address but may lead anywhere, so
    // only digits and dots count.
    const bool isAddress = host.find_first_not_of("0123456789.") == host.npos; // and not a name
    return host == "localhost" || host == "::1" || host == "[::1]" || (isAddress && host.starts_with("127."));
}

bool keepsSecrets(const Url& url)
{
    return url.secure() || isThisMachine(url.host);
}

std::string escapeUrl(std::string_view value)
{
    constexpr std::string_view DIGITS = "0123456789ABCDEF";
    constexpr std::string_view PLAIN = "-._~";
    std::string out;
    for (const char byte : value) {
        const bool alphanumeric =
            (byte >= 'a' && byte <= 'z') || (byte >= 'A' && byte <= 'Z') || (byte >= '0' && byte <= '9');
        if (alphanumeric || PLAIN.find(byte) != std::string_view::npos)
            out += byte;
        else
            out += {'%', DIGITS[std::uint8_t(byte) >> 4], DIGITS[std::uint8_t(byte) & 15]};
    }
    return out;
}

std::string withoutValues(std::string_view url)
{
    const auto mark = std::min(url.find('?'), url.size());
    std::string out(url.substr(0, mark));
    char before = '?';
    for (std::string_view pair : split(url.substr(std::min(mark + 1, url.size())), '&')) {
        // A pair without "=" is kept whole. "/login?a=1&b=2" becomes "/login?a&b".
        out += concat(before, pair.substr(0, pair.find('=')));
        before = '&';
    }
    return out;
}
