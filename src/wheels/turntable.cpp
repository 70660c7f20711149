// The wheel for diamonds, with its jackpot.
#include "data/config/activities.hpp"
#include "data/item_amounts.hpp"
#include "data/texts.hpp"
#include "display/unasked.hpp"
#include "game/open/activities.hpp"
#include "game/rewards.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "net/msg/activities.hpp"
#include "wheels/wheel.hpp"
#include "wheels/winners.hpp"

namespace wheels {
namespace {

constexpr float TURNS[]{1,    0.8f, 0.6f, 0.4f, 0.2f, 0.2f, 0.2f, 0.2f, 0.2f,
                        0.2f, 0.2f, 0.2f, 0.2f, 0.1f, 0.4f, 0.7f, 1,    1.3f};
constexpr WheelKind KIND{.slots = 12, .turns = TURNS, .landing = 2s, .offsets = 12};
constexpr Seconds FULL_SPEED_AFTER = 3s, FULL_SPEED_LASTS = 1.55s, GLOW_COMES = 0.15s, GLOW_GOES = 1s;
constexpr Seconds FEEDS_WAIT = 0.7s;
constexpr int WINNERS_ROWS = 4, JACKPOT_ROWS = 3;
constexpr int ONE_SPIN = 1, TEN_SPINS = 2;

DimondTurnData& record()
{
    return session().user.get<DimondTurnData>();
}

class turntableCell : public Screen
{
public:
    turntableCell() : Screen("turntableCell", {.popIn = "msgBox"})
    {
        const ActivityRow* const row = session().config.find(record().activityId);
        setText("msg", row ? row->desc : "");
        onClick("msgBox", [this] { close(); });
    }
};

ItemAmounts resultsOf(const Json& list)
{
    ItemAmounts results;
    for (const Json result : list)
        results.emplace_back(ItemId(result["itemId"].toInt()), result["itemNumber"].toInt());
    return results;
}

class turntableView : public Screen
{
public:
    turntableView()
        : Screen("turntableView", {.popIn = "turntable_bg"}),
          wheel_(the("Panel_wheel"), KIND, readItemAmounts(record().list)),
          winners_(
              makeFeed("Panel_infobg", WINNERS_ROWS, [] { return takeWinner(record().rewardersQueue); })),
          jackpots_(makeFeed("Panel_ranklist", JACKPOT_ROWS,
                             [] { return takeJackpotWinner(record().jackrewardersQueue); }))
    {
        const std::int64_t one = record().oneprice, ten = record().tenprice;
        setText("Text_onecenum", one);
        setPrice(the<Node>("Button_tence"), ten);
        onClick("Button_onece", [this, one] { buySpin(ONE_SPIN, record().free != 0 ? 0 : one); });
        onClick("Button_tence", [this, ten] { buySpin(TEN_SPINS, ten); });
        onClick("Button_about", [this] { openChild<turntableCell>(); });
        on(MsgCode::TURNTABLE_START, [this](const Content& c) { turn(c["list"]); });
        on(MsgCode::TURNTABLE_REWARD, [this](const Content&) { winners_.addNewRewarders(); });
        on(MsgCode::TURNTABLE_PRIX, [this](const Content&) { jackpots_.addNewRewarders(); });
        keepFresh([this] { freshtimes(); });
        onNewDay([this] { askForFreeSpin(); });
        setShown("Panel_clock", record().end.has_value());
        if (record().end)
            countDown("Text_countDown", *record().end, [this] {
                setActive("Button_onece", false);
                setActive("Button_tence", false);
            });
    }

private:
    [[nodiscard]] Feed& makeFeed(std::string_view panel, int rows, std::function<NodePtr()> next) const
    {
        return the(panel).make<Feed>(the(panel), Feed::Setup{rows, FEEDS_WAIT, std::move(next)});
    }

    void askForFreeSpin()
    {
        ask(msg::initTurntableView(), [](const Content&) {
            record().rewardersQueue.clear(); // whom the feeds have shown already
            record().jackrewardersQueue.clear();
        });
    }

    void freshtimes() const
    {
        setText("Text_awarddimondnums", session().user.get<JackpotPart>().jackpot);
        setText("Text_free", tr("TURNTABLEVIEW_TITLE1", record().free));
        setShown("Text_free", record().free != 0);
        setShown("Panel_onecebg", record().free == 0);
    }

    // Both buttons are locked until the answer: after the last free spin, a second tap would cost diamonds.
    void buySpin(int type, std::int64_t price)
    {
        if (session().user.wealth.diamond < price) {
            showTipsMessageDialog(tr("DIAMOND_SHORTAGE"));
            return;
        }
        confirmDiamonds(price, [this, type] {
            holdFeeds(type == ONE_SPIN);
            send(msg::startTurntable(type), {.locks = "Panel_spins", .ended = [this](Outcome) {
                                                 if (!wheel_.isTurning())
                                                     holdFeeds(false);
                                             }});
        });
    }

    void turn(const Json& list)
    {
        constexpr std::size_t TEN = 10;
        const ItemAmounts results = resultsOf(list);
        if (results.empty() || wheel_.isTurning())
            return;
        setShown("Panel_turnaround", true);
        glow();
        wheel_.spinTo(results.front(), [this, prize = results.front()] {
            setShown("Panel_turnaround", false);
            holdFeeds(false);
            getItemAnim({prize});
        });
        if (results.size() == TEN)
            showResults(results);
    }

    void glow() const
    {
        Node& rays = the<Node>("Image_glow");
        rays.setOpacity(0);
        rays.run(act::sequence(act::delay(FULL_SPEED_AFTER), act::show(), act::fadeTo(GLOW_COMES, 0.5f),
                               act::delay(FULL_SPEED_LASTS), act::fadeOut(GLOW_GOES), act::hide()));
    }

    void holdFeeds(bool held)
    {
        winners_.hold(held);
        jackpots_.hold(held);
    }

    Wheel wheel_;
    Feed& winners_;
    Feed& jackpots_;
};

void showTurntable(const Content&)
{
    openOnce<turntableView>();
}

// The window has closed before the answer, and no wheel will stop at it.
void tellPrizes(Session&, const Content& c)
{
    if (!openScreen<turntableView>())
        showResults(resultsOf(c["list"]));
}
const Handles answer({{MsgCode::TURNTABLE_START, tellPrizes}});

const Provides turntable(openturntableview, [] { askInScene(msg::initTurntableView(), showTurntable); });
const OpensUnasked unasked(MsgCode::DIMOND_TURNTABLE, IN_CITY, showTurntable);

} // namespace
} // namespace wheels
