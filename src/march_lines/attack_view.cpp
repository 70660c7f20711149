#include "march_lines/attack_view.hpp"

#include "data/config_row.hpp"
#include "engine/draw/sprite.hpp"
#include "kit/chance.hpp"
#include "model/session.hpp"

namespace march_lines {

// How a figure of a formation fights.
struct SoliderAttackRow
{
    static const Table<SoliderAttackRow> TABLE;

    std::int64_t id = 0; // a soldier's; below 10 the model of a hero
    float dis = 0;       // from the target
    int aType = 0;       // 2: ranged
    float angle = 0;     // degrees between neighbours
    float speed = 0;     // of its run
    float attackSpeed = 1;
    double attackDelay = 0; // seconds between two attacks
    int attackId = 0;       // of what it throws, if it does
    int model = 0;          // of that: 1 is a picture, all others are animations
    float scale = 1;
    double effectSpeed = 0;   // seconds of the flight
    std::vector<Vec2> points; // where it begins, for each way to look

    void read(ConfigRow& in)
    {
        std::string packed;
        in("id", id)("dis", dis)("aType", aType)("angle", angle)("speed", speed);
        in("attackSpeed", attackSpeed)("attackDelay", attackDelay).optional("attackId", attackId);
        in.optional("model", model).optional("scale", scale).optional("effectSpeed", effectSpeed);
        in.optional("points", packed);
        for (const std::string_view point : split(packed, '|'))
            if (std::vector<float> xy; unpack(point, xy) && xy.size() == 2)
                points.push_back({xy[0], xy[1]});
        if (attackId > 0 && points.size() != DIR_RIGHT_BOTTOM)
            in.report("points", "needs one for each of the eight directions");
    }
};
const Table<SoliderAttackRow> SoliderAttackRow::TABLE("soliderAttack");

namespace {

constexpr float RADIS = 80; // of the target
constexpr float FORMATION_SCALE = 0.75f;
constexpr int IN_THE_AIR = 10'000;

void burst(Node& layer, const SoliderAttackRow& thrower, Vec2 place)
{
    const std::string name = concat("bing", thrower.id, "_effect");
    if (!Armature::exists(name))
        return;
    Armature& effect = layer.make<Armature>(name);
    effect.setPosition(place);
    effect.setZOrder(IN_THE_AIR);
    effect.setScale(0.7f);
    effect.setSpeed(1.5f);
    effect.play("effect", Armature::Repeat::Once);
    effect.onEnd([&effect] { effect.run(act::sequence(act::fadeOut(0.2s), act::removeSelf())); });
}

void castShadow(Node& layer, const SoliderAttackRow& thrower, Vec2 from, Vec2 to)
{
    const std::string name = concat("bing", thrower.id, "_shadow");
    if (!textures().has(name))
        return;
    Sprite& shadow = layer.make<Sprite>(name);
    shadow.setAnchor({0.5f, 0.5f});
    shadow.setPosition(from);
    shadow.setZOrder(-IN_THE_AIR);
    shadow.run(act::sequence(act::moveTo(Seconds(thrower.effectSpeed * 1.05), to), act::removeSelf()));
}

NodePtr makeProjectile(const SoliderAttackRow& thrower)
{
    const std::string name = concat("bing", thrower.attackId, "_media");
    if (thrower.model != 1) {
        auto animation = std::make_unique<Armature>(name);
        animation->play("media");
        return animation;
    }
    auto picture = std::make_unique<Sprite>(name);
    picture->setAnchor({0.5f, 0.5f});
    return picture;
}

// It flies in an arc, a picture with its point ahead, and bursts on the target.
void launch(Node& layer, const SoliderAttackRow& thrower, Vec2 from, Vec2 to)
{
    constexpr float HEIGHT = 150;
    const Vec2 way = to - from;
    Vec2 peak{way.x / 2, way.y + HEIGHT * (2 - way.y / std::max(1.f, way.length())) / 2};
    peak = from + peak + Vec2{0, peak.y <= 0 ? 100.f : 0};

    Node& projectile = layer.add(makeProjectile(thrower));
    projectile.setName("SoliderAttackEffect");
    projectile.setScale(thrower.scale);
    projectile.setPosition(from);
    projectile.setZOrder(IN_THE_AIR);
    const Seconds flight(thrower.effectSpeed);
    projectile.run(act::sequence(act::bezierTo(flight, peak, peak, to),
                                 act::call([&layer, &thrower, to] { burst(layer, thrower, to); }),
                                 act::removeSelf()));
    if (thrower.model != 1)
        return;
    projectile.setRotation(-getAngle(from, peak));
    projectile.run(act::animate(flight, [oldPos = from](Node& node, float) mutable {
        if (node.position() != oldPos)
            node.setRotation(-getAngle(std::exchange(oldPos, node.position()), node.position()));
    }));
}

} // namespace

// One attacker.
class SoliderAdvance : public Node
{
public:
    SoliderAdvance(const Actor& model, const SoliderAttackRow& row, Vec2 target)
        : Node("SoliderAdvance"), row_(row), target_(target), figure_(static_cast<Actor&>(add(model.clone())))
    {
        setScale(FORMATION_SCALE);
        setPosition(model.position() * FORMATION_SCALE);
        figure_.setPosition({});
    }

