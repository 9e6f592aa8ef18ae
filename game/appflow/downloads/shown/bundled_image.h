#pragma once

#include <string>

#include "engine/canvas/image.h"
#include "game/core/components/cached_component.h"
#include "game/core/services/bundle_delivery.h"

// Fetches the picture of an image from a bundle, and fades it in.
class UIImageAssetBundleLoader : public QM::CachedComponent {
public:
    static void Describe(engine::TypeBuilder<UIImageAssetBundleLoader>& type);

    void Populate();  // in the place of what it had; on an inactive object once that is enabled
    virtual void Show();
    virtual void Hide();
    void UnloadTextureNow();

    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;

    std::string m_assetBundleName;
    std::string m_assetName;

private:
    engine::Graphic* GetGraphic() const;
    engine::Routine Load();

    bool m_loadOnEnable = true;
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::RawImage> m_rawImage;  // goes before the image
    bool m_unloadTexture = false;              // when it is hidden or destroyed
    bool m_unloadOnDisable = false;            // then, too
    bool m_fadeWhenLoaded = true;
    float m_fadeDuration = 0.2f;

    engine::Ref<engine::Texture> m_loadedTexture;
    engine::Ref<engine::Sprite> m_loadedSprite;
    bool m_hasLoadedAsset = false;
    AssetBundles::AssetBundleReferencePtr m_bundleRef;
    engine::RoutineHandle m_loadingRoutine;
    engine::RoutineHandle m_fade;
    bool m_pendingLoad = false;
};
