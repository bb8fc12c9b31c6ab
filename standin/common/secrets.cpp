/*
 * Makes random text, hashes secrets and compares the hashes, with OpenSSL doing the cryptography.
 */
#include "standin/common/secrets.h"

#include <array>
#include <openssl/crypto.h>
#include <openssl/rand.h>
#include <openssl/sha.h>
#include <stdexcept>

#include "foundation/text/base64.h"

namespace Vantrell::StandIn {

std::string RandomText(size_t length, std::string_view alphabet) {
    std::string text(length, '\0');
    if (RAND_bytes(reinterpret_cast<uint8_t*>(text.data()), static_cast<int>(length)) != 1) {
        throw std::runtime_error("The system gives no random numbers");
    }
    // The random bytes become indices into the alphabet: with 16 letters, byte 43 picks 43 % 16 =
    // 11, which is b.
    for (char& letter : text) letter = alphabet[static_cast<uint8_t>(letter) % alphabet.size()];
    return text;
}

std::string HashSecret(std::string_view secret) {
    std::array<uint8_t, SHA256_DIGEST_LENGTH> hash;
    SHA256(reinterpret_cast<const uint8_t*>(secret.data()), secret.size(), hash.data());
    return ToBase64(hash);
}

bool IsSameHash(std::string_view a, std::string_view b) {
    // CRYPTO_memcmp reads the same number of bytes from both, so the sizes must agree first.
    return a.size() == b.size() && CRYPTO_memcmp(a.data(), b.data(), a.size()) == 0;
}

}  // namespace Vantrell::StandIn
