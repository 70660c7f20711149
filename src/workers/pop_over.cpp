// Sets how many work at one place, and shows beforehand what that does to its time, output and speed.
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "game/building_options.hpp"
#include "game/open/buildings.hpp"
#include "game/open/workers.hpp"
#include "kit/guide.hpp"
#include "kit/icons.hpp"
#include "kit/screen.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "net/msg/city.hpp"
#include "rules/troops.hpp"
#include "workers/workplace.hpp"

namespace workers {
namespace {

constexpr std::string_view allotPopOverJob[] = {"WORKER"_key,
                                                "TID_ALLOTPOP_JOB1"_key,
                                                "TID_ALLOTPOP_JOB2"_key,
                                                "TID_ALLOTPOP_JOB3"_key,
                                                "TID_ALLOTPOP_JOB4"_key,
                                                "TID_ALLOTPOP_JOB5"_key,
                                                "TID_ALLOTPOP_JOB6"_key,
                                                "TID_ALLOTPOP_JOB7"_key};

std::string_view efficiencyTitle(const Workplace& place)
{
    if (place.job == JOB_BUILDER)
        return "ALLOTWORKERPOPOVER_TEXT_BUILDSPEED"_key;
    if (place.yields())
        return "ALLOTWORKERPOPOVER_TEXT_COLLECTSPEED"_key;
    const std::string& type = buildingAt(place.plot)->type;
    if (type == BUILDING_TYPE_DOCK)
        return "ALLOTWORKERPOPOVER_TEXT_BUILDSPEED"_key;
    if (type == BUILDING_TYPE_COLLEGE)
        return "ALLOTWORKERPOPOVER_TEXT_RESARCHSPEED"_key;
    if (type == BUILDING_TYPE_DOOR)
        return "ALLOTWORKERPOPOVER_TEXT_PRODUCTSPEED"_key;
    return place.job == JOB_NONE ? "ALLOTWORKERPOPOVER_TEXT_EFFICIENCY"_key
                                 : "ALLOTWORKERPOPOVER_TEXT_TRAINSPEED"_key;
}

// The building that they serve or build; nullptr for idle builders.
const BuildingRow* buildingOf(const Workplace& place)
{
    const auto& jobs = session().user.city.buildingDateLine;
    const auto job = jobs.find(place.plot);
    return place.job == JOB_BUILDER && job != jobs.end() ? &session().config[job->second.defid]
                                                         : buildingAt(place.plot);
}

// Of the work that these very workers do; 0 if there is none. Few mend a ship as fast as many.
Millis timeLeftOf(const Workplace& place)
{
    const BuildingWork work = workAt(place.plot);
    const bool isTheirs = work.building() == (place.job == JOB_BUILDER) &&
                          work.state != BuildingState::BUILDINGSTATE_WORK_TREAT;
    return isTheirs ? work.end.left(session().device.clock) : 0ms;
}

int idle()
{
    return session().user.wealth.idlefarmer();
}

class AllotPopOver : public Screen
{
public:
    AllotPopOver(Workplace place, std::function<void(int)> done)
        : Screen("allotPopover", {.popIn = "bg"}), place_(std::move(place)), done_(std::move(done)),
          left_(timeLeftOf(place_)),
          produces_(place_.yields() && workAt(place_.plot).state == BuildingState::BUILDINGSTATE_NORMAL)
    {
        showPlace();
        showOrigin();
        slider().setHighest(staff().most);
        slider().onChange([this](int count) { slide(count); });
        slider().onRelease([this](int) { release(); });
        // No rest after a tap: many are added in a row.
        widget("btn_add").onClick([this] { add(); });
        widget("btn_reduce").onClick([this] { reduce(); });
        onClick("btn_ok", [this] { decide(); });
        leadsTo("Button_buy", openAddFarmerLayer);
        keepFresh([this] { showIdle(); });
        accept(staff().count);
        if (areBuilders())
            announce(GuideEvent::BuildersOpened, &the<Node>("Panel_guide"));
        else
            announce(GuideEvent::WorkersOpened, &the<Node>("btn_add"));
    }

private:
    [[nodiscard]] const Staff& staff() const { return place_.staff; } // as it was found
    [[nodiscard]] bool areBuilders() const { return place_.job == JOB_BUILDER; }
    [[nodiscard]] Slider& slider() const { return the<Slider>("Slider_worker"); }

    // --- What it shows ---
    void showPlace()
    {
        const BuildingRow* const building = buildingOf(place_);
        setText("job", tr(allotPopOverJob[place_.job]));
        setText("name", building ? building->name : "");
        setShown("name", building != nullptr);
        setShown("Image_hammer", areBuilders());
        setShown("Image_building", !areBuilders());
        setPicture(areBuilders() ? "Image_hammer" : "Image_building", place_.picture);
        if (building)
            setPicture("Image_ground", buildingGround(*building));
        setText("Text_maxWorker", concat('/', staff().most));
        setText("Text_efficiency", tr(efficiencyTitle(place_)));
        setShown("Text_tips", !areBuilders());
        if (const auto* const hint =
                building ? session().config.all<BuildingTipRow>().find(building->type) : nullptr)
            setText("Text_tips", hint->tips);
    }

    void showOrigin()
    {
        setShown("Panel_time", produces_ || left_ > 0ms);
        setText("Text_timeLeft", tr(produces_ ? "TID_ALLOTWORK_PER"_key : "RESINFOLAYER_REST_TIME"_key));
        setText("Text_timeOrigin", produces_ ? outputInParts() : formartSecTime(left_));
        setText("Text_efficiencyOrigin", percentText(place_.efficiency(staff().count)));
        for (const std::string_view name : {"Text_timeOrigin", "Text_efficiencyOrigin"})
            the<Text>(name).setColourName(staff().tooFew() ? "bad" : "ink");
    }

