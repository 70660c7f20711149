// The god-generals who offer soldiers, and today's offers of one of them.
#include "data/number_text.hpp"
#include "data/resources.hpp"
#include "data/texts.hpp"
#include "game/open/troops.hpp"
#include "god_generals/hall.hpp"
#include "kit/costs.hpp"
#include "kit/countdown.hpp"
#include "kit/icons.hpp"
#include "kit/pieces.hpp"
#include "kit/selection_grid.hpp"
#include "kit/tips.hpp"
#include "kit/work_price.hpp"
#include "net/msg/forts.hpp"

#include <numeric>

namespace god_generals {
namespace {

const SoldierOrderRow& orderRow(std::int64_t id)
{
    return session().config[SoldierOrderId(id)];
}

bool isAvailable(const FortHeroSoldier& card)
{
    return session().config[card.heroid].level >= orderRow(card.soldierid).needherolevel;
}

struct OrderPrice
{
    Stock resources;
    std::int64_t diamonds = 0;
    std::pair<ItemId, std::int64_t> special;
};

OrderPrice priceOf(const FortRecuritSoldier& offer)
{
    OrderPrice price;
    for (const auto& [item, count] : offer.needmak)
        if (const Resource* const resource = findResource(&Resource::item, item))
            price.resources.*resource->amount = count;
        else if (item == DIAMOND_GET)
            price.diamonds = count;
        else
            price.special = {item, count};
    return price;
}

class FortSoldier : public Screen
{
public:
    explicit FortSoldier(int herotype) : Screen("fortRecuitSoldier", {.popIn = "bg"}), herotype_(herotype)
    {
        setPicture("Image_sky", concat("god-sky/", herotype));
        onClick("btn_imme", [this] { buy(); });
        onClick("Button_renvo", [this] {
            // Until midnight, which brings other offers.
            const auto costsDiamonds = [] { return heroes().fortRecuritSoldierData.recuritNum <= 0; };
            if (costsDiamonds())
                confirm(
                    tr("FORTRECUITSOLDIER_TIPS_P4"), [this] { refresh(); }, costsDiamonds);
            else
                refresh();
        });
        keepFresh([this] { setData(); });
    }

private:
    static const FortRecuritSoldier& offerAt(int index)
    {
        return heroes().fortRecuritSoldierList[std::size_t(index)];
    }

    void setData()
    {
        const FortRecuritSoldierData& header = heroes().fortRecuritSoldierData;
        setText("soldier_name_list", orderRow(header.soldierid).daytxt);
        setText("surplus_recurit_num", tr("FORTRECUITSOLDIER_SURPLUS_RECURIT_NUM", header.recuritNum));
        setPrice(the<Node>("Button_renvo"), orderRow(header.soldierid).refreshcost);
        ::countDown(the<Node>("recurit_time"), {.end = header.CountTime,
                                                .then = [this] { replaceOld(); },
                                                .format = labelledTime(tr("FORTRECUITSOLDIER_TEXT_16"))});
        std::vector<int> places;
        for (const FortRecuritSoldier& offer : heroes().fortRecuritSoldierList)
            places.push_back(offer.index);
        offers_.show(places);
    }

    void replaceOld()
    {
        if (std::exchange(awaitsNext_, false))
            send(msg::worldSoldierRecurit(herotype_));
    }

    static void setSoldierCell(Node& node, int index)
    {
        const Form cell(node);
        const FortRecuritSoldier& offer = offerAt(index);
        const SoldierRow& soldier = session().config[offer.soldierid];
        cell.setPicture("soldier_icon", soldierIcon(soldier));
        cell.the<Image>("soldier_icon").setGrey(offer.halfrecurit);
        cell.setText("solider_name", soldier.name);
        cell.setText("have_num", concat("× ", numberText(offer.num)));
        cell.setShown("already_recruit", offer.halfrecurit);
        cell.setShown("diamond", offer.recuritType != FortRecuritSoldier::Resources);
        cell.onClick("Button_explain", [id = soldier.id, count = offer.num] { openSoldierCard(id, count); });
    }

    void setSoldierInfo(std::optional<int> index)
    {
        setShown("Panel_detail", index.has_value());
        if (!index)
            return;
        const FortRecuritSoldier& offer = offerAt(*index);
        const OrderPrice price = priceOf(offer);
        const auto& [item, count] = price.special;
        setShown("Node_material", offer.recuritType == FortRecuritSoldier::Resources);
        setShown("Image_diamond", offer.recuritType != FortRecuritSoldier::Resources);
        showNeeds(the("Panel_costs"), price.resources, "ink");
        showSpecialItem(the("Panel_spItem"), item, count);
        setText("diamond_num", concat("× ", numberText(price.diamonds)));
        setText("recruit_soldier_num",
                tr("LABEL_AND_VALUE", tr("FORTRECUITSOLDIER_RECRUIT_SOLDIER_NUM"), numberText(offer.num)));
        setText("btn_imme", offer.halfrecurit ? tr("FORTRECUITSOLDIER_BTN_IMME_P2")
                                              : tr("FORTRECUITSOLDIER_BTN_IMME_P1"));
        setActive("btn_imme", !offer.halfrecurit);
    }

