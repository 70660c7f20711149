// The cards of the two queues of builders on the display: locked, idle or at work. A tap leads to where the
// queue can be used.
#include "city/buildings/builders.hpp"
#include "data/number_text.hpp"
#include "data/settings_keys.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "engine/base/find.hpp"
#include "game/actors/effects.hpp"
#include "game/open/backpack.hpp"
#include "game/open/buildings.hpp"
#include "kit/chance.hpp"
#include "kit/countdown.hpp"
#include "kit/time_text.hpp"
#include "model/city.hpp"

namespace {

constexpr int NEVER_TAPPED = 1, TAPPED = 2; // the locked card
constexpr int USUAL_EFFICIENCY = 100, HIGH_EFFICIENCY = 200;
constexpr std::string_view SNORE = "scene_uild_sleep";
constexpr float SNORE_SCALE = 0.5f;
constexpr Seconds SNORE_LASTS(4);

enum class CardState
{
    BQS_BUILDING_QUEUE_STATE_LOCKED,
    BQS_BUILDING_QUEUE_STATE_FREE,
    BQS_BUILDING_QUEUE_STATE_WORKING
};
using enum CardState;

const BuildingQueue* queueOf(int number)
{
    return findIn(session().user.city.buildingQueue, number);
}

// Builders finish what they have begun, also when their hire runs out meanwhile.
CardState stateOf(const BuildingQueue* queue)
{
    if (queue && queue->buildId && workAt(queue->buildId).building())
        return BQS_BUILDING_QUEUE_STATE_WORKING;
    return queue && queue->hired(session().device.clock) ? BQS_BUILDING_QUEUE_STATE_FREE
                                                         : BQS_BUILDING_QUEUE_STATE_LOCKED;
}

// --- Where a tap leads ---

// A kind that the lord could build now; empty if there is none.
std::string_view unbuiltKind()
{
    const Config& config = session().config;
    for (const BuildingShopRow& offer : config.all<BuildingShopRow>()) {
        const BuildingRow& building = config[offer.buildingId];
        if (offer.countryId == session().user.lord.countryId && !getBuildingNum(building).full() &&
            isUnlocked(config, standingBuildings(), building))
            return building.type;
    }
    return {};
}

void findWork(int number)
{
    if (const std::string_view kind = unbuiltKind(); !kind.empty())
        openBuildShop(kind, number);
    else if (const PlotId plot = getBuildingCanUpgrade())
        goToBuilding(plot);
}

// Who owns an item that hires the crew is shown it, the first time.
void offerHire()
{
    Settings& settings = session().device.settings;
    const bool first = settings.get(keys::buttonFirstClickMark, keys::firstBuildingQueueUse) == NEVER_TAPPED;
    settings.set(keys::buttonFirstClickMark, keys::firstBuildingQueueUse, TAPPED);
    if (const ItemId item = ownedHireItem(); first && item)
        openBackpackAt(item);
    else
        openHireBuilders();
}

// --- How a card moves ---

ActionPtr breathing()
{
    return act::forever(act::sequence(act::scaleTo(2s, 1.2f), act::delay(0.5s), act::scaleTo(2s, 1)));
}

ActionPtr knocking()
{
    return act::forever(act::sequence(act::rotateTo(0.25s, 30), act::rotateTo(0.15s, 10),
                                      act::rotateTo(0.15s, 30), act::rotateTo(0.25s, 0), act::delay(1s)));
}

ActionPtr snoring(Node& disc)
{
    const auto snore = [&disc] { // three letters
        Armature& letters = disc.add(createAnimation(SNORE, playBuildingQueueSleep));
        letters.setName(SNORE);
        letters.setScale(SNORE_SCALE);
        letters.setPosition(disc.bounds().centre());
    };
    return act::forever(
        act::sequence(act::delay(Seconds(getRandom(4))), act::call(snore), act::delay(SNORE_LASTS)));
}

// The faces change places while only the edge is seen.
ActionPtr turning(Node& front, Node& back)
{
    const auto halfTurn = [](Node& from, Node& to) {
        return act::sequence(act::delay(5s), act::turn(0.5s, 0, 90), act::call([&from, &to] {
                                 from.setVisible(false);
                                 to.setVisible(true);
                             }),
                             act::turn(0.5s, 90, 0));
    };
    return act::forever(act::sequence(halfTurn(front, back), halfTurn(back, front)));
}

class Card : Form
{
public:
    Card(Node& node, int number) : Form(node), number_(number)
    {
        Display::onTap(node, [this] { tap(); });
    }

