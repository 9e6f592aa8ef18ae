/*
 * Tells how far bundles have come on this device, one by one and by group. BundleState polls the
 * cache, the errors and the downloads of AssetBundleManager and remembers its last result, because
 * some outcomes depend on what was seen before. BundleGroupState picks the group's bundles for the
 * active variants and combines their states. Nothing here starts a download, and a state is as old
 * as its last refresh.
 */
#include "game/appflow/downloads/bundle_state.h"

#include <algorithm>

#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/bundles/rules/bundle_metadata.h"

DownloadedBytes& DownloadedBytes::operator+=(const DownloadedBytes& other) {
    current += other.current;
    total += other.total;
    return *this;
}

float DownloadedBytes::Fraction() const {
    // The first case also covers an unknown size of -1. The division runs in double because a
    // float can't hold each whole number above 16,777,216.
    return total <= 0 ? 1 : static_cast<float>(static_cast<double>(current) / static_cast<double>(total));
}

BundleState::BundleState(std::string bundleName) : m_bundleName(std::move(bundleName)) {
    if (const BundleMetadata* const metadata = BundleMetadata::Instance())
        m_expectedSizeInBytes = metadata->GetBundleSize(m_bundleName);
    RefreshState();
}

BundleAvailabilty BundleState::RefreshState() {
    using AssetBundles::AssetBundleManager;
    // The order decides: a cached bundle is available even if an old error is still listed, and an
    // error outranks a download.
    if (AssetBundleManager::IsBundleCached(m_bundleName)) {
        m_availability = BundleAvailabilty::Available;
        m_downloadProgress = 1;
    } else if (AssetBundleManager::DownloadingErrors().contains(m_bundleName)) {
        m_availability = BundleAvailabilty::Error;
    } else if (AssetBundleManager::DownloadingBundles().contains(m_bundleName)) {
        m_availability = BundleAvailabilty::Downloading;
        m_downloadProgress = AssetBundleManager::GetDownloadProgress(m_bundleName);
    } else if (m_availability == BundleAvailabilty::Downloading) {
        m_availability = BundleAvailabilty::Error;  // it failed, and somebody else has taken the error away
    }
    // When no case applies the state stays, so an Error lasts until the bundle is cached or
    // downloading again.
    return m_availability;
}

bool BundleState::IsWanting() const {
    return m_availability == BundleAvailabilty::Unavailable || m_availability == BundleAvailabilty::Error;
}

DownloadedBytes BundleState::GetDownloadProgress() {
    RefreshState();
    // A progress of 0.25 on 4,000,000 bytes gives 1,000,000.
    return {static_cast<std::int64_t>(m_downloadProgress * static_cast<double>(m_expectedSizeInBytes)),
            m_expectedSizeInBytes};
}

BundleGroupState::BundleGroupState(std::string groupName, const BundleContents_QM& contents)
    : m_groupName(std::move(groupName)) {
    const std::vector<std::string>& variants = AssetBundles::AssetBundleManager::ActiveVariants();
    for (const BundleGroup& group : contents.BundleGroups()) {
        // No break after a match, so groups that share the name are merged.
        if (group.GroupName() != m_groupName) continue;
        for (const std::string& bundle : group.Bundles()) {
            const std::size_t dot = bundle.find('.');
            // A name without a dot belongs to each variant. With hd active, ui and ui.hd are taken
            // and ui.sd is left out.
            if (dot == bundle.npos || std::ranges::count(variants, bundle.substr(dot + 1)))
                m_bundles.emplace_back(bundle);
        }
    }
}

bool BundleGroupState::RefreshState() {
    if (m_isAvailable) return true;
    for (BundleState& bundle : m_bundles) bundle.RefreshState();
    // A group with no bundles is available at once, since all_of holds for an empty list.
    return m_isAvailable = std::ranges::all_of(m_bundles, &BundleState::IsAvailable);
}

DownloadedBytes BundleGroupState::GetDownloadProgress() {
    DownloadedBytes sum;
    // Refreshes the bundles but not m_isAvailable, which RefreshState alone sets.
    for (BundleState& bundle : m_bundles) sum += bundle.GetDownloadProgress();
    return sum;
}
