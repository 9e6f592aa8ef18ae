/*
 * Runs a match as a state machine that Poll advances, from the front end through preparing,
 * loading and play. While loading, the units come first, then the scenes are requested together
 * and activated in one frame. Leaving works by UnloadArena, which starts the unloading and keeps a
 * callback that Poll runs once all of it is done. The object is the registered ApplicationFlow for
 * as long as it lives.
 */
#include "game/match/offline/offline_application.h"

#include <algorithm>

#include "engine/objects/scene.h"
#include "game/appflow/bundles/scene_loader.h"
#include "game/match/flow/game_manager_states.h"
#include "game/match/flow/match_phases.h"
#include "game/match/surroundings/match_units.h"

// What a person needs to place cards, then the looks and the ground of the match's arena. Each may be absent from the
// content.
std::vector<std::string> OfflineApplication::ScenesOfMatch() const {
    const MatchConfiguration& config = GameManager::Instance()->MatchConfig();
    const ArenaNames arena = ArenaNames::OfMatch();
    std::vector<std::string> scenes;
    if (config.m_localPlayerType == MatchConfiguration::MatchPlayer::Human) scenes.push_back(HUDScenes::c_placement);
    // Before the arena: the first units ask for their bars as soon as it has started.
    if (m_showsHUD) scenes.insert(scenes.end(), {HUDScenes::c_main, HUDScenes::c_results});
    if (m_showsArena) scenes.push_back(arena.artScene);
    scenes.push_back(arena.gameplayScene);
    return scenes;
}

// Brings the units, then the arena, whose start the match hears of.
class OfflineApplication::ArenaLoader : public QM::SimpleStateClass<ApplicationFlow> {
public:
    void Enter() override {
        // The state can be entered again for a later match, which has to request its own scenes.
        m_scenesRequested = false;
        GameManager::Instance()->BeginLoadingUnits();
    }

    void Execute() override {
        GameManager& match = *GameManager::Instance();
        // The arena has started, so loading is over. None names no particular phase and leaves the
        // choice to NextStateOfMatch.
        if (match.GetState() == GameManager::State::InitGame) {
            match.SetLoadingProgress(GameManager::LoadingProgress::UIDone);
            return owner->UpdateState(GameStates::None);
        }
        // After the activation the list is empty, so further calls do nothing while this state
        // waits for InitGame.
        if (m_scenesRequested) return ActivateTogether();
        if (!match.AreUnitsLoaded()) {
            // An empty text means that the units are still on their way; any other ends the
            // loading with an exception.
            const std::string failure = match.GetUnitLoader()->LoadingFailure();
            if (!failure.empty()) throw engine::Error(failure);
            return;
        }
        match.SetLoadingProgress(GameManager::LoadingProgress::UnitsDone);
        for (const std::string& scene : static_cast<OfflineApplication&>(*owner).ScenesOfMatch()) {
            if (QM::SceneLoader::Exists(scene))
                m_loads.push_back(QM::SceneLoader::LoadSceneAsync(scene, engine::LoadSceneMode::Additive, false));
        }
        m_scenesRequested = true;
    }

private:
    // All in one frame, once all are read: the ground's scene starts the match.
    void ActivateTogether() {
        if (std::ranges::any_of(m_loads, &QM::SceneLoadOperation::KeepWaiting)) return;
        // Emptying the member first keeps a later frame from activating the same scenes again.
        for (const QM::SceneLoadPtr& load : std::exchange(m_loads, {})) {
            if (!load->Error().empty()) throw engine::Error(load->Error());
            load->ActivateScene();
        }
    }

    std::vector<QM::SceneLoadPtr> m_loads;
    bool m_scenesRequested = false;
};

OfflineApplication::OfflineApplication() : m_states(*this) {
    ApplicationFlow::Set(this);
    m_states.AddState<GameManager::State_PrepareGame>(GameStates::PrepareGame);
    m_states.AddState<ArenaLoader>(GameStates::ArenaLoader);
    m_states.AddState<GameManager::State_WaitForPlayers>(GameStates::WaitForPlayers);
    m_states.AddState<GameManager::State_InGame>(GameStates::InGame);
    m_states.AddState<GameManager::State_DisconnectedMessage>(GameStates::Disconnected);
    m_states.AddState<GameManager::State_ExitingGame>(GameStates::ExitingGame);
    m_states.ChangeState(GameStates::FrontEnd);
}

OfflineApplication::~OfflineApplication() {
    ApplicationFlow::Set(nullptr);
}

void OfflineApplication::Poll() {
    m_states.Poll();
    // An empty callback means that no unloading is awaited.
    if (!m_unloaded) return;
    // This also holds for an empty list, so the callback still comes if none of the scenes was
    // loaded.
    if (std::ranges::all_of(m_unloading, [](const auto& operation) { return operation->IsDone(); })) {
        m_unloading.clear();
        QM::SceneLoader::ReleaseBundledScenes();
        // The member is emptied before the call, so the callback may itself ask for another
        // unloading without losing it.
        std::exchange(m_unloaded, {})();
    }
}

void OfflineApplication::UpdateState(GameStates requested) {
    const bool isAtHome = CurrentState() == GameStates::FrontEnd;
    // From the front end every request begins a match, whatever state it names. None as the result
    // means staying in the current phase.
    const GameStates next = isAtHome ? GameStates::PrepareGame : NextStateOfMatch(CurrentState(), requested);
    if (next != GameStates::None) m_states.ChangeState(next);
}

void OfflineApplication::UnloadArena(std::function<void()> unloaded) {
    // The list is worked out anew from the match's configuration, so that must still be the one
    // the scenes were loaded with. The layouts are added because ScenesOfMatch doesn't name them.
    std::vector<std::string> scenes = ScenesOfMatch();
    scenes.insert(scenes.end(), HUDScenes::c_layouts.begin(), HUDScenes::c_layouts.end());
    for (const std::string& scene : scenes) {
        if (engine::Scenes::Find(scene)) m_unloading.push_back(engine::Scenes::UnloadAsync(scene));
    }
    m_unloaded = std::move(unloaded);
}