    void refresh()
    {
        const BuildingQueue* const queue = queueOf(number_);
        const CardState state = stateOf(queue);
        if (std::exchange(state_, state) != state)
            showState(state);
        const bool working = state == BQS_BUILDING_QUEUE_STATE_WORKING;
        setShown("Image_stopped", working && isInStopState(queue->buildId));
        if (working) {
            showTime(workAt(queue->buildId).end);
            showBuilders(*queue);
        }
    }

private:
    void showState(CardState state)
    {
        const bool locked = state == BQS_BUILDING_QUEUE_STATE_LOCKED;
        const bool working = state == BQS_BUILDING_QUEUE_STATE_WORKING;
        setShown("Image_TimeBoard", working);
        setShown("Panel_free", !working);
        setText("Text_free", tr(locked ? "ARCHDEBRIS_TEXT_LOCKED"_key : "BUILD_NARMOL"_key));
        setShown("Image_lock", locked);
        setShown("ArmatureNode__light", !locked && number_ == BQ_BUILDING_QUEUE_SECOND);
        setShown("Panel_front", true);
        setShown("Panel_back", false);

        auto& hammer = the<Image>("Image_hammer");
        Node& disc = the("Panel_disc");
        for (Node* const moving : {static_cast<Node*>(&hammer), &disc}) {
            moving->stopActions();
            moving->setScale(1);
            moving->setRotation(0);
        }
        if (Node* const snore = disc.find(SNORE))
            snore->remove();
        hammer.setGrey(locked);
        if (locked)
            return;
        hammer.run(working ? knocking() : breathing());
        disc.run(working ? turning(the("Panel_front"), the("Panel_back")) : snoring(disc));
    }

    void showTime(const EndTime& end)
    {
        const auto words = [](Millis left) {
            const bool free = left <= freeTime(session().user.lord.propertyValue);
            return free ? std::string(tr("CITYVIEW_IMAGE_TIMEBOARD_TEXT_TIME")) : formartSecTime(left);
        };
        ::countDown(the<Node>("Text_Time"), {.end = end, .format = words});
        countDown("Node_Progress", end);
    }

    void showBuilders(const BuildingQueue& queue)
    {
        const Staff builders = buildersOf(queue);
        const int efficiency = builders.efficiency();
        setText("Text_farmerNum", concat(builders.count, '/', builders.most));
        setText("Text_efficiency", percentText(efficiency));
        const std::string_view colour = efficiency == USUAL_EFFICIENCY ? "cream"
                                        : efficiency < HIGH_EFFICIENCY ? "light-green"
                                                                       : "light-orange";
        for (const std::string_view name : {"Text_farmerNum", "Text_efficiency"})
            the<Text>(name).setColourName(colour);
    }

    void tap()
    {
        const BuildingQueue* const queue = queueOf(number_);
        if (!queue)
            return;
        const CardState state = stateOf(queue);
        if (state == BQS_BUILDING_QUEUE_STATE_LOCKED)
            return offerHire();
        if (!queue->hireEnd.over(session().device.clock))
            showHireLeft(*queue);
        if (state == BQS_BUILDING_QUEUE_STATE_WORKING)
            goToBuilding(queue->buildId);
        else
            findWork(number_);
    }

    void showHireLeft(const BuildingQueue& queue)
    {
        Node& bubble = the("Image_leftTime");
        if (bubble.visible())
            return;
        setText("Text_leftTime", tr("CITYVIEW_IMAGE_TIMEBOARD_TEXT_TIME_P2", hireLeft(queue)));
        bubble.setVisible(true);
        bubble.setOpacity(0);
        bubble.run(act::sequence(act::fadeIn(0.5s), act::delay(2s), act::fadeOut(0.5s), act::hide()));
    }

    const int number_;
    std::optional<CardState> state_;
};

class QueueCards : public DisplayPart
{
public:
    explicit QueueCards(Display& display)
        : DisplayPart(display), first_(addCard("Button_buildingQueueFirst"), BQ_BUILDING_QUEUE_FIRST),
          second_(addCard("Button_buildingQueueSecond"), BQ_BUILDING_QUEUE_SECOND)
    {
        keepFresh([this] { updateBuildingQueue(); });
    }

private:
    Node& addCard(std::string_view name)
    {
        Node& card = addTo(Holder::Queues, "cityQueue");
        card.setName(name);
        return card;
    }

    void updateBuildingQueue()
    {
        first_.refresh();
        second_.refresh();
        const BuildingQueue* const hired = queueOf(BQ_BUILDING_QUEUE_SECOND);
        const Millis left = hired ? hired->hireEnd.left(session().device.clock) : 0ms;
        hireEnds_ = left > 0ms ? after(left, [this] { updateBuildingQueue(); }) : Started();
    }

    Card first_;
    Card second_;
    Started hireEnds_;
};
const OnDisplay<QueueCards> queueCards(IN_CITY);

} // namespace
