#include "realm/server.hpp"
#include "realm/tickets.hpp"
#include "tests/test_folder.hpp"

#include <gtest/gtest.h>

#include <boost/asio/ip/tcp.hpp>

namespace {

TEST(RealmServer, WhoSeesWhereABrowserPaysCannotSignInThere)
{
    const TestFolder folder("realm-server");
    const std::string path = "/k7x2", shop = realm::pathInBrowsers(path);
    std::string problem;
    const auto server = realm::Server::start({.file = folder / "realm.db", .path = path}, 0, &problem);
    ASSERT_TRUE(server) << problem;
    const auto statusOf = [&](const std::string& target) {
        boost::asio::ip::tcp::iostream visit("127.0.0.1", std::to_string(server->port()));
        visit << "GET " << target << " HTTP/1.1\r\nHost: 127.0.0.1\r\n\r\n" << std::flush;
        std::string version;
        int status = 0;
        visit >> version >> status;
        return status;
    };
    EXPECT_EQ(statusOf(path + "/g-uc/servers"), 200);
    EXPECT_EQ(statusOf("/g-uc/servers"), 404);
    EXPECT_EQ(statusOf(shop + "/j-pay/main"), 200);
    EXPECT_EQ(statusOf(shop + "/g-uc/servers"), 404);
}

} // namespace
