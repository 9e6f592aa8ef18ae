/*
 * Tells how large a bundle is and which bundle holds a scene. The entries with sizes come from the
 * resource; once it is loaded, the bundle plans add the scenes and, where the resource has no
 * entries, one entry of size 0 for each plan. Both lookups walk their list from the front, so the
 * first of several equal names wins.
 */
#include "game/appflow/bundles/rules/bundle_metadata.h"

#include <algorithm>

#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/core/settings/settings_asset.h"

void BundleMetadata::MetadataEntry::Describe(engine::TypeBuilder<MetadataEntry>& type) {
    type.Record("BundleMetadata.MetadataEntry");
    ENGINE_FIELDS(m_bundleName, m_bundleSizeInBytes);
}

void BundleMetadata::Describe(engine::TypeBuilder<BundleMetadata>& type) {
    type.Class<engine::Asset>("BundleMetadata");
    ENGINE_FIELDS(m_bundles);
    type.AfterLoad(&BundleMetadata::ListWhatTheRulesSay);
}

BundleMetadata* BundleMetadata::Instance() {
    static QM::SharedAsset<BundleMetadata> shared("BundleMetadata");
    return shared.Get();
}

void BundleMetadata::ListWhatTheRulesSay() {
    constexpr std::string_view c_scenes = "scenes/";
    const BundleContents_QM* const contents = BundleContents_QM::Instance();
    if (!contents) return;
    // Asked once before the loop, because the loop fills m_bundles itself: asked inside, it would
    // be true from the second plan on, and only the first would get an entry.
    const bool isPacked = !m_bundles.empty();
    for (const BundlePlan& plan : contents->Plans()) {
        if (!isPacked) m_bundles.push_back({plan.name, 0});
        for (const std::string& path : plan.paths) {
            // Only the leading folder goes: "scenes/arena/dusk" is listed as "arena/dusk".
            if (path.starts_with(c_scenes)) m_bundledScenes.push_back({path.substr(c_scenes.size()), plan.name});
        }
    }
}

const BundleMetadata::BundledScene* BundleMetadata::FindBundledScene(std::string_view sceneName) const {
    const auto found = std::ranges::find(m_bundledScenes, sceneName, &BundledScene::m_sceneName);
    return found == m_bundledScenes.end() ? nullptr : &*found;
}

std::int64_t BundleMetadata::GetBundleSize(std::string_view bundleName) const {
    const auto found = std::ranges::find(m_bundles, bundleName, &MetadataEntry::m_bundleName);
    return found == m_bundles.end() ? -1 : found->m_bundleSizeInBytes;
}
