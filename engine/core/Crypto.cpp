/*
 * Encrypts, decrypts, hashes and derives keys through OpenSSL, with strings as plain byte buffers.
 * Both directions of the cipher share RunCipher, which checks the sizes and turns a failure into a
 * CryptoError. DeriveKey alone keeps state: a table of keys behind a mutex.
 */
#include "engine/core/Crypto.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include <map>
#include <memory>
#include <mutex>

namespace engine {

namespace {

const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }
unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }

std::string RunCipher(std::string_view input, std::string_view key, std::string_view initialVector, bool encrypts) {
    // The library takes bare pointers and reads 32 and 16 bytes from them, whatever the strings
    // hold.
    if (key.size() != Crypto::keySize || initialVector.size() != Crypto::blockSize) {
        throw CryptoError("the key or the initial vector has the wrong length");
    }
    const std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)> context(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    // Padding adds 1 to 16 bytes, so there is room for one more block: 16 bytes of input become
    // 32, and 20 also become 32. The surplus is cut off below.
    std::string output(input.size() + Crypto::blockSize, '\0');
    int length = 0;
    int rest = 0;
    const bool isFine =
        context &&
        EVP_CipherInit_ex(context.get(), EVP_aes_256_cbc(), nullptr, Bytes(key), Bytes(initialVector), encrypts) == 1 &&
        EVP_CipherUpdate(context.get(), Bytes(output), &length, Bytes(input), static_cast<int>(input.size())) == 1 &&
        EVP_CipherFinal_ex(context.get(), Bytes(output) + length, &rest) == 1;
    if (!isFine) {
        throw CryptoError(encrypts ? "the data can't be encrypted" : "the key is wrong or the data is damaged");
    }
    output.resize(static_cast<std::size_t>(length + rest));
    return output;
}

} // namespace

std::string Crypto::Encrypt(std::string_view plain, std::string_view key, std::string_view initialVector) {
    return RunCipher(plain, key, initialVector, true);
}

std::string Crypto::Decrypt(std::string_view cipher, std::string_view key, std::string_view initialVector) {
    return RunCipher(cipher, key, initialVector, false);
}

std::string Crypto::Sha256(std::string_view bytes) {
    std::string digest(32, '\0');
    EVP_Digest(bytes.data(), bytes.size(), Bytes(digest), nullptr, EVP_sha256(), nullptr);
    return digest;
}

std::string Crypto::DeriveKey(std::string_view password, std::string_view salt, int iterations) {
    static std::mutex mutex;
    static std::map<std::string, std::string> knownKeys;
    const std::scoped_lock lock(mutex);
    // The salt's length keeps pairs apart: salt "ab" with password "c" gives 1000:2:abc, salt "a"
    // with "bc" gives 1000:1:abc.
    const std::string name = std::to_string(iterations) + ":" + std::to_string(salt.size()) + ":" + std::string(salt) +
                             std::string(password);
    std::string& key = knownKeys[name];
    if (key.empty()) {
        // Worked out beside the table, so a failure leaves the entry empty and the next call tries
        // again. The lock is held meanwhile, so other threads wait, even for other keys.
        std::string derived(keySize, '\0');
        if (PKCS5_PBKDF2_HMAC(password.data(), static_cast<int>(password.size()), Bytes(salt),
                              static_cast<int>(salt.size()), iterations, EVP_sha1(), static_cast<int>(keySize),
                              Bytes(derived)) != 1) {
            throw CryptoError("no key can be made from the password");
        }
        key = derived;
    }
    return key;
}

std::string Crypto::RandomBytes(std::size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(Bytes(bytes), static_cast<int>(count)) != 1) {
        // Throws rather than hand out the zeros the buffer began with.
        throw CryptoError("the system gives no random numbers");
    }
    return bytes;
}

} // namespace engine
