// The treasury with its log, and the dialogs through which goods come in and go out.
#include "data/config/mail.hpp"
#include "data/number_text.hpp"
#include "data/resources.hpp"
#include "data/texts.hpp"
#include "kingdom/pages.hpp"
#include "kit/rich_markup.hpp"
#include "kit/selection_grid.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "net/msg/kingdom.hpp"

#include <limits>

namespace kingdom {
namespace {

const kingdom_foundationData& treasury()
{
    return kingdomData().kingdon_foundationData;
}

int sliderEnd(std::int64_t most)
{
    return int(std::clamp<std::int64_t>(most, 0, std::numeric_limits<int>::max()));
}

// --- The log: "time,kind,values…" ---

struct LogKind
{
    TreasuryEvent event;
    std::string_view icon;
    std::size_t firstAmount; // among the values
    std::string_view sign;
    std::string_view colour;
};
constexpr LogKind LOG_KINDS[] = {{TREASURY_LEVY, "icon/policy-levy", 2, "+", "good"},
                                 {TREASURY_GRANT, "icon/treasury-grant", 4, "+", "warn"},
                                 {TREASURY_NEW_KING, "icon/treasury-crown", 1, "-", "bad"}};

void analyzeStrInfo(const Form& row, std::string_view record)
{
    std::vector<std::string_view> fields = split(record, ',');
    fields.resize(std::max<std::size_t>(fields.size(), 2));
    const std::int64_t event = parseInt(fields[1]).value_or(0);
    const LogKind* const kind = std::ranges::find(LOG_KINDS, event, &LogKind::event);
    const NoticeInfoRow* const words = session().config.find(EventNoticeId(event));
    const bool isKnown = kind != std::end(LOG_KINDS) && words;
    row.setShown("Panel_record", isKnown);
    if (!isKnown)
        return logError("新的配置id ", event);

    const std::vector<std::string_view> parts = split(words->data, '|');
    const std::vector<std::string> pieces(parts.begin(), parts.end());
    std::vector<std::string> values(fields.begin() + 2, fields.end());
    values.resize(std::max({values.size(), pieces.size(), kind->firstAmount + RESOURCES.size()}));
    std::size_t place = kind->firstAmount;
    for (const Resource& resource : RESOURCES) {
        const std::string name = concat("Text_", resource.key);
        const std::string& amount = values[place++];
        row.setText(name, concat(kind->sign, amount.empty() ? "0" : numberText(amount)));
        row.the<Text>(name).setColourName(kind->colour);
    }
    const auto moment = GetSecTime_Foundation(Millis(parseInt(fields[0]).value_or(0)));
    row.setPicture("Image_kind", kind->icon);
    row.setText("Text_date", moment.first);
    row.setText("Text_time", moment.second);
    values.resize(pieces.size() - 1);
    std::ranges::replace(values, "", tr("USE_ROAM"));
    row.the<RichText>("Rich_line").show(richRuns(fillRichText(pieces, values)));
}

// --- Donations ---

class Donation : public Screen
{
public:
    explicit Donation(const Json& list) : Screen("kingdomView_foundation_donate", {.popIn = "fixLayout"})
    {
        onClick("Button_confirm", [this] {
            if (const std::optional<ItemId> item = strip_.selection())
                send(msg::kingdom_donate_item(*item, count_));
        });
        setItemListData(list);
    }

    void setItemListData(const Json& list)
    {
        std::vector<ItemId> items;
        held_.clear();
        for (const Json entry : list)
            if (const ItemId item(entry["defId"].toInt()); session().config.find(item)) {
                items.push_back(item);
                held_[item] = entry["count"].toInt();
            }
        strip_.showAnew(items);
    }

private:
    void select(std::optional<ItemId> item)
    {
        if (!item)
            return;
        const ItemId chosen = *item;
        setText("Text_item", session().config[chosen].name);
        showCountPicker(the<Node>("Panel_count"),
                        {.lowest = 0, .highest = sliderEnd(held_[chosen]), .value = 1},
                        [this, chosen](int count) { setDonateNum(chosen, count); });
    }

