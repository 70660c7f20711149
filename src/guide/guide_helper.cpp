// The tutorial's guide: which chain runs, at which step, and what the server keeps of that.
//
// It looks at its step in every frame, and so follows whatever has happened meanwhile. No step holds the
// player for long with nothing to tap: its lesson begins anew, and if that doesn't help, he is let go.
#include "city/city_view.hpp"
#include "data/player/guide.hpp"
#include "data/player/tasks.hpp"
#include "data/texts.hpp"
#include "display/unlock.hpp"
#include "engine/base/find.hpp"
#include "engine/base/log.hpp"
#include "engine/scene/stage.hpp"
#include "game/actors/effects.hpp"
#include "game/cell_actions.hpp"
#include "guide/steps.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "net/msg/account.hpp"
#include "world/world_view.hpp"

namespace guide {
namespace {

using Progress = TaskData::Progress;

constexpr Millis PATIENCE = 10s; // with nothing to tap; longer than any scene that the player only watches
constexpr Millis REVEALS_EVERY = 2s;
constexpr float AROUND_A_TILE = 160;
constexpr int TAPS_IN_VAIN = 5;
constexpr int ATTEMPTS = 2; // of a lesson

Millis now()
{
    return session().device.clock.elapsed();
}

// Nothing while a scene loads or lies behind its clouds, and on those where no chain plays.
std::optional<Where> whereabouts()
{
    if (const CityView* const city = mainCity(); city && city->opened())
        return Where::City;
    const WorldMapView* const map = pWorldMap();
    if (!map || !map->opened() || map->profile().kind == MapKind::Cross)
        return std::nullopt;
    return map->profile().kind == MapKind::Story ? Where::Story : Where::World;
}

bool plays(const Step& step, Where here)
{
    return step.where == here || step.where == Where::Anywhere ||
           (step.where == Where::CityOrWorld && here != Where::Story);
}

const TaskData* findTask(TaskId id)
{
    return findIn(session().user.get<TasksPart>().taskList, id.number());
}

bool isQuestionOpen()
{
    return std::ranges::any_of(openScreens(),
                               [](const Screen* open) { return open->layer() == MESSAGE_ORDER; });
}

// Both would lie over the adviser and the hand.
bool isCelebrating()
{
    return isFeaturePresented() || onScene(ALL_COMMON_LEVELUP);
}

// Closes the windows that have come over it unasked; questions stay.
void uncover(const Node& target)
{
    const std::vector<Screen*> screens = openScreens();
    for (auto above = screens.rbegin(); above != screens.rend() && !target.isInside(**above); ++above)
        if ((*above)->layer() < MESSAGE_ORDER)
            (*above)->close();
}

class GuideHelper : public Owner
{
public:
    GuideHelper()
    {
        on(MsgCode::ROLE_INFO, [this](const Content& c) { signIn(c); });
        for (const MsgCode code : {MsgCode::TASK_LIST, MsgCode::TASK_UPDATE})
            on(code, [this](const Content&) { hearOfTasks(); });
        on(MsgCode::TASK_COMPLETE, [this](const Content& c) { hearOfClaim(TaskId(c["id"].toInt())); });
        on<CityOpened>([this](const CityOpened&) { arriveInCity(); });
        on<GuideAnnounced>([this](const GuideAnnounced& news) { hear(news); });
        on<TileTapped>([this](const TileTapped& tap) { chooseTile(tap); });
    }

private:
    enum class Lesson
    {
        Due,
        Awaited, // its task isn't there yet; the server keeps the step until then
        Past
    };

    // What lasts as long as one step.
    struct Run
    {
        bool entered = false;
        bool shown = false;
        bool over = false;
        bool cutOff = false; // by a lost connection, which took its windows along
        int taps = 0;
        Weak<Node> handed{};
        Weak<Node> handsOn{};
        Millis content = now(); // when it last had something to show, or a reason to wait
        Millis revealed = now();
    };

    // --- What the server says ---

    // After a lost connection a running chain knows better where it stands.
    void signIn(const Content& c)
    {
        guideNeed_ = !endedHere_ && (!c.has("skipGuideMark") || c["skipGuideMark"].toInt() == 1);
        if (!chain_ || !guideNeed_) {
            stop();
            guideIndex_ = c.has("guideIndex") ? int(c["guideIndex"].toInt()) : guide_End;
        }
        run_ = {.cutOff = chain_ != nullptr};
        ticking_ = guideNeed_ ? every(0s, [this] { tick(); }) : Started();
        tellScreens();
    }

    void hearOfTasks()
    {
        suspended_ = false;
        offered_ = true;
    }

    // The task that comes next may be long in coming.
    void hearOfClaim(TaskId task)
    {
        if (task && chain_ && step() && step()->untilClaimed == task)
            run_.over = true;
    }

    void saveGuideIndex(int index) const { session().send(msg::uploadGuideIndex(index)); }

