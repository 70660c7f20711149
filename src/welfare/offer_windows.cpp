// The windows of the offers. In none can be bought what has ended or was replaced.
#include "data/texts.hpp"
#include "display/display.hpp"
#include "engine/ui/lists.hpp"
#include "kit/countdown.hpp"
#include "kit/item_popups.hpp"
#include "net/msg/statistics.hpp"
#include "welfare/offer_card.hpp"
#include "welfare/offers.hpp"

#include <cmath>

namespace welfare {
namespace {

void reportDetails(std::int64_t product)
{
    session().send(msg::analysisHelpPushPackageClick(int(product)));
}

class OfferWindow : public Screen
{
protected:
    using Screen::Screen;

    void closeWithFirstCharge()
    {
        on(MsgCode::FIRST_CHARGE_INIT, [this](const Content& c) {
            constexpr int CLOSES_WINDOWS = 3;
            if (c["firstRecharge"]["opt"].toInt() == CLOSES_WINDOWS)
                close();
        });
    }

    // The window shrinks to a picture, which flies to where the offer can be found again.
    void closeIntoButton()
    {
        const Node* const button = currentDisplay() ? currentDisplay()->find(OFFER_BUTTON) : nullptr;
        if (!button || !button->visible())
            return close();
        keep(lock());
        box()->run(act::sequence(act::scaleTo(0.5s, 0.1f), act::hide()));
        Node& picture = add(loadLayout("offerInFlight"));
        picture.setVisible(false);
        picture.setScale(0.01f);
        const Vec2 goal = button->convertTo(*this, button->bounds().centre());
        after(0.5s, [this, &picture, goal] {
            picture.setVisible(true);
            picture.run(act::sequence(act::scaleTo(0.25s, 1), act::moveTo(0.5s, goal),
                                      act::call([this] { close(); })));
        });
    }
};

// --- Sets of packs ---

class SetWindow : public OfferWindow
{
protected:
    SetWindow(const Json& set, OfferSet kind, bool detailed)
        : OfferWindow("NewPushBackLayer", {.popIn = "fixLayBg"}), list_(set["list"]), detailed_(detailed)
    {
        const bool first = kind == OfferSet::FIRSTCHARGEDATA;
        setText("Text_title", first ? tr("FIRSTCHARGEVIEW_TITLE") : tr("PACKAGESHOPVIEW_LIMIT_TITLE"));
        setText("Text_TitleTimes",
                detailed ? tr("NEWFIRSTCHARGEVIEW_BUTINFO") : tr("NEWPUSHBACKLAYER_BUTINFO"));
        setPicture("Image_hall", first ? "offer-stage/first" : "offer-stage/limited");
        setPicture("Image_patron", first ? "offer-patron/first" : "offer-patron/limited");
        const Millis left(set["countDown"].toInt());
        setShown("Image_time", left > 0ms);
        if (left > 0ms)
            countDown("Text_limitPackagePushCountDown", EndTime(session().device.clock, left), [this] {
                ended_ = true;
                table().refresh();
            });
        closeWithFirstCharge();
        markBought(set);
    }

    void markBought(const Json& set)
    {
        for (const Json entry : set["list"])
            if (entry["state"].toInt() == 1)
                bought_.insert(entry["rid"].toInt());
        table().show(int(list_.size()), [this](Node& card, int place) { fill(card, place); });
    }

private:
    void fill(Node& node, int place)
    {
        const Json entry = list_.at(std::size_t(place));
        const OfferCard offer{.itemId = ItemId(entry["itemId"].toInt()),
                              .rid = entry["rid"].toInt(),
                              .diamondLine = detailed_ ? entry["give_diamond"].toText() : "",
                              .worthLine = entry["pack_diamond"].toText(),
                              .chest = 2 * (place + 1)};
        const Form card(node);
        node.setName(concat("offer_", offer.rid));
        const bool sold = showOfferCard(card, offer) != nullptr;
        card.setActive("Button_buy", !ended_ && !bought_.contains(offer.rid));
        if (bought_.contains(offer.rid))
            showCardCaption(card, tr("ACTIVITY_TEXT_2"));
        const ItemRow* const item = session().config.find(offer.itemId);
        card.setShown("Button_Info", detailed_ && sold && item);
        card.onClick("Button_Info", [this, item, product = offer.rid] {
            openChild<GiftDetailCell>(item->contents);
            reportDetails(product);
        });
    }

    [[nodiscard]] TableView& table() const { return the<TableView>("Panel_cards"); }

