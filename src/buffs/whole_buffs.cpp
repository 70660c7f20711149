// All that works for or against the lord: own buffs with their offers, the alliance's, the forts', and those
// of wars.
#include "buffs/whole_buff_rows.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "game/buy_dialog.hpp"
#include "game/open/buffs.hpp"
#include "kit/countdown.hpp"
#include "kit/fraction.hpp"
#include "kit/pieces.hpp"
#include "kit/tabbed_screen.hpp"
#include "kit/unfolding_list.hpp"
#include "model/city.hpp"
#include "net/msg/city.hpp"
#include "net/msg/shops.hpp"

namespace {

using buffs::WholeBuffRow;
using enum WholeBuffKind;

struct KindOfBuffs
{
    WholeBuffKind kind;
    std::string_view name; // texts' keys
    std::string_view none;
    std::string_view picture;
};
constexpr KindOfBuffs NEWWHOLEBUFF[]{
    {NEWWHOLEBUFF_PERSON, "NEWWHOLEBUFF_PERSONNAME"_key, "BUFFVIEW_NONE"_key, "panorama/quiet-garden"},
    {NEWWHOLEBUFF_ALLIANCE, "NEWWHOLEBUFF_ALLIANCENAME"_key, "NEWWHOLEBUFF_NO_ALLIANCE"_key,
     "panorama/quiet-fair"},
    {NEWWHOLEBUFF_FORT, "NEWWHOLEBUFF_FORTNAME"_key, "NEWWHOLEBUFF_NO_FORT"_key, "panorama/quiet-tower"},
    {NEWWHOLEBUFF_DEBUFF, "NEWWHOLEBUFF_DEBUFFNAME"_key, "NEWWHOLEBUFF_NO_DEBUFF"_key,
     "panorama/quiet-camp"}};

Request askFor(WholeBuffKind kind)
{
    return msg::allianceWholeBuff(int(kind));
}

std::optional<Request> purchaseOf(const Json& offer, BuffListId row)
{
    switch (BuffCode(offer["code"].toInt())) {
    case BuffCode::Boost:
        return msg::resbuildbuffbuy(PlotId(offer["index"].toInt()), BuffSaleId(offer["saleId"].toInt()), row);
    case BuffCode::ShopItem:
        return msg::shopBuyFromBuffList(ShopId(offer["shopType"].toInt()),
                                        GoodsId(offer["shopDefId"].toInt()), row);
    default:
        return std::nullopt;
    }
}

void showOffer(Node& node, const Json& offer)
{
    const Form cell(node);
    const ItemRow& item = session().config[ItemId(offer["itemId"].toInt())];
    const std::int64_t price = offer["useGem"].toInt();
    showItem(cell.the("Goods_Icon"), item.id, {}, ItemTap::Nothing);
    // A boost is offered once for each building that it suits.
    const BuildingRow* const building = buildingAt(PlotId(offer["index"].toInt()));
    cell.setText("Text_name",
                 building ? concat(building->name, ' ', tr("USE_LEVEL", building->level)) : item.name);
    cell.setText("Text_desc", item.describe);
    cell.setShown("Panel_price", price > 0);
    cell.setText("Text_dimondnums", price);
    cell.setText("Button_15", tr(price > 0 ? "USE_BUY_WEAR"_key : "USE_WEAR"_key));
    cell.setShown("Panel_countDown", offer.has("cd"));
    cell.countDown("Text_CountDown", endInMillis(offer["cd"], session().device.clock));
}

void showRing(Node& node, const Json& ring)
{
    const Form cell(node);
    const std::int64_t huan = ring["huan"].toInt();
    cell.setText("Text_ring", huan);
    cell.setText("Text_name", tr("ALLIANCEFORTVIEW_TEXT", huan));
    const bool taken = ring["allOccupy"].toInt() == 1;
    cell.setShown("Text_taken", taken);
    cell.setShown("Text_desc", !taken);
    cell.setText("Text_desc", concat(tr("NEWWHOLEBUFF_FORTDEBUFFDESC"), '\n',
                                     tr("NEWWHOLEBUFF_FORTDEBUFFDESCDEFENDER",
                                        concat(ring["lastNpc"].toInt(), '/', ring["npc"].toInt())),
                                     '\n',
                                     tr("NEWWHOLEBUFF_FORTDEBUFFDESCARMOUR",
                                        percentText(ring["weakeningDeg"].toNumber() * 100))));
}

class NewWholeBuffLayer : public TabbedScreen
{
public:
    explicit NewWholeBuffLayer(const Content& reply)
        : TabbedScreen("NewWholeBuffLayer", {.popIn = "bg_frame"})
    {
        on(MsgCode::ALLIANCEWHOLEBUFF, [this](const Content& c) { setCellData(c); });
        on(MsgCode::ALLIANCEWHOLEINFODATA, [this](const Content& c) { initBuyItem(c); });
        on(MsgCode::ALLIANCE_DEBUFFITEM, [this](const Content& c) { initDebuffItem(c); });
        on(MsgCode::ALLIANCEWHOLEINFO_ACTIVE, [this](const Content& c) { takeActivation(c); });
        setBtnState(reply);
        setCellData(reply);
    }

private:
    // --- Tabs and rows ---

