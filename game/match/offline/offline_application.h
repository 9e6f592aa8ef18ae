#pragma once

#include <string>
#include <vector>

#include "engine/time/async_operation.h"
#include "game/core/messages/simple_fsm.h"
#include "game/match/surroundings/match_surroundings.h"

// Leads matches from the front end and back where no application is around: the phases of its state machine, and the
// loading of the arena's scenes. Whoever makes one polls it once a frame.
class OfflineApplication : public ApplicationFlow {
public:
    OfflineApplication();
    ~OfflineApplication() override;

    // Before the match loads. Without it there are no scenery, no cameras, and no intro for the opponents to wait for.
    void ShowArena() { m_showsArena = true; }
    void ShowHUD() { m_showsHUD = true; }  // the same. Its results wait for someone to tap "continue"
    void StartMatch() { UpdateState(GameStates::PrepareGame); }  // after GameManager::PrepareGame
    void Poll();
    GameStates CurrentState() const { return m_states.CurrentState(); }

    // --- ApplicationFlow
    void UpdateState(GameStates requested) override;
    void StartProgressCheck() override { m_states.ChangeState(GameStates::FrontEnd); }
    void UnloadArena(std::function<void()> unloaded) override;

private:
    class ArenaLoader;

    std::vector<std::string> ScenesOfMatch() const;

    QM::SimpleFSM<ApplicationFlow, GameStates> m_states;
    std::vector<std::shared_ptr<engine::AsyncOperation>> m_unloading;
    std::function<void()> m_unloaded;
    bool m_showsArena = false;
    bool m_showsHUD = false;
};
