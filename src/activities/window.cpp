// The four windows of the activities: the list of a group at the left, the page of one at the right.
#include "activities/tile.hpp"
#include "city/city_feature.hpp"
#include "city/start_popups.hpp"
#include "data/share.hpp"
#include "data/texts.hpp"
#include "display/buttons.hpp"
#include "display/glow.hpp"
#include "engine/ui/lists.hpp"
#include "game/activity_page.hpp"
#include "game/open/activities.hpp"
#include "game/open/mail.hpp"
#include "kit/activity_list.hpp"
#include "model/feature_buttons.hpp"
#include "model/tip_states.hpp"
#include "net/msg/activities.hpp"

namespace activities {
namespace {

// Some details tell their time in whole seconds, and the server must be past the end too.
constexpr Millis ASKS_AFTER_THE_END = 1s;

struct WindowKind
{
    ActivityGroup group;
    std::string_view title;
    bool sifts = false;        // shows only what the list gives to its group
    bool sorts = false;        // by the table's order, else as the server lists them
    bool selectsFirst = true;  // where the opener names none
    bool asksAgain = false;    // at a tap on the selected row
    bool marksSelected = true; // the selected row keeps its marker
    bool backdropCloses = false;
};
constexpr WindowKind CENTRE{
    .group = ActivityGroup::Centre, .title = "PROMOTIONVIEW_ACT_CENTER"_key, .sifts = true, .sorts = true};
constexpr WindowKind RECHARGE{.group = ActivityGroup::Recharge,
                              .title = "PAYMENTVIEW_GREAT_VALUE"_key,
                              .sifts = true,
                              .selectsFirst = false,
                              .marksSelected = false,
                              .backdropCloses = true};
constexpr WindowKind FESTIVAL{.group = ActivityGroup::Festival,
                              .title = "DISPLAY_FESTIVAL"_key,
                              .asksAgain = true,
                              .backdropCloses = true};
constexpr WindowKind OPENING{.group = ActivityGroup::Opening, .title = "IMG_CITY_OPENACTIVITY"_key};

// Of those that the server reports, one with a marker if there is any.
ActivityId rechargeToShow()
{
    ActivityId first;
    for (const auto& [id, state] : session().user.get<TipsStateDatas>().activityState) {
        if (state.gp != ActivityState::Recharge || id == ACTIVITY_ID_RECHARGE_REWARD) // that is the centre's
            continue;
        if (getTipsMarkState(ActivityGroup::Recharge, id))
            return id;
        if (!first)
            first = id;
    }
    return first;
}

// In the server's order. Without a group, those of all.
std::vector<ActivityId> listedIn(const Json& reply, ActivityGroup group)
{
    std::vector<ActivityId> ids;
    for (const Json entry : reply["list"])
        if (const ActivityId id(entry["id"].toInt());
            session().config.find(id) &&
            (group == ActivityGroup::None || group == ActivityGroup(entry["gp"].toInt())))
            ids.push_back(id);
    return ids;
}

class ActivityWindow : public PagesWindow
{
public:
    ActivityWindow(const WindowKind& kind, ActivityId first)
        : PagesWindow("promotionView", {.popIn = "bg_frame", .backdropCloses = kind.backdropCloses}),
          kind_(kind)
    {
        setText("backpack_title", tr(kind.title));
        onClick("Button_share", [this] { share(); });
        table().onTap([this](int place) {
            revealTile(table(), place);
            tapRow(listData_[std::size_t(place)]);
        });
        on(MsgCode::ACTIVITY_LIST, [this](const Content& c) {
            // Unasked, it may be meant for another window, and the first page may still be on its way.
            if (!c.isAnswer() && !listedIn(c, group()).empty())
                revInitList(c, selCellId_ ? ActivityId() : askedFor_);
        });
        on(MsgCode::ACTIVITY_INIT_VIEW,
           [this](const Content& c) { revInitDetail(ActivityId(c["activityId"].toInt()), c); });
        for (const PageKind& page : ActivityPages::all())
            if (page.request)
                on(page.request().code(), [this, id = page.id](const Content& c) { revInitDetail(id, c); });
        on(MsgCode::ACTIVITY_UPDATE_DETAIL, [this](const Content&) { awaitEnd(); });
        keepFresh([this] { table().refresh(); });
        on<ServerRefused>([this](const ServerRefused& refused) {
            if (refused.alert["alert"].toText() == "ACTIVITY_OVER" && std::exchange(mayRelist_, false))
                askForList(selCellId_);
        });
        onNewDay([this] {
            if (!kept_ || !kept_->visible()) // such a page may be in the middle of something
                askForList(askedFor_);
        });
        if (kind.group == ActivityGroup::Centre)
            offerWays();
        askForList(first);
    }

