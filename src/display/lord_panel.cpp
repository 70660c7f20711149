// The display's upper edge: who the lord is, and what he has.
#include "data/number_text.hpp"
#include "data/player/army.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "game/coordinates.hpp"
#include "kit/era_text.hpp"
#include "kit/fraction.hpp"
#include "kit/icons.hpp"
#include "model/lord.hpp"

#include <map>
#include <utility>

namespace {

constexpr Seconds ROLL(0.8);
constexpr int ROLLS = 0x2011; // the key of the action

std::string coordinates(const HomePart& home)
{
    return home.x == 0 && home.y == 0 ? "(-,-)" : coordinatesText({home.x, home.y});
}

class LordPanel : public DisplayPart
{
public:
    explicit LordPanel(Display& display) : DisplayPart(display)
    {
        if (display.scene() != IN_CITY) // a map tells where it looks, and under the same name
            the<Node>("userInfoBtn/coord").remove();
        keepFresh([this] {
            showLord();
            showVip();
            showWealth();
            if (!session().user.lord.uid)
                amounts_.clear(); // nobody's: the server hasn't told yet
        });
    }

private:
    void showLord()
    {
        const Player& user = session().user;
        setText("uname", user.lord.name);
        setText("ulevel", concat(user.lord.lv));
        roll("grade", user.lord.grade, numberText);
        if (display().scene() == IN_CITY)
            setText("coord", coordinates(user.home));
        the<Bar>("LoadingBar_experience").setPercent(percentOf(user.lord.exp, experienceNeeded()));
        setShown("LoadingBar_energy", user.wealth.maxPower > 0);
        the<Bar>("LoadingBar_energy").setPercent(percentOf(user.wealth.currentPower, user.wealth.maxPower));
        setPicture("age_icon", eraIcon(getCenterBuildingTime()));
        const HeroId face = lordsFace();
        setShown("Image_mainRoleIcon", !face);
        setShown("Image_heroFace", bool(face));
        if (face)
            setPicture("Image_heroFace", getServantHeadIcon(face));
    }

    // Lit for as long as its time runs.
    void showVip()
    {
        const VipPart& vip = session().user.vip;
        const Millis left = vip.vipTime.left(session().device.clock);
        const bool active = left > 0ms;
        setText("vip", concat(tr("VIPVIEW_TITLE"), ' ', vip.vip));
        the<Text>("vip").setColourName(active ? "bright" : "cream");
        the<Image>("icon_vip").setGrey(!active);
        vipEnds_ = active ? after(left, [this] { showVip(); }) : Started();
    }

    void showWealth()
    {
        const WealthPart& wealth = session().user.wealth;
        roll("food", wealth.stock.food, shortNumber);
        const bool hunger = wealth.stock.food <= 0 && session().user.get<ArmyPart>().costFood > 0;
        the<Text>("food").setColourName(hunger ? "light-red" : "cream");
        roll("lumber", wealth.stock.wood, shortNumber);
        roll("stone", wealth.stock.stone, shortNumber);
        roll("gold", wealth.stock.gold, shortNumber);
        roll("diamond", wealth.diamond, numberText);
        setText("farmer", fraction(wealth.idlefarmer(), wealth.maxfarmer));
        the<Text>("farmer").setColourName(wealth.idlefarmer() > 0 ? "cream" : "light-red");
    }

    // What he has runs up or down to its new amount.
    void roll(std::string_view name, std::int64_t amount, std::string (*words)(std::int64_t))
    {
        auto& text = the<Text>(name);
        const auto [place, first] = amounts_.try_emplace(name, amount);
        const std::int64_t former = std::exchange(place->second, amount);
        if (first)
            text.setText(words(amount));
        if (former == amount)
            return;
        text.run(act::animate(
                     ROLL,
                     [former, amount, words](Node& node, float done) {
                         const auto way = std::int64_t(double(amount - former) * done);
                         static_cast<Text&>(node).setText(words(done < 1 ? former + way : amount));
                     },
                     ease::quadOut),
                 ROLLS);
    }

    std::map<std::string_view, std::int64_t> amounts_;
    Started vipEnds_;
};
const OnDisplay<LordPanel> lordPanel(EVERYWHERE);

} // namespace
