// Requests that the player waits for. Inside a screen call its own send() and ask(), which end with it.
#pragma once

#include "net/connection.hpp"

class Node;
class Panel;

// What happens while a request waits for its answer.
struct Sending
{
    std::string_view locks{}; // a screen's widget that takes no taps meanwhile; by default the tapped one
    bool waits = false;       // the wait layer is up
    Panel* wheelOver{};       // a wheel turns over this screen when the answer takes long
    bool closes = false;      // its answer closes the screen that sent it
    bool rests = false;       // its answer makes another order of the button, which then rests a moment
    std::function<void(Outcome)> ended{};
};
using OnReply = std::function<void(const Content&)>;

// For a reply that opens a screen. The request belongs to the running scene: whoever asked may close at once,
// and nothing opens over another scene. The wait layer is up meanwhile. `then` isn't called after a refusal,
// a lost connection or a time-out, which all show by themselves.
void askInScene(const Request& request, OnReply then);

// What both stand on. Nothing is heard once the handle has ended; `sending.ended` hears before `then`.
[[nodiscard]] Scoped askServer(const Request& request, OnReply then, Node* locks, Sending sending);
