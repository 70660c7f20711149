#include "guide/guide_view.hpp"

#include "data/texts.hpp"
#include "engine/scene/stage.hpp"
#include "game/sound.hpp"
#include "kit/keyboard.hpp"
#include "kit/layers.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"

namespace guide {
namespace {

// A tap that was meant for the step before does nothing.
constexpr Millis DIALOG_DEAF = 750ms;
constexpr Millis HIGHLIGHT_DEAF = 300ms;
constexpr Seconds SKIP_AFTER = 5s;
constexpr Vec2 NEXT_BOB{0, 8};

std::string bustOf(Speaker speaker)
{
    constexpr std::string_view PEOPLES[]{"north", "west", "desert", "east", "frontier"};
    if (speaker == Speaker::Enemy)
        return "bust/grimward";
    const auto country = std::size_t(session().user.lord.countryId.number() - 1);
    return concat("bust/adviser-", PEOPLES[country < std::size(PEOPLES) ? country : 0]);
}

// A question that a step leads to lies above the tutorial's usual place.
int layerAbove(Node& target)
{
    return std::max(GUIDEZODER, windowOf(target).zOrder() + 1);
}

} // namespace

GuideView::GuideView(std::function<void()> tapped, std::function<void()> skip)
    : Node("guideViewIndex"), tapped_(std::move(tapped)), layout_(add(loadLayout("guideView"))),
      form_(layout_), hand_(make<Hand>())
{
    setTouchable(true);
    setSize(session().device.stage.size());
    form_.onClick("Button_skip", std::move(skip));
    form_.the<Node>("Image_next")
        .run(act::forever(act::sequence(act::moveBy(0.4s, NEXT_BOB, ease::sineInOut),
                                        act::moveBy(0.4s, -NEXT_BOB, ease::sineInOut))));
    turnTo(Face::None, 0ms);
}

void GuideView::turnTo(Face face, Millis deaf)
{
    face_ = face;
    listensFrom_ = session().device.clock.elapsed() + deaf;
    setZOrder(GUIDEZODER);
    form_.setShown("Panel_dialog", face == Face::Dialog);
    form_.setShown("Button_skip", false);
    hand_.setVisible(face == Face::Highlight);
}

void GuideView::showDialog(std::string_view text, Speaker speaker)
{
    if (face_ != Face::Dialog) {
        Node& dialog = form_.the("Panel_dialog");
        dialog.setOpacity(0);
        dialog.run(act::fadeIn(0.25s));
    }
    if (face_ != Face::Dialog || text_ != text) {
        turnTo(Face::Dialog, DIALOG_DEAF);
        text_ = text;
        form_.setText("Text_dialog", text);
        form_.setText("Text_speaker",
                      speaker == Speaker::Enemy ? tr("STORY_ENEMY_NAME") : tr("GUIDE_ADVISER"));
        form_.setPicture("headImg", bustOf(speaker));
    }
    form_.setShown("Image_next", listens());
}

void GuideView::showGuideView(Node& target, float slack)
{
    if (face_ != Face::Highlight || target_.get() != &target) {
        turnTo(Face::Highlight, HIGHLIGHT_DEAF);
        target_ = &target;
        setZOrder(layerAbove(target));
        offerSkip();
    }
    const Rect area = target.boundsOnStage();
    area_ = {area.x - slack, area.y - slack, area.width + 2 * slack, area.height + 2 * slack};
    hand_.place(area, size());
    Node& skip = form_.the<Node>("Button_skip");
    skip.setVisible(skip.opacity() > 0 && !skip.boundsOnStage().overlaps(area) && zOrder() < MESSAGE_ORDER);
}

void GuideView::offerSkip()
{
    Node& skip = form_.the<Node>("Button_skip");
    skip.stopActions();
    skip.setOpacity(0);
    skip.run(act::sequence(act::delay(SKIP_AFTER), act::fadeIn(1s),
                           act::forever(act::sequence(act::scaleTo(1s, 0.98f), act::scaleTo(1s, 1.02f)))));
}

void GuideView::showNothing(std::string_view tip)
{
    tip_ = tip;
    if (face_ != Face::None)
        turnTo(Face::None, 0ms);
}

bool GuideView::listens() const
{
    return session().device.clock.elapsed() >= listensFrom_;
}

void GuideView::onEnter()
{
    return_ = session().signals.on<ReturnPressed>([this](const ReturnPressed&) {
        if (face_ == Face::Dialog && listens())
            turnPage();
    });
}

void GuideView::turnPage()
{
    playEffect(MUSIC_EFFECT_BUTTON);
    tapped_();
}

Answer GuideView::begin(Vec2 place)
{
    const Node& skip = form_.the<Node>("Button_skip");
    if (!listens() || (skip.visible() && skip.boundsOnStage().contains(place)))
        return Answer::Keep;
    if (face_ == Face::Highlight && target_ && area_.contains(place) && reaches(place, *target_, *this))
        return Answer::Pass;
    if (face_ == Face::Dialog) {
        turnPage();
    } else if (face_ == Face::Highlight) {
        showTips(tr("USE_FOLLOW_HAND"));
    } else if (!tip_.empty()) {
        showTips(tr(tip_));
    }
    return Answer::Keep;
}

// Moves are kept, so that neither the land nor a list is dragged away from under the hand.
Answer GuideView::touch(Touch& touch)
{
    if (touch.phase == Phase::Began) {
        const Answer answer = begin(touch.position);
        if (answer == Answer::Pass)
            passing_ = touch.finger;
        return answer;
    }
    if (touch.phase == Phase::Moved || passing_ != touch.finger)
        return Answer::Keep;
    passing_.reset();
    if (touch.phase == Phase::Ended && area_.contains(touch.position))
        tapped_();
    return Answer::Pass;
}

Answer GuideView::wheel(WheelTurn& turn)
{
    turn.claim();
    return Answer::Keep;
}

} // namespace guide
