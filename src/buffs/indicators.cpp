// On the head-up display: the first four buffs, and what a tapped one does.
#include "data/config/boosts.hpp"
#include "data/config/lord.hpp"
#include "data/player/buffs.hpp"
#include "display/display.hpp"
#include "game/actors/effects.hpp"

namespace {

// Higher than the frames go, which matters for sorting only: the icon's frame is cut down to
// HIGHEST_FRAME.
constexpr int DEBUFF_QUALITY = 9; // before all others
constexpr int HIGHEST_FRAME = 7;
constexpr EffectPlay SHINE{"huodong_donghua"};
constexpr float SHINE_SCALE = 0.15f;

// The common form of the three kinds of buff, so that sorting, icons and the info panel needn't
// know which table one came from.
struct ShownBuff
{
    std::string name;
    std::string desc;
    std::string icon;
    int quality = 0;
    EndTime end;
};

// Nothing for one that the tables lack.
std::optional<ShownBuff> lookOf(const OwnedBuff& buff)
{
    const Config& config = session().config;
    if (buff.type == BuffKind::Personal) {
        const BuffRow* const row = config.find(BuffId(buff.id));
        // A personal buff takes its name from the lord's property that it changes. If that
        // property isn't found, the buff is still shown, with an empty name.
        const LordInfoRow* const property = row ? config.all<LordInfoRow>().find(row->property()) : nullptr;
        if (row)
            return ShownBuff{property ? property->name : "", row->desc, row->icon, row->quality, buff.cd};
    } else if (buff.type == BuffKind::Debuff) {
        if (const DebuffRow* const row = config.find(DebuffId(buff.id)))
            return ShownBuff{row->name, row->desc, row->icon, DEBUFF_QUALITY, buff.cd};
    } else if (const FamilyBuffRow* const row = config.find(FamilyBuffId(buff.id))) {
        // Whatever is neither personal nor a debuff is looked up here. Quality 0 puts it behind
        // the others, and its frame is raised to 1.
        return ShownBuff{row->name, row->desc, row->icon, 0, buff.cd};
    }
    return std::nullopt;
}

std::vector<ShownBuff> shownBuffs()
{
    std::vector<ShownBuff> buffs;
    for (const OwnedBuff& buff : session().user.get<BuffsPart>().ownerBuffData)
        if (std::optional<ShownBuff> look = lookOf(buff))
            buffs.push_back(std::move(*look));
    // Highest quality first. Each icon builds this list for itself, so equal ones must keep the
    // order of the data; otherwise two icons could disagree on who comes third.
    std::ranges::stable_sort(buffs, std::greater(), &ShownBuff::quality);
    return buffs;
}

// Carries the buff itself and not its place, so the panel shows what was tapped even if the list
// shifts afterwards.
struct BuffTapped
{
    ShownBuff buff;
};

// One panel serves all the icons. They don't know it: a tap raises BuffTapped, and the panel
// listens for that and fills itself. A tap on the panel or a DisplayTapped hides it.
class BuffInfo : public DisplayPart
{
public:
    explicit BuffInfo(Display& theDisplay) : DisplayPart(theDisplay)
    {
        addTo(Holder::Above, "buffInfoShow");
        hide();
        widget("panel_buffInfoShow").onClick([this] { hide(); });
        on<DisplayTapped>([this](const DisplayTapped&) { hide(); });
        on<BuffTapped>([this](const BuffTapped& tapped) { setTouchBuffInfo(tapped.buff); });
    }

private:
    void hide() { setShown("panel_buffInfoShow", false); }

    void setTouchBuffInfo(const ShownBuff& buff)
    {
        setShown("panel_buffInfoShow", true);
        setPicture("buffInfoShow_icon", concat("icon/", buff.icon));
        setText("buffInfoShow_name", buff.name);
        setText("buffInfoShow_info", buff.desc);
        countDown("buffInfoShow_time", buff.end);
    }
};
const OnDisplay<BuffInfo> info(EVERYWHERE);

void addShine(Node& button)
{
    Node& shine = button.add(createAnimation("huodong_donghua-1", SHINE));
    shine.setScale(SHINE_SCALE);
    shine.setPosition({button.size().width / 2, button.size().height / 2});
}

// The place is a template argument, so the lambdas capture nothing. Places 0 to 3 get the orders
// 31 to 34, which keeps the icons in the order of the list.
template<std::size_t PLACE>
DisplayButton iconAt(std::string_view name)
{
    return {.name = name,
            .place = DisplayPlace::Buffs,
            .order = 31 + int(PLACE),
            .icon = "luck",
            .open =
                [] {
                    // The list is read afresh at the tap and may have become shorter since the
                    // icon was drawn; then nothing is raised.
                    if (const std::vector<ShownBuff> buffs = shownBuffs(); PLACE < buffs.size())
                        session().signals.raise(BuffTapped{buffs[PLACE]});
                },
            .shows = [] { return PLACE < shownBuffs().size(); },
            .face =
                [] {
                    // Relies on .shows having agreed for this place, as at() throws if the list is
                    // too short.
                    const ShownBuff buff = shownBuffs().at(PLACE);
                    // Keeps the quality within the frames: 0 becomes 1, and the 9 of a debuff
                    // becomes 7.
                    return ButtonFace{.picture = concat("icon/", buff.icon),
                                      .quality = std::clamp(buff.quality, 1, HIGHEST_FRAME)};
                },
            .made = addShine};
}

const DisplayButtons icons({iconAt<0>("Bg_buffshow1"), iconAt<1>("Bg_buffshow2"), iconAt<2>("Bg_buffshow3"),
                            iconAt<3>("Bg_buffshow4")});

} // namespace
