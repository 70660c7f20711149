// The daily packs: each is bought for money, and its box is then collected.
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "display/glow.hpp"
#include "display/unasked.hpp"
#include "engine/ui/lists.hpp"
#include "game/rewards.hpp"
#include "kit/screen.hpp"
#include "kit/tier_list.hpp"
#include "net/msg/welfare.hpp"
#include "welfare/offers.hpp"

namespace welfare {
namespace {

constexpr std::int64_t ON_SALE = 0, WAITS = 1;

class DailyPackLayer : public Screen
{
public:
    explicit DailyPackLayer(const Json& list) : Screen("dailyPackLayer")
    {
        on(MsgCode::MSG_DAILY_PACK_BUYED, [this](const Content& c) { update(c); });
        on(MsgCode::MSG_DAILY_PACK_GET, [this](const Content& c) { update(c); });
        setData(list);
    }

    void setData(const Json& list)
    {
        packs_.clear();
        for (const Json pack : list)
            packs_.push_back({pack, pack["state"].toInt()});
        table().show(int(packs_.size()), [this](Node& card, int place) { fill(card, place); });
    }

private:
    struct Pack
    {
        Json record;
        std::int64_t state;

        [[nodiscard]] ItemId itemId() const { return ItemId(record["itemId"].toInt()); }
    };

    void fill(Node& card, int place)
    {
        const auto& [record, state] = packs_[std::size_t(place)];
        const int id = int(record["id"].toInt());
        const std::int64_t product = record["rid"].toInt();
        card.setName(numbered("pack_", id));
        OfferCard offer = offerIn(packs_[std::size_t(place)].itemId(), record["desc"].toText());
        offer.chest = chestPicture(place, int(packs_.size()), ClaimState::Claimable);
        offer.about = linesOf(record["givediamond"], record["packdiamond"], product);
        offer.left = state == ON_SALE ? tr("DAILYPACK_LIMIT_NUM", 1) : tr("DAILYPACK_LIMIT");
        if (state > WAITS)
            offer.taken = tr("DAILYPACK_BUYED");
        showOfferCard(card, offer);
        sellForMoney(card, product);
        if (state != WAITS)
            return;
        showCardCaption(card, tr("DAILYPACK_GET"));
        Form(card).onClick("Button_buy", [this, id] { send(msg::dailyPackGet(id)); });
    }

    // A reply names the pack's place, or else its item.
    void update(const Content& c)
    {
        const std::int64_t place = c["id"].toInt();
        const ItemId item(c["itemId"].toInt());
        for (std::size_t i = 0; i < packs_.size(); ++i) {
            Pack& pack = packs_[i];
            if (place != 0 ? place != std::int64_t(i) + 1 : pack.itemId() != item)
                continue;
            pack.state = c["state"].toInt();
            if (c.code() == MsgCode::MSG_DAILY_PACK_GET)
                playPackMoveToBackAni({{pack.itemId(), 1}});
            return table().refresh();
        }
    }

    [[nodiscard]] TableView& table() const { return the<TableView>("Table_packs"); }

    std::vector<Pack> packs_;
};

class NewDaysPackageLayer : public Screen
{
public:
    explicit NewDaysPackageLayer(const Json& reply)
        : Screen("newDaysPackageLayer", {.popIn = "fixLayBg", .layer = OFFER_LAYER})
    {
        showPacks(reply);
        onNewDay([this] { ask(msg::dailyPackInit(), [this](const Content& next) { showPacks(next); }); });
    }

private:
    void showPacks(const Json& reply) { showPage<DailyPackLayer>("Panel_page", reply["list"]); }
};

const DisplayButtons button({{.name = "helpCenterBtn",
                              .place = DisplayPlace::Offers,
                              .order = 10,
                              .scenes = IN_CITY,
                              .icon = "basket",
                              .caption = "DAILYPACK_TITLE"_key,
                              .open = [] { askThenOpen<NewDaysPackageLayer>(msg::dailyPackInit()); },
                              .made = addOfferGlow}});

const OpensUnasked unasked(MsgCode::MSG_DAILY_PACK, IN_CITY,
                           [](const Content& packs) { open<NewDaysPackageLayer>(packs); });

} // namespace
} // namespace welfare
