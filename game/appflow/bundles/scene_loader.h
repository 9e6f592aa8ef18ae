#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/objects/scene.h"
#include "engine/time/routine.h"
#include "game/core/services/bundle_delivery.h"

namespace QM {

// A scene on its way, from a bundle or built in. A routine waits for it with `co_await load->Wait()`.
class SceneLoadOperation : public std::enable_shared_from_this<SceneLoadOperation> {
public:
    virtual ~SceneLoadOperation() = default;

    virtual bool KeepWaiting() const = 0;  // false once it is there, has failed, or waits only for its activation
    virtual float NormalizedProgress() const = 0;
    virtual void ActivateScene() = 0;
    virtual bool IsDone() const = 0;
    virtual std::string Error() const { return {}; }  // not empty: it is done, but its bundle has failed or lacks it
    virtual void Abandon() = 0;                       // held or not, the scene won't come
    virtual AssetBundles::AssetBundleReferencePtr GetAssetBundleReference() const { return nullptr; }

    engine::Routine Wait();
};
using SceneLoadPtr = std::shared_ptr<SceneLoadOperation>;

// Loads a scene by its name, wherever it lies.
class SceneLoader {
public:
    static bool Exists(const std::string& sceneName);
    // Never none. Raises an error when there is no such scene.
    static SceneLoadPtr LoadSceneAsync(const std::string& sceneName, engine::LoadSceneMode loadSceneMode,
                                       bool activateLoadedSceneAutomatically);

    static void ReleaseBundledScenes();  // the bundles of all scenes since the last time, whoever loaded them
    static const std::vector<AssetBundles::AssetBundleReferencePtr>& HeldBundles();
};

}  // namespace QM
