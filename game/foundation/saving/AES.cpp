/*
 * Turns texts into encrypted ones and back. The password and salt become a key, the cipher runs in
 * EncryptToBytes and DecryptBytes, and Encrypt and Decrypt wrap these in Base64. Decrypting needs
 * the same password, salt and initial vector as encrypting did.
 */
#include "game/foundation/saving/AES.h"

#include "engine/core/Crypto.h"
#include "engine/core/Text.h"
#include "game/foundation/saving/BuildTexts.h"

#include <stdexcept>

using engine::Crypto;

namespace foundation {

// Part of the stored format: another number gives another key, and texts encrypted before could no
// longer be read.
static constexpr int keyIterations = 1000;

static std::string DeriveKey(std::string_view password, std::string_view salt) {
    return Crypto::DeriveKey(password, salt.empty() ? BuildTexts::salt : salt, keyIterations);
}

static std::string_view OrFixed(std::string_view initialVector) {
    return initialVector.empty() ? BuildTexts::initialVector : initialVector;
}

std::string AES::EncryptToBytes(std::string_view plainText, std::string_view password, std::string_view salt,
                                std::string_view initialVector) {
    return Crypto::Encrypt(plainText, DeriveKey(password, salt), OrFixed(initialVector));
}

std::string AES::Encrypt(std::string_view plainText, std::string_view password, std::string_view salt,
                         std::string_view initialVector) {
    return engine::ToBase64(EncryptToBytes(plainText, password, salt, initialVector));
}

std::string AES::DecryptBytes(std::string_view cipherBytes, std::string_view password, std::string_view salt,
                              std::string_view initialVector) {
    return Crypto::Decrypt(cipherBytes, DeriveKey(password, salt), OrFixed(initialVector));
}

std::string AES::Decrypt(std::string_view cipherText, std::string_view password, std::string_view salt,
                         std::string_view initialVector) {
    std::string bytes;
    if (!engine::TryFromBase64(cipherText, bytes)) {
        throw std::invalid_argument("the text is not Base64");
    }
    std::string plain = DecryptBytes(bytes, password, salt, initialVector);
    // Removes zero characters at the end, so a text that ended in some comes back without them. If
    // nothing else is there, the search gives npos, npos + 1 wraps to 0 and the whole text is
    // erased.
    plain.erase(plain.find_last_not_of('\0') + 1);
    if (!engine::IsUtf8(plain)) { // one wrong password in 256 passes the cipher's own check
        throw engine::CryptoError("the password is wrong or the data is damaged: no text comes out");
    }
    return plain;
}

} // namespace foundation
