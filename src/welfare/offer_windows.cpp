// The windows of the offers. In none can be bought what has ended or was replaced: each follows the messages
// of its offer.
#include "data/config/currencies.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "engine/ui/lists.hpp"
#include "game/open/offers.hpp"
#include "kit/countdown.hpp"
#include "kit/gallery_entry.hpp"
#include "kit/item_popups.hpp"
#include "kit/rich_markup.hpp"
#include "kit/tier_list.hpp"
#include "net/msg/statistics.hpp"
#include "net/msg/welfare.hpp"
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

    // Also the set for who returns closes with the first recharge; only those that sell that one end with it.
    void followFirstCharge(const std::function<void()>& end = {})
    {
        on(MsgCode::FIRST_CHARGE_INIT, [this, end](const Content& c) {
            constexpr int CLOSES_WINDOWS = 3;
            const Json state = c["firstRecharge"];
            if (state["opt"].toInt() == CLOSES_WINDOWS)
                close();
            else if (end && !state["have"].toBool())
                end();
        });
    }

    // Without an end the time is hidden.
    void countDownTo(std::string_view text, const std::optional<EndTime>& end, std::function<void()> then)
    {
        setShown("Image_time", end.has_value());
        if (end)
            countDown(text, *end, std::move(then));
        else
            stopCountDown(the<Node>(text)); // of the offer before
    }

    // The window shrinks to a picture, which flies to where the offer can be found again.
    void closeIntoButton()
    {
        const Node* const button = currentDisplay() ? currentDisplay()->find(OFFER_BUTTON) : nullptr;
        if (!button || !button->visible())
            return close();
        const auto middleOf = [this](const Node& node) {
            return node.convertTo(*this, node.bounds().centre());
        };
        keep(lock());
        Node& picture = add(loadLayout("offerInFlight"));
        picture.setVisible(false);
        picture.setScale(0.01f);
        picture.setPosition(middleOf(*box()));
        const Vec2 goal = middleOf(*button);
        box()->run(act::sequence(act::scaleTo(0.5s, 0.1f), act::hide()));
        after(0.5s, [this, &picture, goal] {
            picture.setVisible(true);
            picture.run(act::sequence(act::scaleTo(0.25s, 1), act::moveTo(0.5s, goal),
                                      act::call([this] { close(); })));
        });
    }
};

// --- Sets of packs ---

std::vector<RichRun> diamondsOf(std::int64_t id)
{
    const RechargeData* const product = session().user.get<RechargePart>().find(id);
    if (!product || product->diamond <= 0)
        return {};
    return {rich::picture("icon/diamond", 36), rich::text(numberText(product->diamond), "over-total")};
}

class SetWindow : public OfferWindow
{
protected:
    SetWindow(const Json& set, OfferSet kind, bool detailed)
        : OfferWindow("NewPushBackLayer", {.popIn = "fixLayBg", .layer = OFFER_LAYER}), detailed_(detailed)
    {
        const bool first = kind == OfferSet::FIRSTCHARGEDATA;
        setText("Text_title", first ? tr("FIRSTCHARGEVIEW_TITLE") : tr("PACKAGESHOPVIEW_LIMIT_TITLE"));
        setText("Text_TitleTimes",
                detailed ? tr("NEWFIRSTCHARGEVIEW_BUTINFO") : tr("NEWPUSHBACKLAYER_BUTINFO"));
        setPicture("Image_hall", first ? "offer-stage/first" : "offer-stage/limited");
        setPicture("Image_patron", first ? "offer-patron/first" : "offer-patron/limited");
        followFirstCharge(first ? [this] { end(); } : std::function<void()>());
        on(first ? MsgCode::NEWPUSHFIRST_INITDATA : MsgCode::NEWPUSHBACK_INITDATA,
           [this](const Content& newer) { show(newer); });
        show(set);
    }

private:
    void show(const Json& set)
    {
        const Millis left(set["countDown"].toInt());
        list_ = set["list"];
        ended_ = false;
        countDownTo("Text_limitPackagePushCountDown",
                    left > 0ms ? std::optional(EndTime(session().device.clock, left)) : std::nullopt,
                    [this] { end(); });
        the<TableView>("Panel_cards").show(int(list_.size()), [this](Node& card, int place) {
            fill(card, place);
        });
    }

