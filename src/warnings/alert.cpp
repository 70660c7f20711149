// The alarm on the head-up display: a button while somebody marches against the lord, and a red rim around
// the window that pulses slowly at first, and fast once the first of them is near.
#include "data/player/warnings.hpp"
#include "display/display.hpp"
#include "game/actors/effects.hpp"
#include "model/map.hpp"
#include "net/codes.hpp"
#include "warnings/warning_view.hpp"

namespace warnings {
namespace {

constexpr Millis NEAR_IN_CITY = 6000s;
constexpr Millis NEAR_ON_MAP = 150s;
constexpr std::string_view RINGS = "ArmatureNode_Jishi";

// Once the player has looked at the list, the maps stay calm until he loses a defence.
struct Alarm
{
    bool Image_ShowAertRedTag = true;
};
const Handles lostDefence({{MsgCode::ATTACKEDFAILED_SHOWFIR, [](Session& s, const Content&) {
                                s.user.get<Alarm>().Image_ShowAertRedTag = true;
                            }}});

struct WarningsOpened
{};

const std::vector<WarningData>& warningList()
{
    return gameMap().lasting<WarningsPart>().warningList;
}

class AttackAlert : public DisplayPart
{
public:
    explicit AttackAlert(Display& theDisplay)
        : DisplayPart(theDisplay), rim_(addTo(Holder::Beneath, "Image_ShowAertRed")), known_(uids())
    {
        setAttackAlert(session().user.get<Alarm>().Image_ShowAertRedTag);
        keepFresh([this] { followList(); });
        on(MsgCode::ROLE_BE_ATTACK_ALERT, [this](const Content&) { warned_ = true; });
        on<WarningsOpened>([this](const WarningsOpened&) { rim_.setVisible(false); });
        on<WarningsClosed>([this](const WarningsClosed&) { showRings(false); });
    }

private:
    static std::vector<std::int64_t> uids()
    {
        std::vector<std::int64_t> all;
        for (const WarningData& warning : warningList())
            all.push_back(warning.uid);
        return all;
    }

    [[nodiscard]] bool inCity() const { return display().scene() == IN_CITY; }

    void followList()
    {
        const std::vector<std::int64_t> before = std::exchange(known_, uids());
        const auto isNew = [&before](std::int64_t uid) { return std::ranges::count(before, uid) == 0; };
        const bool anyNew = std::exchange(warned_, false) || std::ranges::any_of(known_, isNew);
        if (anyNew)
            showRings(true);
        if (anyNew || known_ != before)
            setAttackAlert(session().user.get<Alarm>().Image_ShowAertRedTag ||
                           display().scene() == ON_STORY_MAP || (inCity() && (anyNew || rim_.visible())));
    }

    void setAttackAlert(bool pulses)
    {
        attackAlertTime_.stop();
        if (!pulses || warningList().empty()) {
            rim_.stopActions();
            rim_.setVisible(false);
            return;
        }
        const Millis far = warningList().front().arrival.left(session().device.clock) -
                           (inCity() ? NEAR_IN_CITY : NEAR_ON_MAP);
        if (far > 0ms)
            pulse(3s, 0, 0.5f);
        attackAlertTime_ = after(far > 0ms ? far : 1s, [this] { pulse(1s, 0.2f, 1); });
    }

    void pulse(Seconds half, float faint, float strong)
    {
        if (!rim_.visible())
            rim_.setOpacity(strong);
        rim_.setVisible(true);
        rim_.stopActions();
        rim_.run(act::forever(act::sequence(act::fadeTo(half, faint), act::fadeTo(half, strong))));
    }

    void showRings(bool shown)
    {
        if (Node* const rings = display().find(RINGS))
            rings->setVisible(shown);
    }

    Node& rim_;
    std::vector<std::int64_t> known_;
    bool warned_ = false; // anew; it may be of a known march that was hurried
    Started attackAlertTime_;
};
const OnDisplay<AttackAlert> alert(IN_CITY | ON_WORLD_MAP | ON_CROSS_MAP | ON_STORY_MAP);

void addRings(Node& button)
{
    Node& rings = button.add(createAnimation("alarm", playButtonActivity));
    rings.setName(RINGS);
    rings.setZOrder(-1);
    rings.setPosition(button.bounds().centre());
}

void openList()
{
    session().user.get<Alarm>().Image_ShowAertRedTag = false;
    session().signals.raise(WarningsOpened{});
    openWarningView();
}

const DisplayButtons button({{.name = "Button_warning",
                              .place = DisplayPlace::Alarm,
                              .scenes = EVERYWHERE & ~ON_OCEAN,
                              .icon = "attack",
                              .open = openList,
                              .shows = [] { return !warningList().empty(); },
                              .made = addRings}});
const DisplayHints count({{"Button_warning", [] { return Hint::number(int(warningList().size())); }}});

} // namespace
} // namespace warnings
