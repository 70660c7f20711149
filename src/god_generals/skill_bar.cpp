// The active skills: their button on the display, the bar that slides up, and the window that uses one.
#include "data/config/buildings.hpp"
#include "data/number_text.hpp"
#include "data/texts.hpp"
#include "display/display.hpp"
#include "display/part.hpp"
#include "engine/scene/action.hpp"
#include "game/coordinates.hpp"
#include "game/hero_details.hpp"
#include "game/row_names.hpp"
#include "god_generals/hall.hpp"
#include "kit/pointer.hpp"
#include "kit/time_text.hpp"
#include "kit/tips.hpp"
#include "net/msg/forts.hpp"

namespace god_generals {
namespace {

constexpr unsigned SCENES = IN_CITY | ON_WORLD_MAP | ON_CROSS_MAP;

// The skill's own words, with the values of its kind; nothing where one of them is missing.
std::optional<std::string> successText(const GodSkillRow& skill, const Json& c)
{
    const BuildingRow* const building = session().config.find(BuildingId(c["buildId"].toInt()));
    const SoldierRow* const soldier = session().config.find(SoldierId(c["soilderId"].toInt()));
    const double seconds = c["time"].toNumber() / 1000, hours = seconds / 3600;
    const std::string nums = numberText(c["nums"].toInt());
    const auto given = [](bool known, std::string text) {
        return known ? std::optional(text) : std::nullopt;
    };
    // clang-format off
    switch (skill.typeId) {
    case 92: case 93: case 94: case 95: case 96: case 104: case 105: case 110: case 111:
        return skill.suctips;
    case 106: case 107: case 109:
        return building ? given(c.has("time"), formatText(skill.suctips, {building->name, hours})) : std::nullopt;
    case 102: case 103:
        return soldier ? given(c.has("nums"), formatText(skill.suctips, {nums, soldier->name})) : std::nullopt;
    case 108:
        return given(c.has("time"), formatText(skill.suctips, {hours}));
    case 90: case 91: case 97: case 98: case 99: case 100:
        return given(c.has("nums"), formatText(skill.suctips, {nums}));
    case 101:
        return given(c.has("nums") && c.has("time"), formatText(skill.suctips, {nums, seconds}));
    default:
        return {};
    }
    // clang-format on
}

void heroSkillNoticeInfo(const Content& c)
{
    const GodSkillRow* const skill = session().config.find(GodSkillId(c["skillId"].toInt()));
    if (!skill)
        return;
    if (c["success"].toBool())
        showTips(successText(*skill, c).value_or(tr("HEROSKILLUSE_SUCCESS")));
    else
        showTips(skill->failtips.empty() ? tr("HEROSKILLUSE_FAILED") : skill->failtips, Tip::Red);
}

class FortHeroUseSkillView : public Screen
{
public:
    explicit FortHeroUseSkillView(const GodSkillTime& entry)
        : Screen("Layer_HeroUseSkillView", {.popIn = "bg"})
    {
        const GodSkillRow& skill = session().config[entry.id];
        setText("Text_title", skill.skillname);
        setText("Text_desc", skill.skilldesc);
        setPicture("Image_skill", godSkillIcon(skill));
        setText("Text_cdTips", tr("LABEL_AND_VALUE", tr("LAYER_HEROUSESKILLVIEW_TEXT_CDTIPS"),
                                  formartSecTime(skill.coldtime)));
        setHeroSkillStars(the("Panel_star"), skill.star);
        showReady(entry.end.over(session().device.clock));
        countDown("Text_countDown", entry.end, [this] { showReady(true); });
        onClick("Button_use",
                [this, id = int(entry.id.number())] { send(msg::worldUseSkill(id), {.closes = true}); });
        on(MsgCode::WORLD_POINT, [](const Content& c) {
            if (c["fromSkill"].toInt() == 1)
                jumpToPlace({readTile(c), mapKindOf(c)});
        });
    }

private:
    void showReady(bool ready)
    {
        setShown("Text_countDown", !ready);
        setShown("Text_cdTips", ready);
        setActive("Button_use", ready);
    }
};

// A touch beside the bar sends it away, and goes on to what lies there.
class FortHeroSkillPanel : public Screen
{
public:
    FortHeroSkillPanel() : Screen("Layer_HeroSkillsPanel")
    {
        setSwallowing(false);
        after(0.5s, [this] { setEnabled(true); }); // the tap that led here may be a double one
        onClick("Button_left", [this] { scrollBy(-1); });
        onClick("Button_right", [this] { scrollBy(1); });
        slots().onScroll([this](Vec2) { showArrows(); });
        slots().onTap([](int index) {
            if (index < std::ssize(book().heroSkillList))
                open<FortHeroUseSkillView>(book().heroSkillList[std::size_t(index)]);
        });
        keepFresh([this] {
            slots().show(std::max(LEAST_SLOTS, int(book().heroSkillList.size())), setCellInfo);
            showArrows();
        });
        bar().setVisible(false);
        after(0.05s, [this] { openHeroSkillAnim(); });
    }