    [[nodiscard]] ActivityGroup group() const { return kind_.group; }

private:
    // The display has no room for these two.
    void offerWays()
    {
        setShown("Panel_ways", true);
        onClick("Button_greatValue", [] { showMisteryShopView(rechargeToShow()); });
        leadsTo("Button_turntable", openturntableview);
        keepFresh([this] {
            showMark(the<Node>("Panel_news"), getTipsMarkState(ActivityGroup::Recharge, rechargeToShow()));
            setShown("Button_turntable", isFeatureOpen(OpenButtonID_Turntable));
        });
    }

    void askForList(ActivityId toSelect)
    {
        ask(msg::activityList(group()), [this, toSelect](const Content& c) { revInitList(c, toSelect); },
            {.locks = "Image_left"});
    }

    void revInitList(const Content& c, ActivityId toSelect)
    {
        listData_ = listedIn(c, kind_.sifts ? group() : ActivityGroup::None);
        if (kind_.sorts)
            std::ranges::stable_sort(listData_, {}, [](ActivityId id) { return session().config[id].order; });
        table().show(int(listData_.size()),
                     [this](Node& cell, int place) { fill(cell, listData_[std::size_t(place)]); });

        if (selCellId_ && !placeOf(selCellId_)) {
            removePage();
            selCellId_ = {};
            if (!placeOf(toSelect))
                toSelect = {};
        }
        if (!toSelect && selCellId_)
            return; // the server has listed them by itself
        if (!toSelect && kind_.selectsFirst && !listData_.empty())
            toSelect = listData_.front();
        const std::optional<int> place = placeOf(toSelect);
        if (place && toSelect != selCellId_)
            table().scrollToCell(*place);
        if (place)
            askForPage(toSelect);
        else
            showHint(listData_.empty() ? "ACTIVITIES_NONE"_key
                     : toSelect        ? "ACTIVITY_TIME_END"_key
                                       : "ACTIVITIES_CHOOSE"_key);
    }

    void fill(Node& node, ActivityId id) const
    {
        const bool selected = id == selCellId_;
        showTile(node, id,
                 {.selected = selected,
                  .mark = selected && !kind_.marksSelected ? NO_MARK : getTipsMarkState(group(), id)});
    }

    void tapRow(ActivityId id)
    {
        if (id == selCellId_ && id == askedFor_ && !kind_.asksAgain)
            return;
        if (kept_ && kept_->activityId() == id) {
            askedFor_ = id;
            asking_.stop();
            removePage();
            kept_->setVisible(true);
            return setSelectTableCell(id);
        }
        askForPage(id);
    }

    void askForPage(ActivityId id)
    {
        const PageKind* const page = ActivityPages::find(id, group());
        askedFor_ = id;
        asking_ = keep(askServer(page && page->request ? page->request() : msg::activityDetail(id), {},
                                 nullptr, {.wheelOver = this}));
    }

    // Details also come for other windows, and for the page that the player has just left.
    void revInitDetail(ActivityId id, const Json& reply)
    {
        if (!id || (id != askedFor_ && id != selCellId_))
            return;
        if (id == askedFor_)
            asking_.stop();
        removePage();
        if (const PageKind* const kind = ActivityPages::find(id, group()))
            addPage(*kind, reply);
        setSelectTableCell(id);
    }

    void addPage(const PageKind& kind, const Json& reply)
    {
        std::unique_ptr<ActivityPage> page =
            kind.make({.id = kind.id, .reply = reply, .closeWindow = [this] { close(); }});
        if (!page)
            return;
        Weak<ActivityPage>& slot = kind.kept ? kept_ : page_;
        if (slot)
            slot->close();
        slot = &the("Panel_right").add(std::move(page));
        the("Panel_right").arrange();
    }

