#pragma once

#include <cstdint>
#include <filesystem>
#include <string>

struct PackedContent {
    std::filesystem::path served;   // for a server to serve: "_manifest_" and the archives, in the platform's folder
    std::filesystem::path content;  // for CORVANE_CONTENT: the built-in files, which know the address
    std::size_t bundleCount = 0;
    std::int64_t bytes = 0;  // of all archives
};

// Packs the open content folder into FOLDER/bundles and FOLDER/content; `address` is where the first will be served.
// Raises an error, also rather than replace folders that it didn't write itself.
PackedContent PackBundles(const std::filesystem::path& folder, const std::string& address);
