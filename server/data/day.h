#pragma once

#include <cstdint>
#include <optional>
#include <string>

namespace server {

inline constexpr int64_t kMillisecondsADay = 24 * 60 * 60 * 1000;

// When a day such as "2026-01-31" begins, UTC; nothing for what is none.
std::optional<int64_t> MidnightOf(const std::string& day);

}  // namespace server
