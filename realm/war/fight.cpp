#include "realm/war/fight.hpp"

#include "rules/heroes.hpp"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace realm::war {
namespace {

constexpr int MOST_ROUNDS = 40;
constexpr std::int64_t FINE = 100;        // figures are kept in hundredths
constexpr std::int64_t WHOLE = 1000;      // and shares in thousandths
constexpr std::int64_t RUNS_AT = 200;     // of its health
constexpr std::int64_t HUNGER = 250;      // off attack and defence
constexpr std::int64_t IN_THE_REAR = 500; // of the blows that would fall on who fights from afar
constexpr std::int64_t UPPER_HAND = 300;  // on the blows of a line against the one that it beats
constexpr std::int64_t HERO_WORTH = 5;    // a hero fights like so many of his figures

std::int64_t shareOf(std::int64_t amount, std::int64_t part, std::int64_t whole)
{
    __extension__ using Wide = __int128;
    return whole == 0 ? 0 : std::int64_t(Wide(amount) * part / whole);
}

std::int64_t thousandths(double share)
{
    return std::llround(share * WHOLE);
}

// A stack, a hero or a tower in the field.
struct Unit
{
    std::size_t party = 0;
    const SoldierRow* row = nullptr; // none for heroes and towers
    std::int64_t count = 0;
    std::int64_t attack = 0;
    std::int64_t defense = 0;
    std::int64_t hp = 0; // 0 for what can't be hit
    std::int64_t wall = 0;
    bool shoots = false;
    bool isOne = false;

    std::int64_t suffered = 0;
    std::int64_t dealt = 0;
    std::int64_t kills = 0;

