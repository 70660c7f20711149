// The way from an account into the game: the login server gives a ticket for a game server, and that one lets
// the player in.
//
// It is always in one state, and whatever begins ends what was under way. So a late answer changes nothing,
// and a ticket serves only the account and the server that it was given for.
#pragma once

#include "net/login.hpp"
#include "start/server_list.hpp"

struct Account
{
    std::string name{};
    std::string password{};

    [[nodiscard]] bool complete() const { return !name.empty() && !password.empty(); }
    friend bool operator==(const Account&, const Account&) = default;
};

// The one that has signed in last on this device.
[[nodiscard]] Account storedAccount();
void storeAccount(const Account& account);
// How the account that is signed in does so from now on: also after a lost link, and from the list of former
// accounts.
void changeSignIn(const Account& account);
// Wherever this device knows that account, it has another password now.
void keepPassword(const Account& changed);
// Letters, digits and underscores, which is all that names and passwords may hold.
[[nodiscard]] bool isLegal(const Account& account);

struct PasswordChanged
{
    std::string account;
};

class SignIn : private Owner
{
public:
    enum class State
    {
        Idle,
        Checking,   // whether the stored account still holds, while the player looks at the screen
        Fetching,   // what mends this version
        SigningIn,  // at the login server
        Connecting, // to the game server
        Entering,   // until the game server answers
        Entered
    };

    // What only the screen can do.
    struct Wishes
    {
        std::function<void(const Account&)> showLogin; // to be filled in or corrected
        std::function<void(const Account&)> wrongPassword;
        std::function<void()> showServerList;
        std::function<void()> showNotice;
        std::function<void()> serverChosen;
        std::function<void()> refreshServers; // one has gone, or moved
    };

    SignIn(ServerList& servers, Wishes wishes);
    ~SignIn();

    void checkHaveAcc(const Account& stored);
    void beginGame(const Account& account);
    // Another account or server will be used: nothing of the last one counts any more.
    void forget();
    // For developers: messages are logged, and what mends this version comes from their own source.
    void beginDebugMode();
    [[nodiscard]] State state() const { return state_; }

private:
    struct Held
    {
        Account account;
        msg::Ticket ticket;
        Json reply;
    };

    void go(State next);
    void fail(std::string_view why);
    void failUnlessChecking(std::string_view why);
    [[nodiscard]] bool askForMissing();
    void getHotFix();
    void signIn();
    void askLoginServer(const std::string& sid);
    void receive(const LoginReply& reply);
    void receiveTicket(const LoginReply& reply);
    void serverIsDown(const LoginReply& reply);
    void connect();
    void enter(const std::string& gameServer);
    void refused(const Content& answer);
    void entered(const Content& answer);

    ServerList& servers_;
    const Wishes wishes_;
    State state_ = State::Idle;
    Account account_;
    std::optional<Held> held_;
    bool isInDebugMode_ = false;
    Started step_; // what the state waits for
    Scoped wait_;
};
