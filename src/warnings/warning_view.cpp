#include "warnings/warning_view.hpp"

#include "data/map/marches.hpp"
#include "data/player/warnings.hpp"
#include "data/tagged_name.hpp"
#include "data/texts.hpp"
#include "game/coordinates.hpp"
#include "kit/countdown.hpp"
#include "kit/guide.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "model/map.hpp"
#include "rules/guide.hpp"

namespace warnings {
namespace {

struct KindLook
{
    WarningData::Kind kind;
    std::string_view icon;
    std::string_view title; // a text's key
    std::string_view colour;
};
constexpr KindLook LOOKS[]{
    {WarningData::Kind::Attack, "icon/attack", "TID_MILITARY_EVENT_TIPS_ATTACKED"_key, "bad"},
    {WarningData::Kind::Scout, "icon/scout", "TID_MILITARY_EVENT_TIPS_SCOUTED"_key, "ink"},
    {WarningData::Kind::Rally, "icon/rally", "TID_MILITARY_EVENT_TIPS_GROUP_ATTACKED"_key, "bad"}};

std::string targetOf(const WarningData& warning)
{
    if (warning.city)
        return tr("TID_WARNING_CASTLE");
    return concat(tr("TID_WARNING_GROUND"), ' ', coordinatesText({warning.x, warning.y}));
}

// The tutorial's story has a map of its own, and the tutorial leads there.
bool isStory()
{
    const auto& warnings = gameMap().lasting<WarningsPart>().warningList;
    return std::ranges::find(warnings, STORY_ENEMY, &WarningData::uid) != warnings.end();
}

class WarningView : public Screen
{
public:
    WarningView() : Screen("warningView", {.popIn = "bg"})
    {
        table().onTap([this](int index) {
            const WarningData& warning = shown_[std::size_t(index)];
            jumpToAttacker({warning.ox, warning.oy});
        });
        keepFresh([this] { initList(); });
        announce(GuideEvent::WarningsOpened, find("Text_name_army"));
    }

private:
    TableView& table() { return the<TableView>("Image_frame"); }

    void initList()
    {
        shown_ = gameMap().lasting<WarningsPart>().warningList;
        setShown("Text_none", shown_.empty());
        showEach(table(), shown_,
                 [this](const Form& row, const WarningData& warning) { fill(row, warning); });
    }

    void fill(const Form& row, const WarningData& warning)
    {
        const KindLook& look = *std::ranges::find(LOOKS, warning.status, &KindLook::kind);
        const Tile from{warning.ox, warning.oy};
        const Tile to{warning.x, warning.y};
        row.setPicture("Image_state", look.icon);
        row.setText("Text_state", tr(look.title, targetOf(warning)));
        row.the<Text>("Text_state").setColourName(look.colour);
        row.setText("Text_star_time", GetSecTime(warning.time));
        row.setText("Text_name", taggedName(warning.family, warning.name));
        row.setText("Text_location", coordinatesText(from));
        row.setText("Text_Pos", coordinatesText(to));
        row.countDown("LoadingBar_arrive", warning.arrival);
        ::countDown(row.the<Node>("Text_arrive_time"),
                    {.end = warning.arrival,
                     .format = [](Millis left) { return tr("TID_WARNING_ARRIVE", formartSecTime(left)); }});
        row.onClick("Button_Pos", [this, to] { jumpToAttacker(to); });
        row.onClick("Text_name_army", [this, from, to, arrival = warning.arrival] {
            jumpToAttacker(tileBetween(from, to, arrival.share(session().device.clock)));
        });
    }

    void jumpToAttacker(Tile tile)
    {
        const auto followed = [view = Weak<Screen>(this)] {
            announce(GuideEvent::WarningFollowed);
            if (view)
                view->close();
        };
        isStory() ? followed() : doLookMap({.place = {tile, gameMapKind()}, .then = followed});
    }

    void onExit() override
    {
        Screen::onExit();
        if (session_) // it may have ended first
            session_->signals.raise(WarningsClosed{});
    }

    const Weak<Session> session_{&session()};
    std::vector<WarningData> shown_;
};

} // namespace

void openWarningView()
{
    open<WarningView>();
}

} // namespace warnings
