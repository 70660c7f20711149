#include "game/actors/formation.hpp"

#include "data/config/heroes.hpp"
#include "data/config/troops.hpp"
#include "game/actors/effects.hpp"
#include "game/exped_load_bar.hpp"
#include "kit/chance.hpp"
#include "kit/form.hpp"
#include "model/session.hpp"

#include <set>

namespace {

using Slot = TroopsAniNode::Slot;

constexpr float FIGURE_SCALE = 1.25f; // figures are drawn for the city, where the camera is closer
constexpr float GENERAL_SCALE = 1.1f;
constexpr float BEHIND_GENERAL = 90;
constexpr std::int64_t INFANTRY = 104;

// How a kind stands when it marches alone, and as one row among others.
struct Pattern
{
    SoldierKind kind;
    std::int64_t figure;
    int files;
    int rows;
    Vec2 gap;
    int mixedFiles;
    float mixedDepth; // up to the next row
};
constexpr Pattern PATTERNS[]{{SoldierKind::Cavalry, 210, 3, 2, {40, 60}, 3, 60},
                             {SoldierKind::Infantry, INFANTRY, 3, 3, {30, 30}, 4, 40},
                             {SoldierKind::Archers, 301, 3, 3, {30, 40}, 4, 40}};

void addRow(std::vector<Slot>& slots, const Pattern& pattern, int files, float y)
{
    for (int file = 0; file < files; ++file)
        slots.push_back({pattern.figure, {(float(file) - float(files - 1) / 2) * pattern.gap.x, y}});
}

std::vector<Slot> layOut(const std::vector<SoldierId>& army, float y)
{
    constexpr std::int64_t SIEGE = 403;
    if (army.empty())
        return {{INFANTRY, {0, y}, 0.9f}};
    std::set<SoldierKind> kinds;
    for (const SoldierId soldier : army)
        kinds.insert(session().config[soldier].bigType);
    const bool alone = kinds.size() == 1;

    std::vector<Slot> slots;
    for (const Pattern& pattern : PATTERNS) {
        if (!kinds.contains(pattern.kind))
            continue;
        for (int row = 0; row < (alone ? pattern.rows : 1); ++row)
            addRow(slots, pattern, alone ? pattern.files : pattern.mixedFiles,
                   y + float(row) * pattern.gap.y);
        y += pattern.mixedDepth;
    }
    if (!kinds.contains(SoldierKind::Siege))
        return slots;
    if (alone)
        return {{SIEGE, {40, y}}, {SIEGE, {-40, y}}, {SIEGE, {0, y + 90}}};
    slots.push_back({SIEGE, {0, y + 40}, 1.2f});
    return slots;
}

float servantModalScale(int modal)
{
    return modal == 2 ? 1.1f : modal == 5 || modal == 6 ? 0.9f : 1;
}

// Where a place of a formation that goes down the screen lies when it goes that way. Its rows lie on the
// slanted ground, and never straight up the screen, where each would hide the next.
Vec2 turned(Vec2 place, Vec2 way)
{
    constexpr float LEAST_SLANT = 0.5f;
    if (way == Vec2{})
        return place;
    const Vec2 back = -way / way.length();
    Vec2 across{2 * back.y, -back.x / 2};
    across = across / across.length();
    across.x = std::copysign(std::max(std::abs(across.x), LEAST_SLANT), across.x);
    return across * place.x + back * place.y;
}

// The lower one hides the higher one.
void stand(Node& figure, Vec2 place)
{
    figure.setPosition(place);
    figure.setZOrder(-int(place.y));
}

std::string godModelOf(SoldierId godGeneral)
{
    return concat("god_modal_", session().config[godGeneral].icon);
}

} // namespace

HeroId getHeroInTroopsFront(const std::vector<HeroId>& heroes)
{
    return !heroes.empty() && session().config.find(heroes.front()) ? heroes.front() : HeroId();
}

// --- An army ---

TroopsAniNode::TroopsAniNode(HeroId hero, const std::optional<std::vector<SoldierId>>& armys,
                             SoldierId godGeneral)
    : Node("troopsNode")
{
    const Config& config = session().config;
    if (const HeroRow* const row = config.find(hero)) {
        general_ = Slot{.id = row->modal, .scale = GENERAL_SCALE * servantModalScale(row->modal)};
        addModel(*general_, PoolKind::HERO_MODEL, concat("servant_modal_", row->modal));
    }
    if (config.find(godGeneral))
        make<Actor>(godModelOf(godGeneral));
    if (armys)
        troops_ = layOut(*armys, general_ ? BEHIND_GENERAL : 0);
    for (Slot& slot : troops_)
        addModel(slot, PoolKind::ARMY_MODEL, concat("bing_", config[SoldierId(slot.id)].icon));
}

