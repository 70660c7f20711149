// Days on which more is given than usual: diamonds for money, finds for digs.
#include "data/texts.hpp"
#include "engine/ui/lists.hpp"
#include "game/activity_page.hpp"
#include "game/products.hpp"
#include "model/activity_records.hpp"

namespace paid_pages {
namespace {

class rechargeBonusCell : public ActivityPage
{
public:
    explicit rechargeBonusCell(const PageSetup& setup) : ActivityPage("rechargeBonusCell", setup)
    {
        const auto& record = detail<DiamondBonus>();
        showRun(record.open);
        for (const Json offer : record.list)
            offers_.emplace_back(offer);
        std::ranges::stable_sort(offers_, std::greater(), &RechargeData::rmb);

        auto& table = the<TableView>("ScrollView_items");
        table.show(int(offers_.size()),
                   [this](Node& cell, int index) { showOffer(Form(cell), offers_[std::size_t(index)]); });
        whenOver(*record.end, [&table] { table.refresh(); });
    }

private:
    // The store takes the money before the server could refuse.
    [[nodiscard]] bool isOnSale() const
    {
        const auto& record = detail<DiamondBonus>();
        return record.open == ACTIVITY_OPEN_STATE_OPENING && !record.end->over(session().device.clock);
    }

    void showOffer(const Form& cell, const RechargeData& offer) const
    {
        cell.setPicture("Image_icon", heapOf(offer));
        cell.setText("Text_name", offer.diamond);
        cell.setText("Text_bonus", tr("ACTIVITY_GIVE_DIAMOND", offer.give));
        cell.setText("Text_price", priceTextOf(offer));
        buyOnTap(cell, "Text_price", offer);
        cell.setActive("Text_price", isOnSale());
    }

    std::vector<RechargeData> offers_; // the dearest first
};

class archaeologyBonusCell : public ActivityPage
{
public:
    explicit archaeologyBonusCell(const PageSetup& setup) : ActivityPage("archaeologyBonusCell", setup)
    {
        showRun(detail<ArchaeologyBonus>().open);
    }
};

const ActivityPages pages({{.id = ACTIVITY_ID_DIAMOND_BONUS, .make = makePage<rechargeBonusCell>},
                           {.id = ACTIVITY_ID_ARCHAEOLOGY_BONUS, .make = makePage<archaeologyBonusCell>}});

} // namespace
} // namespace paid_pages
