// Material is exchanged, one for one, for the items that special soldiers cost.
#include "data/config/offers.hpp"
#include "data/player/items.hpp"
#include "data/texts.hpp"
#include "game/hero_details.hpp"
#include "game/open/offers.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "model/city.hpp"
#include "net/msg/shops.hpp"
#include "shops/wares.hpp"

namespace shops {
namespace {

constexpr ItemId MATERIAL{9020};

std::int64_t materialHeld()
{
    return session().user.get<ItemsPart>().countOf(MATERIAL);
}

// The answer tells what is left; not every server tells the bag as well.
void takeMaterialLeft(Session& session, const Content& c)
{
    if (!c.has("count"))
        return;
    std::int64_t left = c["count"].toInt();
    auto& stacks = session.user.get<ItemsPart>().pkg;
    for (auto& [uid, stack] : stacks)
        if (stack.defid == MATERIAL)
            left -= stack.count = std::min(stack.count, left);
    std::erase_if(stacks, [](const auto& entry) { return entry.second.count == 0; });
}
const Handles exchanged({{MsgCode::MSG_COURAGEHAVE, takeMaterialLeft}});

class CourageExchangeCell : public Screen
{
public:
    explicit CourageExchangeCell(ItemId wanted) : Screen("fortIdentifyExchangeView", {.popIn = "bg"})
    {
        const int held = int(std::min<std::int64_t>(materialHeld(), std::numeric_limits<int>::max()));
        const int least = std::min(held, 1);
        showAmountSlider(*this, {.lowest = least, .highest = held, .value = least},
                         [this, wanted](int amount) {
                             selectNum_ = amount;
                             showHeldMaterial(the("Item_material"), MATERIAL, amount);
                             showHeldMaterial(the("Image_UseItem"), wanted, amount);
                             setText("Text_currentNum", amount);
                         });
        setActive("Button_use", held > 0);
        onClick("Button_use", [this, wanted] {
            ask(msg::msgcouragehave(GoodsId(wanted.number()), selectNum_), [this](const Content&) {
                showTips(tr("COURAGEEXCHANGECELL_TIPS_P1"));
                close();
            });
        });
    }

private:
    int selectNum_ = 0;
};

class CourageExchangeView : public Screen
{
public:
    CourageExchangeView() : Screen("fortIdentifyMaterialView", {.popIn = "bg_frame"})
    {
        for (const OfferRow& offer : session().config.all<OfferRow>())
            if (offer.shop() == MATERIAL_EXCHANGE.number())
                offers_.push_back(&offer);
        setPicture("Image_1", getItemIcon(MATERIAL));
        keepFresh([this] {
            setText("Text_1", materialHeld());
            the<TableView>("Node_tab").show(int(offers_.size()), [this](Node& cell, int place) {
                fill(cell, *offers_[std::size_t(place)]);
            });
        });
    }

private:
    void fill(Node& node, const OfferRow& offer)
    {
        const Form cell(node);
        const ItemRow& item = session().config[offer.goods.at(0).first];
        const bool locked = offer.level() > townCentreLevel();
        node.setName(concat("ware_", item.id.number()));
        showItem(cell.the("a_s_goods_quailty"), item.id);
        cell.setText("a_s_goods_name", item.name);
        cell.setText("a_s_goods_details", item.describe);
        cell.setShown("Text_Lev", locked);
        cell.setText("Text_Lev", tr("GOLD_SHOP_VIEW_CENTERLEVEL", offer.level()));
        cell.the<Button>("Button_buy").setDimmed(locked);
        cell.onClick("Button_buy", [this, locked, id = item.id] {
            if (locked)
                showTips(tr("CN2_10038"));
            else
                openChild<CourageExchangeCell>(id);
        });
    }

    std::vector<const OfferRow*> offers_;
};

const Provides exchange(openCourageExchangeView, [] { open<CourageExchangeView>(); });

} // namespace
} // namespace shops
