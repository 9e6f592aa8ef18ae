#include "game/appflow/downloads/shown/bundled_image.h"

#include "engine/canvas/sprite.h"
#include "engine/time/clock.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/core/utilities/extension_methods.h"

using QM::ExtensionMethods;

namespace {

engine::Routine Appear(engine::Ref<engine::Graphic> graphic, float seconds) {
    for (float time = 0; time < seconds && graphic; time += engine::Clock::UnscaledDeltaTime()) {
        ExtensionMethods::SetAlpha(*graphic, time / seconds);
        co_await engine::NextFrame{};
    }
    if (graphic) ExtensionMethods::SetAlpha(*graphic, 1);
}

}  // namespace

void UIImageAssetBundleLoader::Describe(engine::TypeBuilder<UIImageAssetBundleLoader>& type) {
    type.Class<QM::CachedComponent>("UIImageAssetBundleLoader");
    ENGINE_FIELDS(m_assetBundleName, m_assetName, m_loadOnEnable, m_image, m_rawImage, m_unloadTexture,
                  m_unloadOnDisable, m_fadeWhenLoaded, m_fadeDuration);
}

engine::Graphic* UIImageAssetBundleLoader::GetGraphic() const {
    return m_rawImage ? static_cast<engine::Graphic*>(m_rawImage.Get()) : m_image.Get();
}

void UIImageAssetBundleLoader::OnEnabled() {
    if (m_pendingLoad || (m_loadOnEnable && !m_hasLoadedAsset)) return Populate();
    // A fade ends with the object's routines.
    if (m_hasLoadedAsset && m_fadeWhenLoaded && m_fade.IsDone()) ExtensionMethods::SetAlpha(*GetGraphic(), 1);
}

void UIImageAssetBundleLoader::OnDisabled() {
    if (m_unloadTexture && m_unloadOnDisable) UnloadTextureNow();
}

void UIImageAssetBundleLoader::OnDestroyed() {
    if (m_unloadTexture) UnloadTextureNow();
}

void UIImageAssetBundleLoader::Populate() {
    if (m_assetName.empty() || !GetGraphic()) return;
    UnloadTextureNow();
    m_pendingLoad = !sceneObject().IsActiveInHierarchy();
    if (!m_pendingLoad) m_loadingRoutine = StartRoutine(Load());
}

engine::Routine UIImageAssetBundleLoader::Load() {
    using AssetBundles::AssetBundleManager;
    if (m_fadeWhenLoaded) ExtensionMethods::SetAlpha(*GetGraphic(), 0);
    while (!AssetBundleManager::IsManifestDownloaded()) co_await engine::NextFrame{};
    const auto load = m_rawImage ? AssetBundleManager::LoadAssetAsync<engine::Texture>(m_assetBundleName, m_assetName)
                                 : AssetBundleManager::LoadAssetAsync<engine::Sprite>(m_assetBundleName, m_assetName);
    m_bundleRef = load->GetAssetBundleReference();
    while (!load->IsDone()) co_await engine::NextFrame{};

    m_loadedSprite = load->GetAsset<engine::Sprite>();
    m_loadedTexture = load->GetAsset<engine::Texture>();
    m_hasLoadedAsset = m_loadedSprite || m_loadedTexture;
    if (!m_hasLoadedAsset) co_return Hide();
    Show();
    if (m_fadeWhenLoaded) m_fade = StartRoutine(Appear(GetGraphic(), m_fadeDuration));
}

void UIImageAssetBundleLoader::Show() {
    m_rawImage ? m_rawImage->SetTexture(m_loadedTexture) : m_image->SetSprite(m_loadedSprite);
}

void UIImageAssetBundleLoader::Hide() {
    if (m_unloadTexture) UnloadTextureNow();
}

void UIImageAssetBundleLoader::UnloadTextureNow() {
    StopRoutine(m_loadingRoutine);
    StopRoutine(m_fade);
    if (m_loadedTexture) m_loadedTexture->UnloadPixels();
    if (m_loadedSprite && m_loadedSprite->GetTexture()) m_loadedSprite->GetTexture()->UnloadPixels();
    m_loadedTexture = nullptr;
    m_loadedSprite = nullptr;
    if (std::exchange(m_hasLoadedAsset, false) && GetGraphic()) UIImageAssetBundleLoader::Show();
    AssetBundles::AssetBundleManager::ReleaseBundleReference(std::exchange(m_bundleRef, nullptr));
}
