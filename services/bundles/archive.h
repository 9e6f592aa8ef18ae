#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/content/asset_bundle.h"

// A bundle as it travels: a zip archive. For any thread.
namespace services {

struct ArchiveLimits {
    std::uint64_t archiveBytes = 256 << 20;
    std::uint64_t entries = 10'000;
    std::uint64_t entryBytes = 64 << 20;
    std::uint64_t allBytes = 512 << 20;
};

std::string WriteArchive(const engine::BundleFiles& files);  // equal files give equal bytes
// Into memory. Raises an error for one that is damaged, too large, or has a link or a name that leads elsewhere.
engine::BundleFiles ReadArchive(std::string_view archive, const ArchiveLimits& limits = {});
std::string ArchiveHash(std::string_view archive);  // the first 128 bits of its SHA-256, as 32 digits

}  // namespace services