    void buy()
    {
        const FortRecuritSoldier& offer = offerAt(offers_.selection().value_or(0));
        const OrderPrice price = priceOf(offer);
        if (!isEnough(price.resources))
            showTips(tr("FORTRECUITSOLDIER_TIPS_P1"));
        else if (price.diamonds > session().user.wealth.diamond)
            showTips(tr("FORTRECUITSOLDIER_TIPS_P2"));
        else
            send(msg::worldSoldierBuy(herotype_, offer.index));
    }

    void refresh()
    {
        offers_.select(0);
        send(msg::worldSoldierUpdata(herotype_),
             {.locks = "Panel_order"}); // nor is an old offer bought meanwhile
    }

    const int herotype_;
    // At its end the order makes room for the next one, which is asked for once.
    bool awaitsNext_ = !heroes().fortRecuritSoldierData.CountTime.over(session().device.clock);
    SelectionGrid<int> offers_{
        the<TableView>("Node_Table"),
        {.fill = setSoldierCell, .selected = [this](std::optional<int> index) { setSoldierInfo(index); }}};
};

class FortRecruit : public Screen
{
public:
    FortRecruit() : Screen("fortRecruit"), mHeroSoldier_(heroes().fortHeroSoldierList)
    {
        std::erase_if(mHeroSoldier_, [](const auto& card) { return !session().config.find(card.heroid); });
        std::ranges::stable_partition(mHeroSoldier_, isAvailable);
        std::vector<std::size_t> places(mHeroSoldier_.size());
        std::iota(places.begin(), places.end(), 0);
        onClick("Button_Recurit", [this] { openOrder(); });
        heads_.show(places);
    }

private:
    void setHeroCell(const Form& cell, const FortHeroSoldier& card)
    {
        const GodGeneralRow& god = session().config[card.heroid];
        cell.setPicture("Image_head", heroSmallHeadIcon(god.icon));
        cell.the<Image>("Image_head").setGrey(!isAvailable(card));
        cell.setText("Text_headName", god.name);
        cell.setShown("Panel_friendship", true);
        cell.setText("Text_friendship", god.leveltxt);
        showStars(cell.the("Panel_headStars"), god.qijistar, !isAvailable(card));
    }

    void choose(const FortHeroSoldier& card)
    {
        const GodGeneralRow& god = session().config[card.heroid];
        const SoldierOrderRow& order = orderRow(card.soldierid);
        const bool available = isAvailable(card);
        const SoldierRow& soldier =
            session().config[recruitsOf(session().config, god.herotype).front()->soldier()];
        showGodGeneral(*this, god.icon, !available);
        setText("hero_name", god.name);
        showStars(the("Panel_ash"), god.qijistar, !available);
        setText("hero_friendly",
                tr("LABEL_AND_VALUE", tr("FORTRECRUIT_RIGHT_HERO_CELL_HERO_FRIENDLY"), god.leveltxt));
        the<Text>("hero_friendly").setColourName(available ? "good" : "faint");
        setPicture("soldier_icon", soldierIcon(soldier));
        the<Image>("soldier_icon").setGrey(!available);
        setText("hero_Recruit_soldier", order.daytxt);
        setShown("Button_Recurit", available);
        setShown("Panel_need", !available);
        setText("need_level", tr("FORTRECRUIT_RIGHT_HERO_CELL_NEED_LEVEL", order.herolvtxt));
    }

    // The answer doesn't name its god-general, so only one is asked at a time.
    void openOrder()
    {
        const int herotype = session().config[mHeroSoldier_[heads_.selection().value_or(0)].heroid].herotype;
        ask(msg::worldSoldierRecurit(herotype),
            [this, herotype](const Content&) { openChild<FortSoldier>(herotype); }, {.waits = true});
    }

    std::vector<FortHeroSoldier> mHeroSoldier_;
    SelectionGrid<std::size_t> heads_{
        the<TableView>("Table_heroes"),
        {.fill = [this](Node& cell, std::size_t place) { setHeroCell(Form(cell), mHeroSoldier_[place]); },
         .selected =
             [this](std::optional<std::size_t> place) {
                 setShown("Panel_card", place.has_value());
                 if (place)
                     choose(mHeroSoldier_[*place]);
             }}};
};

} // namespace

std::unique_ptr<Screen> makeOrdersPage()
{
    return std::make_unique<FortRecruit>();
}

} // namespace god_generals
