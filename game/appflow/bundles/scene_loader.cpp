/*
 * Starts loading a scene by name, from an asset bundle when the metadata lists the scene there and
 * otherwise through the engine's scene manager. Two adapters over SceneLoadOperation hide the
 * difference: each holds the operation that does the work and translates its progress and
 * completion. A load that goes by a bundle also leaves its bundle reference in a process-wide
 * list, which grows until ReleaseBundledScenes hands the references back.
 */
#include "game/appflow/bundles/scene_loader.h"

#include <algorithm>

#include "engine/base/process_state.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_metadata.h"

namespace QM {
namespace {

class SceneLoadViaAssetBundleOperation : public SceneLoadOperation {
public:
    explicit SceneLoadViaAssetBundleOperation(std::shared_ptr<AssetBundles::AssetBundleLoadLevelOperation> operation)
        : m_assetBundleOp(std::move(operation)) {}

    bool KeepWaiting() const override { return !IsDone(); }
    float NormalizedProgress() const override { return m_assetBundleOp->GetProgress(); }
    void ActivateScene() override { m_assetBundleOp->ActivateScene(); }
    bool IsDone() const override { return m_assetBundleOp->HasArrived(); }
    std::string Error() const override { return m_assetBundleOp->GetErrorString(); }
    void Abandon() override { m_assetBundleOp->Abandon(); }
    AssetBundles::AssetBundleReferencePtr GetAssetBundleReference() const override {
        return m_assetBundleOp->GetAssetBundleReference();
    }

private:
    const std::shared_ptr<AssetBundles::AssetBundleLoadLevelOperation> m_assetBundleOp;
};

class SceneLoadViaSceneManagerOperation : public SceneLoadOperation {
public:
    explicit SceneLoadViaSceneManagerOperation(std::shared_ptr<engine::AsyncOperation> operation)
        : m_directSceneLoadOp(std::move(operation)) {}

    bool KeepWaiting() const override {
        // With activation held back, the engine's load stops at 0.9 and doesn't become done, so
        // waiting for IsDone would not end; reaching 0.9 ends the wait instead.
        return m_directSceneLoadOp->AllowsActivation() ? !IsDone() : m_directSceneLoadOp->Progress() < c_maxProgress;
    }
    float NormalizedProgress() const override {
        // Stretches 0 to 0.9 over 0 to 1, so 0.45 gives 0.5. The cap is for the last stretch,
        // where 1.0 / 0.9 would give about 1.11.
        return std::min(m_directSceneLoadOp->Progress() / c_maxProgress, 1.0f);
    }
    void ActivateScene() override { m_directSceneLoadOp->SetAllowActivation(true); }
    bool IsDone() const override { return m_directSceneLoadOp->IsDone(); }
    void Abandon() override { engine::Scenes::Abandon(m_directSceneLoadOp); }

private:
    static constexpr float c_maxProgress = 0.9f;  // where a load waits for its activation
    const std::shared_ptr<engine::AsyncOperation> m_directSceneLoadOp;
};

struct BundlesOfScenes {
    std::vector<AssetBundles::AssetBundleReferencePtr> references;
};

const BundleMetadata::BundledScene* FindInBundle(const std::string& sceneName) {
    const BundleMetadata* const metadata = BundleMetadata::Instance();
    // Without metadata each scene counts as not bundled, which sends the load to the scene
    // manager.
    return metadata ? metadata->FindBundledScene(sceneName) : nullptr;
}

// Takes the pointer by value, so that the suspended routine keeps the load alive even if the
// caller drops its own.
engine::Routine WaitForScene(SceneLoadPtr load) {
    while (load->KeepWaiting()) co_await engine::NextFrame{};
}

}  // namespace

engine::Routine SceneLoadOperation::Wait() {
    // Needs an operation that a shared_ptr owns already, as those from LoadSceneAsync are;
    // otherwise shared_from_this throws.
    return WaitForScene(shared_from_this());
}

bool SceneLoader::Exists(const std::string& sceneName) {
    return FindInBundle(sceneName) || engine::Scenes::Exists(sceneName);
}

SceneLoadPtr SceneLoader::LoadSceneAsync(const std::string& sceneName, engine::LoadSceneMode mode, bool activate) {
    if (const BundleMetadata::BundledScene* const scene = FindInBundle(sceneName)) {
        const bool isAdditive = mode == engine::LoadSceneMode::Additive;
        // No operation from the bundle is not an error here: control falls through to the scene
        // manager, which tries the same name.
        if (auto load = AssetBundles::AssetBundleManager::LoadLevelAsync(scene->m_bundleName, sceneName, isAdditive,
                                                                         activate)) {
            // Taken before the next line moves the load away.
            engine::ProcessState<BundlesOfScenes>().references.push_back(load->GetAssetBundleReference());
            return std::make_shared<SceneLoadViaAssetBundleOperation>(std::move(load));
        }
    }
    std::shared_ptr<engine::AsyncOperation> load = engine::Scenes::LoadAsync(sceneName, mode);
    load->SetAllowActivation(activate);
    return std::make_shared<SceneLoadViaSceneManagerOperation>(std::move(load));
}

void SceneLoader::ReleaseBundledScenes() {
    // The list is emptied before the first release, so each reference is handed back once and a
    // second call finds nothing.
    for (const auto& reference : std::exchange(engine::ProcessState<BundlesOfScenes>().references, {})) {
        AssetBundles::AssetBundleManager::ReleaseBundleReference(reference);
    }
}

const std::vector<AssetBundles::AssetBundleReferencePtr>& SceneLoader::HeldBundles() {
    // The live list, not a copy: later loads and releases change what the caller sees.
    return engine::ProcessState<BundlesOfScenes>().references;
}

}  // namespace QM
