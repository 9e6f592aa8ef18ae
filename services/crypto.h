#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// Hashes and secure randomness. Bytes are held in strings; ToHex makes them a text.
namespace services {

std::string Sha256(std::string_view bytes);                            // 32 bytes
std::string HmacSha256(std::string_view key, std::string_view bytes);  // 32 bytes
std::string Md5(std::string_view bytes);                               // 16 bytes; no protection against anybody
std::string RandomBytes(size_t count);
std::string ToHex(std::string_view bytes);     // lower case
std::string ToBase64(std::string_view bytes);  // padded
inline std::string RandomHex(size_t byteCount) {
    return ToHex(RandomBytes(byteCount));
}
inline std::string NewGuid() {  // 36 characters, with hyphens
    std::string guid = RandomHex(16);
    for (const size_t hyphen : {8, 13, 18, 23}) guid.insert(hyphen, "-");
    return guid;
}

// Takes the same time wherever the two differ.
bool SecretsEqual(std::string_view a, std::string_view b);

}  // namespace services