    void end()
    {
        ended_ = true;
        the<TableView>("Panel_cards").refresh();
    }

    void fill(Node& card, int place)
    {
        const Json entry = list_.at(std::size_t(place));
        const std::int64_t product = entry["rid"].toInt();
        card.setName(concat("offer_", product));
        OfferCard offer = offerIn(ItemId(entry["itemId"].toInt()));
        offer.chest = chestPicture(place + 1, int(list_.size()) + 1, ClaimState::Claimable);
        offer.about =
            detailed_ ? linesOf(entry["give_diamond"], entry["pack_diamond"], product) : diamondsOf(product);
        if (entry["state"].toInt() == 1)
            offer.taken = tr("ACTIVITY_TEXT_2");
        if (detailed_)
            offer.details = [this, goods = offer.goods, product] {
                openChild<GiftDetailCell>(goods);
                reportDetails(product);
            };
        showOfferCard(card, offer);
        sellForMoney(card, product, !ended_);
    }

    const bool detailed_;
    Json list_;
    bool ended_ = false;
};

class NewFirstChargeView : public SetWindow
{
public:
    explicit NewFirstChargeView(const Json& set) : SetWindow(set, OfferSet::FIRSTCHARGEDATA, true) {}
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
        : OfferWindow("firstChargeView",
                      {.popIn = "Panel_bg", .layer = OFFER_LAYER, .backdropCloses = backdropCloses})
    {
        setPicture("Image_hall", concat("offer-stage/", patron));
        setPicture("Image_patron", concat("offer-patron/", patron));
        the<Node>("Image_to")
            .run(act::forever(act::sequence(act::moveBy(0.4s, {20, 0}), act::moveBy(0.8s, {-20, 0}))));
    }

    // Without a product only the pictures and the title show.
    void show(const PackageRecord& package, const RechargeData* product)
    {
        setShown("Panel_offer", product != nullptr);
        if (!product)
            return;
        showPackageWorth(*this, package, *product);
        showGoods(package.itemId);
        buyOnTap(*this, "Button_buy", *product);
        setActive("Button_buy", !package.end || !package.end->over(session().device.clock));
        countDownTo("Text_countDown", package.end, [this] { setActive("Button_buy", false); });
    }

private:
    // The pack that brings settlers says so in words, and only there glows what is rare.
    void showGoods(ItemId package)
    {
        constexpr ItemId PACK_OF_SETTLERS{606};
        const ItemRow* const row = session().config.find(package);
        const ItemAmounts goods = row ? row->contents : ItemAmounts();
        const bool special = package == PACK_OF_SETTLERS;
        showEach(the<TableView>("Panel_table"), goods, [special](const Form& entry, const auto& good) {
            const auto [id, count] = good;
            const bool inWords = special && id == SETTLERS;
            const ItemRow* const item = showGood(entry, id, {}, ItemTap::Nothing);
            entry.setText("p_reward_name", !item ? "" : inWords ? item->describe : item->name);
            entry.setText("p_reward_num", item && !inWords ? numberText(count) : "");
            entry.setShown("huodong_donghua", inWords || (special && isRareFragment(id)));
        });
    }
};

