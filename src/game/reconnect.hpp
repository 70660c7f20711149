// When the link to the game server is lost in play, the player is asked, and the game signs in again by
// itself: the account over HTTP, then the game server. The city loads anew after that, or the login screen
// comes.
//
// Whoever has signed the player in tells how to do it again: session().part<LastSignIn>() = {…};
#pragma once

#include "net/ticket.hpp"

#include <functional>

class Owner;

enum class UpdateNews
{
    None,
    Waiting,
    Unknown // a server doesn't answer
};

struct LastSignIn
{
    std::function<std::string()> loginUrl{}; // with the account and the password that the device keeps now
    std::string gameServer{};
    msg::Device device{};
    msg::Ticket ticket{};
    std::function<void(Owner&, std::function<void(UpdateNews)>)> checkUpdate{}; // in builds with updates
};
