/*
 * Wraps OpenSSL's one-shot functions so that bytes go in as views and come out as strings. Each
 * result string is made at its full size first, because OpenSSL writes straight into it, and a
 * failure is thrown rather than returned as zeros.
 */
#include "services/crypto.h"

#include <openssl/crypto.h>
#include <openssl/evp.h>
#include <openssl/hmac.h>
#include <openssl/rand.h>
#include <openssl/sha.h>

#include <stdexcept>

namespace services {
namespace {

// An empty view may hold a null pointer; the literal gives OpenSSL a real address to go with the
// length 0.
const unsigned char* BytesIn(std::string_view bytes) {
    return reinterpret_cast<const unsigned char*>(bytes.empty() ? "" : bytes.data());
}

unsigned char* BytesOut(std::string& bytes) {
    return reinterpret_cast<unsigned char*>(bytes.data());
}

}  // namespace

std::string Sha256(std::string_view bytes) {
    std::string hash(SHA256_DIGEST_LENGTH, '\0');
    if (!SHA256(BytesIn(bytes), bytes.size(), BytesOut(hash))) throw std::runtime_error("SHA-256 is not available");
    return hash;
}

std::string HmacSha256(std::string_view key, std::string_view bytes) {
    std::string hash(SHA256_DIGEST_LENGTH, '\0');
    const int keySize = static_cast<int>(key.size());
    if (!HMAC(EVP_sha256(), BytesIn(key), keySize, BytesIn(bytes), bytes.size(), BytesOut(hash), nullptr)) {
        throw std::runtime_error("HMAC-SHA256 is not available");
    }
    return hash;
}

std::string Md5(std::string_view bytes) {
    std::string hash(16, '\0');
    if (EVP_Digest(BytesIn(bytes), bytes.size(), BytesOut(hash), nullptr, EVP_md5(), nullptr) != 1)
        throw std::runtime_error("MD5 is not available");
    return hash;
}

std::string RandomBytes(size_t count) {
    std::string bytes(count, '\0');
    if (RAND_bytes(BytesOut(bytes), static_cast<int>(count)) != 1) throw std::runtime_error("No secure randomness");
    return bytes;
}

std::string ToHex(std::string_view bytes) {
    constexpr char Digits[] = "0123456789abcdef";
    std::string text;
    // Unsigned, or bytes from 0x80 up could give negative indexes. 0xAF becomes 10 and 15, thus
    // "af".
    for (const unsigned char byte : bytes) text += {Digits[byte / 16], Digits[byte % 16]};
    return text;
}

std::string ToBase64(std::string_view bytes) {
    // Each three bytes begun give four characters: 4 bytes make (4 + 2) / 3 * 4 + 1 = 9.
    // EVP_EncodeBlock returns 8, without the zero, and the text is cut to that.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, '\0');  // and a zero at the end
    text.resize(static_cast<size_t>(EVP_EncodeBlock(BytesOut(text), BytesIn(bytes), static_cast<int>(bytes.size()))));
    return text;
}

// CRYPTO_memcmp needs equal lengths, which the hashes have. Both temporaries live until the whole
// expression is done, so their pointers hold.
bool SecretsEqual(std::string_view a, std::string_view b) {
    // Their hashes are compared, so that the time doesn't tell the length either.
    return CRYPTO_memcmp(Sha256(a).data(), Sha256(b).data(), SHA256_DIGEST_LENGTH) == 0;
}

}  // namespace services