class FirstChargeView : public PatronWindow
{
public:
    explicit FirstChargeView(const Json& record) : PatronWindow("first", false)
    {
        onClick("Button_close", [this] { closeIntoButton(); });
        followFirstCharge([this] { setActive("Button_buy", false); });
        // Its pack is bought, and the rest of the set takes its place.
        on(MsgCode::NEWPUSHFIRST_INITDATA, [this](const Content&) { close(); });
        on(MsgCode::FIRST_CHARGE_MSG, [this](const Content& newer) { setData(newer); });
        setData(record);
    }

private:
    void setData(const Json& record)
    {
        const PackageRecord package(record, session().device.clock);
        show(package, session().user.get<RechargePart>().find(package.rid));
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

// --- One package, as the shop shows its own ---

class PackageWindow : public OfferWindow
{
protected:
    PackageWindow() : OfferWindow("packageShowView", {.popIn = "Image_frameBg", .backdropCloses = false}) {}

    void show(PackageRecord package)
    {
        package.packageType = PackageRecord::PACKAGE_SHOP_ITEM_SPECIAL;
        auto& list = the<ListView>("Panel_itemList");
        list.clear();
        if (NodePtr cell = makePackageCell(package, [product = package.rid] { reportDetails(product); }))
            list.insert(std::move(cell));
    }
};

class LimitPackagePushView : public PackageWindow
{
public:
    LimitPackagePushView()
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
        if (const std::optional<PackageRecord>& package = offers().limitPackage)
            show(*package);
        else
            close();
    }
};

class PackageShowView : public PackageWindow
{
public:
    explicit PackageShowView(const Json& record)
    {
        on(MsgCode::RECHARGE, [this](const Content&) { close(); });
        initDatas(record);
    }

protected:
    void initDatas(const Json& record) { show(PackageRecord(record, session().device.clock)); }
};

class NewYearPackageView : public PackageShowView
{
public:
    explicit NewYearPackageView(const Json& record) : PackageShowView(record)
    {
        // That message names no package.
        on(MsgCode::NEW_YEAR_PUSHBACK_INIT, [this](const Content&) {
            if (offers().newYear.runs())
                ask(msg::newyearpushgetdata(), [this](const Content& newer) { initDatas(newer); });
            else
                close();
        });
    }
};

const Provides packageOffer(openPackageOffer, [](const Json& record) { open<PackageShowView>(record); });

const GalleryEntry onePackage("One package", [] {
    constexpr std::int64_t SAMPLE = 900;
    RechargeData& product = session().user.get<RechargePart>().recharge[SAMPLE];
    product.id = SAMPLE;
    product.rmb = 499;
    product.diamond = 1000;
    product.originPrice = 4200;
    product.pricePercent = 500;
    openPackageOffer(*Json::parse(R"({"rid":900,"itemId":8011,"bg":2,"title":1,"time":7200000})"));
});

void addLine(std::vector<RichRun>& lines, std::string markup, std::int64_t number)
{
    const std::size_t bar = markup.find('|');
    if (markup.empty())
        return;
    if (bar != std::string::npos)
        markup.replace(bar, 1, numberText(number));
    if (!lines.empty())
        lines.push_back(rich::lineBreak());
    std::ranges::move(richRuns(parseRichText(markup)), std::back_inserter(lines));
}

} // namespace

std::vector<RichRun> linesOf(const Json& diamondLine, const Json& worthLine, std::int64_t id)
{
    std::vector<RichRun> lines;
    if (const RechargeData* const product = session().user.get<RechargePart>().find(id)) {
        addLine(lines, diamondLine.toText(), product->diamond);
        addLine(lines, worthLine.toText(), product->originPrice);
    }
    return lines;
}

void openNewPushBackLayer(OfferSet kind, const Json& set)
{
    openOnce<NewPushBackLayer>(set, kind);
}

void openFirstChargeLayer(const Json& set)
{
    openOnce<NewFirstChargeView>(set);
}

void openFirstChargeView(const Json& package)
{
    openOnce<FirstChargeView>(package);
}

void openNewYearPackageView(const Json& package)
{
    open<NewYearPackageView>(package);
}

void openLimitPackagePushView()
{
    if (offers().limited.runs())
        openOnce<LimitPackagePushView>();
}

void showPackagePushView(PackagePushType kind)
{
    if (offers().packagePushData.contains(kind))
        open<PackagePushView>(kind);
}

} // namespace welfare
