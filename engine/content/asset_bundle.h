#pragma once

#include <map>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/content/content.h"

namespace engine {

// What an archive holds: the bytes of each file, by its path below the content folder with its extension.
using BundleFiles = std::map<std::string, std::string>;

// A named set of content files that come and go together. Opening one parses nothing.
class AssetBundle {
public:
    // Files of the content folder, by their paths without extension.
    static std::shared_ptr<AssetBundle> OpenInPlace(std::string name, std::vector<std::string> paths);
    // Raises an error with the text of WhyRefused.
    static std::shared_ptr<AssetBundle> Open(std::string name, BundleFiles files);
    // Empty when they may come: none is built in or belongs to a loaded bundle, and no two share a path.
    static std::string WhyRefused(const BundleFiles& files);

    // Ends its assets and templates, and so every reference to them. A bundle that is merely dropped stays loaded.
    void Unload();

    const std::string& Name() const { return m_name; }

    // By file name, without folders and extension, in any letter case. Of that class, if one is given: for a
    // component's, that component of the template; for a texture's, that of the picture.
    Object* LoadAsset(std::string_view name, const TypeInfo* type = nullptr) const;
    bool Contains(std::string_view name) const { return !PathsNamed(name).empty(); }
    std::string FindScene(std::string_view name) const;  // as Scenes knows it: the last of that name, or empty

private:
    AssetBundle(std::string name, std::vector<std::string> paths)
        : m_name(std::move(name)), m_paths(std::move(paths)) {}
    std::vector<std::string_view> PathsNamed(std::string_view name) const;

    std::string m_name;
    std::vector<std::string> m_paths;
};

// The content folder, as whoever divides it into bundles sees it.
class ContentInventory {
public:
    static std::vector<std::string> AllPaths();          // sorted; those that can't be loaded now, too
    static std::string FileName(std::string_view path);  // below the content folder

    // From now on these load only while a bundle holds them. Until then, and in a folder opened anew, everything loads.
    static void ReserveForBundles(const std::vector<std::string>& paths);

    // Which files each one has referred to or extended while it was loaded: complete after Content::Check.
    static const std::map<std::string, std::set<std::string>>& References();
    static bool IsBeingChecked();
};

}  // namespace engine
