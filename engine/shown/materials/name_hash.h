#pragma once

#include <array>
#include <concepts>
#include <cstdint>
#include <string_view>

namespace engine {

// A name reduced to its CRC-32, the same on every machine: animator states and parameters, shader values. Whoever asks
// for a name often keeps the hash; everyone else just writes the text.
class NameHash {
public:
    constexpr NameHash() = default;
    explicit constexpr NameHash(std::int32_t value) : m_value(value) {}
    template <std::convertible_to<std::string_view> Text>
    constexpr NameHash(const Text& name) : m_value(Crc32(name)) {}

    constexpr std::int32_t Value() const { return m_value; }
    constexpr bool operator==(const NameHash&) const = default;

private:
    static constexpr std::array<std::uint32_t, 256> MakeTable() {
        std::array<std::uint32_t, 256> table{};
        for (std::uint32_t byte = 0; byte < 256; ++byte) {
            std::uint32_t rest = byte;
            for (int bit = 0; bit < 8; ++bit) rest = (rest >> 1) ^ ((rest & 1) ? 0xEDB88320u : 0u);
            table[byte] = rest;
        }
        return table;
    }
    static constexpr std::int32_t Crc32(std::string_view text) {
        std::uint32_t crc = 0xFFFFFFFFu;
        for (const char c : text) crc = (crc >> 8) ^ s_table[(crc ^ static_cast<std::uint8_t>(c)) & 0xFF];
        return static_cast<std::int32_t>(~crc);
    }
    static const std::array<std::uint32_t, 256> s_table;

    std::int32_t m_value = 0;
};

inline constexpr std::array<std::uint32_t, 256> NameHash::s_table = NameHash::MakeTable();

}  // namespace engine
