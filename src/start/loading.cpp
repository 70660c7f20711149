#include "start/loading.hpp"

#include "data/number_text.hpp"
#include "data/profile.hpp"
#include "engine/base/log.hpp"
#include "game/clouds.hpp"
#include "game/open/start.hpp"
#include "game/scenes.hpp"
#include "kit/screen.hpp"
#include "start/update_package.hpp"
#include "start/updates.hpp"

#include <array>

namespace {

constexpr int HEAD_START = 30; // steps that count as done from the beginning
constexpr std::array STORY{"LOADING_STORY_TIPS_1"_key, "LOADING_STORY_TIPS_2"_key,
                           "LOADING_STORY_TIPS_3"_key};
constexpr int SLIDES = STORY.size();
constexpr Seconds FADE(0.5);
constexpr Seconds STORY_LASTS(2.5); // each part, however fast the device loads

class LoadingScreen : public Screen
{
public:
    explicit LoadingScreen(Loading loading)
        : Screen("loadScene"), loading_(std::move(loading)),
          clouds_(add(std::make_unique<Clouds>(DESIGN_SIZE)))
    {
        if (loading_.look == LoadingLook::Clouds)
            clouds_.shut();
        else
            showNextSlide();
        if (session().device.profile.IS_IOS_IN_REVIEW_STATE)
            setShown("Panel_content", false);
        showProgress("");
    }

protected:
    void onShown() override { next(); }
    void onResize() override
    {
        Screen::onResize();
        clouds_.setSize(size());
        placeHead();
    }

private:
    void next()
    {
        if (done_ == loading_.steps.size()) {
            finish();
            return;
        }
        if (loading_.steps[done_].slide)
            onceRead([this] {
                showNextSlide();
                work();
            });
        else
            work();
    }

    void work()
    {
        const LoadingStep& step = loading_.steps[done_];
        start(step.work(), [this, &step](bool worked) {
            if (!worked)
                logError("loading failed at ", step.name);
            if (!worked && step.essential) {
                giveUp(step.name);
                return;
            }
            ++done_;
            showProgress(tr(step.text));
            next();
        });
    }

    void finish()
    {
        if (loading_.look == LoadingLook::Clouds) {
            loading_.done();
            return;
        }
        setText("info", tr("LOADINGLAYER_TIPS_P7"));
        onceRead([this] { clouds_.cloudClose(loading_.done); });
    }

    // Who loads for the first time gets the whole story.
    void onceRead(std::function<void()> then)
    {
        const Seconds left = storyEnds_ - session().device.clock.elapsed();
        if (left > 0s)
            after(left, std::move(then));
        else
            then();
    }

    // Without what is missing the game can't be played; a new start may bring it. What an update has damaged
    // only goes with the update.
    void giveUp(std::string_view missing)
    {
        clouds_.setVisible(false);
        const bool isUpdated = !packageVersionIn(updateFolder()).empty();
        const auto answer = [isUpdated](Choice choice) {
            if (isUpdated && choice == Choice::Ok)
                delUpdate();
            backToLogin();
        };
        showMessageDialog(concat(tr("TID_LOGIN_UNKNOWN_ERROR"), '\n', missing), answer,
                          {.confirm = isUpdated ? tr("IMG_REPAIR") : "",
                           .cancel = tr("TID_COMMON_CANCEL"),
                           .oneButton = !isUpdated});
    }

    void showProgress(std::string_view text)
    {
        const int percent = int(100 * (done_ + HEAD_START) / (loading_.steps.size() + HEAD_START));
        the<Bar>("LoadingBar").setPercent(float(percent));
        setText("info", concat(text, ' ', percentText(percent)));
        placeHead();
    }

    void placeHead()
    {
        const Bar& bar = the<Bar>("LoadingBar");
        const Rect track = bar.boundsInParent();
        Image& head = the<Image>("Node_loadingHead");
        head.setPosition({track.x + track.width * bar.percent() / 100, head.position().y});
    }

    // The last one stays beneath until the next can be seen.
    void showNextSlide()
    {
        if (slide_ == SLIDES)
            return;
        ++slide_;
        const bool newRole =
            session().user.lord.isNewRole && !session().device.profile.IS_IOS_IN_REVIEW_STATE;
        setPicture("Image_before", picture_);
        picture_ = numbered(newRole ? "title/story-" : "title/slide-", slide_);
        setPicture("bg", picture_);
        if (slide_ == 1)
            start(textures().preload({newRole ? "title/story-*" : "title/slide-*"}));
        Image& picture = the<Image>("bg");
        picture.setOpacity(slide_ == 1 ? 1.f : 0.f);
        picture.run(act::fadeIn(FADE));
        setShown("Panel_story", newRole);
        if (newRole) {
            setText("Text_story", tr(STORY[std::size_t(slide_ - 1)]));
            storyEnds_ = session().device.clock.elapsed() + STORY_LASTS;
        }
    }

    const Loading loading_;
    Clouds& clouds_;
    std::size_t done_ = 0;
    int slide_ = 0;
    std::string picture_;
    Seconds storyEnds_{0};
};

} // namespace

void startLoading(Loading loading)
{
    showScene(GameState::GAME_STATE_LOADING, std::make_unique<LoadingScreen>(std::move(loading)));
}