    void setBtnState(const Content& reply)
    {
        std::vector<Tab> tabs;
        for (const Json type : reply["types"]) {
            const auto kind =
                std::ranges::find(NEWWHOLEBUFF, WholeBuffKind(type.toInt()), &KindOfBuffs::kind);
            if (kind == std::end(NEWWHOLEBUFF))
                continue;
            Node& button = the("Panel_Btn").add(copyOf(the<Node>("Button_daily")));
            button.setName(buttonOf(kind->kind));
            setTextOf(button, tr(kind->name));
            tabs.push_back({.button = buttonOf(kind->kind),
                            .chosen = [this, kind] { turnTo(*kind); },
                            .asks = askFor(kind->kind)});
        }
        setTabs(std::move(tabs), buttonOf(NEWWHOLEBUFF_PERSON), &reply);
    }

    static std::string buttonOf(WholeBuffKind kind) { return concat("Button_kind", int(kind)); }

    void turnTo(const KindOfBuffs& kind)
    {
        kind_ = &kind;
        rows_.clear();
        showRows();
        list().scrollToStart();
        setShown("Panel_none", false);
        setShown("Panel_activity", false);
    }

    void setCellData(const Json& reply)
    {
        if (WholeBuffKind(reply["type"].toInt()) != kind_->kind)
            return;
        rows_ = buffs::readWholeBuffs(reply);
        showRows();
        setShown("Panel_none", rows_.empty());
        setText("Text_none", tr(kind_->none));
        setPicture("Image_none", kind_->picture);
        showActivity(reply);
    }

    void showRows()
    {
        showUnfolding(list(),
                      {.count = int(rows_.size()),
                       .fill = [this](const Form& form, int index) { showRow(form, index); },
                       .fillDetails = [this](Node& details, int index) { askForDetails(details, index); },
                       .unfolds = [this](int index) { return rows_[std::size_t(index)].unfolds; },
                       .unfolded = indexOf(unfolded_)}); // what is bought moves up
    }

    void showRow(const Form& form, int index)
    {
        const WholeBuffRow& row = rows_[std::size_t(index)];
        form.setText("Text_name", row.title);
        form.setText("Text_curLv", row.desc);
        form.setPicture("Image_9", row.picture);
        form.setShown("Image_cellBg", row.active);
        form.setShown("Image_arrow", row.unfolds);
        form.setShown("Panel_jihuo", row.saysActive);
        form.setShown("Panel_alliance", row.activation.has_value());
        stopCountDown(form.the<Node>("Text_jihuo"));
        form.setText("Text_jihuo", tr("NEWWHOLEBUFF_ALLIANCEACTIVE"));
        if (row.activation)
            showActivation(form, index);
        else if (row.end)
            ::countDown(form.the<Node>("Text_jihuo"),
                        {.end = *row.end, .format = labelledTime(tr("NEWWHOLEBUFF_ALLIANCEACTIVE"))});
    }

    // --- The alliance's ---

    void showActivity(const Json& c)
    {
        setShown("Panel_activity", kind_->kind == NEWWHOLEBUFF_ALLIANCE && c.has("active"));
        const std::int64_t active = c["active"].toInt(), most = c["maxActive"].toInt();
        setText("Text_alliance_activity", tr("LABEL", tr("FORTEXPERIMENT_ACTIVITY")));
        setText("clliance_alliance_activity_num", fraction(active, most));
        the<Text>("clliance_alliance_activity_num").setColourName(active >= most ? "bright" : "cream");
    }