    void setDonateNum(ItemId item, int count)
    {
        count_ = count;
        setActive("Button_confirm", count > 0);
        if (const DonationRow* const row = session().config.find(DonationId(item.number()))) {
            setText("Text_desc_left",
                    tr("LABEL_AND_VALUE", tr("KINGDOMVIEW_FOUNDATION_DONATE_TEXT_DESC_LEFT"),
                       numberText(row->nationCoin * count)));
            setText("Text_desc_right",
                    tr("LABEL_AND_VALUE", tr("KINGDOMVIEW_FOUNDATION_DONATE_TEXT_DESC_RIGHT"),
                       numberText(row->playerCon * count)));
        }
    }

    std::map<ItemId, std::int64_t> held_;
    int count_ = 0;
    SelectionGrid<ItemId> strip_{
        the<TableView>("Table_items"),
        {.fill = [this](Node& cell, ItemId item) { showItem(cell, item, held_[item], ItemTap::Nothing); },
         .selected = [this](std::optional<ItemId> item) { select(item); }}};
};

// --- Grants ---

class Grant : public NamingDialog
{
public:
    Grant()
        : NamingDialog("kingdomView_foundation_given", tr("KINGDOMVIEW_FOUNDATION_GIVEN_LIST_TITLE"), false)
    {
        for (const Resource& resource : RESOURCES)
            setResItem(resource);
        onClick("Button_confirm", [this] { give(); });
    }

private:
    void setResItem(const Resource& resource)
    {
        const Form row(the<Node>(concat("Panel_", resource.key)));
        showAmountSlider(row.the<Node>("Panel_slider"),
                         {.lowest = 0, .highest = sliderEnd(treasury().stock.*resource.amount), .value = 1},
                         [this, row, amount = resource.amount](int count) {
                             gift_.*amount = count;
                             row.setText("Text_amount", count);
                         });
    }

    void give()
    {
        if (gift_ == Stock())
            showTips(tr("KINGDOMVIEW_FOUNDATION_GIVEN_TIPS_P3"));
        else if (typedName().empty())
            showTips(tr("KINGDOMVIEW_FOUNDATION_GIVEN_TIPS_P4"));
        else if (myDegree() != KINGS_POST)
            showTips(tr("KINGDOMVIEW_FOUNDATION_GIVEN_TIPS_P5"));
        else
            send(msg::kingdom_given_item(typedName(), gift_.food, gift_.wood, gift_.stone, gift_.gold),
                 {.closes = true});
    }

    Stock gift_;
};

} // namespace

Foundation::Foundation() : Screen("kingdomView_foundation")
{
    onClick("Button_donate", [this] {
        ask(msg::kingdom_foundation_donate(), [this](const Content& reply) {
            if (reply["list"].size() > 0)
                openChild<Donation>(reply["list"]);
            else
                showTips(tr("KINGDOMVIEW_FOUNDATION_TIPS_P2"));
        });
    });
    onClick("Button_given", [this] {
        if (myDegree() == KINGS_POST)
            openChild<Grant>();
        else
            showTips(tr("KINGDOMVIEW_FOUNDATION_TIPS_P1"));
    });
    on(MsgCode::KINGDOM_FOUNDATION_DONATE, [this](const Content& c) { showDonations(c); });
    for (const MsgCode news : {MsgCode::KINGDOM_TYPE_DETAIL, MsgCode::KINGDOM_GIVEN_ITEM})
        on(news, [this](const Content&) { setFoundationData(); });
    setFoundationData();
}

void Foundation::setFoundationData()
{
    for (const Resource& resource : RESOURCES)
        setText(concat("Text_all_", resource.key), treasury().stock.*resource.amount);
    setText("Text_total", treasury().crystal);
    setText("Text_contribution", tr("LABEL_AND_VALUE", tr("KINGDOMVIEW_FOUNDATION_TEXT_CONTRIBUTION"),
                                    numberText(treasury().contribute)));
    const std::vector<std::string> lines(treasury().exHistory.rbegin(), treasury().exHistory.rend());
    setShown("Panel_empty", lines.empty());
    showEach(the<TableView>("Table_log"), lines, analyzeStrInfo);
}

// A donation is answered like the question what he can donate.
void Foundation::showDonations(const Content& reply)
{
    setFoundationData();
    Donation* const dialog = openScreen<Donation>();
    if (!dialog)
        return;
    showTips(tr("KINGDOMVIEW_FOUNDATION_TIPS_P3"));
    if (reply["list"].size() > 0)
        dialog->setItemListData(reply["list"]);
    else
        dialog->close();
}

} // namespace kingdom
