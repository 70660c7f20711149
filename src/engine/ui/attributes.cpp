#include "engine/ui/attributes.hpp"

#include "engine/ui/services.hpp"

std::optional<std::string> Attributes::get(std::string_view name) const
{
    auto value = getOwn(name);
    return value ? value : getDefault(name);
}

std::optional<std::string> Attributes::getDefault(std::string_view name) const
{
    const std::string* const value = style_ ? style_->attribute(name) : nullptr;
    return value ? std::optional(*value) : std::nullopt;
}

std::optional<std::string> Attributes::getOwn(std::string_view name) const
{
    for (std::size_t i = 0; i < own_.attributes.size(); ++i) {
        if (own_.attributes[i].first != name)
            continue;
        known_ |= std::uint64_t(1) << (i % 64);
        return fillIn(own_.attributes[i].second);
    }
    return std::nullopt;
}

std::vector<std::string_view> Attributes::unknown() const
{
    std::vector<std::string_view> names;
    for (std::size_t i = 0; i < own_.attributes.size(); ++i)
        if ((known_ >> (i % 64) & 1) == 0)
            names.push_back(own_.attributes[i].first);
    return names;
}

std::string Attributes::fillIn(const std::string& text) const
{
    const auto beginsName = [](char sign, char next) {
        return sign == '$' && std::isalpha(static_cast<unsigned char>(next)); // "$4.99" is a price
    };
    const auto isNamePart = [](char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '-'; };
    const auto sign = std::adjacent_find(text.begin(), text.end(), beginsName);
    if (sign == text.end())
        return text;
    const auto end = std::find_if_not(sign + 1, text.end(), isNamePart);
    const std::string_view name(sign + 1, end);
    std::string value = user_ ? user_->get(name).value_or("") : "";
    std::string rest(end, text.end());
    if (rest.starts_with(':')) {
        // The default reaches to the end, or to the blanks before the next name.
        const std::size_t next = rest.find('$');
        const std::size_t length = next == rest.npos ? rest.size() : rest.find_last_not_of(' ', next - 1) + 1;
        if (value.empty())
            value = rest.substr(1, length - 1);
        rest.erase(0, length);
    }
    return std::string(text.begin(), sign) + value + fillIn(rest);
}

void Attributes::complain(std::string message) const
{
    file_.problems.push_back({file_.name, own_.line, std::move(message)});
}

std::string Attributes::text(std::string_view name) const
{
    return get(name).value_or("");
}

std::string Attributes::words(std::string_view key) const
{
    const std::string found = text(key);
    const std::string sample = text("sample");
    const std::string symbol = text("symbol");
    if (found.empty())
        return symbol.empty() && uiServices().samples ? sample : symbol;
    return uiServices().text ? uiServices().text(found) : found;
}

float Attributes::number(std::string_view name, float otherwise) const
{
    const auto value = get(name);
    if (!value || value->empty())
        return otherwise;
    if (const auto parsed = parseNumber(*value))
        return float(*parsed);
    complain(concat(name, "=\"", *value, "\": a number was expected"));
    return otherwise;
}

bool Attributes::flag(std::string_view name, bool otherwise) const
{
    static constexpr std::array CHOICES{std::pair<std::string_view, bool>{"yes", true},
                                        std::pair<std::string_view, bool>{"no", false}};
    return choice(name, CHOICES, otherwise);
}

std::optional<Length> Attributes::length(std::string_view name, std::string_view text) const
{
    Length length;
    std::string_view rest = text;
    if (const std::size_t sign = text.find('%'); sign != text.npos) {
        const auto share = parseNumber(text.substr(0, sign));
        rest = text.substr(sign + 1);
        if (!share || (!rest.empty() && rest[0] != '+' && rest[0] != '-')) {
            complain(concat(name, "=\"", text, "\": a length such as 24, 50% or 50%-8 was expected"));
            return std::nullopt;
        }
        length.share = float(*share) / 100;
        if (rest.starts_with('+'))
            rest.remove_prefix(1);
        if (rest.empty())
            return length;
    }
    if (const auto units = parseNumber(rest)) {
        length.units = float(*units);
        return length;
    }
    complain(concat(name, "=\"", text, "\": a length such as 24, 50% or 50%-8 was expected"));
    return std::nullopt;
}

std::vector<float> Attributes::numbers(std::string_view name, std::size_t least, std::size_t most) const
{
    std::vector<float> found;
    const std::string value = text(name);
    for (const std::string_view part : split(value, ' '))
        if (const auto parsed = parseNumber(part))
            found.push_back(float(*parsed));
    if (value.empty() || (found.size() >= least && found.size() <= most))
        return found;
    complain(concat(name, "=\"", value, "\": ", least == most ? concat(least) : concat(least, " to ", most),
                    " numbers were expected"));
    return {};
}

Edges Attributes::pad() const
{
    const std::vector<float> all = numbers("pad", 1, 4);
    switch (all.size()) {
    case 1:
        return {all[0], all[0], all[0], all[0]};
    case 2:
        return {all[0], all[1], all[0], all[1]};
    case 3:
        complain("pad: one, two or four numbers were expected");
        return {};
    case 4:
        return {all[0], all[1], all[2], all[3]};
    default:
        return {};
    }
}

Direction Attributes::direction() const
{
    static constexpr std::array CHOICES{
        std::pair<std::string_view, Direction>{"vertical", Direction::Vertical},
        std::pair<std::string_view, Direction>{"horizontal", Direction::Horizontal},
        std::pair<std::string_view, Direction>{"both", Direction::Both},
    };
    return choice("direction", CHOICES, Direction::Vertical);
}

Vec2 Attributes::gap() const
{
    const std::vector<float> gap = numbers("gap", 1, 2);
    return gap.empty() ? Vec2{} : Vec2{gap.front(), gap.back()};
}
