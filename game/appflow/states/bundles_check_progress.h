#pragma once

#include <string>
#include <vector>

#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/states/corvane_fsm.h"
#include "game/core/services/provider.h"

// On every way into the front end, and into the tutorial's matches: waits for the download phases that the player's
// progress needs, and asks for the next in the background.
class Bundles_CheckProgress : public QM::SimpleStateClass<CorvaneFSM> {
public:
    static constexpr const char* c_bundleLoadSceneName = "BundleLoading";
    static constexpr const char* c_corePhase = "Core";
    static constexpr const char* c_allBundlesPhase = "All";

    // Requests the phases up to the player's next tier, and lists those to wait for. True when there is no wait.
    static bool DownloadStagesToTier(std::vector<std::string>& phases, bool checkForFlowState, bool allHaltable);

    void Enter() override;
    void Execute() override;
    void Exit() override;

private:
    enum class Step { AwaitPlayer, AwaitPhases, FadeOut, Done };

    void StartBundleDownload();
    void WaitForBundles();
    void WatchQueue();
    void RequestRefusedPhases();
    void StartFadingOut();
    void Progress();

    Step m_step = Step::AwaitPlayer;
    int m_watch = 0;                 // of the content manager
    std::size_t m_currentPhase = 0;  // among the tutorial's; their number: past them
    std::vector<std::string> m_awaitedPhases;
    double m_nextStorageCheck = 0;  // unscaled time
    QM::SceneLoadPtr m_sceneLoad;
};

// Installs the index of the cards' pictures as soon as the phase "init" is there. Its bundle is held for the whole run.
class BundlePreLoaderProvider : public QM::Provider<BundlePreLoaderProvider> {
public:
    static void Describe(engine::TypeBuilder<BundlePreLoaderProvider>& type);

    enum class BundlePreLoadState { InitBundleContentManager, LoadUnitMetadata, Done };
    static constexpr const char* c_unitMetadataIndexAssetName = "UnitMetaDataIndex";

    bool IsDone() const { return m_bundlePreloadState == BundlePreLoadState::Done; }

    bool ShouldRun() const override;
    void BeginPerformOperation() override { m_bundlePreloadState = BundlePreLoadState::InitBundleContentManager; }
    void PerformOperation() override;
    void EndPerformOperation() override {}

private:
    BundlePreLoadState m_bundlePreloadState = BundlePreLoadState::InitBundleContentManager;
    AssetBundles::AssetLoadPtr m_loadAssetOp;
};