    void removePage()
    {
        if (page_)
            page_->close();
        page_ = {};
        if (kept_)
            kept_->setVisible(false);
    }

    void setSelectTableCell(ActivityId id)
    {
        selCellId_ = id;
        mayRelist_ = true;
        setShown("Panel_empty", false);
        setTipsMarkState(group(), id);
        table().refresh();
        awaitEnd();
    }

    void awaitEnd()
    {
        const Clock& clock = session().device.clock;
        const ActivityDetail* const detail = session().user.get<ActivitiesPart>().find(selCellId_);
        ending_.stop();
        if (detail && detail->end && !detail->end->over(clock))
            ending_ = after(detail->end->left(clock) + ASKS_AFTER_THE_END, [this] { askForList(askedFor_); });
    }

    void showHint(std::string_view words) const
    {
        setShown("Panel_empty", true);
        setText("Text_empty", tr(words));
    }

    void share() const
    {
        if (selCellId_)
            openShareSelect(SharedActivity{selCellId_.number(), int(group())});
    }

    [[nodiscard]] std::optional<int> placeOf(ActivityId id) const
    {
        const auto found = std::ranges::find(listData_, id);
        return found == listData_.end() ? std::nullopt : std::optional(int(found - listData_.begin()));
    }

    [[nodiscard]] TableView& table() const { return the<TableView>("Table_activities"); }

    const WindowKind kind_;
    std::vector<ActivityId> listData_;
    ActivityId selCellId_, askedFor_;
    Weak<ActivityPage> page_, kept_;
    Started asking_; // for the page that the player wants
    Started ending_;
    bool mayRelist_ = true; // once for each page: a server might list what it refuses to show
};

// Windows of different groups may lie over each other.
void openWindow(const WindowKind& kind, ActivityId first = {})
{
    for (Screen* const screen : openScreens())
        if (const auto* const window = dynamic_cast<ActivityWindow*>(screen);
            window && window->group() == kind.group)
            return;
    showScreen(std::make_unique<ActivityWindow>(kind, first));
}

const Provides centre(showPromotionView, [](ActivityId first) { openWindow(CENTRE, first); });
const Provides recharge(showMisteryShopView, [](ActivityId first) { openWindow(RECHARGE, first); });
const Provides ofGroup(openActivities, [](ActivityGroup group, ActivityId first) {
    for (const WindowKind& kind : {CENTRE, RECHARGE, FESTIVAL, OPENING})
        if (kind.group == group)
            openWindow(kind, first);
});

const DisplayButtons buttons({{.name = "promotionBtn",
                               .place = DisplayPlace::Activities,
                               .order = 10,
                               .scenes = IN_CITY | ON_WORLD_MAP | ON_OCEAN,
                               .icon = "event",
                               .caption = "IMG_CITY_EVENT"_key,
                               .feature = OpenButtonID_Activity,
                               .open = [] { openWindow(CENTRE); }},
                              {.name = "openActivityBtn",
                               .place = DisplayPlace::Activities,
                               .order = 80,
                               .scenes = IN_CITY,
                               .icon = "balloon",
                               .caption = "IMG_CITY_OPENACTIVITY"_key,
                               .feature = OpenButtonID_OpenActivity,
                               .open = [] { openWindow(OPENING); },
                               .made = addGlow},
                              {.name = "DoubleActivityBtn",
                               .place = DisplayPlace::Activities,
                               .order = 90,
                               .scenes = IN_CITY,
                               .icon = "event-party",
                               .caption = "DISPLAY_FESTIVAL"_key,
                               .feature = OpenButtonID_NewDouble11Activity,
                               .open = [] { openWindow(FESTIVAL); },
                               .made = addGlow}});
const DisplayHints dot({{"promotionBtn", [] { return Hint::of(activityNews()); }}});

class AnnouncesWars : public CityFeature
{
public:
    using CityFeature::CityFeature;

    void build() override
    {
        if (activityPopId())
            armStartPopup(&EventPopAction::activityPop);
    }
};
const InCity<AnnouncesWars> announcesWars;
const StartPopup war(
    &EventPopAction::activityPop, [] { openWindow(CENTRE, activityPopId()); },
    [] { return bool(activityPopId()); });

} // namespace
} // namespace activities
