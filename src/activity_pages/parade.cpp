// The parade of the national day: four scores, and gifts that take a point of one or more of them.
#include "data/config/activity_tasks.hpp"
#include "engine/ui/lists.hpp"
#include "game/activity_page.hpp"
#include "kit/activity_head.hpp"
#include "kit/copies.hpp"
#include "kit/item_popups.hpp"
#include "kit/pieces.hpp"

namespace activity_pages {
namespace {

using Kind = Id<ParadeScoreRow>;

constexpr std::string_view SCORES[]{"Image_pu", "Image_tian", "Image_tong", "Image_qing"};

struct NationalDayData : ActivityDetail
{
    struct Gift
    {
        ItemId id;
        std::vector<Kind> need{};
    };

    NationalDayData(const Json& c, const Clock& clock)
    {
        if (c.has("time"))
            end = endInSeconds(c["time"], clock);
        for (const Json gift : c["items"]) {
            items.push_back({ItemId(gift["id"].toInt())});
            for (const Json kind : gift["need"])
                items.back().need.emplace_back(kind.toInt());
        }
        sortByNeeds(c["needs"]);
    }
    void update(const Json& c, const Clock&) override { sortByNeeds(c["needs"]); }

    void sortByNeeds(const Json& scores)
    {
        needs.clear();
        for (const auto& [kind, score] : scores.members())
            needs[Kind(parseInt(kind).value_or(0))] = score.toInt();
    }
    [[nodiscard]] std::int64_t countOf(const Gift& gift) const
    {
        std::optional<std::int64_t> least;
        for (const Kind kind : gift.need) {
            const std::int64_t score = needs.contains(kind) ? needs.at(kind) : 0;
            least = std::min(least.value_or(score), score);
        }
        return least.value_or(0);
    }

    std::vector<Gift> items;
    std::map<Kind, std::int64_t> needs; // the player's scores
};

void showKind(const Form& form, Kind kind)
{
    if (const ParadeScoreRow* const row = session().config.find(kind))
        form.setPicture("Image_kind", "icon/" + row->icon);
}

class nationalDaySubcell : public ActivityPage
{
public:
    explicit nationalDaySubcell(const PageSetup& setup) : ActivityPage("nationalDayCell", setup)
    {
        if (record().end)
            showTimeToEnd(head(), *record().end);
        keepShown([this] {
            setNeedsScore();
            the<TableView>("ScrollView_item").show(int(record().items.size()), [this](Node& cell, int index) {
                setCellData(cell, record().items[std::size_t(index)]);
            });
        });
    }

private:
    [[nodiscard]] const NationalDayData& record() const { return detail<NationalDayData>(); }

    void setNeedsScore() const
    {
        auto score = record().needs.begin();
        for (const std::string_view name : SCORES) {
            if (score == record().needs.end())
                return;
            const Form panel(the(name));
            showKind(panel, score->first);
            panel.setText("Text_kind", session().config[score->first].describe);
            panel.setText("Text_score", score->second);
            ++score;
        }
    }

    void setCellData(Node& node, const NationalDayData::Gift& gift)
    {
        const ItemId id = gift.id;
        const std::int64_t count = record().countOf(gift);
        const Form cell(node);
        node.setName(concat("gift_", id.number()));
        dynamic_cast<Panel&>(node).setLook(count > 0 ? "row-gold" : "row");
        cell.setText("Text_title", session().config[id].name);
        showItem(cell.the("Button_item"), id, {}, ItemTap::Nothing);
        cell.onClick("Button_item", [this, id] { openChild<GiftDetailCell>(session().config[id].contents); });
        showCopies(cell.the("Panel_kinds"), "nationalDayKind", gift.need.size(),
                   [&gift](Node& kind, std::size_t index) { showKind(Form(kind), gift.need[index]); });
        cell.setShown("Image_HaveNum", count > 0);
        cell.setText("Text_haveNum", count);
        cell.setActive("Button_charge", count > 0);
        cell.onClick("Button_charge", [this, id] { claim(id.number()); });
    }
};

const KeepsDetails details({ACTIVITY_ID_NATIONALDAY}, readDetail<NationalDayData>);
const ActivityPages pages({{.id = ACTIVITY_ID_NATIONALDAY, .make = makePage<nationalDaySubcell>}});

} // namespace
} // namespace activity_pages
