#include "game/activity_page.hpp"

#include "data/texts.hpp"
#include "engine/base/log.hpp"
#include "game/coordinates.hpp"
#include "game/row_names.hpp"
#include "game/scenes.hpp"
#include "kit/activity_head.hpp"
#include "kit/tips.hpp"
#include "model/feature_buttons.hpp"
#include "net/msg/activities.hpp"

namespace {

std::vector<PageKind>& pageKinds()
{
    static std::vector<PageKind> kinds;
    return kinds;
}

const PageKind* findExactly(ActivityId id, ActivityGroup window)
{
    for (const PageKind& kind : pageKinds())
        if (kind.id == id && kind.window == window)
            return &kind;
    return nullptr;
}

const NamesRows names(CfgType::ACTIVITY_LIST, nameIn<ActivityRow>);

} // namespace

ActivityPage::ActivityPage(std::string_view layout, const PageSetup& setup) : Screen(layout), setup_(setup)
{
    const auto& details = session().user.get<ActivitiesPart>().activityDetail;
    const auto found = details.find(setup.id);
    detail_ = found != details.end() ? found->second : std::make_shared<ActivityDetail>();
    if (find("Panel_head"))
        showActivityHead(head(), activity().banner, activity().name, activity().desc);
}

void ActivityPage::showRun(ActivityOpenState state)
{
    const EndTime end = detail().end.value_or(EndTime());
    showTimeOfRun(head(), state, end);
    setShown("Image_mask", state != ACTIVITY_OPEN_STATE_OPENING);
    masking_ = whenOver(end, [this] { setShown("Image_mask", true); });
}

Started ActivityPage::whenOver(const EndTime& end, std::function<void()> call)
{
    return every(0s, [end, once = std::move(call)]() mutable {
        if (once && end.over(session().device.clock))
            std::exchange(once, nullptr)();
    });
}

void ActivityPage::keepShown(const std::function<void()>& show)
{
    show();
    onUpdate([show](const Content&) { show(); });
}

void ActivityPage::onUpdate(OnReply hear)
{
    on(MsgCode::ACTIVITY_UPDATE_DETAIL, [id = activityId(), call = std::move(hear)](const Content& c) {
        if (ActivityId(c["activityId"].toInt()) == id)
            call(c);
    });
}

void ActivityPage::claim(std::int64_t defid, std::int64_t stage)
{
    send(msg::updateActivityDetail(activityId(), ActivityEntryId(defid), ActivityStageId(stage)));
}

void ActivityPage::closeWindow() const
{
    if (setup_.closeWindow)
        setup_.closeWindow();
}

void ActivityPage::goTo(Tile place)
{
    if (currentGameState() == GameState::GAME_STATE_CITY && !isFeatureOpen(OpenButtonID_Battle))
        showTips(tr("FORTLAYER_NEWADDDESC19"));
    else
        jumpToPlace({place, MapKind::Home});
}

ActivityPages::ActivityPages(std::initializer_list<PageKind> kinds)
{
    for (const PageKind& kind : kinds) {
        if (findExactly(kind.id, kind.window))
            declaredTwice(concat("the page of the activity ", kind.id.number()));
        pageKinds().push_back(kind);
    }
}

const std::vector<PageKind>& ActivityPages::all()
{
    return pageKinds();
}

const PageKind* ActivityPages::find(ActivityId id, ActivityGroup window)
{
    const PageKind* const own = findExactly(id, window);
    return own ? own : findExactly(id, ActivityGroup::None);
}