    Answer touch(Touch& touch) override
    {
        const bool isBeside = !bar().boundsOnStage().contains(touch.position);
        if (touch.phase == Phase::Began && isBeside && !std::exchange(leaves_, true)) {
            bar().run(act::moveBy(SLIDING_OUT, {0, -WAY}));
            after(SLIDING_OUT, [this] { close(); });
        }
        return Answer::Pass;
    }

private:
    static constexpr int LEAST_SLOTS = 6;
    static constexpr float WAY = 250, SLOT = 128;
    static constexpr Seconds SLIDING_IN{0.2}, SLIDING_OUT{0.1};

    [[nodiscard]] Node& bar() const { return the<Node>("Panel_heroSkill"); }
    [[nodiscard]] TableView& slots() const { return the<TableView>("Panel_skillScoll"); }

    void openHeroSkillAnim()
    {
        showArrows();
        bar().setVisible(true);
        bar().setPosition(bar().position() - Vec2{0, WAY});
        bar().run(act::moveBy(SLIDING_IN, {0, WAY}));
    }

    static void setCellInfo(Node& node, int index)
    {
        const Form slot(node);
        const bool filled = index < std::ssize(book().heroSkillList);
        slot.setShown("Panel_locked", !filled);
        slot.setShown("Panel_unlocked", filled);
        if (!filled)
            return;
        const GodSkillTime& entry = book().heroSkillList[std::size_t(index)];
        slot.setPicture("Image_skill", godSkillIcon(session().config[entry.id]));
        setHeroSkillStars(slot.the("Panel_stars"), session().config[entry.id].star);
        slot.setShown("Image_skillCD", !entry.end.over(session().device.clock));
        slot.countDown("Text_countDown", entry.end, [slot] { slot.setShown("Image_skillCD", false); });
    }

    void scrollBy(float count) { slots().scrollTo(slots().offset() + Vec2{count * SLOT, 0}, SLIDING_IN); }

    void showArrows()
    {
        setActive("Button_left", slots().offset().x > 0);
        setActive("Button_right", !slots().atEnd());
    }

    bool leaves_ = false;
};

class SkillNews : public DisplayPart
{
public:
    explicit SkillNews(Display& shown) : DisplayPart(shown), hasSkills_(book().heroSkillStatus)
    {
        on(MsgCode::HERO_SKILL_NOTICE, heroSkillNoticeInfo);
        on(MsgCode::WORLD_FORT_HERO_SKILL_LIST, [](const Content&) { openOnce<FortHeroSkillPanel>(); });
        on(MsgCode::WORLD_FORT_HERO_OPEN_SKILL, [this](const Content& c) {
            if (c["hss"].toInt() == 1 && !std::exchange(hasSkills_, true))
                setHeroSkillStatus();
        });
    }

private:
    // The first skill flies to the place of its button.
    void setHeroSkillStatus()
    {
        closeHall();
        the<Node>("Button_heroSkill").setOpacity(0);
        after(0.05s, [this] { // the button has found its place by then
            constexpr Seconds FLIGHT{1.2};
            Panel& icon = display().add(loadLayout("godSkillFlight"));
            icon.setAnchor({0.5f, 0.5f});
            icon.setPosition({display().size().width / 2, display().size().height / 2});
            icon.run(
                act::sequence(act::moveTo(FLIGHT, the<Node>("Button_heroSkill").boundsOnStage().centre()),
                              act::removeSelf()));
            after(FLIGHT, [this] {
                the<Node>("Button_heroSkill").setOpacity(1);
                pointAt(Form(the<Node>("Button_heroSkill")).the<Node>("Button_open"));
            });
        });
    }

    bool hasSkills_;
};

// The button is locked meanwhile. The bar opens on any list, asked for or not.
void askForSkills()
{
    askInScene(msg::worldSkillList(), [](const Content&) {});
}

const OnDisplay<SkillNews> news(SCENES);
const DisplayButtons button({{.name = "Button_heroSkill",
                              .place = DisplayPlace::Tools,
                              .order = 40,
                              .scenes = SCENES,
                              .icon = "star-bright",
                              .caption = "IMG_CITY_SKILL"_key,
                              .open = askForSkills,
                              .shows = [] { return book().heroSkillStatus; }}});

const NamesRows skillNames(CfgType::HERO_SKILL, nameIn<GodSkillRow, &GodSkillRow::skillname>);
const NamesRows bookNames(CfgType::HERO_BOOK_TYPE, nameIn<HeroBookRow, &HeroBookRow::herobookname>);

} // namespace
} // namespace god_generals
