// The offers that come by themselves: what the lord has been offered, and the windows that sell it.
#pragma once

#include "game/offer_card.hpp"
#include "kit/layers.hpp"

namespace welfare {

enum PackagePushType : int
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
// What the server opens by itself waits beneath the screens that the player is using.
inline constexpr int OFFER_LAYER = MAXZORDER - 1;

// Markup for a pack's board. Each line has a bar for its number: the product's diamonds, and what the goods
// are worth.
[[nodiscard]] std::vector<RichRun> linesOf(const Json& diamondLine, const Json& worthLine,
                                           std::int64_t product);

enum class OfferSet
{
    PUSHBACKDATA = 1,
    FIRSTCHARGEDATA = 2
};
// One that is open already follows its offer by itself.
void openNewPushBackLayer(OfferSet kind, const Json& set);
void openFirstChargeLayer(const Json& set);
void openFirstChargeView(const Json& package);
void openNewYearPackageView(const Json& package);
// Nothing opens while there is no such offer.
void openLimitPackagePushView();
void showPackagePushView(PackagePushType kind);

} // namespace welfare
