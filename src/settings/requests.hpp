// What the screens of the account share when they ask the login server or the phone.
#pragma once

#include "kit/owner.hpp"
#include "start/login_server.hpp"

#include <span>

namespace settings {

// That address, with the proof of who is signed in.
[[nodiscard]] std::string asPlayer(std::string url);
// The account and the server, as the login server numbers them, and the lord.
[[nodiscard]] std::string storedPid();
[[nodiscard]] std::string lastLoginSID();
[[nodiscard]] std::string lordsUid();

struct Verdict
{
    int rs;
    std::string_view tip;
};
// The tip for that reply: of a failed request, of its result, or `otherwise` if that isn't empty.
void tellVerdict(const HttpReply& reply, std::span<const Verdict> verdicts, std::string_view otherwise = "");

// A part of the session: what the login server has changed counts even if the screen has closed meanwhile.
class AccountRequests : public Owner
{};

// The wait layer while the phone is asked. It may never answer, so the game server's next sign of life ends
// the wait too.
class PhoneWait : private Owner
{
public:
    PhoneWait();
    void begin();
    void end() { layer_.reset(); }

private:
    Scoped layer_;
};

} // namespace settings
