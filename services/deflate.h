#pragma once

#include <cstddef>
#include <optional>
#include <string>
#include <string_view>

namespace services {

// Raw Deflate, without header or checksum.
std::string Deflate(std::string_view bytes);
// Nothing for what isn't a whole stream, and for one that would come to more than `most` bytes.
std::optional<std::string> Inflate(std::string_view bytes, std::size_t most);

}  // namespace services