    // `fromCentre` is its place in the half circle, counted from the middle.
    void palyAttack(int fromCentre, float marchAngle)
    {
        const float needed = row_.dis + (row_.aType == 2 ? 0 : RADIS);
        const Vec2 stand = circular(target_, std::min(needed, distance(position(), target_)),
                                    marchAngle + float(fromCentre) * row_.angle + 180);
        setZOrder(-int(stand.y));
        figure_.doAction(MANI_STATE_MOVE, getDirPTP(position(), stand));
        run(act::sequence(act::moveTo(Seconds(distance(position(), stand) / row_.speed), stand),
                          act::call([this] { startAttack(); })));
    }

private:
    void startAttack()
    {
        constexpr double LETS_GO = 0.55; // of the movement
        const std::optional<Facing> facing = getDirPTP(position(), target_);
        if (!figure_.has(concat(MANI_STATE_ATTACK, 1)))
            return charge(facing);
        figure_.doAction(MANI_STATE_ATTACK, facing);
        figure_.setSpeed(row_.attackSpeed);
        const Seconds length = figure_.length() / row_.attackSpeed;
        run(act::sequence(act::delay(length * LETS_GO), act::call([this] { shoot(); }),
                          act::delay(length * (1 - LETS_GO)),
                          act::call([this] { figure_.doAction(MANI_STATE_IDLE); }),
                          act::delay(Seconds(row_.attackDelay)), act::call([this] { startAttack(); })));
    }

    // Heroes strike no blows: they ride at the enemy and draw back.
    void charge(std::optional<Facing> facing)
    {
        const Vec2 lunge = (target_ - position()) * 0.3f;
        figure_.doAction(MANI_STATE_MOVE, facing);
        run(act::forever(act::sequence(act::moveBy(0.2s / row_.attackSpeed, lunge, ease::quadIn),
                                       act::moveBy(0.6s / row_.attackSpeed, -lunge, ease::sineInOut),
                                       act::delay(Seconds(row_.attackDelay)))));
    }

    void shoot()
    {
        if (row_.attackId <= 0)
            return;
        launch(*parent(), row_, position() + row_.points[std::size_t(figure_.direction() - DIR_BOTTOM)],
               target_);
        castShadow(*parent(), row_, position(), target_);
    }

    const SoliderAttackRow& row_;
    const Vec2 target_;
    Actor& figure_;
};

SoliderAttackView::SoliderAttackView(const TroopsAniNode& formation, Vec2 origin, Vec2 target)
    : Node("SoliderAttackView"), angle_(getAngle(origin, target))
{
    setPosition(getNewOriPoint(origin, target, DIS));
    setVisible(false);
    const auto enlist = [this, tag = target - position()](const Actor& model, std::int64_t id) {
        if (const SoliderAttackRow* const row = session().config.all<SoliderAttackRow>().find(id))
            disTance_[row->dis].push_back(&make<SoliderAdvance>(model, *row, tag));
    };
    for (const TroopsAniNode::Slot& unit : formation.troops())
        enlist(*unit.model, unit.id);
    if (const auto& hero = formation.general())
        enlist(*hero->model, hero->id == 2 || hero->id == 6 ? hero->id : 5);
}

void SoliderAttackView::playActtack()
{
    setVisible(true);
    for (const auto& [dis, attackers] : disTance_) {
        const int count = int(attackers.size());
        const int centre = (count + 1) / 2 + (count % 2 == 0 ? getRandom(2) - 1 : 0);
        const std::vector<int> slots = randomArray(count);
        for (std::size_t i = 0; i < attackers.size(); ++i)
            attackers[i]->palyAttack(slots[i] - centre, angle_);
    }
}

} // namespace march_lines
