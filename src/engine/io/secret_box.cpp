/*
 * Seals texts with libsodium's secretbox under one key, which the constructor reads from its file
 * or makes anew. A sealed text is the mark followed by the base64 of nonce, tag and ciphertext, in
 * that order, and unseal cuts it apart again by the same fixed lengths. The library gets the key
 * as a bare pointer, so the constructor must leave key_ at exactly the length that it reads.
 */
#include "engine/io/secret_box.hpp"

#include "engine/base/text.hpp"
#include "engine/io/base64.hpp"
#include "engine/io/files.hpp"

#include <sodium.h>

#include <ctime>

namespace {

constexpr std::string_view MARK = "sealed:"; // tells sealed texts from plain ones

const unsigned char* bytes(std::string_view text)
{
    return reinterpret_cast<const unsigned char*>(text.data());
}
unsigned char* bytes(std::string& text)
{
    return reinterpret_cast<unsigned char*>(text.data());
}

std::string randomBytes(std::size_t count)
{
    std::string random(count, '\0');
    randombytes_buf(random.data(), random.size());
    return random;
}

// A key that can't be read may still open what was sealed with it, so it is never written over.
bool makeRoomFor(const std::filesystem::path& keyFile, std::string* problem)
{
    std::error_code error;
    // The link itself is looked at, not its target, so a link that leads nowhere is moved aside
    // too.
    if (!std::filesystem::exists(std::filesystem::symlink_status(keyFile, error)))
        return true;
    const std::string aside = concat(keyFile.string(), ".damaged-", std::time(nullptr));
    std::filesystem::rename(keyFile, aside, error);
    if (problem)
        *problem = concat(keyFile.string(), " holds no key that can be read; ",
                          error ? concat("it can't be replaced: ", error.message())
                                : concat("it is kept as ", aside));
    return !error;
}

} // namespace

SecretBox::SecretBox(const std::filesystem::path& keyFile, std::string* problem)
{
    if (sodium_init() < 0)
        std::abort(); // no source of randomness: nothing could be kept secret
    key_ = readFile(keyFile).value_or("");
    // A file of another length counts as unreadable, and so does a missing one, which reads as
    // empty.
    if (key_.size() == crypto_secretbox_KEYBYTES)
        return;
    key_ = randomBytes(crypto_secretbox_KEYBYTES);
    if (makeRoomFor(keyFile, problem))
        (void)writeFile(keyFile, key_, FileAccess::OwnerOnly, problem);
}

std::string SecretBox::seal(std::string_view secret) const
{
    // Each text needs its own nonce, because one used twice under a key would betray how the two
    // texts differ. It is no secret and travels in front.
    const std::string nonce = randomBytes(crypto_secretbox_NONCEBYTES);
    std::string box(crypto_secretbox_MACBYTES + secret.size(), '\0');
    crypto_secretbox_easy(bytes(box), bytes(secret), secret.size(), bytes(std::string_view(nonce)),
                          bytes(std::string_view(key_)));
    return std::string(MARK) + toBase64(nonce + box);
}

std::optional<std::string> SecretBox::unseal(std::string_view sealed) const
{
    constexpr std::size_t AROUND = crypto_secretbox_NONCEBYTES + crypto_secretbox_MACBYTES;
    const auto data = isSealed(sealed) ? fromBase64(sealed.substr(MARK.size())) : std::nullopt;
    // The shortest box, that of an empty secret, is 24 + 16 = 40 bytes. With fewer the subtraction
    // below would wrap around.
    if (!data || data->size() < AROUND)
        return std::nullopt;
    const std::string_view box = std::string_view(*data).substr(crypto_secretbox_NONCEBYTES);
    std::string secret(data->size() - AROUND, '\0');
    if (crypto_secretbox_open_easy(bytes(secret), bytes(box), box.size(), bytes(std::string_view(*data)),
                                   bytes(std::string_view(key_))) != 0)
        return std::nullopt;
    return secret;
}

bool SecretBox::isSealed(std::string_view text)
{
    return text.starts_with(MARK);
}
