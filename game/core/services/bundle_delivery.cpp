/*
 * Supplies the numbering and error state of bundle loads, and the answers of a BundleDelivery that
 * has no bundles: no bundled controllers, and audio looked up by name among the content files.
 */
#include "game/core/services/bundle_delivery.h"

#include "engine/base/process_state.h"
#include "game/core/services/asset_resource.h"

namespace AssetBundles {
namespace {

struct ReferenceIds {
    int next = 0;
};

}  // namespace

AssetBundleReference::AssetBundleReference(std::string bundleName, std::string debugInfo)
    : m_bundleName(std::move(bundleName)),
      m_debugInfo(std::move(debugInfo)),
      m_referenceId(engine::ProcessState<ReferenceIds>().next++) {}

void AssetBundleReference::Release() {
    // shared_from_this needs a reference that a shared_ptr owns; otherwise it throws.
    QM::BundleDelivery::Get().ReleaseBundleReference(shared_from_this());
}

void AssetBundleLoadOperation::SetError(std::string error) {
    m_DownloadingError = std::move(error);
    if (!m_DownloadingError.empty()) return Finish();
    // Assigning a fresh base clears its done state, so the operation can be waited for again; the
    // bundle reference is kept.
    engine::AsyncOperation::operator=({});
}

}  // namespace AssetBundles

namespace QM {
namespace {

std::optional<AssetResource> FindAudioFile(const std::string& name) {
    for (const std::string& path : engine::Content::Paths("audio")) {
        // A path without a slash gives npos + 1, which is 0, so it is compared whole.
        if (path.substr(path.rfind('/') + 1) == name) return AssetResource::OfFile(path);
    }
    return std::nullopt;
}

}  // namespace

const std::vector<AssetResource>& BundleDelivery::BundledAudioControllers() const {
    static const std::vector<AssetResource> none;
    return none;
}

std::optional<AssetResource> BundleDelivery::FindBundledAudioController(const std::string& prefix) const {
    return FindAudioFile(prefix + "_audioController");
}

std::optional<AssetResource> BundleDelivery::FindBundledMusicStore(const std::string& prefix) const {
    return FindAudioFile(prefix + "_musicStore");
}

}  // namespace QM
