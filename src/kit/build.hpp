// What the build and its channel mean for addresses, products and sign-ins. The marks are what the device
// reports.
#pragma once

#include "data/profile.hpp"

class NativeBridge;

// How servers number the kinds of devices.
enum PlatformCode : int
{
    PT_PLATFORM_TYPE_UNKNOWN = 0,
    PT_PLATFORM_TYPE_IOS = 1,
    PT_PLATFORM_TYPE_ANDROID = 2,
    PT_PLATFORM_TYPE_WINDOWS = 3 // stands for every desktop
};
[[nodiscard]] PlatformCode getPlatformCode(const BuildProfile& build);

// One edition may be published by several channels of a type, so the device tells which one it is: its type,
// and its number within that. Both are 0 without a channel.
[[nodiscard]] int getChannelPackageType(const BuildProfile& build, NativeBridge& bridge);
[[nodiscard]] int getChannelPackageCode(const BuildProfile& build, NativeBridge& bridge);
[[nodiscard]] bool isAndroidChannelInReviewState(const BuildProfile& build);
// The channel's component takes a while to start, and can't sign anybody in before.
[[nodiscard]] bool isChannelSDKInInitialized(const BuildProfile& build, NativeBridge& bridge);

// The editions that sign in with QQ, and the one of the China union.
[[nodiscard]] bool isAndroidQGPackage(const BuildProfile& build, std::string_view bundleMark);
[[nodiscard]] bool isUnionPackage(const BuildProfile& build, std::string_view bundleMark);
// The joint build for China on iOS, where other platforms' accounts can't be reached.
[[nodiscard]] bool isIOSChinaUnion(const BuildProfile& build);

// The folder of this edition on the download server.
[[nodiscard]] std::string getDownloadUrl(const BuildProfile& build, std::string_view channelMark,
                                         std::string_view bundleMark);
// Its name there, by which signed texts say whom they are for.
[[nodiscard]] std::string editionOf(const BuildProfile& build, NativeBridge& bridge);
// A product as the store knows it.
[[nodiscard]] std::string getComplexProductID(const BuildProfile& build, std::string_view bundleId,
                                              std::string_view product);
