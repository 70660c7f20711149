#include "net/login.hpp"

#include <gtest/gtest.h>

TEST(LoginPages, ValuesAreEscaped)
{
    const LoginServer login(
        {.address = "http://h:1", .translator = "http://t/g-fanyi/translate?", .appVersion = 2});
    const struct
    {
        std::string address;
        const char* expected;
    } cases[] = {
        {login.loginUrl("a&b", "p#%+ ä", "3"),
         "http://h:1/g-uc/login?account=a%26b&pwd=p%23%25%2B%20%C3%A4&sid=3&source="},
        {login.autoRegUrl(), "http://h:1/g-uc/autoReg?source="},
        {login.servsersUrl(), "http://h:1/g-uc/servers?ver=2"},
        {login.fbAuthUrl("t", "f", {}), "http://h:1/g-uc/fbLogin?token=t&fbId=f&source=fb"},
        {login.notice("de"), "http://h:1/g-uc/2/notice_.jsp"},
        {login.googleTranslateUrl("x y", "de", "1"),
         "http://t/g-fanyi/translate?source=x%20y&target=de&uid=1"},
    };
    for (const auto& test : cases)
        EXPECT_EQ(test.address, test.expected);
}

TEST(LoginPages, ATicketIsWholeOrNone)
{
    const std::string whole = R"("cn":{"pid":"7","gid":2,"sid":3,"time":4,"token":"t"}})";
    const auto ticket = ticketOf(LoginReply({200, R"({"rs":1,)" + whole}));
    ASSERT_TRUE(ticket);
    EXPECT_EQ(ticket->pid, 7);
    for (const HttpReply& bad :
         {HttpReply{200, R"({"rs":1,"cn":{"pid":7}})"}, HttpReply{500, R"({"rs":1,)" + whole},
          HttpReply{200, "?"}, HttpReply{200, R"({"rs":-2,)" + whole}})
        EXPECT_FALSE(ticketOf(LoginReply(bad))) << bad.body;
}
