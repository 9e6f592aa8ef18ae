/*
 * Begins one asynchronous load at the first poll, and answers every later question from that
 * operation.
 */
#include "game/appflow/units/container_load.h"

#include "game/appflow/bundles/asset_bundle_manager.h"

bool ContainerLoad::Poll() {
    if (!m_operation)
        m_operation = AssetBundles::AssetBundleManager::LoadAssetAsync(m_bundleName, m_assetName, m_type, true);
    return Asset() != nullptr;
}

std::string ContainerLoad::Failure() const {
    if (!m_operation || !m_operation->IsDone() || Asset()) return {};
    const std::string& error = m_operation->GetErrorString();
    return m_assetName + ": " + (error.empty() ? m_bundleName + " has no such container" : error);
}

void ContainerLoad::Release() {
    // The exchange clears the operation, so a second release does nothing and a later poll would
    // load anew.
    if (m_operation) std::exchange(m_operation, nullptr)->GetAssetBundleReference()->Release();
}
