#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/content/content.h"

// The resource "BundleMetadata": how large each bundle is, which packing writes down, and which scenes lie in bundles.
class BundleMetadata : public engine::Asset {
public:
    static void Describe(engine::TypeBuilder<BundleMetadata>& type);
    static BundleMetadata* Instance();  // none when the resource is missing
    static bool IsInstanceCreated() { return Instance() != nullptr; }

    struct MetadataEntry {
        static void Describe(engine::TypeBuilder<MetadataEntry>& type);
        std::string m_bundleName;
        std::int64_t m_bundleSizeInBytes = 0;
    };
    struct BundledScene {
        std::string m_sceneName;
        std::string m_bundleName;
    };

    const std::vector<BundledScene>& BundledScenes() const { return m_bundledScenes; }
    const BundledScene* FindBundledScene(std::string_view sceneName) const;
    std::int64_t GetBundleSize(std::string_view bundleName) const;  // 0 for a packaged one, -1 for an unknown one
    void SetEntries(std::vector<MetadataEntry> entries) { m_bundles = std::move(entries); }

private:
    void ListWhatTheRulesSay();

    std::vector<MetadataEntry> m_bundles;
    std::vector<BundledScene> m_bundledScenes;
};
