/*
 * Presents newly earned features one at a time: a shade with the feature's icon lies over the
 * scene, then the icon flies to its button. present() queues what was earned, a timer starts the
 * front entry once no window covers the display, and arrive() takes that entry off and makes way
 * for the next.
 */
#include "display/unlock.hpp"

#include "data/config/tasks.hpp"
#include "display/display.hpp"
#include "engine/scene/stage.hpp"
#include "kit/layers.hpp"
#include "kit/screen.hpp"
#include "model/feature_buttons.hpp"

#include <algorithm>
#include <deque>

namespace {

constexpr std::string_view SHADE = "hudUnlock";
constexpr Seconds APPEARS(0.5);
constexpr Seconds STAYS(1);
constexpr Seconds FADES(0.2);
constexpr Seconds FLIES(0.5);

// Local to the function, so that PresentsFeature objects in any file can fill it, in whatever
// order they are initialised.
std::vector<FeatureWithoutButton>& withoutButton()
{
    static std::vector<FeatureWithoutButton> all;
    return all;
}

class Unlocks : public DisplayPart
{
public:
    explicit Unlocks(Display& display) : DisplayPart(display)
    {
        on<FeatureEarned>([this](const FeatureEarned& earned) { present(earned.feature); });
        // The front entry stays in the queue while it is shown, so isShowing_ has to keep it from
        // being started a second time.
        every(Seconds(0), [this] {
            if (!waiting_.empty() && !isShowing_ && !isCovered())
                openNewBtnAnim(waiting_.front());
        });
    }

private:
    struct Unlock
    {
        OpenButtonID feature;
        Node* button = nullptr;
        void (*then)() = nullptr;
    };

    void present(OpenButtonID feature)
    {
        const auto plain = std::ranges::find_if(withoutButton(), [&](const FeatureWithoutButton& known) {
            return known.feature == feature && (known.scenes & display().scene());
        });
        const bool known = plain != withoutButton().end();
        Node* const button = display().buttonOf(feature);
        // Nothing to fly to and nobody who wants it presented here: the feature is passed over.
        if (!button && !known)
            return;
        // The button takes its place at once, so that the icon knows where to fly; it is seen when that
        // arrives.
        noteFeatureOpen(feature);
        display().switchButtons();
        if (button)
            button->setOpacity(0);
        waiting_.push_back({feature, button, known ? plain->then : nullptr});
        session().signals.raise(FeaturePresented{});
    }

    // By a window, such as that of a new level: the icon would fly to a button that nobody sees.
    [[nodiscard]] bool isCovered() const
    {
        // A screen that the display itself lies in doesn't count as covering it.
        return std::ranges::any_of(openScreens(),
                                   [this](const Screen* screen) { return !display().isInside(*screen); });
    }

    // Caption and icon both appear for 0.5 s and stay for 1 s. Then the caption fades in 0.2 s
    // while the icon flies for 0.5 s; the icon's last action ends the showing.
    void openNewBtnAnim(const Unlock& unlock)
    {
        isShowing_ = true;
        Stage& stage = session().device.stage;
        Panel& shade = stage.scene().add(loadLayout(SHADE));
        doLayout(shade, stage.size());
        shade.setZOrder(POPUPZODER);

        const Form form(shade);
        if (const ButtonRow* const row = session().config.all<ButtonRow>().find(unlock.feature))
            form.setPicture("Image_feature", concat("icon/", row->icon));
        Node& caption = form.the<Node>("Panel_caption");
        caption.setOpacity(0);
        caption.run(act::sequence(act::fadeIn(APPEARS), act::delay(STAYS), act::fadeOut(FADES)));
        Node& icon = form.the<Node>("Image_feature");
        icon.setOpacity(0);
        icon.run(act::sequence(act::fadeIn(APPEARS), act::delay(STAYS), flight(icon, unlock.button),
                               act::call([this, &shade] { arrive(shade); })));
    }

    static ActionPtr flight(Node& icon, Node* button)
    {
        // Without a button the icon stays where it is, and the empty delay leads straight on to
        // arrive().
        if (!button)
            return act::delay(0s);
        const Node& target = Form(*button).the<Node>("Image_icon");
        // With its anchor in the middle, the icon lands centre on centre and shrinks around that
        // point. The target is converted to the coordinates of the icon's parent, since those are
        // what moveTo works in. An icon 128 wide that flies to one 64 wide is scaled to 0.5.
        icon.moveAnchor({0.5f, 0.5f});
        const Vec2 place = target.convertTo(*icon.parent(), target.bounds().centre());
        return act::parallel(act::moveTo(FLIES, place, ease::sineInOut),
                             act::scaleTo(FLIES, target.size().width / icon.size().width));
    }

    // The entry is copied, since popping destroys it. The queue, the flag and the shade are all
    // dealt with before then() runs, so that it may start something new.
    void arrive(Node& shade)
    {
        const Unlock done = waiting_.front();
        waiting_.pop_front();
        isShowing_ = false;
        shade.remove();
        if (done.button)
            done.button->setOpacity(1);
        if (done.then)
            done.then();
    }

    std::deque<Unlock> waiting_;
    bool isShowing_ = false; // the first one
};
const OnDisplay<Unlocks> unlocks(EVERYWHERE);

} // namespace

bool isFeaturePresented()
{
    // Looks for the shade itself, so entries that still wait in the queue don't count.
    return session().device.stage.scene().find(SHADE) != nullptr;
}

PresentsFeature::PresentsFeature(const FeatureWithoutButton& feature)
{
    withoutButton().push_back(feature);
}
