// The realm keeps only hashes of passwords, which are slow on purpose: see World::slowly.
#pragma once

#include "realm/world.hpp"

namespace realm {

struct Password
{
    std::string word;
    std::string hash; // never the same twice
};

[[nodiscard]] Password hashed(World& world, const std::string& word);
// One that nobody can guess.
[[nodiscard]] Password drawPassword(World& world);
// Whether one of the two hashes is that of the word. Either may be empty, which none has.
[[nodiscard]] bool isPassword(World& world, const std::string& word, const std::string& own,
                              const std::string& drawn);

[[nodiscard]] std::string randomWord(int length);

} // namespace realm
