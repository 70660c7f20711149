/*
 * Tries out the kit's dialogs, notices, motions and ready-made pieces on one page. The constructor
 * connects four groups of controls; some motions and the pieces start at once, the rest wait for a
 * tap. Handlers that have something to report pass it to say, which writes it into one shared
 * text. Little is remembered between taps: the count of answers, whether the glow is on, and the
 * wait begun last.
 */
#include "gallery/pages.hpp"

#include "kit/banners.hpp"
#include "kit/countdown.hpp"
#include "kit/income_tips.hpp"
#include "kit/motion.hpp"
#include "kit/pieces.hpp"
#include "kit/screen.hpp"
#include "kit/tips.hpp"
#include "kit/tooltip.hpp"
#include "kit/wait.hpp"

namespace gallery {
namespace {

constexpr ItemId SPEED_UP{1104};
constexpr ItemId FOOD{9001};

class KitPage : public Screen
{
public:
    KitPage() : Screen("galleryKit")
    {
        setUpDialogs();
        setUpNotices();
        setUpMotions();
        setUpPieces();
    }

private:
    void say(std::string_view text) const { setText("Text_heard", text); }

    void setUpDialogs()
    {
        onClick("Button_question", [this] {
            showMessageDialog(
                "Leave the alliance? Its help and its shop end for you at once.",
                [this](Choice choice) {
                    // The running number makes a second equal answer visible, as "Answer 1: yes"
                    // becomes "Answer 2: yes". Whatever is not Ok counts as no.
                    say(concat("Answer ", ++answers_, ": ", choice == Choice::Ok ? "yes" : "no"));
                },
                {.closeButton = true});
        });
        onClick("Button_number",
                [this] { pickNumber(24, [this](int number) { say(concat("You chose ", number)); }); });
        onClick("Button_diamonds",
                [this] { confirmDiamonds(120, [this] { say("120 diamonds would be spent"); }); });
    }

    void setUpNotices()
    {
        onClick("Button_white", [] { showTips("Your soldiers are home again"); });
        onClick("Button_red", [] { showTips("Not enough stone", Tip::Red); });
        onClick("Button_income", [] {
            // Two calls in a row show both ways to name an income: as a stock, and as a list of
            // named values that is converted first.
            showIncomeTips(Stock{.food = 500, .wood = 1200, .gold = 80'000});
            showIncomeTips(initIncomeTipsData({{"OutType2", 0.1}, {"MapOutTypeFood", 100}}));
        });
        // Nobody answers: after half a minute a tip says so.
        onClick("Button_wait", [this] { wait_ = keep(showHttpWait()); });
        onClick("Button_tooltip", [this] {
            showTooltip(the<Button>("Button_tooltip"),
                        "A word about something. The next touch anywhere closes it.");
        });
        onClick("Button_banners", [] {
            // The text consists of three runs, each opened by its style and colour in angle
            // brackets and ended by &. The trumpet below gets a finished run instead, so nothing
            // in its text is parsed.
            showBanner({.text = parseRichText(
                            "<txt0018,ffd34b>Lord Ada&<txt0014,ffffff> has conquered the throne of &"
                            "<txt0018,3ed137>Oakwatch&")});
            showTrumpet({.text = {plainRun("Bjorn: who comes along to the hunt?")}, .picture = "icon/horn"});
        });
    }

    void setUpMotions()
    {
        onClick("Button_reward", [this] { GoodsSpecific(the("Button_reward"), SPEED_UP, 5); });
        onClick("Button_glow", [this] {
            auto& button = the<Button>("Button_glow");
            // Turned over before it is read, so the first tap starts the glow and the second stops
            // it.
            glows_ = !glows_;
            glows_ ? clickAni(button) : stopClickAni(button);
        });
        // Moves the piece that setUpPieces fills with the cost in stone.
        onClick("Button_slide", [this] { RightIn(the("Cost_stone")); });
        onClick("Button_pulses", [this] {
            clickAni(the<Button>("Button_pulses"), [this] { say("Three slow pulses are over"); });
        });
        onClick("Button_turn", [this] {
            // An earlier turn may have left the back in view, so it is hidden before each new one.
            the<Node>("Image_back").setVisible(false);
            turnNode(the("Panel_card"), the<Node>("Image_back"));
        });
        // These three need no button and run from the time the page is built.
        orbitFlip(the<Node>("Image_coin"));
        blink(the<Node>("Image_lamp"));
        aroundNodeMove(the<Node>("Image_guard"), the("Panel_walk"));
    }

    void setUpPieces()
    {
        auto& words = the<TextInput>("TextField_words");
        words.onReturn([this, &words] { say(concat("You wrote: ", words.text())); });
        // Text and bar share one end, so they cannot drift apart.
        const EndTime end(session().device.clock, 26h, 30h);
        countDown("Text_time", end);
        countDown("Bar_time", end);
        showRewards(the("Panel_rewards"), {{SPEED_UP, 12}, {FOOD, 50'000}, {ItemId(9008), 1}});
        // With 120 of 850 there are 730 missing, which gives getMore a reason to be offered.
        showCost(the("Cost_stone"),
                 {.picture = "icon/stone", .name = "Stone", .need = 850, .have = 120, .getMore = [this] {
                      say("More stone, please");
                  }});
        showCountPicker(the("Panel_picker"), {.highest = 20, .value = 8});
    }

    // Counts for as long as the page lives; it is raised before it is shown, so the first answer
    // is number 1.
    int answers_ = 0;
    bool glows_ = false;
    // Holds what the last tap on Button_wait began; a further tap puts the new wait in its place.
    Started wait_;
};

} // namespace

NodePtr makeKitPage()
{
    return std::make_unique<KitPage>();
}

} // namespace gallery
