/*
 * Reads and writes JSON by way of Boost.JSON, whose types stay out of the header: views carry
 * untyped pointers that are cast back here. Parsing makes one shared, constant document, and each
 * view found in it shares its ownership and points into it. Null becomes an absent view on the way
 * in, so the conversions needn't tell the two apart. The writer gathers its members as text
 * without the outer braces, which are added when the text is asked for.
 */
#include "engine/base/json.hpp"

#include "engine/base/text.hpp"

#include <boost/json.hpp>

#include <array>
#include <cmath>

namespace json = boost::json;

namespace {

const json::value* asValue(const void* value)
{
    return static_cast<const json::value*>(value);
}

// Up to here JSON's numbers are exact everywhere. Nobody means a larger one, and sums with these can't
// overflow.
constexpr std::int64_t LARGEST = std::int64_t(1) << 53;

std::int64_t within(std::int64_t number, std::int64_t otherwise)
{
    return number >= -LARGEST && number <= LARGEST ? number : otherwise;
}

// The range is checked before the cast, which is undefined for a double that doesn't fit.
// Fractions are cut towards zero: -2.7 gives -2.
std::int64_t wholePart(double number, std::int64_t otherwise)
{
    return std::abs(number) <= double(LARGEST) ? std::int64_t(number) : otherwise; // false for NaN too
}

// Reads back as the same number.
std::string exactText(double number)
{
    // The shortest exact form of a double takes at most 24 characters, so 32 are enough.
    std::array<char, 32> digits{};
    return {digits.data(), std::to_chars(digits.begin(), digits.end(), number).ptr};
}

} // namespace

std::optional<Json> Json::parse(std::string_view text, std::string* problem)
{
    json::error_code error;
    json::stream_parser parser;
    std::size_t used = parser.write_some(text.data(), text.size(), error);
    // A bare number such as 12 isn't done when the text ends, since more digits could follow;
    // finish() says that none will.
    if (!error && !parser.done())
        parser.finish(error);
    if (!error && !trim(text.substr(used)).empty())
        error = json::error::extra_data;
    if (error) {
        // Damaged UTF-8 is a parse error, so the text is tried again with U+FFFD for each damaged
        // byte. The repaired text converts to itself, which ends the recursion after one round.
        if (const std::string sound = toUtf8(fromUtf8(text)); sound != text)
            return parse(sound, problem);
        if (problem)
            *problem = concat(error.message(), " near line ",
                              1 + std::count(text.begin(), text.begin() + std::ptrdiff_t(used), '\n'));
        return std::nullopt;
    }
    const auto document = std::make_shared<const json::value>(parser.release());
    // The text "null" parses well, but gives a value that doesn't exist.
    return Json(document, document->is_null() ? nullptr : document.get());
}

bool Json::isObject() const
{
    return value_ && asValue(value_)->is_object();
}
bool Json::isArray() const
{
    return value_ && asValue(value_)->is_array();
}
bool Json::isText() const
{
    return value_ && asValue(value_)->is_string();
}
bool Json::isNumber() const
{
    return value_ && asValue(value_)->is_number();
}
bool Json::isBool() const
{
    return value_ && asValue(value_)->is_bool();
}

Json Json::operator[](std::string_view key) const
{
    // Key "1" is element 0. A key that is no number gives 0 - 1, which wraps to the largest index
    // and so finds nothing.
    if (isArray())
        return at(std::size_t(parseInt(key).value_or(0) - 1));
    if (!isObject())
        return {};
    const json::value* member = asValue(value_)->get_object().if_contains(key);
    return member && !member->is_null() ? Json(document_, member) : Json();
}

// Starts at `place` and goes round the object once at most. If `id` was found at 0, `name` at 1
// takes one comparison. A miss passes every member and leaves the search to start from the same
// member as before.
Json Json::next(std::string_view key, std::size_t& place) const
{
    if (!isObject())
        return {};
    const json::object& object = asValue(value_)->get_object();
    for (std::size_t passed = 0; passed < object.size(); ++passed, ++place) {
        if (place >= object.size())
            place = 0;
        const auto& [name, value] = object.begin()[std::ptrdiff_t(place)];
        if (std::string_view(name.data(), name.size()) == key) {
            ++place;
            return value.is_null() ? Json() : Json(document_, &value);
        }
    }
    return {};
}

