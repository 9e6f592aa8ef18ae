#include "game/appflow/downloads/shown/sprite_atlas_loader.h"

#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_contents.h"

void SpriteAtlasLoaderManager::Describe(engine::TypeBuilder<SpriteAtlasLoaderManager>& type) {
    type.Class<QM::Singleton<SpriteAtlasLoaderManager>>("SpriteAtlasLoaderManager");
}

void SpriteAtlasLoaderManager::Setup() {
    engine::LateAtlases::SetProvider(
        [self = engine::Ref(this)](const std::string& tag, engine::LateAtlases::Answer answer) {
            self->StartRoutine(Load(tag, std::move(answer)));
        });
}

engine::Routine SpriteAtlasLoaderManager::Load(std::string tag, engine::LateAtlases::Answer answer) {
    using AssetBundles::AssetBundleManager;
    while (!AssetBundleManager::IsManifestDownloaded()) co_await engine::NextFrame{};
    const std::string bundle = BundleContents::Instance()->GetSpriteAtlasBundleNameFromAsset(tag);
    if (bundle.empty()) co_return answer(nullptr);
    const auto load = AssetBundleManager::LoadAssetAsync<engine::SpriteAtlas>(bundle, tag);
    // It is asked for only once, so a failed download is waited out.
    while (!load->IsDone() || (!load->GetErrorString().empty() && !AssetBundleManager::WillNeverCome(bundle))) {
        co_await engine::NextFrame{};
    }
    answer(load->GetAsset<engine::SpriteAtlas>());
}
