// What binds the god-generals' features. An alliance that holds a god-general's fort wins his friendship in
// trials; who has won one may put him into his book, and the book opens his skills.
#pragma once

#include "data/config/god_gifts.hpp"
#include "data/config/notices.hpp"
#include "realm/language.hpp"

namespace realm::gods {

[[nodiscard]] bool holdsFortOf(const Player& member, int herotype);
// Refuses unless it does.
void requireFortOf(const Player& member, int herotype);

struct Friendship
{
    const GodGeneralRow* god = nullptr; // never null
    std::int64_t exp = 0;
};
// Refuses a type that there isn't.
[[nodiscard]] Friendship friendshipOf(const World& world, std::int64_t allianceId, int herotype);
// The god-general at the level of his friendship with the lord's alliance.
[[nodiscard]] const GodGeneralRow& friendOf(const Player& member, int herotype);
void befriend(const World& world, std::int64_t allianceId, int herotype, std::int64_t gain);

// Tells everybody; its values follow the tag of his alliance and his name.
void proclaim(const Player& lord, NoticeId notice, std::vector<Wording> values);

void noteTrialWon(const Player& player, const GodGeneralRow& god);
// Those that the book has opened.
[[nodiscard]] std::vector<const GodSkillRow*> skillsOf(const Player& player, GodSkillRow::Type type);

} // namespace realm::gods
