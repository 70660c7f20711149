// A gift for each day: the first seven, and the round of signing in.
#include "data/item_amounts.hpp"
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "game/activity_page.hpp"
#include "kit/activity_head.hpp"
#include "kit/item_popups.hpp"
#include "kit/tier_list.hpp"
#include "model/activity_records.hpp"

namespace activity_pages {
namespace {

struct Day
{
    std::int64_t defId = 0;
    std::int64_t status = 0;
    ItemAmounts items;
};

struct Days : ActivityDetail
{
    explicit Days(const Json& c)
    {
        for (const Json day : c["list"])
            list.push_back({day["defId"].toInt(), day["status"].toInt(), readItemAmounts(day["items"])});
    }

    std::vector<Day> list;
};

// --- The first seven days ---

struct seventhPackData : Days
{
    seventhPackData(const Json& c, const Clock&) : Days(c) {}
    void update(const Json& c, const Clock&) override
    {
        if (const std::int64_t place = c["id"].toInt(); place >= 1 && place <= std::ssize(list))
            list[std::size_t(place - 1)].status = c["status"].toInt();
    }
};

class seventhLoginSubcell : public ActivityPage
{
public:
    explicit seventhLoginSubcell(const PageSetup& setup) : ActivityPage("seventhLoginCell", setup)
    {
        keepShown([this] { initTableData(); });
    }

private:
    void initTableData()
    {
        std::vector<Tier> tiers;
        for (const Day& day : detail<Days>().list)
            tiers.push_back({.title = tr("USE_BUT_DAY", tiers.size() + 1),
                             .rewards = day.items,
                             .state = giftStateOf(day.status),
                             .claim = [this, id = day.defId] { claim(id); },
                             .whyNot = day.status == ACTIVITY_STATUS_3
                                           ? tr("TURNPLATEDETAIL_ALREADY_OVERDATE")
                                           : tr("ACTIVITY_TEXT_4")});
        showTiers(the("Panel_tiers"), std::move(tiers));
    }
};

// --- Signing in ---

struct SignAwardData : Days
{
    SignAwardData(const Json& c, const Clock&) : Days(c), currentDay(int(c["currentDay"].toInt())) {}
    void update(const Json& c, const Clock&) override
    {
        for (Day& day : list)
            if (day.defId == c["id"].toInt())
                day.status = c["status"].toInt();
    }

    int currentDay;
};

class signinSubcell : public ActivityPage
{
public:
    explicit signinSubcell(const PageSetup& setup) : ActivityPage("signinCell", setup)
    {
        showHeadFigure(head(), tr("SIGNINCELL_TODAY", record().currentDay, record().list.size()));
        keepShown([this] {
            the<TableView>("ScrollView_item").show(int(record().list.size()), [this](Node& cell, int index) {
                setCellData(cell, index + 1);
            });
        });
    }

private:
    [[nodiscard]] const SignAwardData& record() const { return detail<SignAwardData>(); }

    void setCellData(Node& node, int number)
    {
        const Day& day = record().list[std::size_t(number - 1)];
        const bool waits = day.status == ACTIVITY_STATUS_1;
        const Form cell(node);
        node.setName(numbered("day_", number));
        cell.the<Button>("Button_item").setLook(waits ? "row-gold" : "row");
        cell.setText("label_num", number);
        cell.setShown("Panel_today", waits && number == record().currentDay);
        cell.setShown("Panel_gray", day.status == ACTIVITY_STATUS_2);
        if (day.items.empty()) {
            showNoItem(cell.the("Panel_gift"));
            return cell.onClick("Button_item", [] {});
        }
        const auto gift = day.items.front();
        showItem(cell.the("Panel_gift"), gift.first, gift.second, ItemTap::Nothing);
        cell.onClick("Button_item", [this, waits, gift, id = day.defId] {
            if (waits)
                claim(id);
            else
                showPromotion(gift.first, gift.second);
        });
    }
};

const KeepsDetails sevenDays({ACTIVITY_ID_SEVENTHLOGIN}, readDetail<seventhPackData>);
const KeepsDetails signIn({ACTIVITY_ID_SIGNIN}, readDetail<SignAwardData>);
const ActivityPages pages({{.id = ACTIVITY_ID_SEVENTHLOGIN, .make = makePage<seventhLoginSubcell>},
                           {.id = ACTIVITY_ID_SIGNIN, .make = makePage<signinSubcell>}});

} // namespace
} // namespace activity_pages
