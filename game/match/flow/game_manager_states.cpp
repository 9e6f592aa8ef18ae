/*
 * Carries a match from its preparation through the wait for players, the intro and the battle to
 * the exit, one application state for each phase. The states work on the shared GameManager and
 * ask ApplicationFlow for what follows: GameStates::None where a phase has run its course, a named
 * state where a particular one must come next. Execute polls until its condition holds, while
 * Enter and Exit set and clear what the phase needs. Because the state objects are reused, flags
 * of an earlier match have to be reset before they are read again.
 */
#include "game/match/flow/game_manager_states.h"

#include "engine/time/clock.h"
#include "game/core/services/time_manager.h"
#include "game/match/arena/arena.h"
#include "game/match/flow/match_messages.h"

// --- The match is prepared

void GameManager::State_PrepareGame::Execute() {
    GameManager& match = *GameManager::Instance();
    if (match.IsInLoadState()) {
        QM::Messaging::Dispatch(Messages::OnPrepareGameComplete);
        ApplicationFlow::Get().UpdateState(GameStates::None);
    } else if (match.m_preparationFailed) {
        // The flag lives in GameManager and outlasts this state; left up, it could send the next
        // preparation straight back to the front end.
        match.m_preparationFailed = false;
        match.m_awakeScreen.reset();
        ApplicationFlow::Get().UpdateState(GameStates::FrontEnd);
    } else if (!match.IsInIdleState() && LockstepManager::Instance()->IsMultiplayer()) {
        WaitForServer(match);
    }
    LocalProfile::Get().ClearLastMatchRewards();
}

void GameManager::State_PrepareGame::WaitForServer(GameManager& match) {
    // Unscaled time keeps the limit in real seconds: at a time scale of 0.5 a scaled timer would
    // need 20 seconds to reach 10.
    m_prepareGameTimer += engine::Clock::UnscaledDeltaTime();
    if (!RealTimeSession::Get().IsConnected()) {
        match.AbandonPreparation();
    } else if (m_prepareGameTimer > k_prepareGameTimeout) {
        // Running out of time only cuts the connection. Once the session reports itself
        // unconnected, a later pass takes the branch above and abandons the preparation.
        RealTimeSession::Get().Disconnect("PrepareGameTimedOut");
    }
}

// --- Everything is loaded

void GameManager::State_WaitForPlayers::Enter() {
    GameManager& match = *GameManager::Instance();
    m_playerDisconnected = false;
    match.LateInitGame();
    // A manager still idle after LateInitGame has no match to start, so the remaining lines lead
    // out again.
    if (!match.IsInIdleState()) return match.ReadyToStart();
    match.ExitGame(QuitType::Quit);  // whoever was told that a match begins hears that it is over
    ApplicationFlow& application = ApplicationFlow::Get();
    application.UpdateState(GameStates::ExitingGame);
    RealTimeSession::Get().Disconnect("");
    application.DismissLoadingScreen(true);
    application.DelayReloadsUntilExit();
}

void GameManager::State_WaitForPlayers::Execute() {
    GameManager& match = *GameManager::Instance();
    // Offline the flag keeps the false from Enter, and only the start of the simulation ends the
    // wait.
    if (LockstepManager::Instance()->IsMultiplayer()) LeaveIfOpponentIsGone(match);
    if (!match.m_hasSimulationStarted && !m_playerDisconnected) return;

    if (!m_playerDisconnected) match.SendLoadedSuccessfullyMessage();
    match.BeginIntro();
    MatchView::Get().Show(HUDState::IntroCamera);
    match.m_arena->EnableIntroOutroObjects(true);
    ApplicationFlow::Get().UpdateState(GameStates::None);
}

// The intro still starts; the battle's own check then ends the match.
void GameManager::State_WaitForPlayers::LeaveIfOpponentIsGone(const GameManager& match) {
    RealTimeSession& session = RealTimeSession::Get();
    const auto participants = session.Participants();
    const auto connected = std::ranges::count_if(participants, &RealTimeSession::Participant::isConnected);
    // With two players, two connected participants go on and one means that the opponent left.
    // Every other number than that of the players counts as a departure.
    const bool opponentLeft = connected != static_cast<std::ptrdiff_t>(match.m_players.size());
    const bool timedOut = LockstepManager::Instance()->HasLoadingTimedOut();
    if (opponentLeft) session.Disconnect("OpponentDisconnected");
    if (timedOut) session.Disconnect("LoadingTimedOut");
    // The session is asked as well, so a connection lost for another reason also ends the wait.
    m_playerDisconnected = opponentLeft || timedOut || !session.IsConnected();
}

// --- The battle

