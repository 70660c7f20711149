#include "net/login.hpp"

LoginReply::LoginReply(const HttpReply& reply)
{
    const Json json = reply.json();
    arrived = json.has("rs");
    rs = int(json["rs"].toInt());
    cn = json["cn"];
    first = json["first"].toBool();
}

std::optional<msg::Ticket> ticketOf(const LoginReply& reply)
{
    for (const char* member : {"pid", "gid", "sid", "time", "token"})
        if (!reply.ok() || !reply.cn.has(member))
            return {};
    return msg::Ticket{.pid = reply.cn["pid"].toInt(),
                       .gid = reply.cn["gid"],
                       .sid = reply.cn["sid"].toInt(),
                       .time = reply.cn["time"],
                       .token = reply.cn["token"].toText(),
                       .account = reply.cn["account"].toText()};
}

std::string withTicket(std::string url, const msg::Ticket& ticket)
{
    const std::string proof = JsonWriter()
                                  .member("pid", ticket.pid)
                                  .member("time", ticket.time)
                                  .member("token", ticket.token)
                                  .text();
    return UrlWriter(std::move(url)).with("ticket", proof).text();
}

std::string socketUrl(std::string_view host, std::string_view port, bool plain)
{
    return concat(plain || isThisMachine(host) ? "ws://" : "wss://", host, ':', port, '/');
}

std::string LoginServer::autoRegUrl() const
{
    return to("autoReg").with("source", "").text();
}
std::string LoginServer::regUrl(std::string_view account, std::string_view password) const
{
    return to("reg").with("account", account).with("pwd", password).with("source", "").text();
}
std::string LoginServer::loginUrl(std::string_view account, std::string_view password,
                                  std::string_view sid) const
{
    return to("login")
        .with("account", account)
        .with("pwd", password)
        .with("sid", sid)
        .with("source", "")
        .text();
}
std::string LoginServer::servsersUrl() const
{
    return to("servers").with("ver", profile_.appVersion).text();
}
std::string LoginServer::updateUserPwd(std::string_view account, std::string_view old,
                                       std::string_view now) const
{
    return to("updateUserPwd").with("account", account).with("pwd", old).with("npwd", now).text();
}
std::string LoginServer::idCard(std::string_view account, std::string_view server, std::string_view card,
                                std::string_view name) const
{
    return to("idCard/bind")
        .with("account", account)
        .with("server", server)
        .with("idCard", card)
        .with("name", name)
        .text();
}

std::string LoginServer::quickStartCities(std::string_view key) const
{
    return to("owner/cities").with("key", key).text();
}
std::string LoginServer::newPassword(std::string_view key, std::string_view account) const
{
    return to("owner/newPassword").with("key", key).with("account", account).text();
}

std::string LoginServer::accountBindState(std::string_view uid) const
{
    return to("accountBindState").with("uid", uid).text();
}
std::string LoginServer::sendCode(std::string_view uid, std::string_view tel, int type) const
{
    return to("tel/sendCode").with("uid", uid).with("tel", tel).with("type", type).text();
}
std::string LoginServer::sendCodeUp(std::string_view tel) const
{
    return to("tel/sendCode").with("tel", tel).text();
}
std::string LoginServer::bindAccount(std::string_view uid, std::string_view tel, std::string_view code,
                                     std::string_view password) const
{
    return to("tel/bindAccount")
        .with("uid", uid)
        .with("tel", tel)
        .with("code", code)
        .with("pwd", password)
        .text();
}
std::string LoginServer::cancelBindAccount(std::string_view uid, std::string_view tel,
                                           std::string_view code) const
{
    return to("tel/cancelBindAccount").with("uid", uid).with("tel", tel).with("code", code).text();
}

