#include "game/appflow/appflow_checks.h"

#include "engine/content/content.h"
#include "game/appflow/bundles/rules/bundle_contents.h"
#include "game/appflow/screens/general_purpose.h"
#include "game/appflow/screens/indicators.h"
#include "game/appflow/screens/into_game.h"
#include "game/appflow/states/arena_loader.h"
#include "game/appflow/states/bundles_check_progress.h"
#include "game/core/components/scene_proxy.h"
#include "game/core/text/text.h"
#include "game/match/arena/arena_definition_data.h"

namespace {

class SceneCheck {
public:
    std::vector<std::string> Run() {
        for (const char* scene : {CorvaneFSM::c_dialogsSceneName, CorvaneFSM::c_loginSceneName,
                                  CorvaneFSM::c_frontend3DSceneName, CorvaneFSM::c_frontendUISceneName}) {
            CheckMarkers(scene);
        }
        for (const char* scene : ArenaLoader::c_hudSceneNames) CheckMarkers(scene);
        Open(CorvaneFSM::c_bootSceneName);
        Open(Bundles_CheckProgress::c_bundleLoadSceneName);

        Open("Core");
        const auto* const overlay = Find<LoadingScreenGeneralPurpose>();
        if (!overlay || overlay->FadeRate() <= 0) Fault("without an overlay that fades, no match can be left");

        Open(ArenaLoader::c_loadingSceneName);
        if (const auto* const screen = Find<LoadingScreenIntoGame>()) CheckPictures(*screen);
        if (const auto* const tips = Find<LoadingTip>()) CheckTips(*tips);
        for (const char* number : {"01", "02", "03", "04"}) {
            const std::string hint = std::string("resources/Prefabs/FTUELoadingScreen_") + number;
            if (!engine::Content::Has(hint)) Fault("no hint for beginners \"" + hint + "\"");
        }
        return m_faults;
    }

private:
    void Fault(const std::string& what) { m_faults.push_back("content/scenes/" + m_scene + ".json: " + what); }

    void Open(const std::string& scene) {
        m_scene = scene;
        m_roots.clear();
        if (!engine::Content::HasScene(scene)) return Fault("the application needs this scene");
        m_roots = engine::Content::LoadScene(scene);
    }

    template <class T>
    const T* Find() const {
        for (const engine::SceneObject* root : m_roots) {
            if (const T* const found = root->GetComponentBelow<T>(engine::Inactive::Include)) return found;
        }
        return nullptr;
    }

    void CheckMarkers(const std::string& scene) {
        Open(scene);
        for (const engine::SceneObject* root : m_roots) {
            if (!root->GetComponent<SceneProxy>()) Fault("without a SceneProxy, \"" + root->Name() + "\" is destroyed");
        }
    }

    void CheckPictures(const LoadingScreenIntoGame& screen) {
        using Mapping = LoadingScreenIntoGame::ArenaLoadingSplashScreenMapping;
        for (const Mapping& mapping : screen.Mappings()) {
            for (const std::string& picture : mapping.splashScreenResources) {
                if (!BundleContents::Instance()->GetLoadingScreenBundleFromAsset(picture).empty()) continue;
                Fault("no bundle of loading screens holds \"" + picture + "\"");
            }
        }
        for (const ArenaDefinition& arena : ArenaDefinitionData::Instance().TieredArenas()) {
            if (std::ranges::count(screen.Mappings(), arena.ArenaEnvironment(), &Mapping::arenaEnvId) > 0) continue;
            Fault("no picture for the arena \"" + arena.ArenaEnvironment() + "\"");
        }
    }

    void CheckTips(const LoadingTip& tips) {
        for (const std::string& id : tips.AvailableStringIds()) {
            if (QM::Text::Get(id).starts_with(QM::Text::c_missing)) Fault("no text \"" + id + "\"");
        }
    }

    std::string m_scene;
    std::vector<engine::SceneObject*> m_roots;
    std::vector<std::string> m_faults;
};

}  // namespace

std::vector<std::string> CheckApplicationScenes() {
    return SceneCheck().Run();
}
