// Requests to the login server, which speaks HTTP. Every value is escaped.
#pragma once

#include "engine/io/network.hpp"
#include "engine/io/url.hpp"
#include "net/ticket.hpp"

// What the login server answers: a result, 1 for success, and what it brings.
struct LoginReply
{
    explicit LoginReply(const HttpReply& reply);

    bool arrived = false; // false: no answer, or none that can be read
    int rs = 0;
    Json cn;
    bool first = false; // this request created the account

    [[nodiscard]] bool ok() const { return arrived && rs == 1; }
};

// `rs` of a sign-in.
enum LoginResult : int
{
    GRANTED = 1,
    NO_SUCH_SERVER = -1,
    SERVER_DOWN = -2,
    WRONG_ACCOUNT = -3
};

// What a game server needs to let the player in; nothing unless all of it is there.
[[nodiscard]] std::optional<msg::Ticket> ticketOf(const LoginReply& reply);

// For a request about an account or its lord: the ticket goes along, as an id alone proves nothing.
[[nodiscard]] std::string withTicket(std::string url, const msg::Ticket& ticket);

// Of a game server. It does without encryption on this machine, and where the build has `plain` addresses.
[[nodiscard]] std::string socketUrl(std::string_view host, std::string_view port, bool plain);

// The addresses of its requests.
class LoginServer
{
public:
    // What the build and the device tell about themselves.
    struct Profile
    {
        std::string address{};    // scheme, host and port, without a slash at the end
        std::string translator{}; // the translation server's address
        int appVersion = 1;
        int platform = 0; // 1 iOS, 2 Android, 3 Windows, 0 other
        std::string bundleMark{};
        std::string bundleId{};
        std::string channelMark{};
        std::string channelCode{};
        bool channelNotices = false; // announcements go by channel, not by language
    };

    explicit LoginServer(Profile profile) : profile_(std::move(profile)) {}

    // Accounts
    [[nodiscard]] std::string autoRegUrl() const;
    [[nodiscard]] std::string regUrl(std::string_view account, std::string_view password) const;
    [[nodiscard]] std::string loginUrl(std::string_view account, std::string_view password,
                                       std::string_view sid) const;
    [[nodiscard]] std::string servsersUrl() const;
    [[nodiscard]] std::string updateUserPwd(std::string_view account, std::string_view old,
                                            std::string_view now) const;
    [[nodiscard]] std::string idCard(std::string_view account, std::string_view server, std::string_view card,
                                     std::string_view name) const;

    // Only the realm inside the game has these, for its owner
    [[nodiscard]] std::string quickStartCities(std::string_view key) const;
    [[nodiscard]] std::string newPassword(std::string_view key, std::string_view account) const;

    // Binding a phone number
    [[nodiscard]] std::string accountBindState(std::string_view uid) const;
    [[nodiscard]] std::string sendCode(std::string_view uid, std::string_view tel, int type) const;
    [[nodiscard]] std::string sendCodeUp(std::string_view tel) const;
    [[nodiscard]] std::string bindAccount(std::string_view uid, std::string_view tel, std::string_view code,
                                          std::string_view password) const;
    [[nodiscard]] std::string cancelBindAccount(std::string_view uid, std::string_view tel,
                                                std::string_view code) const;

    // Sign-in through other platforms
    [[nodiscard]] std::string fbAuthUrl(std::string_view token, std::string_view id,
                                        std::optional<std::string> appId) const;
    [[nodiscard]] std::string gmAuthUrl(std::string_view token) const;
    [[nodiscard]] std::string quickLogin(std::string_view token, std::string_view uid) const;
    [[nodiscard]] std::string vdsdkLogin(std::string_view token) const;
    [[nodiscard]] std::string talvekLogin(std::string_view session, std::string_view user) const;
    [[nodiscard]] std::string zelkLogin(std::string_view uid, std::string_view time,
                                        std::string_view token) const;
    [[nodiscard]] std::string zelkSub1Login(std::string_view uid, std::string_view token,
                                            std::string_view time, std::string_view session) const;
    [[nodiscard]] std::string brennorLogin(std::string_view uid, std::string_view token) const;
    [[nodiscard]] std::string qqLogin(std::string_view token, std::string_view openId,
                                      std::string_view expires) const;
    [[nodiscard]] std::string qqBindAccount(std::string_view token, std::string_view openId,
                                            std::string_view expires, std::string_view uid) const;
    [[nodiscard]] std::string qqUnbindAccount(std::string_view token, std::string_view openId,
                                              std::string_view uid) const;
    [[nodiscard]] std::string qqMemberPackage(std::string_view sid, std::string_view uid,
                                              std::string_view token, std::string_view openId,
                                              int type) const;

    // Texts and links
    [[nodiscard]] std::string getCheckUrl(std::string_view appVersion) const;
    [[nodiscard]] std::string notice(std::string_view language) const;
    [[nodiscard]] std::string hotFix(bool debug) const;
    [[nodiscard]] std::string crossRanksUrl() const;
    [[nodiscard]] std::string likelinkUrl() const;
    [[nodiscard]] std::string jumplinkUrl() const;
    [[nodiscard]] std::string inviteURL(std::string_view server, std::string_view uid) const;
    [[nodiscard]] std::string inviteValidURL(std::string_view server, std::string_view uid,
                                             std::string_view code) const;
    [[nodiscard]] std::string googleTranslateUrl(std::string_view text, std::string_view language,
                                                 std::string_view uid) const;

private:
    [[nodiscard]] UrlWriter to(std::string_view path) const
    {
        return UrlWriter(concat(profile_.address, "/g-uc/", path));
    }
    Profile profile_;
};
