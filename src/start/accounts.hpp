// Where the player gets an account from: a new one is registered here, and one of another platform is
// exchanged for one of ours.
#pragma once

#include "engine/io/native_bridge.hpp"
#include "start/sign_in.hpp"

class Accounts : private Owner
{
public:
    // `found` gets an account that works, or an empty one after signing out of the channel.
    explicit Accounts(std::function<void(const Account&)> found);

    void registerAccount(const Account& wanted);
    void registerGuest();
    // A quick start's account in the realm inside the game gets a new password.
    void recover(const std::string& name);
    // Opens the platform's own sign-in on the phone.
    void openOutsideLogin(SignInPlatform platform);
    // The player goes another way: what is still to come changes nothing.
    void forget();

private:
    void receiveOutside(const OutsideSignIn& result);
    // Whether the reply brought an account. The player hears either.
    bool take(const LoginReply& reply, bool granted, std::string_view refused, std::string_view welcome);

    const std::function<void(const Account&)> found_;
    Started request_;
    bool asksPhone_ = false;
    Started patience_; // with the phone
    Scoped wait_;
};
