/*
 * Makes random tokens and turns tokens and passwords into what can be stored. All results are hex
 * text: MakeToken also supplies the salt for HashPassword, and IsPassword repeats the same
 * derivation with the salt it finds in the stored hash.
 */
#include "Backend/Secrets.h"

#include <array>
#include <stdexcept>

#include <fmt/format.h>
#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/rand.h>

namespace Lark::Backend {

namespace {

using Bytes = std::array<unsigned char, 32>;

// Two digits for each byte, with a leading zero (10 becomes "0a"), so the text has 64 characters.
std::string ToHex(Bytes const& bytes)
{
    std::string text;
    for (unsigned char const byte : bytes)
        text += fmt::format("{:02x}", byte);
    return text;
}

std::string Derive(std::string_view password, std::string_view salt)
{
    // scrypt needs about 128 * 16384 * 8 bytes, or 16 MiB, well within the limit of 64 MiB. The
    // cost isn't kept in the hash, so changing it or the block size would make the stored
    // passwords fail.
    constexpr int cost = 1 << 14;
    constexpr int blockSize = 8;
    constexpr int memory = 64 << 20;
    Bytes key;
    if (!EVP_PBE_scrypt(password.data(), password.size(), reinterpret_cast<unsigned char const*>(salt.data()),
            salt.size(), cost, blockSize, 1, memory, key.data(), key.size()))
        throw std::runtime_error("Can't hash the password");
    return ToHex(key);
}

}

std::string MakeToken()
{
    Bytes bytes;
    if (RAND_bytes(bytes.data(), int(bytes.size())) != 1)
        throw std::runtime_error("No random numbers");
    return ToHex(bytes);
}

std::string Digest(std::string_view token)
{
    Bytes bytes;
    if (!EVP_Digest(token.data(), token.size(), bytes.data(), nullptr, EVP_sha256(), nullptr))
        throw std::runtime_error("Can't make a digest");
    return ToHex(bytes);
}

std::string HashPassword(std::string_view password)
{
    // Hex text has no '$', so the first one in the result ends the salt.
    std::string const salt = MakeToken();
    return salt + "$" + Derive(password, salt);
}

bool IsPassword(std::string_view password, std::string_view hash)
{
    size_t const split = hash.find('$');
    if (split == std::string_view::npos)
        return false;
    std::string const expected = Derive(password, hash.substr(0, split));
    std::string_view const stored = hash.substr(split + 1);
    // The sizes must match first, as CRYPTO_memcmp reads equally many bytes from both. Its time
    // doesn't depend on where they differ.
    return expected.size() == stored.size() && CRYPTO_memcmp(expected.data(), stored.data(), stored.size()) == 0;
}

}
