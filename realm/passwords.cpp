#include "realm/passwords.hpp"

#include "engine/base/text.hpp"

#include <sodium.h>

#include <array>

namespace realm {
namespace {

constexpr unsigned long long PASSES = 2; // slow enough for whoever guesses, quick enough for the others
constexpr std::size_t MEMORY = 19 * 1024 * 1024;
constexpr int DRAWN_LENGTH = 10;

// Empty where there is not enough memory.
std::string hashOf(const std::string& word, bool quick)
{
    std::array<char, crypto_pwhash_STRBYTES> hash{};
    const bool done =
        crypto_pwhash_str(hash.data(), word.data(), word.size(), quick ? crypto_pwhash_OPSLIMIT_MIN : PASSES,
                          quick ? crypto_pwhash_MEMLIMIT_MIN : MEMORY) == 0;
    return done ? hash.data() : "";
}

Password require(Password password)
{
    if (password.hash.empty())
        throw Refusal{"SYSTEM_BUSY"};
    return password;
}

} // namespace

Password hashed(World& world, const std::string& word)
{
    const bool quick = world.options().quickPasswords;
    return require({word, world.slowly("hash " + word, [word, quick] { return hashOf(word, quick); })});
}

Password drawPassword(World& world)
{
    const std::string both = world.slowly("draw", [quick = world.options().quickPasswords] {
        const std::string word = randomWord(DRAWN_LENGTH);
        return word + hashOf(word, quick);
    });
    return require({both.substr(0, DRAWN_LENGTH), both.substr(DRAWN_LENGTH)});
}

bool isPassword(World& world, const std::string& word, const std::string& own, const std::string& drawn)
{
    const auto check = [word, own, drawn] {
        const auto fits = [&word](const std::string& hash) {
            return crypto_pwhash_str_verify(hash.c_str(), word.data(), word.size()) == 0;
        };
        return std::string(fits(own) || fits(drawn) ? "yes" : "");
    };
    const std::string hashes = own + drawn; // no two accounts have the same
    return !world.slowly(concat("check ", word, ' ', hashes), check, hashes).empty();
}

std::string randomWord(int length)
{
    constexpr std::string_view LETTERS = "abcdefghijkmnpqrstuvwxyz23456789"; // none that look alike
    std::string word;
    while (length-- > 0)
        word += LETTERS[randombytes_uniform(std::uint32_t(LETTERS.size()))];
    return word;
}

} // namespace realm