    [[nodiscard]] std::int64_t output(int count) const
    {
        return wholePart(yieldAt(place_.plot, count).hourly);
    }

    // That of the fewest, and what comes on top.
    [[nodiscard]] std::string outputInParts() const
    {
        const std::int64_t all = output(staff().count);
        const std::int64_t base = std::min<std::int64_t>(all, buildingAt(place_.plot)->out1);
        return all > base ? concat(numberText(base), '+', numberText(all - base)) : numberText(base);
    }

    void showIdle()
    {
        const int remaining = std::max(0, idle() + staff().count - count_);
        setText("Text_idle", remaining);
        the<Text>("Text_idle").setColourName(remaining > 0 ? "good" : "bad");
    }

    void showCount(int count, bool allowed)
    {
        if (count != count_) // letting go of the slider is no step
            last_ = std::exchange(count_, count);
        const Staff chosen = staff().with(count);
        slider().setValue(count);
        setText("maxfarmer_curNum", count);
        the<Text>("maxfarmer_curNum")
            .setColourName(!allowed || chosen.tooFew() ? "bad"
                           : chosen.hasRoom()          ? "good"
                                                       : "ink");
        setActive("btn_ok", allowed);
        showIdle();
        // Idle builders have no time to compare with; there the last step counts.
        resetTime(areBuilders() && left_ == 0ms ? last_ : staff().count);
    }

    void resetTime(int comparedWith)
    {
        setText("Text_timeChange",
                produces_ ? numberText(output(count_)) : formartSecTime(staff().retimed(left_, count_)));
        setText("Text_efficiencyChange", percentText(place_.efficiency(count_)));
        const int trend = staff().with(count_).tooFew() ? -1 : count_ - comparedWith;
        for (const std::string_view row : {"time", "efficiency"}) {
            setShown(concat("Image_", row, "ToUp"), trend >= 0);
            setShown(concat("Image_", row, "ToDown"), trend < 0);
            the<Text>(concat("Text_", row, "Change"))
                .setColourName(trend == 0  ? "ink"
                               : trend > 0 ? "good"
                                           : "bad");
        }
    }

    // --- What it does ---
    void accept(int count)
    {
        accepted_ = count;
        showCount(count, true);
    }

    [[nodiscard]] bool lacksIdle(int count) const { return count - staff().count > std::max(0, idle()); }
    void tellFewest() const { showTips(tr("TID_BUILDUP_NEEDLEAST", staff().fewest)); }

    // What is refused stays under the finger, in red, and is told once. On the way back down the lord has
    // seen that idle workers are lacking: then the place holds, and "OK" leads to more of them.
    void slide(int count)
    {
        const bool tooFew = staff().with(count).tooFew();
        if (!tooFew && (count < count_ || !lacksIdle(count)))
            return accept(count);
        if (count_ == accepted_)
            tooFew ? tellFewest() : showTips(tr("BUILD_WORKER_FREE_NOT"));
        showCount(count, false);
    }

    void release() { showCount(accepted_, true); }

    void add()
    {
        if (count_ >= staff().most)
            showTips(tr("TID_BUILDUP_GETMAX"));
        else if (lacksIdle(count_ + 1))
            showTips(tr("BUILD_WORKER_FREE_NOT"));
        else
            accept(count_ + 1);
        if (!areBuilders())
            announce(GuideEvent::WorkerAdded, &the<Node>("btn_ok"));
    }

    void reduce() { count_ <= staff().fewest ? tellFewest() : accept(count_ - 1); }

    void decide()
    {
        if (lacksIdle(count_))
            return confirm(tr("ALLOTWORKERPOPOVER_TIPS_P1"), [] {
                closeScreens();
                goToKind({.type = BUILDING_TYPE_HOUSE, .choice = BuildingWanted::Choice::Lowest});
            });
        if (staff().with(count_).tooFew())
            return tellFewest();
        const int change = count_ - staff().count;
        if (change == 0)
            return close();
        const auto done = [this, change](const Content&) {
            if (done_)
                done_(change);
        };
        ask(request(), done, {.closes = true});
    }

    [[nodiscard]] Request request() const
    {
        if (!areBuilders())
            return msg::allotMsg(place_.plot, count_);
        return msg::buildingQueueAssignBuilder(CrewId(session().user.city.buildingQueue[place_.queue].id),
                                               count_);
    }

    const Workplace place_;
    const std::function<void(int)> done_;
    const Millis left_;   // of their work, when it opened
    const bool produces_; // a resource, just now
    int count_ = staff().count;
    int last_ = count_; // before the last step
    int accepted_ = staff().count;
};

const Provides workersOf(openWorkersOf, [](PlotId plot) {
    const CityPart& city = session().user.city;
    if (city.buildingDateLine.contains(plot)) {
        if (const BuildingQueue* const queue = city.queueAt(plot))
            openAllotPopOver(workplaceOf(*queue));
    } else if (buildingAt(plot)) {
        openAllotPopOver(workplaceAt(plot));
    }
});

const BuildingOptions option({{.id = BTN_INBUILDING,
                               .icon = "icon/option-assign",
                               .caption = "IMG_BUILDMENU_ASSIGN"_key,
                               .open = [](PlotId plot) { openWorkersOf(plot); }}});

} // namespace

void openAllotPopOver(const Workplace& place, std::function<void(int)> done)
{
    open<AllotPopOver>(place, std::move(done));
}

} // namespace workers
