#include "game/ui/screens/screen_loader.h"

#include <memory>

#include "engine/base/process_state.h"
#include "game/ui/screens/screen_manager.h"
#include "game/ui/ui_surroundings.h"

namespace {

// Each unload holds a copy of the token, so it stops counting however its routine ends.
struct ScreenUnloads {
    std::shared_ptr<int> token = std::make_shared<int>();
};

std::string SceneOfScreen(const engine::Ref<ScreenManifest>& manifest, ScreenType screen) {
    const ScreenManifest::ManifestMapping* const mapping = manifest ? manifest->GetMapping(screen) : nullptr;
    return mapping ? mapping->SceneAsset().SceneName() : std::string();
}

}  // namespace

bool ScreenLoader::AnyScenesUnloading() {
    return engine::ProcessState<ScreenUnloads>().token.use_count() > 1;
}

engine::Routine ScreenLoader::LoadAsync(engine::Ref<ScreenManifest> manifest, ScreenType screenToLoad,
                                        engine::Ref<ScreenManager> screenManager) {
    const std::string name = SceneOfScreen(manifest, screenToLoad);
    if (name.empty()) co_return;
    if (!engine::Scenes::Find(name)) {
        const std::shared_ptr<engine::AsyncOperation> loading = UISceneLoading::Get().LoadSceneAsync(name);
        if (loading) co_await loading;
    }

    const engine::Scene* const scene = engine::Scenes::Find(name);  // none: the load has failed
    if (!scene || !screenManager) co_return;
    for (const engine::Ref<engine::SceneObject>& root : scene->Roots()) {
        for (BaseScreen* screen : root->GetComponentsBelow<BaseScreen>(engine::Inactive::Include)) {
            screenManager->OnScreenLoaded(*screen);
        }
    }
}

engine::Routine ScreenLoader::UnloadAsync(engine::Ref<ScreenManifest> manifest, ScreenType screenToUnload) {
    const std::string name = SceneOfScreen(manifest, screenToUnload);
    if (name.empty() || !engine::Scenes::Find(name)) co_return;
    const std::shared_ptr<int> counted = engine::ProcessState<ScreenUnloads>().token;
    const std::shared_ptr<engine::AsyncOperation> unloading = engine::Scenes::UnloadAsync(name);
    co_await unloading;
    UIAssetRelease::Get().RequestUnloadUnusedAssets();
}