    [[nodiscard]] std::int64_t fallen() const { return hp == 0 ? 0 : suffered / hp; }
    [[nodiscard]] std::int64_t losses() const { return isOne ? suffered / FINE : fallen(); }
    [[nodiscard]] std::int64_t health() const { return count * hp - suffered; }
    [[nodiscard]] SoldierKind kind() const { return row ? row->bigType : SoldierKind::None; }
    [[nodiscard]] std::int64_t exposure() const
    {
        return shoots && kind() != SoldierKind::Trap ? shareOf(health(), IN_THE_REAR, WHOLE) : health();
    }
};
using Side = std::vector<Unit>;

Unit stackOf(const Config& config, const Party& party, const SoldierRow& row, std::int64_t count)
{
    const SoldierBonus bonus = bonusOf(config, row, party.properties);
    const std::int64_t spirit = party.isHungry && !row.isTrap() ? WHOLE - HUNGER : WHOLE;
    const auto raised = [](int figure, double share) {
        return std::max<std::int64_t>(1, shareOf(figure * FINE, WHOLE + thousandths(share), WHOLE));
    };
    return {.row = &row,
            .count = count,
            .attack = shareOf(raised(row.attack, bonus.attack), spirit, WHOLE),
            .defense = shareOf(raised(row.defense, bonus.defense), spirit, WHOLE),
            .hp = raised(row.hp, bonus.hp),
            .wall = party.wall * WHOLE / 100,
            .shoots = row.atkRange > 1 || row.isTrap(),
            .isOne = party.isOne};
}

// For each party its stacks, then its heroes, then its tower.
Side muster(const Config& config, std::span<const Party> parties)
{
    Side side;
    for (std::size_t index = 0; index < parties.size(); ++index) {
        const Party& party = parties[index];
        const auto add = [&](Unit unit) {
            unit.party = index;
            side.push_back(unit);
        };
        for (const auto& [kind, count] : party.soldiers)
            add(stackOf(config, party, config[kind], count));
        for (const ServantData& hero : party.heroes) {
            const HeroAttributes worth = getAttribute(config, hero.id, hero.lv, hero.step);
            add({.count = HERO_WORTH,
                 .attack = worth.attack * FINE,
                 .defense = worth.defense * FINE,
                 .hp = worth.hp * FINE});
        }
        add({.count = party.tower.shots, .attack = party.tower.attack * FINE, .shoots = true});
    }
    return side;
}

std::int64_t sum(const Side& side, const auto& figure)
{
    return std::transform_reduce(side.begin(), side.end(), std::int64_t(0), std::plus(), figure);
}

// The share of its soldiers' health that a side has left.
std::int64_t standing(const Side& side)
{
    return shareOf(WHOLE, sum(side, [](const Unit& unit) { return unit.row ? unit.health() : 0; }),
                   sum(side, [](const Unit& unit) { return unit.row ? unit.count * unit.hp : 0; }));
}

std::int64_t skillOf(const Config& config, const Unit& unit, const Unit& enemy,
                     double SoldierSkillRow::*figure)
{
    std::int64_t share = 0;
    if (unit.row)
        for (const SoldierSkillId id : unit.row->skill)
            if (const SoldierSkillRow& skill = config[id];
                skill.against == SoldierKind::None || skill.against == enemy.kind())
                share += thousandths(skill.*figure);
    return share;
}

bool beats(SoldierKind one, SoldierKind other)
{
    using enum SoldierKind;
    return (one == Infantry && other == Cavalry) || (one == Cavalry && other == Archers) ||
           (one == Archers && other == Infantry);
}

// Of one soldier. As much defence as attack halves it.
std::int64_t blow(const Config& config, const Unit& striker, const Unit& target)
{
    const std::int64_t wall = striker.kind() == SoldierKind::Siege ? 0 : target.wall;
    const std::int64_t attack =
        shareOf(striker.attack, WHOLE + skillOf(config, striker, target, &SoldierSkillRow::attack), WHOLE);
    const std::int64_t defense = shareOf(
        target.defense, WHOLE + wall + skillOf(config, target, striker, &SoldierSkillRow::defense), WHOLE);
    const std::int64_t damage = shareOf(attack, attack, attack + defense);
    return beats(striker.kind(), target.kind()) ? shareOf(damage, WHOLE + UPPER_HAND, WHOLE) : damage;
}

// Each unit spreads its blows over the enemy as it stood when the round began. Where they are more
// than it can suffer, each counts for its part.
void strike(const Config& config, const Side& before, Side& side, const Side& enemyBefore, Side& enemy,
            bool onlyShots)
{
    const std::int64_t front = sum(enemyBefore, [](const Unit& unit) { return unit.exposure(); });
    for (std::size_t j = 0; j < enemy.size(); ++j) {
        std::vector<std::int64_t> aimed(side.size());
        for (std::size_t i = 0; i < side.size(); ++i)
            if (const std::int64_t strikers = before[i].count - before[i].fallen();
                strikers > 0 && (side[i].shoots || !onlyShots))
                aimed[i] =
                    shareOf(strikers * blow(config, side[i], enemy[j]), enemyBefore[j].exposure(), front);
        std::int64_t blows = std::reduce(aimed.begin(), aimed.end());
        std::int64_t damage = std::min(blows, enemy[j].health());
        enemy[j].suffered += damage;
        for (std::size_t i = 0; i < side.size(); ++i) {
            const std::int64_t part = shareOf(damage, aimed[i], blows);
            side[i].dealt += enemy[j].row ? part : 0;
            blows -= aimed[i];
            damage -= part;
        }
    }
}

// The enemy's losses go to the units by the damage that they did, and add up exactly.
void creditKills(Side& side, const Side& enemy)
{
    const std::int64_t fallen = sum(enemy, [](const Unit& unit) { return unit.row ? unit.losses() : 0; });
    const std::int64_t all = sum(side, [](const Unit& unit) { return unit.dealt; });
    std::int64_t dealt = 0, credited = 0;
    for (Unit& unit : side) {
        dealt += unit.dealt;
        unit.kills = shareOf(fallen, dealt, all) - credited;
        credited += unit.kills;
    }
}

std::vector<PartyOutcome> outcomeOf(const Side& side, std::span<const Party> parties)
{
    std::vector<PartyOutcome> outcomes(parties.size());
    for (const Unit& unit : side) {
        const Party& party = parties[unit.party];
        PartyOutcome& outcome = outcomes[unit.party];
        outcome.damage += unit.dealt / FINE;
        if (unit.row) {
            const std::int64_t fallen = unit.fallen();
            const std::int64_t dead =
                unit.row->isTrap() ? fallen : shareOf(fallen, 100 - party.woundedPercent, 100);
            outcome.stacks[unit.row->id] = {unit.count - fallen, fallen - dead, dead, unit.kills};
        } else if (outcome.heroKills.size() < party.heroes.size()) {
            outcome.heroKills.push_back(unit.kills);
        } else {
            outcome.towerKills = unit.kills;
        }
    }
    return outcomes;
}

} // namespace

SoldierCounts PartyOutcome::count(std::int64_t Fate::*column) const
{
    SoldierCounts counts;
    for (const auto& [kind, fate] : stacks)
        if (fate.*column > 0)
            counts[kind] = fate.*column;
    return counts;
}

std::int64_t PartyOutcome::kills() const
{
    return std::reduce(heroKills.begin(), heroKills.end(), towerKills + sumOf(count(&Fate::kills)));
}

Outcome fight(const Config& config, std::span<const Party> attackers, std::span<const Party> defenders)
{
    Side attack = muster(config, attackers), defence = muster(config, defenders);
    for (int round = 0; round <= MOST_ROUNDS && std::min(standing(attack), standing(defence)) > RUNS_AT;
         ++round) {
        const Side attackBefore = attack, defenceBefore = defence;
        strike(config, attackBefore, attack, defenceBefore, defence, round == 0);
        strike(config, defenceBefore, defence, attackBefore, attack, round == 0);
    }
    creditKills(attack, defence);
    creditKills(defence, attack);
    return {standing(attack) > standing(defence), outcomeOf(attack, attackers),
            outcomeOf(defence, defenders)};
}

} // namespace realm::war
