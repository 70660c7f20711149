#include "cell_menu/explanations.hpp"

#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "kit/screen.hpp"

namespace cell_menu {
namespace {

struct Explanation
{
    struct Line
    {
        std::string_view picture;
        std::string_view text;
    };
    const keys::Flag& seen;
    std::string_view title;
    std::array<Line, 4> lines;
};

const Explanation FORTS{keys::FirstClickFork,
                        "CELL_ABOUT_FORTS"_key,
                        {{{"map/fort-3", "NEWBUILDFIRSTCLICK1"_key},
                          {"shengjiang_tou_4", "NEWBUILDFIRSTCLICK2"_key},
                          {"icon/skills", "NEWBUILDFIRSTCLICK3"_key},
                          {"icon/war", "NEWBUILDFIRSTCLICK4"_key}}}};
const Explanation CITY_STATES{keys::FirstClickState,
                              "CELL_ABOUT_CITY_STATES"_key,
                              {{{"event_building_1", "NEWBUILDFIRSTCLICK5"_key},
                                {"event_building_5", "NEWBUILDFIRSTCLICK6"_key},
                                {"icon/shop", "NEWBUILDFIRSTCLICK7"_key},
                                {"thing/sack-gold", "NEWBUILDFIRSTCLICK8"_key}}}};
const Explanation EVENTS{keys::FirstClickEvent,
                         "CELL_ABOUT_EVENTS"_key,
                         {{{"thing/sack-food", "NEWBUILDFIRSTCLICK9"_key},
                           {"map/bandits-1", "NEWBUILDFIRSTCLICK11"_key},
                           {"thing/chest-gold", "NEWBUILDFIRSTCLICK10"_key},
                           {"icon/time", "NEWBUILDFIRSTCLICK12"_key}}}};

const Explanation& explanationOf(PointType type)
{
    if (type == POINT_FORT)
        return FORTS;
    return type == POINT_UNIONCITY ? CITY_STATES : EVENTS;
}

class NewBuildFirstClick : public Screen
{
public:
    explicit NewBuildFirstClick(const Explanation& about)
        : Screen("newBuildFirstClick", {.popIn = "fixLayout"})
    {
        setText("Text_title", tr(about.title));
        for (const auto& [picture, text] : about.lines) {
            const Form row(the<Panel>("ListView_1").add(copyOf(the<Node>("Panel_TipsCell"))));
            row.setPicture("Goods_Icon", picture);
            row.setText("label_num", tr(text));
        }
        session().device.settings.set(about.seen, true);
    }

protected:
    void onExit() override
    {
        Screen::onExit();
        session().signals.raise(ExplanationRead{});
    }
};

} // namespace

void explain(PointType type)
{
    open<NewBuildFirstClick>(explanationOf(type));
}

bool explainFirstVisit(const Facts& facts)
{
    const PointType type = facts.type();
    const bool isEvent = type == POINT_NORMAL && facts.event && !facts.cell->boss;
    const bool isDue = isEvent ? facts.news.guideFinished
                               : (type == POINT_FORT || type == POINT_UNIONCITY) && !facts.news.guiding;
    if (!isDue || session().device.settings.get(explanationOf(type).seen))
        return false;
    explain(type);
    return true;
}

} // namespace cell_menu