void TroopsAniNode::addModel(Slot& slot, PoolKind kind, std::string_view armature)
{
    NodePtr pooled = getGlobalPoolItem({kind, slot.id});
    slot.model = pooled ? &static_cast<Actor&>(add(std::move(pooled))) : &make<Actor>(armature);
    slot.model->setScale(slot.scale * FIGURE_SCALE);
    stand(*slot.model, slot.place);
}

void TroopsAniNode::setAniPosition(Vec2 origin, Vec2 destination)
{
    for (const Slot& slot : troops_)
        stand(*slot.model, turned(slot.place, destination - origin));
}

void TroopsAniNode::doAction(std::string_view action, std::optional<Facing> direction)
{
    for (const NodePtr& model : children())
        static_cast<Actor&>(*model).doAction(action, direction);
}

void TroopsAniNode::purge()
{
    for (const Slot& slot : std::exchange(troops_, {}))
        addGlobalPoolItem({PoolKind::ARMY_MODEL, slot.id}, slot.model->detach());
    if (const std::optional<Slot> slot = std::exchange(general_, std::nullopt))
        addGlobalPoolItem({PoolKind::HERO_MODEL, slot->id}, slot->model->detach());
}

// --- A side of a god-generals' battle ---

namespace {

constexpr Vec2 GROUP_PLACES[]{{-80, 130}, {80, 130}, {-80, 260}, {80, 260}, {-80, 390}, {80, 390}};
constexpr int HERO_ORDER = 1000; // above all groups, whose order is by their height

} // namespace

HeroTroopsAniNode::HeroTroopsAniNode(SoldierId godGeneral, Vec2 ori, Vec2 tag)
    : Node("heroTroopsNode"), ori_(ori), tag_(tag), heroNode_(make<Node>("heroNode"))
{
    heroNode_.setZOrder(HERO_ORDER);
    if (!session().config.find(godGeneral))
        return;
    heroAni_ = &heroNode_.make<Actor>(godModelOf(godGeneral));
    heroAni_->setVisible(false);
}

void HeroTroopsAniNode::addGroup(const Army& army)
{
    const Vec2 place = turned(GROUP_PLACES[groups_.size()], tag_ - ori_);
    auto& troops = make<TroopsAniNode>(HeroId(), army.soldiers);
    troops.setAniPosition(ori_, tag_);
    troops.setScale(0.8f);
    stand(troops, place);
    groups_.push_back({&troops, nullptr});
    if (army.name.empty())
        return;
    Node& plate = add(loadLayout("marchOwner"));
    showOwnerPlate(plate, army.name, army.flag);
    plate.setAnchor({0.5f, 0.5f});
    plate.setPosition(place + Vec2{-20, 90});
    plate.setZOrder(HERO_ORDER + 1);
    groups_.back().plate = &plate;
}

void HeroTroopsAniNode::addArmys(const std::vector<Army>& armies)
{
    while (groups_.size() < std::min(armies.size(), std::size(GROUP_PLACES)))
        addGroup(armies[groups_.size()]);
}

void HeroTroopsAniNode::armyMoveEffect()
{
    constexpr SoldierId FILLER{1085};
    addArmys(std::vector(std::size(GROUP_PLACES), Army{.soldiers = {FILLER}}));
}

void HeroTroopsAniNode::doAction(std::string_view action, std::optional<Facing> direction)
{
    if (heroAni_)
        heroAni_->doAction(action, direction);
    for (const Group& group : groups_)
        group.troops->doAction(action, direction);
}

void HeroTroopsAniNode::heroOutAni()
{
    for (const auto& [half, order] :
         {std::pair(heroTopPlay, HERO_ORDER + 1), {heroBottomPlay, HERO_ORDER - 1}}) {
        Armature& burst = add(createAnimation("godBurst", half));
        burst.setSpeed(0.6f);
        burst.setZOrder(order);
    }
}

void HeroTroopsAniNode::armyMove(Seconds time, float degrees)
{
    const auto advance = [time, degrees](Node& node, float way) {
        node.run(act::moveBy(time, circular({}, way, degrees)));
    };
    advance(heroNode_, 50);
    for (const Group& group : groups_) {
        advance(*group.troops, 210);
        if (group.plate)
            advance(*group.plate, 160);
    }
}
