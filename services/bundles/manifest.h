#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace services {

// Which bundles there are, in which version, and which others each one needs.
class AssetBundleManifest {
public:
    static constexpr std::size_t c_mostBytes = 4 << 20;
    using Names = std::vector<std::string>;
    using FindDependencies = std::function<Names(const std::string& bundle)>;

    // Of bundles that are read in place: they have no hash, and each one's own dependencies are found when first
    // needed.
    AssetBundleManifest(const Names& bundles, FindDependencies findDependencies);
    static std::optional<AssetBundleManifest> Parse(std::string_view text);  // none for any fault
    std::string ToText() const;

    // Lower-case letters, digits, "_" and inner "/"; then maybe a dot and a variant.
    static bool IsBundleName(std::string_view name);

    const Names& GetAllAssetBundles() const { return m_names; }  // in the manifest's order
    const Names& GetAllAssetBundlesWithVariant() const { return m_namesWithVariant; }
    bool Lists(std::string_view bundle) const { return m_entries.contains(bundle); }
    std::string GetAssetBundleHash(std::string_view bundle) const;  // empty for an unlisted one
    void SetAssetBundleHash(const std::string& bundle, std::string hash) {
        m_entries.at(bundle).hash = std::move(hash);
    }
    Names GetAllDependencies(const std::string& bundle) const;  // direct or not, in the manifest's order

private:
    struct Entry {
        std::size_t place = 0;
        std::string hash;
        mutable std::optional<Names> dependencies;
    };
    const Names& OwnDependencies(const std::string& bundle) const;

    Names m_names;
    Names m_namesWithVariant;
    std::map<std::string, Entry, std::less<>> m_entries;
    FindDependencies m_findDependencies;
};

}  // namespace services
