// The daily packs: each is bought for money, and its box is then collected.
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "display/glow.hpp"
#include "engine/ui/lists.hpp"
#include "game/rewards.hpp"
#include "net/msg/welfare.hpp"
#include "welfare/offer_card.hpp"
#include "welfare/pages.hpp"

namespace welfare {
namespace {

constexpr std::int64_t ON_SALE = 0, WAITS = 1;

class DailyPackLayer : public Screen
{
public:
    explicit DailyPackLayer(const Json& list) : Screen("dailyPackLayer")
    {
        for (const Json pack : list)
            packs_.push_back(
                {int(pack["id"].toInt()),
                 pack["state"].toInt(),
                 {ItemId(pack["itemId"].toInt()), pack["rid"].toInt(), pack["desc"].toText(),
                  pack["givediamond"].toText(), pack["packdiamond"].toText(), int(packs_.size()) + 1}});
        on(MsgCode::MSG_DAILY_PACK_BUYED, [this](const Content& c) { update(c); });
        on(MsgCode::MSG_DAILY_PACK_GET, [this](const Content& c) { update(c); });
        table().show(int(packs_.size()),
                     [this](Node& card, int place) { fill(card, packs_[std::size_t(place)]); });
    }

private:
    struct Pack
    {
        int id;
        std::int64_t state;
        OfferCard card;
    };

    void fill(Node& node, const Pack& pack)
    {
        const Form card(node);
        node.setName(numbered("pack_", pack.id));
        const bool sold = showOfferCard(card, pack.card) != nullptr;
        card.setShown("Panel_limit", true);
        card.setText("Text_hint",
                     pack.state == ON_SALE ? tr("DAILYPACK_LIMIT_NUM", 1) : tr("DAILYPACK_LIMIT"));
        card.setShown("Button_buy", pack.state == WAITS || (pack.state == ON_SALE && sold));
        card.setShown("Panel_bought", pack.state > WAITS);
        if (pack.state != WAITS)
            return;
        showCardCaption(card, tr("DAILYPACK_GET"));
        card.onClick("Button_buy", [this, id = pack.id] { send(msg::dailyPackGet(id)); });
    }

    // A reply names the pack's place, or else its item.
    void update(const Content& c)
    {
        const std::int64_t place = c["id"].toInt();
        const ItemId item(c["itemId"].toInt());
        for (std::size_t i = 0; i < packs_.size(); ++i) {
            Pack& pack = packs_[i];
            if (place != 0 ? place != std::int64_t(i) + 1 : pack.card.itemId != item)
                continue;
            pack.state = c["state"].toInt();
            if (c.code() == MsgCode::MSG_DAILY_PACK_GET)
                playPackMoveToBackAni({{pack.card.itemId, 1}});
            return table().refresh();
        }
    }

    [[nodiscard]] TableView& table() const { return the<TableView>("Table_packs"); }

    std::vector<Pack> packs_;
};

class NewDaysPackageLayer : public Screen
{
public:
    explicit NewDaysPackageLayer(const Json& reply) : Screen("newDaysPackageLayer", {.popIn = "fixLayBg"})
    {
        showPage<DailyPackLayer>("Panel_page", reply["list"]);
    }
};

const DisplayButtons button({{.name = "helpCenterBtn",
                              .place = DisplayPlace::Offers,
                              .order = 10,
                              .scenes = IN_CITY,
                              .icon = "basket",
                              .caption = "DAILYPACK_TITLE"_key,
                              .open = [] { askThenOpen<NewDaysPackageLayer>(msg::dailyPackInit()); },
                              .made = addGlow}});

} // namespace
} // namespace welfare
