#pragma once
// AES: texts under a password. Both save stores use it, with the same two fixed texts of the build.

#include <string>
#include <string_view>

namespace foundation {

class AES {
public:
    // Base64 of the cipher over the text. Empty texts for salt and initial vector mean the build's own.
    static std::string Encrypt(std::string_view plainText, std::string_view password, std::string_view salt = {},
                               std::string_view initialVector = {});
    static std::string EncryptToBytes(std::string_view plainText, std::string_view password, std::string_view salt = {},
                                      std::string_view initialVector = {});

    // Blanks count as "+". Throws CryptoError for a wrong password or damaged data, std::invalid_argument when the text
    // isn't Base64 at all.
    static std::string Decrypt(std::string_view cipherText, std::string_view password, std::string_view salt = {},
                               std::string_view initialVector = {});
    // The bytes as the cipher gives them. One wrong password in 256 gives rubbish.
    static std::string DecryptBytes(std::string_view cipherBytes, std::string_view password, std::string_view salt = {},
                                    std::string_view initialVector = {});
};

} // namespace foundation
