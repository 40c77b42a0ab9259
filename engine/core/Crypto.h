#pragma once
// Crypto: ciphers and digests over bytes, from the system's library. Keys derived from a password are remembered, as
// working them out is slow on purpose.

#include <cstddef>
#include <stdexcept>
#include <string>
#include <string_view>

namespace engine {

// What a wrong key or damaged cipher text throws.
struct CryptoError : std::runtime_error {
    using runtime_error::runtime_error;
};

class Crypto {
public:
    static constexpr std::size_t keySize = 32;
    static constexpr std::size_t blockSize = 16; // also of the initial vector

    // AES-256 in CBC mode with PKCS#7 padding.
    static std::string Encrypt(std::string_view plain, std::string_view key, std::string_view initialVector);
    static std::string Decrypt(std::string_view cipher, std::string_view key, std::string_view initialVector);

    static std::string Sha256(std::string_view bytes); // 32 bytes
    // PBKDF2 with HMAC-SHA1.
    static std::string DeriveKey(std::string_view password, std::string_view salt, int iterations);
    static std::string RandomBytes(std::size_t count);
};

} // namespace engine
