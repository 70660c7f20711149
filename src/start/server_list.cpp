#include "start/server_list.hpp"

#include "data/profile.hpp"
#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "kit/dialogs.hpp"
#include "start/login_server.hpp"

#include <array>

namespace {

constexpr int RETRIES = 3;
constexpr int MARK_NEW = 1, MARK_RECOMMENDED_AND_NEW = 3;
// Where most people play a new player finds company.
constexpr std::array DEFAULT_ORDER{ServerStatus::Full, ServerStatus::Normal, ServerStatus::Crowded,
                                   ServerStatus::Maintenance};

GameServer readServer(const Json& json)
{
    const std::int64_t mark = json["type"].toInt();
    return {
        .sid = json["sid"].toInt(),
        .ip = socketUrl(json["ip"].toText(), json["port"].toText(), session().device.profile.plainAddresses),
        .name = json["name"].toText(),
        .isNew = mark == MARK_NEW || mark == MARK_RECOMMENDED_AND_NEW,
        .status = ServerStatus(json["status"].toInt())};
}

} // namespace

void ServerList::load(std::function<void()> arrived, std::function<void()> refused)
{
    arrived_ = std::move(arrived);
    refused_ = std::move(refused);
    ask();
}

void ServerList::ask()
{
    request_ = get(loginServer().servsersUrl(), [this](const HttpReply& answer) {
        const LoginReply reply(answer);
        if (!reply.arrived)
            return failed();
        if (!reply.ok()) {
            showTipsMessageDialog(tr("TID_LOGIN_SERVER_DOWN"));
            if (refused_)
                refused_();
            return;
        }
        servers_.clear();
        for (const Json& server : reply.cn)
            servers_.push_back(readServer(server));
        arrived_();
    });
}

void ServerList::failed()
{
    if (failures_++ < RETRIES) {
        request_ = after(0s, [this] { ask(); });
        return;
    }
    failures_ = 0;
    showMessageDialog(tr("TID_LOGIN_HTTP_CONNECT_ERROR"), [this](Choice) { ask(); }, {.oneButton = true});
}

const GameServer* ServerList::find(std::int64_t sid) const
{
    const auto found = std::ranges::find(servers_, sid, &GameServer::sid);
    return found == servers_.end() ? nullptr : &*found;
}

const GameServer* ServerList::chosen() const
{
    const auto sid = parseInt(session().device.settings.get(keys::userSID));
    return sid ? find(*sid) : nullptr;
}

void ServerList::choose(const GameServer& server)
{
    Settings& settings = session().device.settings;
    settings.set(keys::userLastIp, server.ip);
    settings.set(keys::userIPName, server.name);
    settings.set(keys::userSID, concat(server.sid));
}

void ServerList::chooseDefault()
{
    for (const ServerStatus status : DEFAULT_ORDER) {
        const auto found = std::ranges::find(servers_, status, &GameServer::status);
        if (found != servers_.end())
            return choose(*found);
    }
}