    void tellScreens() const
    {
        const bool runs = guideNeed_ && !suspended_ && guideIndex_ != guide_End &&
                          (chain_ || lessonNow() != Lesson::Awaited);
        GuidePart& told = session().user.get<GuidePart>();
        if (told.isCurrentInGuideState == runs && told.isAllGuideFinished != guideNeed_)
            return;
        told = {.isCurrentInGuideState = runs, .isAllGuideFinished = !guideNeed_};
        session().changed();
    }

    // --- Chains ---

    // At once: the city's pop-ups hear of it next, and hold back only for a lesson that has begun.
    void arriveInCity()
    {
        suspended_ = false;
        if (guideNeed_ && !chain_ && whereabouts())
            findWork();
        tellScreens();
    }

    void tick()
    {
        const std::optional<Where> here = whereabouts();
        if (!chain_ && here && !suspended_)
            findWork();
        if (chain_ && here)
            perform(*here);
        else if (chain_)
            waitForScene();
        tellScreens();
    }

    void findWork() { guideIndex_ == guide_End ? selectChain() : startStep(); }

    void selectChain()
    {
        const bool atOnce = std::exchange(offered_, false);
        const auto first =
            std::ranges::find_if(TASK_GUIDES, [](const TaskGuide& one) { return findTask(one.task); });
        const Chain* const chain = first == std::end(TASK_GUIDES) ? nullptr : findChain(first->base);
        if (!chain && isPast(guideDrawCard_TaskID)())
            return endGuideHelper(true); // the last lesson's end was lost with a connection
        if (!chain || played_.contains(chain->base))
            return;
        const Progress progress = findTask(first->task)->progress;
        if (chain->endsTutorial && progress == Progress::completeAble)
            return endGuideHelper(true); // the lord was quicker than his adviser
        if (progress != Progress::acceptAble || (chain->ready && !chain->ready()))
            return;
        // One that had to wait doesn't tear him out of what he is doing.
        const bool isNew = seen_.insert(chain->base).second && atOnce;
        if (isNew || (openScreens().empty() && plays(chain->steps.front(), *whereabouts()))) {
            guideIndex_ = chain->base;
            startStep();
        }
    }

    void startStep()
    {
        const Lesson lesson = lessonNow();
        if (lesson == Lesson::Awaited)
            return;
        chain_ = findChain(chainOf(guideIndex_));
        if (!chain_ || lesson == Lesson::Past)
            return endGuideHelper(false);
        failures_ = 0;
        run_ = {};
    }

    [[nodiscard]] Lesson lessonNow() const
    {
        const auto lesson = std::ranges::find(TASK_GUIDES, chainOf(guideIndex_), &TaskGuide::base);
        if (lesson == std::end(TASK_GUIDES) || findTask(lesson->task))
            return Lesson::Due;
        return isPast(lesson->task)() ? Lesson::Past : Lesson::Awaited;
    }

    void stop()
    {
        if (const Chain* const chain = std::exchange(chain_, nullptr); chain && chain->tidy)
            chain->tidy();
        if (view_)
            view_->remove();
        view_ = {};
    }

    void endGuideHelper(bool forGood)
    {
        if (chain_)
            played_.insert(chain_->base);
        stop();
        guideIndex_ = guide_End;
        saveGuideIndex(guide_End);
        if (forGood) {
            guideNeed_ = false;
            endedHere_ = true;
            ticking_.stop();
            session().send(msg::skipGuide());
        }
        tellScreens();
    }

    void askToSkip()
    {
        const auto answer = [this](Choice choice) {
            if (choice == Choice::Ok && guideNeed_)
                endGuideHelper(true);
        };
        skipQuestion_ = &showMessageDialog(tr("GUIDEHELPER_TIPS_P1"), answer);
    }

    // --- Steps ---

    // nullptr behind the last one.
    [[nodiscard]] const Step* step() const
    {
        const auto place = std::size_t(guideIndex_ - chain_->base);
        return place < chain_->steps.size() ? &chain_->steps[place] : nullptr;
    }

    void perform(Where here)
    {
        for (; step() && (run_.over || (step()->passed && step()->passed())); ++guideIndex_) {
            if (run_.entered && guideIndex_ >= failedAt_)
                failures_ = 0;
            run_ = {.handed = run_.handsOn};
        }
        if (!step()) {
            endGuideHelper(chain_->endsTutorial);
            return session().send(msg::guideStepRecord(guide_End));
        }
        if (!plays(*step(), here))
            return findWayBack(here);
        if (!run_.entered)
            enter(*step());
        show(*step());
        if (isQuestionOpen() || session().game.waiting())
            run_.content = now();
        if (chain_ && (now() - run_.content > PATIENCE || run_.taps >= TAPS_IN_VAIN))
            fail();
    }

    void enter(const Step& step)
    {
        run_.entered = true;
        run_.over = !step.dialog && !step.until && !step.passed && !step.untilTap && !step.untilClaimed;
        if (step.begins)
            clearScene();
        if (step.saved)
            saveGuideIndex(guideIndex_);
        session().send(msg::guideStepRecord(guideIndex_));
        if (step.enter)
            step.enter();
        if (step.reveal)
            step.reveal();
    }

