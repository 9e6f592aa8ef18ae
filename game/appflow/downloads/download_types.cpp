/*
 * Ties downloading to the engine and to the rest of the game. One function registers the types;
 * the other hands a single object to three interfaces, behind which it passes calls on to the
 * scene loader, the unloader of unused assets and the bundle contents.
 */
#include "game/appflow/downloads/download_types.h"

#include "game/appflow/bundles/bundle_types.h"
#include "game/appflow/bundles/scene_loader.h"
#include "game/appflow/downloads/bundled_content_manager.h"
#include "game/appflow/downloads/runtime_downloader.h"
#include "game/appflow/downloads/shown/bundled_image.h"
#include "game/appflow/downloads/shown/loading_bar.h"
#include "game/appflow/downloads/shown/sprite_atlas_loader.h"
#include "game/appflow/downloads/shown/storage_overlay.h"
#include "game/appflow/downloads/shown/unused_assets_unloader.h"
#include "game/player/catalogue/unit_catalogue.h"
#include "game/ui/ui_surroundings.h"

namespace {

class ScreenSceneLoad : public engine::AsyncOperation {
public:
    // Both pointers are taken by value, so the coroutine keeps the operation and the load alive
    // until the wait ends, even if the caller drops its own.
    static engine::Routine Follow(std::shared_ptr<ScreenSceneLoad> self, QM::SceneLoadPtr load) {
        co_await load->Wait();
        self->Finish();
    }
};

// The overrides are private, so they are reached through the base interfaces.
class BundlesForOthers : public UISceneLoading, public UIAssetRelease, public UnitBundles {
    std::shared_ptr<engine::AsyncOperation> LoadSceneAsync(const std::string& sceneName) override {
        const auto load = std::make_shared<ScreenSceneLoad>();
        engine::Routines::Start(ScreenSceneLoad::Follow(
            load, QM::SceneLoader::LoadSceneAsync(sceneName, engine::LoadSceneMode::Additive, true)));
        return load;
    }
    void RequestUnloadUnusedAssets() override { UnusedAssetsUnloader::RequestUnloadUnusedAssets(); }
    bool AreContentsKnown() const override { return BundleContents::Instance() != nullptr; }
    bool HasInGameBundle(const std::string& unitId) const override {
        // The check comes first because Instance may be null; until the contents are known, the
        // answer is false for every unit.
        return AreContentsKnown() && BundleContents::Instance()->IsInGameUnitBundled(unitId);
    }
};

}  // namespace

void RegisterDownloadTypes() {
    using engine::TypeRegistry;
    RegisterBundleTypes();
    TypeRegistry::Add<AssetBundleLoadingBar>();
    TypeRegistry::Add<AssetBundlePopupErrorOverlay>();
    TypeRegistry::Add<BundledContentManager>();
    TypeRegistry::Add<BundledContentManagerRuntime>();
    TypeRegistry::Add<BundleLoadingScreen>();
    TypeRegistry::Add<SpriteAtlasLoaderManager>();
    TypeRegistry::Add<UIImageAssetBundleLoader>();
}

void HandInBundles() {
    // Static because the interfaces are given its address and use it after this function returns.
    // A second call hands in the same object.
    static BundlesForOthers bundles;
    UISceneLoading::Set(&bundles);
    UnitBundles::Set(&bundles);
    UIAssetRelease::Set(&bundles);
}
