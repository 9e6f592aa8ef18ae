/*
 * Finds and deletes the downloaded archives by walking the folders on disk; no list of them is
 * kept in memory. Errors of the file system don't raise: a folder that can't be read counts as
 * empty.
 */
#include "services/bundles/cache.h"

#include <algorithm>

#include "engine/device/data_folder.h"

namespace services {
namespace {

// Nothing behind a link: that may lie outside the cache.
std::vector<std::string> NamesInFolder(const std::filesystem::path& folder) {
    std::vector<std::string> names;
    std::error_code error;
    // Only the cache's own folder may itself be a link.
    if (folder != BundleCache::Path() && std::filesystem::is_symlink(folder, error)) return names;
    for (std::filesystem::directory_iterator entry(folder, error), end; !error && entry != end;
         entry.increment(error)) {
        names.push_back(entry->path().filename());
    }
    // The file system gives no fixed order, and ClearAllCachedVersions searches by halves.
    std::ranges::sort(names);
    return names;
}

void RemoveFromCache(const std::filesystem::path& path) {
    std::error_code ignored;
    // A link is removed itself, not what it points to.
    std::filesystem::remove_all(path, ignored);
}

}  // namespace

std::filesystem::path BundleCache::Path() {
    return engine::DataFolder::Path() / "BundleCache";
}

std::filesystem::path BundleCache::FileOf(std::string_view bundle, std::string_view hash) {
    return Path() / FolderName(bundle) / hash;
}

bool BundleCache::IsVersionCached(std::string_view bundle, std::string_view hash) {
    std::error_code error;
    // An empty hash is what the manifest gives for a bundle that it doesn't list.
    return !hash.empty() && std::filesystem::is_regular_file(FileOf(bundle, hash), error);
}

std::vector<std::string> BundleCache::FolderNames() {
    return NamesInFolder(Path());
}

// A write that was cut short leaves a file with a longer name.
bool BundleCache::HoldsAnyVersion(const std::string& folderName) {
    return std::ranges::any_of(NamesInFolder(Path() / folderName), [](const auto& name) { return name.size() == 32; });
}

void BundleCache::ClearOtherCachedVersions(std::string_view bundle, std::string_view hash) {
    for (const std::string& version : NamesInFolder(Path() / FolderName(bundle))) {
        // Files that were cut short go too, as their names differ from the hash. An empty hash
        // would clear every version.
        if (version != hash) RemoveFromCache(FileOf(bundle, version));
    }
}

void BundleCache::ClearAllCachedVersions(const std::string& folderName) {
    const std::vector<std::string> folders = FolderNames();
    // Only a name found in the cache is deleted: with ".." the path would lead out to the data
    // folder.
    if (std::ranges::binary_search(folders, folderName)) RemoveFromCache(Path() / folderName);
}

void BundleCache::ClearCache() {
    for (const std::string& folder : FolderNames()) RemoveFromCache(Path() / folder);
}

}  // namespace services
