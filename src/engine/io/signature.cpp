/*
 * Checks Ed25519 signatures and makes SHA-256 sums with libsodium, with keys, signatures and sums
 * written in hexadecimal. signedPart splits a text after its first line and lets isSignedBy judge
 * the rest.
 */
#include "engine/io/signature.hpp"

#include "engine/base/text.hpp"

#include <array>
#include <sodium.h>

namespace {

template<std::size_t SIZE>
bool readHex(std::string_view text, std::array<unsigned char, SIZE>& bytes)
{
    std::size_t length = 0;
    // Decoding alone also succeeds for a text that is too short, even an empty one, and would
    // leave the rest of the array zero. So the length has to fit as well.
    return sodium_hex2bin(bytes.data(), SIZE, text.data(), text.size(), nullptr, &length, nullptr) == 0 &&
           length == SIZE && text.size() == 2 * SIZE;
}

} // namespace

bool isSignedBy(std::string_view publicKey, std::string_view text, std::string_view signature)
{
    std::array<unsigned char, crypto_sign_PUBLICKEYBYTES> key{};
    std::array<unsigned char, crypto_sign_BYTES> mark{};
    return readHex(publicKey, key) && readHex(signature, mark) &&
           crypto_sign_verify_detached(mark.data(), reinterpret_cast<const unsigned char*>(text.data()),
                                       text.size(), key.data()) == 0;
}

std::optional<std::string_view> signedPart(std::string_view text, std::string_view publicKey)
{
    constexpr std::string_view SIGNED = "-- signature ";
    const std::size_t lineEnd = text.find('\n');
    if (!text.starts_with(SIGNED) || lineEnd == text.npos)
        return std::nullopt;
    const std::string_view signature = trim(text.substr(SIGNED.size(), lineEnd - SIGNED.size()));
    // The signature covers each byte after the line break. This view points into `text` and lasts
    // no longer than that.
    const std::string_view body = text.substr(lineEnd + 1);
    return isSignedBy(publicKey, body, signature) ? std::optional(body) : std::nullopt;
}

std::string sha256Of(std::string_view bytes)
{
    std::array<unsigned char, crypto_hash_sha256_BYTES> hash{};
    crypto_hash_sha256(hash.data(), reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    // 32 bytes make 64 digits, and the library adds a closing zero.
    std::array<char, 2 * crypto_hash_sha256_BYTES + 1> text{};
    return sodium_bin2hex(text.data(), text.size(), hash.data(), hash.size());
}
