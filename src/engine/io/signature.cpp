#include "engine/io/signature.hpp"

#include <array>
#include <sodium.h>

namespace {

template<std::size_t SIZE>
bool readHex(std::string_view text, std::array<unsigned char, SIZE>& bytes)
{
    std::size_t length = 0;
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
