// The page of an activity, 800 × 556, at the right of one of the activities' windows. It joins them from its
// own file:
//
//     class FeastPage : public ActivityPage
//     {
//     public:
//         explicit FeastPage(const PageSetup& setup) : ActivityPage("freshMeatCell", setup)
//         {
//             onClick("Button_eat", [this] { claim(); });
//             keepShown([this] { setActive("Button_eat", detail<FeastData>().open); });
//         }
//     };
//     const ActivityPages feast({{.id = ACTIVITY_ID_FRESHMEAT, .make = makePage<FeastPage>}});
//
// The window makes it anew whenever its detail (model/activities.hpp) has come, notes that it was seen, keeps
// its marker, and asks again when the detail's `end` has come or the server says that the run is over.
#pragma once

#include "data/config/activities.hpp"
#include "kit/screen.hpp"
#include "model/activities.hpp"
#include "net/request.hpp"

struct PageSetup
{
    ActivityId id;
    Json reply; // that has led to the page
    std::function<void()> closeWindow{};
};

class ActivityPage : public Screen
{
public:
    ActivityPage(std::string_view layout, const PageSetup& setup);

    [[nodiscard]] ActivityId activityId() const { return setup_.id; }

protected:
    [[nodiscard]] const ActivityRow& activity() const { return session().config[activityId()]; }
    // Its layout's "Panel_head" (kit/activity_head.hpp), which shows banner, name and rules by itself.
    [[nodiscard]] Node& head() const { return the("Panel_head"); }
    // Of the kind that KeepsDetails names for the activity.
    template<class Detail = ActivityDetail>
    [[nodiscard]] const Detail& detail() const
    {
        return dynamic_cast<const Detail&>(*detail_);
    }

    // The head's clock; the layout's "Image_mask" lies over what is offered while the run isn't open.
    void showRun(ActivityOpenState state);
    // Once, by the clock: also after the game has slept.
    Started whenOver(const EndTime& end, std::function<void()> call);

    // Now, and after each update of this activity.
    void keepShown(const std::function<void()>& show);
    // The updates of this activity, after its detail has taken them in.
    void onUpdate(OnReply hear);
    // The tapped button stays locked until the answer.
    void claim(std::int64_t defid = 0, std::int64_t stage = 0);
    void closeWindow() const;
    // On the home map; a lord who may not leave his city yet is told how he gets there.
    static void goTo(Tile place);

private:
    const PageSetup setup_;
    std::shared_ptr<const ActivityDetail> detail_;
    Started masking_;
};

struct PageKind
{
    ActivityId id;
    std::unique_ptr<ActivityPage> (*make)(const PageSetup&) = nullptr; // may give none
    ActivityGroup window = ActivityGroup::None; // only there; it goes before a page for all windows
    bool kept = false;                          // hidden while others show, and shown again without a request
    // For a page that isn't asked for as a detail. The answer has the request's own code.
    Request (*request)() = nullptr;
};

template<class Page>
[[nodiscard]] std::unique_ptr<ActivityPage> makePage(const PageSetup& setup)
{
    return std::make_unique<Page>(setup);
}

// The window that shows them: openScreen<PagesWindow>() finds one that is open.
class PagesWindow : public Screen
{
    using Screen::Screen;
};

class ActivityPages
{
public:
    ActivityPages(std::initializer_list<PageKind> kinds);

    [[nodiscard]] static const std::vector<PageKind>& all();
    [[nodiscard]] static const PageKind* find(ActivityId id, ActivityGroup window);
};