Json Json::at(std::size_t index) const
{
    // Element 0 is the member "1". This and operator[] call each other, but for opposite kinds of
    // value, so it ends after one step.
    if (isObject())
        return (*this)[concat(index + 1)];
    if (!isArray() || index >= asValue(value_)->get_array().size())
        return {};
    const json::value& element = asValue(value_)->get_array()[index];
    return element.is_null() ? Json() : Json(document_, &element);
}

// Nulls count here but are left out of members(): [7, null, 9] has size 3, and its members are "1"
// and "3".
std::size_t Json::size() const
{
    if (isArray())
        return asValue(value_)->get_array().size();
    return isObject() ? asValue(value_)->get_object().size() : 0;
}

std::vector<std::pair<std::string, Json>> Json::members() const
{
    std::vector<std::pair<std::string, Json>> list;
    const auto add = [&](std::string key, const json::value& value) {
        if (!value.is_null())
            list.emplace_back(std::move(key), Json(document_, &value));
    };
    if (isObject())
        for (const auto& [key, value] : asValue(value_)->get_object())
            add(key, value);
    if (isArray())
        for (std::size_t i = 0; i < size(); ++i)
            add(concat(i + 1), asValue(value_)->get_array()[i]);
    return list;
}

std::int64_t Json::toInt(std::int64_t otherwise) const
{
    if (!value_)
        return otherwise;
    const json::value& value = *asValue(value_);
    if (value.is_int64())
        return within(value.get_int64(), otherwise);
    if (value.is_uint64())
        return otherwise; // beyond what a signed number holds
    if (value.is_double())
        return wholePart(value.get_double(), otherwise);
    if (value.is_bool())
        return value.get_bool();
    // Objects and arrays have an empty textView(), which parses as no number and ends in the
    // fall-back. Whole numbers are tried first; "12.9" then goes through a double and gives 12.
    const std::string_view text = trim(textView());
    if (const auto whole = parseInt(text))
        return within(*whole, otherwise);
    const auto number = parseNumber(text);
    return number ? wholePart(*number, otherwise) : otherwise;
}

double Json::toNumber(double otherwise) const
{
    if (isBool())
        return asValue(value_)->get_bool();
    const double number =
        isNumber() ? asValue(value_)->to_number<double>() : parseNumber(trim(textView())).value_or(otherwise);
    // A text such as "inf" or "nan" parses as a double, but counts as unreadable here.
    return std::isfinite(number) ? number : otherwise;
}

bool Json::toBool(bool otherwise) const
{
    if (!value_)
        return otherwise;
    if (isBool())
        return asValue(value_)->get_bool();
    if (isNumber())
        return toNumber() != 0;
    const std::string_view text = trim(textView());
    if (text == "true" || text == "false")
        return text == "true";
    const auto number = parseNumber(text);
    return number ? *number != 0 : otherwise;
}

std::string Json::toText(std::string_view otherwise) const
{
    if (isText())
        return std::string(textView());
    // Rounded for reading, whereas dump() keeps every digit needed to get the same double back.
    if (value_ && asValue(value_)->is_double())
        return plainNumber(asValue(value_)->get_double());
    return isNumber() || isBool() ? dump() : std::string(otherwise);
}

// Points into the document, so it must not outlive the last Json that holds it.
std::string_view Json::textView() const
{
    if (!isText())
        return {};
    const json::string& text = asValue(value_)->get_string();
    return {text.data(), text.size()};
}

std::string Json::dump() const
{
    if (!value_)
        return "null";
    // Only for a double standing by itself; those inside an object or array are written by Boost.
    if (asValue(value_)->is_double())
        return exactText(asValue(value_)->get_double());
    return json::serialize(*asValue(value_));
}

void JsonWriter::beginMember(std::string_view key)
{
    if (!members_.empty())
        members_ += ',';
    // Keys go through the same escaping as text values.
    put(key);
    members_ += ':';
}

void JsonWriter::put(std::string_view value)
{
    members_ += json::serialize(json::string_view(value));
}
void JsonWriter::put(bool value)
{
    members_ += value ? "true" : "false";
}
void JsonWriter::put(double value)
{
    // JSON has no way to write infinity or NaN.
    members_ += std::isfinite(value) ? exactText(value) : "0";
}
void JsonWriter::put(std::int64_t value)
{
    members_ += concat(value);
}
void JsonWriter::put(const Json& value)
{
    members_ += value.dump();
}
