// What the protocol says of each message: a table that client and realm share. Its codes stand in net/codes.hpp,
// which only those include who name one, so that a new message doesn't compile everything else.
#pragma once

#include "engine/base/json.hpp"

#include <array>
#include <span>

enum class MsgCode : int;

// Where a request goes: the game server, the cross server, or whichever of them keeps the map being shown.
enum class Route
{
    Game,
    Map,
    Cross
};

struct MsgInfo
{
    MsgCode code;
    std::string_view name;
    bool sent = false; // by the client; the others only ever come from the server
    Route route = Route::Game;
    std::string_view members{};       // of a request's content, see misfit()
    std::array<MsgCode, 4> answers{}; // any of these ends the wait for a reply
    std::size_t answerCount = 0;
    bool once = false; // costs or changes something: what is said again before the answer is the same wish

    [[nodiscard]] constexpr std::span<const MsgCode> answeredWith() const
    {
        return {answers.data(), answerCount};
    }
    [[nodiscard]] constexpr MsgInfo answeredBy(std::initializer_list<MsgCode> codes) const;
    [[nodiscard]] constexpr MsgInfo unanswered() const { return answeredBy({}); }
};

[[nodiscard]] std::span<const MsgInfo> allMessages();
// Nothing for a number that the table lacks.
[[nodiscard]] const MsgInfo* findMessage(std::int64_t number);
[[nodiscard]] const MsgInfo& infoOf(MsgCode code);
[[nodiscard]] inline std::string_view nameOf(MsgCode code)
{
    return infoOf(code).name;
}

// What of a request's content doesn't fit the table, in words; empty where all fits.
[[nodiscard]] std::string misfit(const MsgInfo& message, const Json& content);

constexpr MsgInfo MsgInfo::answeredBy(std::initializer_list<MsgCode> codes) const
{
    MsgInfo changed = *this;
    changed.answerCount = codes.size();
    std::copy(codes.begin(), codes.end(), changed.answers.begin());
    return changed;
}
