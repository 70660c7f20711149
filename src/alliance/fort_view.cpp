// The forts that the alliance holds, what they bring in all, and how many it may hold in each ring. It shows
// one reply, and nothing changes it afterwards.
#include "alliance/alliance_screen.hpp"
#include "alliance/castellan_view.hpp"
#include "data/map_state.hpp"
#include "data/texts.hpp"
#include "game/coordinates.hpp"
#include "game/open/alliance.hpp"
#include "game/open/land.hpp"
#include "net/msg/alliance.hpp"

namespace alliance {
namespace {

struct HeldFort
{
    const FortRow* row = nullptr;
    std::string appointName;
};

struct FortBonus
{
    std::string text;
    double value = 0;
};

// All that forts can bring, by property, in the words of the first fort that names each.
std::map<std::string, FortBonus> fortDesc()
{
    std::map<std::string, FortBonus> bonuses;
    for (const FortRow& fort : session().config.all<FortRow>())
        for (std::size_t i = 0; i < fort.ext.size(); ++i) {
            const std::string& property = fort.ext[i].first;
            bonuses.emplace(property,
                            FortBonus{i < fort.desc.size() ? fort.desc[i].label : bonusName(property)});
        }
    return bonuses;
}

class AllianceFortView : public Screen
{
public:
    explicit AllianceFortView(const Json& reply) : Screen("allianceFortView", {.popIn = "bg_frame"})
    {
        for (const Json entry : reply["list"]) {
            const FortRow* const row =
                session().config.find(fortAt(int(entry["x"].toInt()), int(entry["y"].toInt())));
            if (row && entry["mine"].toInt() == 1)
                myFort_.push_back({row, entry["appointName"].toText()});
        }
        leadsTo("Button_about", openFortListHelp);
        setText("totalHoldNum", myFort_.size());
        setShown("Panel_held", !myFort_.empty());
        setShown("Panel_nobody", myFort_.empty());
        showEach(the<TableView>("Table_forts"), myFort_,
                 [this](const Form& row, const HeldFort& fort) { showFort(row, fort); });
        showBonuses();
        showRings(reply);
    }

private:
    void showFort(const Form& row, const HeldFort& fort)
    {
        row.setPicture("fortIcon", concat("map/fort-", fort.row->icon));
        row.setText("fortName", fort.row->name);
        row.setText("fortRing", fort.row->huan);
        row.setText("fortDescribe", fort.appointName.empty()
                                        ? tr("THRONEOPEN_OCCUPY_ALLIANCE_NAME_NOTCHENGZHU")
                                        : fort.appointName);
        showCoordinates(row.the("Button_Point"), {{fort.row->x, fort.row->y}, MapKind::Home});
        row.onClick("Button_weren", [this, held = fort.row] {
            open<AllianceFortInfoslayer>(*held);
            close();
        });
    }

    void showBonuses()
    {
        std::map<std::string, FortBonus> sums = fortDesc();
        for (const HeldFort& fort : myFort_)
            for (const auto& [property, value] : fort.row->ext)
                sums[property].value += value;
        std::vector<std::string> myDesc;
        for (const auto& [property, sum] : sums)
            if (sum.value > 0)
                myDesc.push_back(tr("LABEL_AND_VALUE", sum.text, bonusValue(property, sum.value)));
        showEach(the<TableView>("Table_bonuses"), myDesc,
                 [](const Form& row, const std::string& bonus) { row.setText("totalDescribe", bonus); });
    }

    static void showCount(const Form& form, std::string_view text, std::int64_t count, bool isFull)
    {
        form.setText(text, count);
        form.the<Text>(text).setColourName(isFull ? "cream" : "light-green");
    }

    void showRings(const Json& reply)
    {
        std::vector<Json> rings;
        std::int64_t totalnum = 0;
        for (const Json ring : reply["rimList"]) {
            rings.push_back(ring);
            totalnum += ring["curNum"].toInt();
        }
        std::ranges::sort(rings, std::greater(), [](const Json& ring) { return ring["rim"].toInt(); });
        showEach(the<TableView>("Panel_totalBg"), rings, [](const Form& line, const Json& ring) {
            line.setText("Text_totalInfo_round1", tr("ALLIANCEFORTVIEW_TEXT", ring["rim"].toInt()));
            showCount(line, "Text_curNum", ring["curNum"].toInt(),
                      ring["curNum"].toInt() == ring["totalNum"].toInt());
            line.setText("Text_TotalNum", concat('/', ring["totalNum"].toInt()));
        });
        const std::int64_t allOccupiable = reply["fortressNum"].toInt();
        showCount(*this, "Text_totalInfo_round2_text", allOccupiable, allOccupiable == totalnum);
    }

    std::vector<HeldFort> myFort_;
};

const Provides view(openAllianceFortView, [] { askThenOpen<AllianceFortView>(msg::getFortList()); });

} // namespace
} // namespace alliance