std::string LoginServer::fbAuthUrl(std::string_view token, std::string_view id,
                                   std::optional<std::string> appId) const
{
    UrlWriter url = to("fbLogin").with("token", token).with("fbId", id);
    if (appId)
        url = std::move(url).with("appId", *appId);
    return std::move(url).with("source", "fb").text();
}
std::string LoginServer::gmAuthUrl(std::string_view token) const
{
    return to("gmLogin")
        .with("token", token)
        .with("p", profile_.platform)
        .with("source", "gm")
        .with("bid", profile_.bundleMark)
        .text();
}
std::string LoginServer::quickLogin(std::string_view token, std::string_view uid) const
{
    return to("quickLogin")
        .with("token", token)
        .with("uid", uid)
        .with("channel_code", profile_.channelCode)
        .text();
}
std::string LoginServer::vdsdkLogin(std::string_view token) const
{
    return to("vdsdkLogin").with("token", token).text();
}
std::string LoginServer::talvekLogin(std::string_view session, std::string_view user) const
{
    return to("sorvaneLogin")
        .with("sessionid", session)
        .with("userid", user)
        .with("bId", profile_.bundleId)
        .text();
}
std::string LoginServer::zelkLogin(std::string_view uid, std::string_view time, std::string_view token) const
{
    return to("zelkLogin").with("uid", uid).with("time", time).with("token", token).text();
}
std::string LoginServer::zelkSub1Login(std::string_view uid, std::string_view token, std::string_view time,
                                       std::string_view session) const
{
    return to("ovkLogin")
        .with("bId", profile_.bundleId)
        .with("uid", uid)
        .with("token", token)
        .with("time", time)
        .with("sessid", session)
        .text();
}
std::string LoginServer::brennorLogin(std::string_view uid, std::string_view token) const
{
    return to("brennorLogin").with("uid", uid).with("token", token).text();
}
std::string LoginServer::qqLogin(std::string_view token, std::string_view openId,
                                 std::string_view expires) const
{
    return to("qqLogin").with("token", token).with("openid", openId).with("expiresTime", expires).text();
}
std::string LoginServer::qqBindAccount(std::string_view token, std::string_view openId,
                                       std::string_view expires, std::string_view uid) const
{
    return to("qq/bindAccount")
        .with("token", token)
        .with("openid", openId)
        .with("expiresTime", expires)
        .with("uid", uid)
        .text();
}
std::string LoginServer::qqUnbindAccount(std::string_view token, std::string_view openId,
                                         std::string_view uid) const
{
    return to("qq/unBindAccount").with("token", token).with("openid", openId).with("uid", uid).text();
}
std::string LoginServer::qqMemberPackage(std::string_view sid, std::string_view uid, std::string_view token,
                                         std::string_view openId, int type) const
{
    return UrlWriter(profile_.address + "/j-pay/qqVip/createRecord")
        .with("sid", sid)
        .with("uid", uid)
        .with("token", token)
        .with("openid", openId)
        .with("type", type)
        .text();
}

std::string LoginServer::getCheckUrl(std::string_view appVersion) const
{
    return to("getVersion").with("zox", profile_.bundleMark).with("ver", appVersion).text();
}
std::string LoginServer::notice(std::string_view language) const
{
    // Builds for channels tell their own news, in one language.
    const bool byChannel = profile_.appVersion == 2 || profile_.channelNotices;
    const std::string_view mark = byChannel ? profile_.channelMark : language.empty() ? "en" : language;
    return to(concat(profile_.appVersion, "/notice_", mark, ".jsp")).text();
}
std::string LoginServer::hotFix(bool debug) const
{
    return to(concat(profile_.appVersion, debug ? "/debugHotFix.jsp" : "/hotFix.jsp")).text();
}
std::string LoginServer::crossRanksUrl() const
{
    return to("cross/get").text();
}
std::string LoginServer::likelinkUrl() const
{
    return to("likelink.jsp").text();
}
std::string LoginServer::jumplinkUrl() const
{
    return to("jump.jsp").text();
}
std::string LoginServer::inviteURL(std::string_view server, std::string_view uid) const
{
    return to("invite/code")
        .with("server", server)
        .with("uid", uid)
        .with("channel", profile_.bundleMark)
        .text();
}
std::string LoginServer::inviteValidURL(std::string_view server, std::string_view uid,
                                        std::string_view code) const
{
    return to("invite/valid").with("server", server).with("uid", uid).with("code", code).text();
}
std::string LoginServer::googleTranslateUrl(std::string_view text, std::string_view language,
                                            std::string_view uid) const
{
    return UrlWriter(profile_.translator)
        .with("source", text)
        .with("target", language)
        .with("uid", uid)
        .text();
}
