#include "engine/io/simulated_phone.hpp"

SimulatedPhone::SimulatedPhone()
    : answers{{"onGetVersionName", "2.9"},        {"onGetPackageName", "game.cairnhold.simulated"},
              {"onGetDefaultLanguageCode", "en"}, {"onGetRegistrationID", "simulated"},
              {"onGetChannelType", "4000"},       {"isChannelSDKInitFinshed", "true"}},
      reports{
          {"addLogin",
           {"java_nativeInsertAccountData",
            R"({"username":"channel_player","accesstoken":"simulated","sid":"channel_player","channelType":4000})"}},
          {"onRequestFacebookLogin",
           {"java_thirdPartyLoginResult",
            R"({"platform":1,"state":1,"access_token":"simulated","uid":"facebook_player"})"}},
          {"onRequestGooglePlusLogin",
           {"java_thirdPartyLoginResult", R"({"platform":2,"state":1,"access_token":"google_player"})"}}}
{}

std::optional<std::string> SimulatedPhone::call(std::string_view method, std::string_view json)
{
    calls.emplace_back(method, json);
    if (const auto due = reports.find(method); due != reports.end())
        report(due->second.callback, due->second.json);
    const auto answer = answers.find(method);
    return answer == answers.end() ? "" : answer->second;
}
