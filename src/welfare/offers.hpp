// The offers that come by themselves: what the lord has been offered, and the windows that sell it.
#pragma once

#include "game/products.hpp"

namespace welfare {

enum PackagePushType
{
    PACKAGE_PUSH_TYPE_WAR = 1,
    PACKAGE_PUSH_TYPE_RES = 2
};

// One of those that take turns on a button.
struct TimedOffer
{
    bool have = false;
    std::optional<EndTime> end; // none: it has no end

    [[nodiscard]] bool runs() const;
};

struct OffersPart
{
    TimedOffer firstCharge, limited, newYear;
    std::optional<PackageRecord> limitPackage;
    std::map<std::int64_t, PackageRecord> packagePushData; // by PackagePushType
};
[[nodiscard]] OffersPart& offers();

inline constexpr std::string_view OFFER_BUTTON = "FirstChargeBtn";

enum class OfferSet
{
    PUSHBACKDATA = 1,
    FIRSTCHARGEDATA = 2
};
// One that is open already stays as it is.
void openNewPushBackLayer(OfferSet kind, const Json& set);
void openFirstChargeLayer(const Json& set);
void openFirstChargeView(const Json& package);
// Nothing opens while there is no such offer.
void openLimitPackagePushView();
void showPackagePushView(PackagePushType kind);

} // namespace welfare