void GameManager::State_InGame::Enter() {
    ApplicationFlow::Get().DelayReloadsUntilExit();
    GameManager::Instance()->m_canQuitGame = true;
    m_listening.To(Messages::OnQuitMatch, this, &State_InGame::OnQuitGame);
    // Without this reset a second match would begin in ActiveGameplay, and Execute would never
    // switch the HUD or set m_introFinished.
    m_subState = SubState::IntroCamera;
    ApplicationFlow::Get().DismissLoadingScreen(false);
}

void GameManager::State_InGame::Execute() {
    if (m_subState != SubState::IntroCamera || !BattleCameras::Get().HasIntroCameraFinished()) return;
    GameManager& match = *GameManager::Instance();
    MatchView::Get().Show(HUDState::InGame);
    match.m_arena->EnableIntroOutroObjects(false);
    match.m_introFinished = true;
    m_subState = SubState::ActiveGameplay;
    MatchBystanders::Get().LogMemory();
}

void GameManager::State_InGame::Exit() {
    GameManager::Instance()->m_canQuitGame = false;
    m_listening.Stop();
}

void GameManager::State_InGame::OnQuitGame(QuitType quitType) {
    MatchBystanders::Get().StopRecordingAndPreview();
    GameManager& match = *GameManager::Instance();
    ApplicationFlow& application = ApplicationFlow::Get();
    switch (quitType) {
        case QuitType::Quit:
        case QuitType::ReplayEnded:
            return application.UpdateState(GameStates::ExitingGame);
        case QuitType::Won:
        case QuitType::Lost:
        case QuitType::Tied:
            if (match.m_resultsPanel) match.m_resultsPanel->StartGameResultsState(quitType);
            application.UpdateState(GameStates::GameResults);
            // Nobody shows them: on at once.
            if (!match.m_resultsPanel) application.UpdateState(GameStates::None);
            return;
        case QuitType::Disconnected:
        case QuitType::Desynced:
            match.HaltLockstepSimulation();
            return application.UpdateState(GameStates::Disconnected);
        // Only the simulation stops here; unlike the two cases above, no next state is requested.
        case QuitType::SessionKilled:
            return match.HaltLockstepSimulation();
        default:
            return;
    }
}

// --- The match broke off

void GameManager::State_DisconnectedMessage::Enter() {
    RealTimeSession::Get().Disconnect("");
}

void GameManager::State_DisconnectedMessage::Execute() {
    if (m_dialog) return;
    // The number inside is never read. The pointer marks that a dialog is out, which keeps later
    // passes from queueing another, and the callback holds it weakly so that the reset in Exit
    // expires it.
    m_dialog = std::make_shared<int>();
    const bool desynced = LockstepManager::Instance()->HasDesyncOccurred();
    MatchDialogs::Get().Enqueue(desynced ? c_desyncedDialog : c_disconnectedDialog,
                                [dialog = std::weak_ptr(m_dialog)](const std::string&) {
                                    if (!dialog.expired()) ApplicationFlow::Get().UpdateState(GameStates::None);
                                });
}

// --- Back to the front end

void GameManager::State_ExitingGame::Enter() {
    GameManager& match = *GameManager::Instance();
    if (match.m_reloadSignaled) {
        MatchDialogs::Get().EnqueueGeneralDialog("STR_ERROR", "", "STR_DIALOG_DISCONNECTED_BODY", "STR_OK", {});
        match.ExitGame(QuitType::ReloadApplication);
    }
    RealTimeSession::Get().Disconnect("");
    m_triggeredUnloadGame = false;
    ApplicationFlow::Get().ShowLoadingScreen();
}

void GameManager::State_ExitingGame::Execute() {
    GameManager& match = *GameManager::Instance();
    // Unloading waits for the fade, so that the teardown stays behind the loading screen.
    if (ApplicationFlow::Get().IsLoadingScreenFading()) return;
    // The exchange returns the old value: the first pass gets false and starts the unloading,
    // later passes get true and go on to wait for its end.
    if (!std::exchange(m_triggeredUnloadGame, true)) return match.UnloadGame();
    if (!match.IsInIdleState() || match.m_isUnloading) return;
    if (match.m_reloadSignaled) {
        ApplicationFlow::Get().ReloadGame();
    } else {
        ApplicationFlow::Get().StartProgressCheck();
    }
}

void GameManager::State_ExitingGame::Exit() {
    MatchBystanders::Get().SetPresence("FE");
    GameManager::Instance()->m_awakeScreen.reset();
    QM::TimeManager::timeScale(1);
    // Execute needs the flag until the end to choose between reload and progress check. Left set,
    // it would bring up the error dialog at the next exit.
    GameManager::Instance()->m_reloadSignaled = false;
}
