#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace services {

// The archives that were downloaded, in the data folder: a folder for each bundle, called by its last name, and in it a
// file for each version, called by its hash. Bundle names and hashes come from a manifest, which has checked them.
class BundleCache {
public:
    static std::filesystem::path Path();
    static std::string FolderName(std::string_view bundle) { return std::string(bundle.substr(bundle.rfind('/') + 1)); }
    static std::filesystem::path FileOf(std::string_view bundle, std::string_view hash);

    static bool IsVersionCached(std::string_view bundle, std::string_view hash);
    static std::vector<std::string> FolderNames();
    static bool HoldsAnyVersion(const std::string& folderName);

    // What can't be deleted stays.
    static void ClearOtherCachedVersions(std::string_view bundle, std::string_view hash);
    static void ClearAllCachedVersions(const std::string& folderName);
    static void ClearCache();
};

}  // namespace services
