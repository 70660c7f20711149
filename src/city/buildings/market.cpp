// The market's badge calls for the first of these: goods of finished trades, a gift that can be claimed, a
// free refresh in the hall of the shops, the time until the next gift. And the caravan that comes to the
// coach yard.
#include "game/open/market.hpp"
#include "city/building_pictures.hpp"
#include "city/buildings/harvest.hpp"
#include "city/buildings/on_plot.hpp"
#include "city/buildings/option_bar.hpp"
#include "city/city_map.hpp"
#include "city/city_view.hpp"
#include "city/harvest_numbers.hpp"
#include "data/player/deliveries.hpp"
#include "data/resources.hpp"
#include "display/display.hpp"
#include "game/actors/actor.hpp"
#include "game/open/backpack.hpp"
#include "kit/costs.hpp"
#include "kit/countdown.hpp"
#include "kit/form.hpp"
#include "model/city.hpp"
#include "model/plots.hpp"
#include "model/tip_states.hpp"
#include "net/msg/shops.hpp"

namespace {

constexpr Vec2 BESIDE_THE_YARD{76, -24}; // the caravan's road ends in its middle

class Market : public CityFeature
{
public:
    using CityFeature::CityFeature;

    void build() override
    {
        on(MsgCode::ALLSTORE_INIT, [this](const Content&) { reminded_ = true; }); // he is in the hall
        on<ResourceLacking>([](const ResourceLacking& lacking) {
            const ItemAmounts& goods = session().user.get<DeliveriesPart>().tradingRes;
            lacking.waits |=
                std::ranges::count(goods, lacking.resource.item, &ItemAmounts::value_type::first) > 0;
        });
        keepFresh([this] { seeGain(); });
        onNewDay([this] {
            reminded_ = false;
            seeGain();
        });
    }

private:
    enum class Call
    {
        None,
        TradeGoods,
        Gift,
        FreeShop,
        GiftCooling
    };

    [[nodiscard]] Call whatCalls() const
    {
        const Player& user = session().user;
        const auto gift = openOnlineRewardsView && user.city.packageData ? user.city.packageData->status
                                                                         : PackageData::Status::Closed;
        if (!user.get<DeliveriesPart>().tradingRes.empty())
            return collecting_ ? Call::None : Call::TradeGoods;
        if (gift == PackageData::Status::Claimable)
            return Call::Gift;
        if (user.get<TipsStateDatas>().shopFreeTimes == 1 && !reminded_)
            return Call::FreeShop;
        return gift == PackageData::Status::Cooling ? Call::GiftCooling : Call::None;
    }

    void seeGain()
    {
        if (session().user.get<TipsStateDatas>().shopFreeTimes == 0)
            reminded_ = false;
        Node* const badge = badgeOver(BUILDING_TYPE_MARKET, "marketBadge");
        if (!badge)
            return;
        const Form form(*badge);
        const Call call = whatCalls();
        badge->setVisible(call != Call::None);
        if (call == Call::None)
            return;
        form.setPicture("Image_market", call == Call::TradeGoods ? "icon/goods"
                                        : call == Call::FreeShop ? "icon/shop"
                                                                 : "icon/gift");
        form.setShown("EveryDayTaskani", call == Call::Gift);
        form.setShown("shang", call == Call::GiftCooling);
        if (call == Call::GiftCooling)
            form.countDown("tradeButtonText", session().user.city.packageData->next);
        form.onClick("marketBtn", [this, call] { answer(call); });
        bob(form.the("marketBtn"));
    }

    void answer(Call call)
    {
        city().feature<OptionBar>().clearnButton();
        if (call == Call::TradeGoods) {
            onGatherResource();
        } else if (call == Call::FreeShop) {
            openGoldShopView();
        } else {
            openOnlineRewardsView();
        }
        seeGain();
    }

    // The goods stay in the record until the server has handed them out.
    void onGatherResource()
    {
        const Node& picture = *buildingPicture(plotOf(BUILDING_TYPE_MARKET));
        for (const auto& [item, count] : session().user.get<DeliveriesPart>().tradingRes)
            if (const Resource* const resource = findResource(&Resource::item, item))
                scatterHarvest(picture, concat("collection_", resource->key));
        city().display().ResUIAction("food");
        city().feature<HarvestNumbers>().setActionNum(picture, MsgCode::MSG_GET_TRADING_RES);
        collecting_ = true;
        keep(session().send(msg::cityTradeGainRes(), {.ended = [this](Outcome) {
                                collecting_ = false;
                                session().changed();
                            }}));
    }

    bool collecting_ = false;
    bool reminded_ = false; // of the free refresh that waits now
};
const InCity<Market> market;

class Caravan : public CityFeature
{
public:
    using CityFeature::CityFeature;

    void build() override
    {
        keepFresh([this] {
            if (!setOut_ && plotOf(BUILDING_TYPE_COACH))
                setOut();
        });
    }

private:
    void setOut()
    {
        setOut_ = true;
        Actor::Path road;
        for (const std::string_view point : {"mache_p1", "mache_p2", "mache_p3", "mache_p4"})
            road.push_back(cityMap().point(point));
        road.back() = road.back() + BESIDE_THE_YARD;
        Actor& caravan = city().maplayer().buildLayer().make<Actor>("bing_maoyi_2");
        caravan.setName("caravan");
        caravan.setScale(0.75f);
        caravan.setPosition(road.front());
        caravan.moveOnPaths(road, [&caravan] { caravan.doAction(MANI_STATE_IDLE, DIR_LEFT_TOP); });
    }

    bool setOut_ = false;
};
const InCity<Caravan> caravans;

} // namespace
