// Settings that several parts of the game share. The keys stand in players' files: a renamed one is a lost
// setting.
#pragma once

#include "data/settings.hpp"

namespace keys {

using Flag = Setting<bool>;
using Number = Setting<std::int64_t>;
using Text = Setting<std::string_view>;
inline constexpr auto OF_LOGIN_SERVER = SettingOf::LoginServer;
inline constexpr auto OF_ACCOUNT = SettingOf::Account;

// Signing in
inline constexpr Text userAccount{.key = "userAccount", .of = OF_LOGIN_SERVER};
inline constexpr Text userPassword{.key = "userPassword", .of = OF_LOGIN_SERVER, .secret = true};
inline constexpr Text userHistoryAccounts{
    .key = "userHistoryAccounts", .of = OF_LOGIN_SERVER, .flush = true, .secret = true};
inline constexpr Text userPid{.key = "userPid", .of = OF_LOGIN_SERVER};
inline constexpr Text userSID{.key = "usersid", .of = OF_LOGIN_SERVER};
inline constexpr Text userIPName{.key = "useripname", .of = OF_LOGIN_SERVER};
inline constexpr Text userLastIp{.key = "lastloginip", .of = OF_LOGIN_SERVER};
inline constexpr Text noticeId{.key = "noticeId", .of = OF_LOGIN_SERVER};
inline constexpr Text curLanguage{.key = "curLanguage", .flush = true};
inline constexpr Flag selectedLanguage{.key = "selectedLanguage"};

// Updates and purchases
inline constexpr Flag resourceUnzipedMark{.key = "resourceUnziped", .flush = true};
inline constexpr Text updateZipUrl{.key = "update_ver", .flush = true};
inline constexpr Text userDefaultVersion{.key = "appversion", .flush = true};
inline constexpr Text payOrderList{.key = "payOrderList", .of = OF_ACCOUNT, .flush = true, .secret = true};

// Sound and pictures
inline constexpr Flag userMic{.key = "musicoff", .of = OF_ACCOUNT, .otherwise = true}; // true: there is music
inline constexpr Flag userEffect{.key = "effectoff", .of = OF_ACCOUNT, .otherwise = true};
inline constexpr Flag userHighQuality{.key = "highQuality", .otherwise = true};
inline constexpr Flag userMapScrollEffect{.key = "mapScrollEffect"};

// Marches
inline constexpr Flag isPet{.key = "ispet"};
inline constexpr Number dressPetId{.key = "dressPetId", .of = OF_ACCOUNT}; // the pet that went along last
inline constexpr Flag isCarryHero{.key = "iscarryhero", .of = OF_ACCOUNT, .otherwise = true};
inline constexpr Text QUICKTROOPS{.key = "quickTroops", .of = OF_ACCOUNT};
inline constexpr Text QUICKHEROS{.key = "quickHeros", .of = OF_ACCOUNT};
inline constexpr Text ExpedlayerTroopsState{.key = "ExpedlayerTroopsState", .of = OF_ACCOUNT};

// What has been seen. Marks are 0 none, 1 new, 2 seen, and carry the id of what they mark.
inline constexpr Number userAttack{
    .key = "UserAttackNums", .of = OF_ACCOUNT, .otherwise = -1, .flush = true}; // the power shown last
inline constexpr Number centerLevel{.key = "centerLevel", .of = OF_ACCOUNT, .otherwise = 1, .flush = true};
inline constexpr Number userNewTask{.key = "KEYS.userNewTask", .of = OF_ACCOUNT};
inline constexpr Number userNewBuilding{.key = "userNewBuilding", .of = OF_ACCOUNT};
inline constexpr Number userNewBuildingPage{.key = "userNewBuildingPage",
                                            .of = OF_ACCOUNT}; // 0: the build button
inline constexpr Number buttonFirstClickMark{.key = "buttonFirstClickMark", .of = OF_ACCOUNT, .otherwise = 1};
inline constexpr std::string_view firstBuildingQueueUse = "firstBuildingQueueUse"; // an id of these
inline constexpr Text EventPopAction{.key = "EventPopAction", .of = OF_ACCOUNT, .flush = true};
inline constexpr Text activityTipsRecord{.key = "ActivityTipsRecord", .of = OF_ACCOUNT, .flush = true};
inline constexpr Flag FirstClickFork{.key = "FirstClickFork", .of = OF_ACCOUNT};
inline constexpr Flag FirstClickState{.key = "FirstClickState", .of = OF_ACCOUNT};
inline constexpr Flag FirstClickEvent{.key = "FirstClickEvent", .of = OF_ACCOUNT};
inline constexpr Flag TaxOpenTips{.key = "TaxOpenTips", .of = OF_ACCOUNT, .otherwise = true};

// Mail, chat and lists
inline constexpr Number userMailType{.key = "userMailType", .of = OF_ACCOUNT, .flush = true};
inline constexpr Text userWriteMail{.key = "newUserWriteMail", .of = OF_ACCOUNT}; // by slots 1 to 20
inline constexpr Text MAPPOINTTABLE{.key = "mappointtable", .of = OF_ACCOUNT, .flush = true};
inline constexpr Text MAPNAMETABLE{.key = "mapnametable", .of = OF_ACCOUNT, .flush = true};
inline constexpr Text NOTICEINFO{.key = "noticeinfo", .of = OF_ACCOUNT, .flush = true};
// When each channel was last read, in milliseconds of the server's clock.
inline constexpr Text WorldChatTipsTimes{
    .key = "WorldChatTipsTimes", .of = OF_ACCOUNT, .otherwise = "0", .flush = true};
inline constexpr Text AllianceChatTipsTimes{
    .key = "AllianceChatTipsTimes", .of = OF_ACCOUNT, .otherwise = "0", .flush = true};
inline constexpr Text CampChatTipsTimes{
    .key = "CampChatTipsTimes", .of = OF_ACCOUNT, .otherwise = "0", .flush = true};
inline constexpr Text CrossChatTipsTimes{
    .key = "CrossChatTipsTimes", .of = OF_ACCOUNT, .otherwise = "0", .flush = true};
inline constexpr Text SystemChatTipsTimes{
    .key = "SystemChatTipsTimes", .of = OF_ACCOUNT, .otherwise = "0", .flush = true};

} // namespace keys
