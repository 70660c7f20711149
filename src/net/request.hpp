// What the client asks of a server. The functions of namespace `msg` build them, one for each message, in one
// header a family: `msg::taxGet(paid, itemId)`.
#pragma once

#include "net/ids.hpp"
#include "net/message.hpp"

#include <functional>

class Request
{
public:
    explicit Request(MsgCode code) : code_(code), route_(infoOf(code).route) {}

    // An absent optional leaves its member out.
    template<class Value>
    [[nodiscard]] Request&& with(std::string_view name, const Value& value) &&
    {
        content_.member(name, value);
        return std::move(*this);
    }
    [[nodiscard]] Request&& at(Tile tile) && { return std::move(*this).with("x", tile.x).with("y", tile.y); }
    // Tells its answer from one to somebody else, and from news that nobody has asked for. An `alertId`,
    // which says why not, always answers it.
    [[nodiscard]] Request&& answeredIf(std::function<bool(const Json& content)> isAnswer) &&
    {
        isAnswer_ = std::move(isAnswer);
        return std::move(*this);
    }
    // Its answer carries that number there.
    [[nodiscard]] Request&& answerNames(std::string_view member, std::int64_t id) &&
    {
        return std::move(*this).answeredIf(
            [member, id](const Json& content) { return content[member].toInt() == id; });
    }
    template<class Thing>
    [[nodiscard]] Request&& answerNames(std::string_view member, Id<Thing> id) &&
    {
        return std::move(*this).answerNames(member, id.number());
    }

    // For the few that go elsewhere from some windows.
    [[nodiscard]] Request&& via(Route route) &&
    {
        route_ = route;
        return std::move(*this);
    }

    [[nodiscard]] MsgCode code() const { return code_; }
    [[nodiscard]] Route route() const { return route_; }
    [[nodiscard]] std::string content() const { return content_.text(); }
    [[nodiscard]] bool isAnsweredBy(MsgCode code, const Json& content) const;

private:
    MsgCode code_;
    Route route_;
    JsonWriter content_;
    std::function<bool(const Json&)> isAnswer_; // whatever has the code, if there is none
};

namespace msg {

struct Soldiers
{
    SoldierId id{};
    std::int64_t num = 0;
};

[[nodiscard]] std::vector<JsonWriter> listOf(const std::vector<Soldiers>& army);

// For members that are left out instead of being 0 or empty.
[[nodiscard]] inline std::optional<int> oneIf(bool given)
{
    return given ? std::optional(1) : std::nullopt;
}
[[nodiscard]] inline std::optional<std::string_view> unlessEmpty(std::string_view text)
{
    return text.empty() ? std::nullopt : std::optional(text);
}

} // namespace msg
