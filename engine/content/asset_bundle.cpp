/*
 * Bundles hold paths in the shared store of content files and release them together, while lookups
 * by bare name search only the bundle's own paths. Opening from bytes checks the whole set first,
 * then hands each file to the store. Loading goes through the store as well, so a bundle keeps
 * only its name and paths. The inventory functions pass straight on to the same store.
 */
#include "engine/content/asset_bundle.h"

#include <algorithm>

#include "engine/base/letter_case.h"
#include "engine/content/content_files.h"

namespace engine {
namespace {

constexpr std::string_view c_scenesBelow = "scenes/";

std::string_view WithoutFolders(std::string_view path) {
    // Without a slash, rfind gives npos, and adding 1 wraps to 0: the whole path is the file name.
    return path.substr(path.rfind('/') + 1);
}

std::string_view WithoutExtension(std::string_view file) {
    // Looks for the dot in the file name alone, so that one in a folder's name doesn't count. For
    // "a.b/c.png" it is at 1, and 9 - 5 + 1 leaves "a.b/c".
    const std::size_t dot = WithoutFolders(file).rfind('.');
    return dot == file.npos ? file : file.substr(0, file.size() - WithoutFolders(file).size() + dot);
}

// Tries the object itself, then the components of a scene object, then what an asset contains;
// null if none is of the class.
Object* PartOfClass(Object& file, const TypeInfo& type) {
    if (file.Type().IsA(type)) return &file;
    if (const auto* const root = dynamic_cast<SceneObject*>(&file)) {
        for (Component* component : root->Components()) {
            if (component->Type().IsA(type)) return component;
        }
    }
    const auto* const asset = dynamic_cast<Asset*>(&file);
    return asset && asset->Contained() && asset->Contained()->Type().IsA(type) ? asset->Contained() : nullptr;
}

}  // namespace

std::shared_ptr<AssetBundle> AssetBundle::OpenInPlace(std::string name, std::vector<std::string> paths) {
    for (const std::string& path : paths) ContentFiles::Get().Hold(path);
    return std::shared_ptr<AssetBundle>(new AssetBundle(std::move(name), std::move(paths)));
}

std::string AssetBundle::WhyRefused(const BundleFiles& files) {
    // Views into the keys of the map, which outlives this set. The extension isn't part of a path,
    // so "a.png" and "a.json" would clash.
    std::set<std::string_view> paths;
    for (const auto& [file, bytes] : files) {
        const std::string_view path = WithoutExtension(file);
        if (!ContentFiles::IsContent(file.substr(path.size()))) return file + " is no file of the content";
        if (!paths.insert(path).second) return "two files have the path " + std::string(path);
        if (ContentFiles::Get().Has(path)) return file + " is built in, or belongs to another bundle";
    }
    return {};
}

std::shared_ptr<AssetBundle> AssetBundle::Open(std::string name, BundleFiles files) {
    // Everything is checked before the first Hold, so a refused set leaves nothing held.
    if (const std::string why = WhyRefused(files); !why.empty()) throw Error(why);
    std::vector<std::string> paths;
    for (auto& [file, bytes] : files) {
        const std::string& path = paths.emplace_back(WithoutExtension(file));
        ContentFiles::Get().Hold(path, file.substr(path.size()), std::move(bytes));
    }
    return std::shared_ptr<AssetBundle>(new AssetBundle(std::move(name), std::move(paths)));
}

void AssetBundle::Unload() {
    // The list is emptied before the first release, so a second call does nothing.
    for (const std::string& path : std::exchange(m_paths, {})) ContentFiles::Get().Release(path);
}

std::vector<std::string_view> AssetBundle::PathsNamed(std::string_view name) const {
    std::vector<std::string_view> named;
    for (const std::string& path : m_paths) {
        const std::string_view file = WithoutFolders(path);
        // The name is compared as given and without its extension: "Icon.png" finds "icon", and
        // "v1.2" still finds a file whose own name has that dot. The views returned last until
        // Unload.
        if (CompareIgnoringCase(file, WithoutFolders(name)) == 0 ||
            CompareIgnoringCase(file, WithoutFolders(WithoutExtension(name))) == 0)
            named.push_back(path);
    }
    return named;
}

Object* AssetBundle::LoadAsset(std::string_view name, const TypeInfo* type) const {
    for (const std::string_view path : PathsNamed(name)) {
        Object* const file = ContentFiles::Get().Load(path);
        // A file that doesn't load or has no part of the class isn't the end: the next one of the
        // same name is tried.
        if (Object* const wanted = file && type ? PartOfClass(*file, *type) : file) return wanted;
    }
    return nullptr;
}

std::string AssetBundle::FindScene(std::string_view name) const {
    std::string last;
    for (const std::string_view path : PathsNamed(name)) {
        // Drops the prefix but keeps the folders: "scenes/town/inn" becomes "town/inn".
        if (path.starts_with(c_scenesBelow)) last = path.substr(c_scenesBelow.size());
    }
    return last;
}

std::vector<std::string> ContentInventory::AllPaths() {
    return ContentFiles::Get().PathsBelow("", ContentFiles::Which::All);
}

std::string ContentInventory::FileName(std::string_view path) {
    return ContentFiles::Get().FileName(path);
}

void ContentInventory::ReserveForBundles(const std::vector<std::string>& paths) {
    for (const std::string& path : paths) ContentFiles::Get().Reserve(path);
}

const std::map<std::string, std::set<std::string>>& ContentInventory::References() {
    return ContentFiles::Get().References();
}

bool ContentInventory::IsBeingChecked() {
    return ContentFiles::Get().IsChecking();
}

}  // namespace engine
