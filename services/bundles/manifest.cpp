/*
 * Knows the bundles of a build, their hashes and what each depends on. It is made either from
 * names and a function that finds dependencies when they are first asked for, or by Parse from
 * JSON, which has them all at once. Entries are looked up by name, and each holds its place in the
 * list of names, which gives results their order.
 */
#include "services/bundles/manifest.h"

#include <algorithm>
#include <set>

#include "services/json.h"

namespace services {

AssetBundleManifest::AssetBundleManifest(const Names& bundles, FindDependencies findDependencies)
    : m_findDependencies(std::move(findDependencies)) {
    for (const std::string& name : bundles) {
        // The place is the index that the name is about to get in m_names. A name that comes twice
        // keeps its first entry: a, b, a gives the places 0 and 1.
        if (!m_entries.emplace(name, Entry{m_names.size(), {}, {}}).second) continue;
        m_names.push_back(name);
        if (name.find('.') != name.npos) m_namesWithVariant.push_back(name);
    }
}

bool AssetBundleManifest::IsBundleName(std::string_view name) {
    constexpr std::string_view c_letters = "abcdefghijklmnopqrstuvwxyz0123456789_";
    constexpr std::size_t c_longest = 200;  // its last part names a folder
    const auto isWord = [&](std::string_view word) {
        return !word.empty() && word.find_first_not_of(c_letters) == word.npos;
    };
    if (name.size() > c_longest) return false;
    // Takes off one folder at a time, until only the last part is left, where one dot may set off
    // a variant. "ui/menu.hd" passes; "ui.hd/menu", "menu.hd.x" and "ui//menu" don't.
    for (std::size_t slash; (slash = name.find('/')) != name.npos; name.remove_prefix(slash + 1)) {
        if (!isWord(name.substr(0, slash))) return false;
    }
    const std::size_t dot = name.find('.');
    return isWord(name.substr(0, dot)) && (dot == name.npos || isWord(name.substr(dot + 1)));
}

std::optional<AssetBundleManifest> AssetBundleManifest::Parse(std::string_view text) {
    const std::optional<Json> json = text.size() <= c_mostBytes ? Json::Parse(text) : std::nullopt;
    if (!json || !json->Get("bundles").IsArray()) return std::nullopt;
    const std::vector<Json>& bundles = json->Get("bundles").Items();
    Names names;
    for (const Json& bundle : bundles) names.push_back(bundle["name"].AsString());
    // Needs no function to find dependencies, since each entry gets its own below.
    AssetBundleManifest manifest(names, {});
    // The constructor leaves out repeated names, so the lists differ if one came twice.
    if (manifest.m_names != names || !std::ranges::all_of(names, IsBundleName)) return std::nullopt;

    // A second pass, because a bundle may depend on one that is listed after it.
    for (const Json& bundle : bundles) {
        Entry& entry = manifest.m_entries.at(bundle["name"].AsString());
        entry.hash = bundle["hash"].AsString();
        // The hash becomes a file name in the cache, so nothing but these digits may be in it.
        if (entry.hash.size() != 32 || entry.hash.find_first_not_of("0123456789abcdef") != std::string::npos)
            return std::nullopt;
        // Even a bundle without dependencies needs its empty list: without one, OwnDependencies
        // would call the function that isn't there.
        entry.dependencies.emplace();
        for (const Json& dependency : bundle["dependencies"].Items()) {
            if (!manifest.Lists(dependency.AsString())) return std::nullopt;
            entry.dependencies->push_back(dependency.AsString());
        }
    }
    return manifest;
}

std::string AssetBundleManifest::ToText() const {
    Json bundles = Json::Array();
    for (const std::string& name : m_names) {
        Json dependencies = Json::Array();
        // Asks for the dependencies of every bundle, which finds those not yet known.
        for (const std::string& dependency : OwnDependencies(name)) dependencies.Add(dependency);
        bundles.Add(Json::Object({{"name", name}, {"hash", GetAssetBundleHash(name)}, {"dependencies", dependencies}}));
    }
    return Json::Object({{"bundles", bundles}}).ToText();
}

std::string AssetBundleManifest::GetAssetBundleHash(std::string_view bundle) const {
    const auto found = m_entries.find(bundle);
    return found == m_entries.end() ? "" : found->second.hash;
}

const AssetBundleManifest::Names& AssetBundleManifest::OwnDependencies(const std::string& bundle) const {
    std::optional<Names>& dependencies = m_entries.at(bundle).dependencies;
    if (!dependencies) {
        // Found once and kept, so even this const method may write. Names that the manifest
        // doesn't list are dropped, while Parse refuses them.
        dependencies = m_findDependencies(bundle);
        std::erase_if(*dependencies, [this](const std::string& name) { return !Lists(name); });
    }
    return *dependencies;
}

AssetBundleManifest::Names AssetBundleManifest::GetAllDependencies(const std::string& bundle) const {
    if (!Lists(bundle)) return {};
    std::set<std::size_t> places;
    for (Names open{bundle}; !open.empty();) {
        const std::string next = std::move(open.back());
        open.pop_back();
        for (const std::string& dependency : OwnDependencies(next)) {
            // Each place is taken once and the bundle itself never, so circles come to an end. In
            // a list a, b, c where a needs c, c needs b and b needs a, the answer for a is b, c:
            // the set sorts by place, not by the order of finding.
            if (dependency != bundle && places.insert(m_entries.at(dependency).place).second)
                open.push_back(dependency);
        }
    }
    Names all;
    for (const std::size_t place : places) all.push_back(m_names[place]);
    return all;
}

}  // namespace services