    void show(const Step& step)
    {
        GuideView& view = overlay();
        view.setVisible(!step.leavesFree);
        if (step.leavesFree && !openScreens().empty())
            run_.content = now();
        if (step.begins && !run_.shown && isCelebrating())
            return view.showNothing("");
        run_.shown = true;
        if (step.dialog)
            return showDialog(step);
        Node* const target = step.target && !skipQuestion_ ? step.target(run_.handed.get()) : nullptr;
        if (std::exchange(run_.cutOff, false) && !target)
            return beginLessonAnew();
        if (target && canPointAt(*target)) {
            run_.content = now();
            return view.showGuideView(*target, step.tile ? AROUND_A_TILE : 0);
        }
        view.showNothing(step.tip);
        if (now() - std::max(run_.revealed, run_.content) <= REVEALS_EVERY)
            return;
        if (step.endsWithout && !target)
            return endGuideHelper(true);
        run_.revealed = now();
        if (target)
            uncover(*target);
        if (step.reveal)
            step.reveal();
    }

    void showDialog(const Step& step)
    {
        run_.content = now();
        closeOptions(); // a feature that has just been opened shows itself there
        if (step.begins)
            clearScene(); // of a window that was asked for before the lesson began
        const GuideTextRow* const row = session().config.find(GuideTextId(step.dialog));
        if (row && !row->desc.empty())
            return overlay().showDialog(row->desc, step.speaker);
        logWarning("The tutorial has no words for dialog ", step.dialog);
        run_.over = true;
    }

    [[nodiscard]] bool canPointAt(const Node& target)
    {
        return reaches(target.boundsOnStage().centre(), target, overlay());
    }

    GuideView& overlay()
    {
        Stage& stage = session().device.stage;
        if (!view_ || !view_->stage())
            view_ = &stage.scene().make<GuideView>([this] { tapped(); }, [this] { askToSkip(); });
        view_->setSize(stage.size());
        return *view_;
    }

    void waitForScene()
    {
        run_.content = now();
        if (mainCity() || (pWorldMap() && gameMapKind() != MapKind::Cross)) // no lesson plays on that one
            overlay().showNothing("");
    }

    void tapped()
    {
        const Step* const current = chain_ ? step() : nullptr;
        if (!current)
            return;
        run_.over = run_.over || current->dialog || current->untilTap;
        // Taps on a button that waits for the server are no sign that it leads nowhere.
        if (now() - std::exchange(lastTap_, now()) > 1s && !session().game.waiting())
            ++run_.taps;
        if (current->savesAhead)
            saveGuideIndex(guideIndex_ + 1);
    }

    void hear(const GuideAnnounced& news)
    {
        if (chain_ && step() && step()->until == news.event) {
            run_.over = true;
            run_.handsOn = news.target;
        }
    }

    void chooseTile(const TileTapped& tap) const
    {
        const std::optional<Tile> tile = chain_ && step() && step()->tile ? step()->tile() : std::nullopt;
        if (tile && !std::exchange(tap.taken, true))
            pWorldMap()->doClickEvent(*tile);
    }

    // --- Where it can't go on ---

    void beginLessonAnew()
    {
        while (guideIndex_ > chain_->base && !step()->begins)
            --guideIndex_;
        run_ = {};
        if (chain_->tidy)
            chain_->tidy();
    }

    void findWayBack(Where here)
    {
        overlay().showNothing("");
        beginLessonAnew();
        if (here != Where::City && !plays(*step(), here))
            goCityView();
    }

    // A task can be done without its lesson. The first chain gets another chance with the next task.
    void fail()
    {
        logInfo("The tutorial can't go on at ", guideIndex_, ", ", step()->name);
        failedAt_ = guideIndex_;
        beginLessonAnew();
        if (++failures_ < ATTEMPTS)
            return;
        showTips(tr("USE_GUIDE_SUSPEND"));
        if (chain_->base != guideBeginning)
            return endGuideHelper(chain_->endsTutorial);
        suspended_ = true;
        stop();
    }

    bool guideNeed_ = false;
    bool endedHere_ = false; // the server may not have heard of it
    int guideIndex_ = guide_End;
    const Chain* chain_ = nullptr;
    Run run_;
    Weak<GuideView> view_;
    Weak<Screen> skipQuestion_;
    Started ticking_;
    Millis lastTap_{0};

    bool offered_ = false; // tasks have just come
    std::set<int> seen_;   // the chains that could have begun
    std::set<int> played_; // their tasks stay acceptable until the server tells of them again
    int failures_ = 0;
    int failedAt_ = 0;
    bool suspended_ = false;
};
const InEverySession<GuideHelper> guideHelper;

const TellsOfCells forMenus([](Tile, CellNews& news) {
    const GuidePart& guide = session().user.get<GuidePart>();
    news.guiding = guide.isCurrentInGuideState;
    news.guideFinished = guide.isAllGuideFinished;
});

} // namespace
} // namespace guide