    const Json list_;
    const bool detailed_;
    std::set<std::int64_t> bought_;
    bool ended_ = false;
};

class NewFirstChargeView : public SetWindow
{
public:
    explicit NewFirstChargeView(const Json& set) : SetWindow(set, OfferSet::FIRSTCHARGEDATA, true)
    {
        on(MsgCode::NEWPUSHFIRST_INITDATA, [this](const Content& newer) { markBought(newer); });
    }
};

class NewPushBackLayer : public SetWindow
{
public:
    NewPushBackLayer(const Json& set, OfferSet kind) : SetWindow(set, kind, false)
    {
        on(MsgCode::PACKAGEBUYINFO, [this](const Content&) { close(); });
    }
};

// --- One pack, and somebody who brings it ---

class PatronWindow : public OfferWindow
{
protected:
    PatronWindow(std::string_view patron, bool backdropCloses)
        : OfferWindow("firstChargeView", {.popIn = "Panel_bg", .backdropCloses = backdropCloses})
    {
        setPicture("Image_hall", concat("offer-stage/", patron));
        setPicture("Image_patron", concat("offer-patron/", patron));
    }

    // Without a product only the pictures and the title show.
    void show(const PackageRecord& package, const RechargeData* product)
    {
        setShown("Panel_offer", product != nullptr);
        if (!product)
            return;
        const ItemRow* const item = session().config.find(package.itemId);
        showPackageWorth(*this, package, *product);
        showPackageContents(*this, item ? item->contents : ItemAmounts(), ItemTap::Promotion);
        buyOnTap(*this, "Button_buy", product->id);
        setActive("Button_buy", !package.end || !package.end->over(session().device.clock));
        setShown("Image_time", package.end.has_value());
        if (package.end)
            countDown("Text_countDown", *package.end, [this] { setActive("Button_buy", false); });
    }
};

class FirstChargeView : public PatronWindow
{
public:
    explicit FirstChargeView(const Json& record) : PatronWindow("first", false)
    {
        const PackageRecord package(record, session().device.clock);
        show(package, session().user.get<RechargePart>().find(package.rid));
        onClick("Button_close", [this] { closeIntoButton(); });
        closeWithFirstCharge();
        // Its pack is bought, and the rest of the set takes its place.
        on(MsgCode::NEWPUSHFIRST_INITDATA, [this](const Content&) { close(); });
    }
};

class PackagePushView : public PatronWindow
{
public:
    explicit PackagePushView(PackagePushType kind)
        : PatronWindow(kind == PACKAGE_PUSH_TYPE_WAR ? "war" : "resources", true), kind_(kind)
    {
        setText("Title_text", kind == PACKAGE_PUSH_TYPE_WAR ? tr("OFFER_WAR") : tr("OFFER_RESOURCES"));
        on(MsgCode::ROLE_PACKAGE_PUSH, [this](const Content&) { setData(); });
        setData();
    }

private:
    void setData()
    {
        const auto pack = offers().packagePushData.find(kind_);
        if (pack == offers().packagePushData.end())
            return close();
        const PackageRecord& package = pack->second;
        const RechargeData* const listed = session().user.get<RechargePart>().find(package.rid);
        if (!listed)
            return show(package, nullptr);
        // These packs reckon their worth from their goods against their diamonds.
        RechargeData product = *listed;
        if (package.diamond > 0)
            product.pricePercent = std::round(100 * double(product.originPrice) / double(*package.diamond));
        show(package, &product);
    }

    const PackagePushType kind_;
};

// --- The limited package, as the shop shows its own ---

class LimitPackagePushView : public OfferWindow
{
public:
    LimitPackagePushView()
        : OfferWindow("packageShowView", {.popIn = "Image_frameBg", .backdropCloses = false})
    {
        setText("Text_title", tr("PACKAGESHOPVIEW_LIMIT_TITLE"));
        onClick("Button_close", [this] { closeIntoButton(); });
        on(MsgCode::PACKAGEBUYINFO, [this](const Content&) { close(); });
        on(MsgCode::LIMIT_PACKAGE_PUSH_INIT, [this](const Content&) { initDatas(); });
        initDatas();
    }

private:
    void initDatas()
    {
        const std::optional<PackageRecord>& package = offers().limitPackage;
        if (!package)
            return close();
        auto& list = the<ListView>("Panel_itemList");
        list.clear();
        if (NodePtr cell = makePackageCell(*package, [product = package->rid] { reportDetails(product); }))
            list.insert(std::move(cell));
    }
};

template<class Window, class... Arguments>
void openSingle(const Arguments&... arguments)
{
    if (!openScreen<Window>())
        open<Window>(arguments...);
}

} // namespace

void openNewPushBackLayer(OfferSet kind, const Json& set)
{
    openSingle<NewPushBackLayer>(set, kind);
}

void openFirstChargeLayer(const Json& set)
{
    openSingle<NewFirstChargeView>(set);
}

void openFirstChargeView(const Json& package)
{
    openSingle<FirstChargeView>(package);
}

void openLimitPackagePushView()
{
    if (offers().limited.runs())
        openSingle<LimitPackagePushView>();
}

void showPackagePushView(PackagePushType kind)
{
    if (offers().packagePushData.contains(kind))
        open<PackagePushView>(kind);
}

} // namespace welfare