    void showActivation(const Form& form, int index)
    {
        const WholeBuffRow& row = rows_[std::size_t(index)];
        const buffs::Activation& activation = *row.activation;
        const bool runs = row.end && !row.end->over(session().device.clock);
        form.setShown("Image_cellBg", runs && row.active);
        form.setShown("Button_15_0", activation.usable);
        form.the<Button>("Button_15_0").setDimmed(runs && activation.cooling);
        form.setText("Button_15_0", tr(!runs                ? "NEWWHOLEBUFF_ALLIANCESTART"_key
                                       : activation.cooling ? "NEWWHOLEBUFF_ALLIANCECD"_key
                                                            : "NEWWHOLEBUFF_ALLIANCEACTIVE"_key));
        form.setShown("Text_alliancetime_active", activation.usable && !runs);
        form.setText("Text_alliancetime_active",
                     tr("LABEL_AND_VALUE", tr("NEWWHLOEBUFFLAYER_ACTIVE"), activation.cost));
        form.setShown("Text_levelTooLow", !activation.usable);
        form.setShown("Text_alliancetime", runs);
        stopCountDown(form.the<Node>("Text_alliancetime"));
        if (runs)
            form.countDown("Text_alliancetime", *row.end,
                           [this, form, index] { showActivation(form, index); });

        // While its time runs, the server says why not.
        form.onClick("Button_15_0", [this, runs, cost = activation.cost, id = int(row.id)] {
            const auto activate = [this, id] { send(msg::allianceWholeInfoActive(id)); };
            runs ? activate() : confirm(tr("NEWWHOLEBUFF_TIPS", cost), activate);
        });
    }

    void takeActivation(const Json& c)
    {
        const int index = indexOf(c["familyBuffId"].toInt());
        if (kind_->kind != NEWWHOLEBUFF_ALLIANCE || index < 0)
            return;
        rows_[std::size_t(index)].takePhase(c);
        showRow(Form(*list().row(index)), index);
        showActivity(c);
    }

    // --- What unfolds ---

    // The answer fills them, and fills them anew after a purchase.
    void askForDetails(Node& details, int index)
    {
        details_ = Weak<Node>(&details);
        unfolded_ = rows_[std::size_t(index)].id;
        send(kind_->kind == NEWWHOLEBUFF_PERSON ? msg::allianceWholeInfodata(int(unfolded_))
                                                : msg::allianceSendDebuffItem(),
             {.waits = true});
    }

    void initBuyItem(const Json& c)
    {
        const BuffListId row(c["id"].toInt());
        if (!details_ || kind_->kind != NEWWHOLEBUFF_PERSON || row.number() != unfolded_)
            return;
        details_->removeChildren();
        for (const Json offer : c["list"]) {
            Node& cell = details_->add(loadLayout("wholeBuffOffer"));
            showOffer(cell, offer);
            if (const std::optional<Request> purchase = purchaseOf(offer, row))
                Form(cell).onClick("Button_15", [this, purchase, item = ItemId(offer["itemId"].toInt())] {
                    if (const std::optional<std::string> clash = buffClashOf(session().config[item]))
                        confirm(*clash, [this, purchase] { buy(*purchase); });
                    else
                        buy(*purchase);
                });
        }
    }

    // Mostly nothing asks first, and the answer makes the buttons anew: so all of them rest, for a finger
    // that taps twice. It may take the last item, and a building would be boosted for diamonds meanwhile.
    void buy(const Request& purchase)
    {
        send(purchase, {.locks = "ListView_content", .waits = true, .rests = true});
    }

    void initDebuffItem(const Json& c)
    {
        if (!details_ || kind_->kind != NEWWHOLEBUFF_DEBUFF)
            return;
        details_->removeChildren();
        const Json rings = c["list"];
        for (std::size_t left = rings.size(); left > 0; --left)
            showRing(details_->add(loadLayout("wholeBuffRing")), rings.at(left - 1));
    }

    [[nodiscard]] int indexOf(std::int64_t id) const
    {
        const auto row = std::ranges::find(rows_, id, &WholeBuffRow::id);
        return row == rows_.end() ? -1 : int(row - rows_.begin());
    }
    [[nodiscard]] ListView& list() const { return the<ListView>("ListView_content"); }

    const KindOfBuffs* kind_ = NEWWHOLEBUFF;
    std::vector<WholeBuffRow> rows_;
    Weak<Node> details_;        // of the row that is unfolded
    std::int64_t unfolded_ = 0; // that row's id
};

const Provides wholeBuffs(openWholeBuffView,
                          [] { askThenOpen<NewWholeBuffLayer>(askFor(NEWWHOLEBUFF_PERSON)); });

const DisplayButtons button(
    {{.name = "maincity_wholebuff", .place = DisplayPlace::Buffs, .order = 20, .icon = "upgrade", .open = [] {
          openWholeBuffView();
      }}});

} // namespace
