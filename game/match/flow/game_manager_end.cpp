/*
 * Takes a match from the moment its clock names a winner to its exit and teardown. OnMatchEnded
 * notes the winner; online it hands the id to the session, while offline FinishGame follows at
 * once or after the backend has answered for a bot match. FinishGame keeps the reason for leaving
 * in m_requestQuit, UpdateFinishing and UpdateResults run on m_endGameTimer, and ExitGame
 * announces the exit. Answers to the bot match report are checked against m_matchNumber and the
 * state before they touch the match. UnloadGame takes down players, units and session and leads to
 * ReInit.
 */
#include <algorithm>

#include "engine/base/guard.h"
#include "engine/base/letter_case.h"
#include "game/core/services/internet.h"
#include "game/core/services/time_manager.h"
#include "game/core/services/tutorial_sets.h"
#include "game/core/text/string_extension_methods.h"
#include "game/match/arena/arena.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/match/flow/match_messages.h"
#include "game/match/flow/score_tracker.h"
#include "game/match/players/player_input_handler.h"
#include "game/match/surroundings/match_requests.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/match/surroundings/match_units.h"
#include "game/online/requests/failure_words.h"
#include "game/online/requests/log_requests.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/requests/server_time.h"
#include "game/sim/commands/sim_messages.h"
#include "game/sim/host/battle_presentation.h"
#include "game/sim/replay/replay.h"
#include "game/sim/replay/replay_recorder.h"
#include "game/sim/sync/sync_check.h"
#include "game/units/health/lockstep_attackable.h"

namespace {

// The relay ends the battle of a player who is left alone: nobody has decided that one here.
void EndUndecidedBattle(GameManager& match, int winningPeerId) {
    // A battle that the controller has already ended is left alone. An id that belongs to neither
    // player, such as -1, passes no winner to EndByServer.
    MatchController* const referee = match.GetMatchController();
    if (match.HasMatchEnded() || !referee) return;
    Player* const local = match.GetLocalPlayer();
    Player* const remote = match.GetRemotePlayer();
    const bool won = local->PeerId() == winningPeerId;
    const bool lost = remote->PeerId() == winningPeerId;
    referee->EndByServer(won ? local : lost ? remote : nullptr);
    if (won) TellView([=](MatchView& view) { view.OnOpponentLeft(*remote); });
    // Who has left can't be told, but may watch it later.
    if (lost && match.IsReplayMode()) TellView([=](MatchView& view) { view.OnOpponentLeft(*local); });
}

}  // namespace

// --- The clock has decided

void GameManager::OnMatchEnded(Player* winner) {
    // -1 stands for no winner, and OutcomeFor reads a negative id as a tie.
    m_winnerPeerId = winner ? winner->PeerId() : -1;
    TellView([&](MatchView&) {
        PlayOutro(winner);
        m_arena->EnableIntroOutroObjects(true);
    });

    LockstepManager& session = *LockstepManager::Instance();
    // Online the relay server answers with the winner, which may be another one.
    if (session.IsMultiplayer()) return session.EndOnlineMatch(m_winnerPeerId);
    session.EndOfflineMatch();
    // Made from the outcome alone; a "matchResult" message of the backend may replace it later.
    m_matchResults = MatchResult(OutcomeFor(m_winnerPeerId));
    if (session.IsReplay()) {
        SetReplaySpeed(1);
    } else if (m_matchConfig.m_type != MatchConfiguration::MatchType::Unranked) {
        // FinishGame is not called yet: the match stays in gameplay until
        // OnEndBotMatchResponseReceived has judged the answer. Replays and unranked matches go
        // straight on below.
        return AskBackendToConfirm();
    }
    FinishGame(m_winnerPeerId);
}

// The recorded winner settles a replay whose controller has not ended the battle itself; otherwise
// EndUndecidedBattle changes nothing.
void GameManager::EndReplay() {
    if (IsInGameplayState()) EndUndecidedBattle(*this, m_replay->WinnerPeerId());
}

// Picks one shot: the arena when nobody won, no general's shot in the first tutorial battle, and
// otherwise one of the two generals.
void GameManager::PlayOutro(Player* winner) {
    BattleCameras& cameras = BattleCameras::Get();
    if (!winner) return cameras.PlayArenaOutro();
    const TutorialProgress& tutorial = TutorialProgress::Get();
    if (!tutorial.IsLastSetComplete() && tutorial.EarliestIncompleteSet() == TutorialSets::c_firstBattle) {
        MatchView::Get().HideWorldSpaceBars();
        // In the first tutorial battle the HUD waits for the tutorial's own event, so the listener
        // is added here and removes itself when that event comes.
        m_listening.To(Messages::OnTutorialDrivenEvent, this, &GameManager::HideHUDAfterFirstFTUEBattle);
        return;
    }
    const Player& loser = winner == m_localPlayer ? *m_remotePlayer : *m_localPlayer;
    GeneralUnit* const defeated = loser.GetGeneralUnit();
    GeneralUnit* const victorious = winner->GetGeneralUnit();
    // A match can be won on points with both generals alive. Then the defeat shot would be wrong,
    // and the winner's general is shown if there is one.
    if (defeated && !loser.IsGeneralAlive()) {
        cameras.PlayGeneralDefeat(*defeated);
    } else if (victorious) {
        cameras.PlayGeneralVictory(*victorious);
    }
}

void GameManager::AskBackendToConfirm() {
    // The request carries a player index and not a peer id. It stays -1 when neither player holds
    // the winning id.
    int winnerIdx = -1;
    for (const Player* player : {GetLocalPlayer(), GetRemotePlayer()}) {
        if (player->PeerId() == m_winnerPeerId) winnerIdx = player->PlayerIdx();
    }
    const Matchmaking_EndBotMatchRequest request(winnerIdx, GetVictoryPointsForPlayer(*m_localPlayer),
                                                 GetVictoryPointsForPlayer(*m_remotePlayer));
    // The match number is copied when the report is sent: an answer to match 7 that arrives during
    // match 8 finds 8 in m_matchNumber and is dropped. The Ref covers a manager that is gone by
    // then.
    const auto answered = [self = engine::Ref<GameManager>(this),
                           match = m_matchNumber](const services::BackendAnswer& answer) {
        // The player may have left meanwhile, and even begun another match.
        if (!self || self->m_matchNumber != match || !self->IsInGameplayState()) return;
        if (self->m_requestQuit != QuitType::Processing) self->OnEndBotMatchResponseReceived(answer);
    };
    GSRequestTracker::Send(request, answered);
}

// Sorts the answer in a fixed order: not saved, timed out, failed, then confirmed or refused. The
// script data may be read only after the check that it is there.
void GameManager::OnEndBotMatchResponseReceived(const services::BackendAnswer& answer) {
    if (FailureWords::WasNotSaved(answer)) {
        // The connection is fine, but the result isn't written: the disk may be full. The server holds the match open.
        const auto answered = [self = engine::Ref<GameManager>(this),
                               match = m_matchNumber](const std::string& choice) {
            if (!self || self->m_matchNumber != match || !self->IsInGameplayState()) return;
            choice == "button0" ? self->AskBackendToConfirm() : self->ExitGame(QuitType::Quit);
        };
        return MatchDialogs::Get().Enqueue("SimpleDialog_ResultNotSaved", answered);
    }
    // The battle went on without a connection, and counts as lost for whoever gives up.
    constexpr int c_mostReports = 3;
    // The first and second timeouts raise the count to 1 and 2 and send the report again; the
    // third makes it 3 and goes on to the error check. The count rises for timeouts alone and is
    // cleared in PrepareGame, so asking again after an unsaved result does not reset it.
    if (GSRequestTracker::IsTimeout(answer) && ++m_unansweredReports < c_mostReports) return AskBackendToConfirm();
    if (answer.HasErrors() || !answer.HasScriptData()) return ExitGame(QuitType::Disconnected);
    const bool isFirst = answer.ScriptData()["success"].AsBool();
    // A refusal counts as one only if no report timed out before. After a timeout, success = false
    // is taken to mean that the earlier report arrived, and the match finishes normally.
    if (isFirst || m_unansweredReports > 0) {
        // An earlier one was written, and its push lost: what the battle has brought isn't known here.
        if (!isFirst && m_matchResults && m_matchResults->SessionId().empty()) m_matchResults.reset();
        return FinishGame(m_winnerPeerId);
    }
    // FinishGame is skipped, so neither a win nor a loss is announced. The match is left once the
    // dialog calls back.
    m_state = State::Invalidated;
    MatchDialogs::Get().EnqueueGeneralDialog("STR_ERROR", "STR_USER_ERROR_BOT_VALIDATION_FAILED_SUBTITLE",
                                             "STR_USER_ERROR_BOT_VALIDATION_FAILED_BODY", "STR_OK",
                                             [self = engine::Ref<GameManager>(this)](const std::string&) {
                                                 if (self) self->ExitGame(QuitType::Quit);
                                             });
}

// Seen from the local player's side: a non-negative id other than the local one is a loss, also
// when no player holds it.
MatchResult::Outcome GameManager::OutcomeFor(int winningPeerId) const {
    if (winningPeerId < 0) return MatchResult::Outcome::Tie;
    return winningPeerId == m_localPlayer->PeerId() ? MatchResult::Outcome::Win : MatchResult::Outcome::Loss;
}

// Whole seconds, cut off and not rounded: 125900 ms give 125. Without valid server time or a noted
// start the length is 0.
int GameManager::MatchLengthInSeconds() const {
    if (!ServerTime::IsServerTimeValid() || !m_matchStartTime) return 0;
    return static_cast<int>((ServerTime::UnixMillisecondsNow() - *m_matchStartTime) / 1000);
}

// --- The winner is settled

void GameManager::FinishGame(int winningPeerId) {
    // The server's verdict can come before the local controller has ended the battle, so that is
    // made up for before the outcome is announced.
    if (LockstepManager::Instance()->IsMultiplayer()) EndUndecidedBattle(*this, winningPeerId);
    const int matchSeconds = MatchLengthInSeconds();
    const MatchResult::Outcome outcome = OutcomeFor(winningPeerId);
    // Watching a replay must not count as a match played, neither in the analytics nor in the
    // battle count.
    if (!IsReplayMode()) {
        const Tideglass_Analytics_EventRequest request("MatchEnded", GetAnalyticsMatchId(), m_arenaEnvironmentId,
                                                       std::string(engine::EnumName(outcome)), "",
                                                       static_cast<int>(outcome), matchSeconds);
        GSRequestTracker::Send(request);
        MatchBystanders::Get().BattleCountCompleted(LocalProfile::Get().MatchesPlayed());
    }

    // UpdateFinishing counts from zero and compares with fixed durations, so time left over from
    // before would shorten the outro.
    m_endGameTimer = 0;
    m_state = State::Finishing;
    LockstepManager::Instance()->SyncCheckManager()->Finalise();
    if (m_replayRecorder) m_replayRecorder->Finalise(winningPeerId);
    TellView([](MatchView& view) { view.Show(HUDState::OutroCamera); });
    QM::Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "OnFinishGame");

    // The reason waits in m_requestQuit until UpdateResults hands it to ExitGame. As it is no
    // longer None, QuitGame can't overwrite it.
    if (IsReplayMode()) {
        m_requestQuit = QuitType::ReplayEnded;
    } else if (outcome == MatchResult::Outcome::Tie) {
        m_requestQuit = QuitType::Tied;
    } else {
        AnnounceWinOrLoss(outcome, matchSeconds);
    }
    // Stopped with true because the battle was played to its end; ExitGame passes false for quests
    // that are still running when the match is left.
    if (BattleQuests::Get().IsRunning()) BattleQuests::Get().StopRunning(true);
}

// Called for a win or a loss outside replays; FinishGame handles ties itself. The two achievements
// below are independent, so one win can earn both.
void GameManager::AnnounceWinOrLoss(MatchResult::Outcome outcome, int matchSeconds) {
    const bool won = outcome == MatchResult::Outcome::Win;
    MatchBystanders::Get().CountOutcomeForStarterPack(outcome);
    m_requestQuit = won ? QuitType::Won : QuitType::Lost;
    QM::Messaging::Dispatch(Messages::OnRequestTriggerTutorial, won ? "OnWonGame" : "OnLostGame");
    const auto achievements = MatchBackend::Get().Achievements();
    if (!won || !achievements) return;

    const GeneralUnit* const general = m_localPlayer->GetGeneralUnit();
    // Without a general the cast yields null and the health counts as 0 percent.
    const auto* const health = static_cast<LockstepAttackable*>(general ? general->Attackable() : nullptr);
    const float healthPercent = health ? health->GetHealthBarPercentage() * 100 : 0;  // from a fraction
    constexpr int c_allVictoryPoints = 3;
    if (healthPercent >= static_cast<float>(achievements->perfectMatchHPPercentLimit) &&
        GetVictoryPointsForPlayer(*m_localPlayer) == c_allVictoryPoints) {
        QM::Messaging::Dispatch(Messages::OnPerfectMatchWin, m_localPlayer);
    }
    if (matchSeconds <= achievements->takedownTimeLimit) {
        QM::Messaging::Dispatch(Messages::OnTimeLimitMatchWin, m_localPlayer);
    }
}

// Shows the results screen at one time mark and moves on to State::Results at another. An open
// dialog during a replay stops the timer too.
void GameManager::UpdateFinishing(float seconds) {
    if (IsReplayMode() && MatchDialogs::Get().IsDialogActive()) return;  // such as a photo's preview
    const float before = m_endGameTimer;
    m_endGameTimer += seconds;
    // While the tutorial holds the ending, the state can't advance, but a lost connection must
    // still be noticed.
    if (m_ftuePauseOnFinishingGame) return AbortIfDesyncedOrDisconnected();
    // Comparing the time before and after this frame makes the screen appear once, in the frame
    // that crosses the limit, and not in each later one.
    if (before <= c_matchResultsMaxWaitTime && m_endGameTimer > c_matchResultsMaxWaitTime) {
        MatchView::Get().Show(HUDState::Results);
    }
    if (m_endGameTimer < c_preResultsTimerDuration) return;
    m_state = State::Results;
    m_endGameTimer = 0;
}

// Runs on after the exit has begun: the first call hands over the stored reason, after which
// m_requestQuit is Processing and ExitGame returns at once. The timer keeps counting towards the
// offline kick.
void GameManager::UpdateResults(float seconds) {
    m_endGameTimer += seconds;
    LockstepManager& session = *LockstepManager::Instance();
    if (m_endGameTimer >= c_fakeKickDuration && session.IsSingleplayer() && !session.PlayerKickedOut()) {
        session.KickLocalOfflinePlayer();
    }
    ExitGame(m_requestQuit);
}

// --- Ways out

void GameManager::QuitGame() {
    if (m_requestQuit != QuitType::None) return;  // its result stands, or it is being left already
    ResetReplaySpeed();
    // Just a request; during loading, LateInitGame sees it and turns back to State::Idle.
    m_requestQuit = QuitType::Quit;
}

// The first reason wins. Processing works as a latch, so later calls neither dispatch OnQuitMatch
// again nor change the reason.
void GameManager::ExitGame(QuitType quitType) {
    if (m_requestQuit == QuitType::Processing) return;
    // Set before the dispatch, so that a listener which calls ExitGame again is turned away.
    m_requestQuit = QuitType::Processing;
    if (BattleQuests::Get().IsRunning()) BattleQuests::Get().StopRunning(false);
    QM::Messaging::Dispatch(Messages::OnQuitMatch, quitType);
    m_listening.Stop();
    if (m_scoreTracker) m_scoreTracker->Deinit();
}

void GameManager::AbortIfDesyncedOrDisconnected() {
    const LockstepManager& session = *LockstepManager::Instance();
    const bool online = session.IsMultiplayer();
    const bool preparing = m_state == State::PrepareGame;
    // Tutorial matches played offline, and modes that are neither online nor single-player, are
    // never aborted here.
    if (!online && (!session.IsSingleplayer() || m_matchConfig.m_isFtueMatch)) return;
    if (m_requestQuit == QuitType::Processing || (!m_canQuitGame && !preparing)) return;
    // Checked before the online test, because an offline match can end by a desync as well.
    if (session.HasDesyncOccurred()) {
        MatchBackend::Get().LogDisconnect("Desynced");
        return ExitGame(QuitType::Desynced);
    }
    if (!online) return;

    const bool sessionConnected = RealTimeSession::Get().IsConnected();
    const bool backendMayBeGone = IsInGameIntroState() || IsInGameplayState();
    // In a battle the relay's line tells by itself, after 15 s: a short break of the network costs nothing.
    const bool lineHolds = backendMayBeGone || (QM::Internet::IsConnected() && MatchBackend::Get().IsAuthenticated());
    if (sessionConnected && lineHolds) return;
    if (!session.PlayerKickedOut() && !preparing) {
        const bool justResumed = m_timeSinceLastResume < c_durationAfterResumeToTreatDisconnectAsResumeRelated;
        // A recent resume takes precedence over the other two causes. After that, a session that
        // is still connected points to the backend.
        MatchBackend::Get().LogDisconnect(justResumed        ? "LostConnection (On Resume)"
                                          : sessionConnected ? "LostConnection (GS Backend)"
                                                             : "LostConnection (MP Session)");
    }
    ExitGame(QuitType::Disconnected);
}

void GameManager::OnApplicationFocusChangedWithTime(bool gotFocus, float secondsAway) {
    // Restarted on losing focus as well as on regaining it; AbortIfDesyncedOrDisconnected reads it
    // to tell why a connection was lost.
    m_timeSinceLastResume = 0;
    LockstepManager& session = *LockstepManager::Instance();
    const bool isBotMatch = session.IsSingleplayer() && !m_matchConfig.m_isFtueMatch &&
                            m_matchConfig.m_type != MatchConfiguration::MatchType::Unranked;
    if (!isBotMatch || !gotFocus) return;
    if (secondsAway > c_singlePlayerFocusLossTolerance) return ExitGame(QuitType::Disconnected);
    // A short absence is caught up by simulating the missed seconds faster. An absence of exactly
    // the tolerance still counts as short.
    session.SetFastForwardDuration(secondsAway);
}

// Ends all that moves; the objects stay until the match is unloaded.
void GameManager::HaltLockstepSimulation() {
    QM::TimeManager::timeScale(0);
    LockstepManager::Instance()->StopSimulation();
}

// --- Messages from outside

void GameManager::BackEndServerMessageListener(const std::string& extCode, const std::string& json) {
    if (extCode != "matchResult" && extCode != "playerLoggedInOnDevice") return;
    engine::Guarded(this, "reading a message of the backend", [&] {
        const QM::QMDataObjectPtr data = QM::QMDataObject(json).GetQMDataObject("data");
        if (!data) throw engine::Error("\"" + extCode + "\" has no data");
        if (extCode == "matchResult") {
            MatchResult result(*data);
            // The server tells it again to who was cut off. By then it may have been shown.
            const bool isKnown = m_matchResults && m_matchResults->SessionId() == result.SessionId();
            // The same session id twice means a repeat, which is dropped. Results with an empty id
            // can't be told apart, so they are taken each time.
            if (isKnown && !result.SessionId().empty()) return;
            m_matchResults = std::move(result);
            // At home nobody would count them up any more, and they would stay hidden.
            if (!IsInIdleState())
                LocalProfile::Get().SetPendingVisibleRankPointChange(m_matchResults->RankPointsChange());
        } else if (data->GetString("currentUserDeviceId") != MatchBackend::Get().UserDeviceId()) {
            // Reached when the account's current device is another one; a notice that names this
            // device is ignored.
            MatchBackend::Get().LogOut();
            QM::Messaging::Dispatch(Messages::OnRequestReloadGame, "player_logged_in_other_device");
        }
    });
}

// Upper and lower case don't matter, so "True" sets the pause; a text other than "true" lifts it.
void GameManager::FTUE_OnSetPauseOnFinishingGame(std::string payload) {
    m_ftuePauseOnFinishingGame = engine::LowerCase(payload) == "true";
}

void GameManager::HideHUDAfterFirstFTUEBattle(std::string eventId) {
    if (eventId != "OnFirstFTUEBattleFinish") return;
    MatchView::Get().Show(HUDState::GeneralAbilityCinematic);  // without what is for playing
    // This one alone: the others are heard until the match is left.
    QM::Messaging::RemoveListener(Messages::OnTutorialDrivenEvent, this, &GameManager::HideHUDAfterFirstFTUEBattle);
}

// --- Teardown

// Ends with ReInit: once the arena's scenes are gone, at once without an arena.
void GameManager::UnloadGame() {
    MatchView::Get().Hide();
    if (m_playerInputHandler) m_playerInputHandler->Shutdown();
    m_matchController = nullptr;
    m_bulletManager = nullptr;
    DestroyPlayers();
    engine::DestroyNow(m_unitsRoot.Get());
    BattleLooks::Get().ClearBlobShadows();
    LockstepManager::Instance()->Shutdown();
    m_replay = nullptr;
    BattleCameras::Get().Disable();
    m_unitLoader = nullptr;

    // Must be read before ClearSkipped, which would wipe the answer.
    const bool hasScenes = m_arena || TutorialProgress::Get().WasSkipped();
    TutorialProgress::Get().ClearSkipped();
    // Set before the callback is used, because without scenes ReInit runs within this very call.
    m_isUnloading = true;
    const auto unloaded = [self = engine::Ref<GameManager>(this)] {
        if (self) self->ReInit();
    };
    if (hasScenes) {
        ApplicationFlow::Get().UnloadArena(unloaded);
    } else {
        unloaded();
    }
    QM::PoolManager::Reset();
}

void GameManager::DestroyPlayers() {
    m_participants.clear();
    m_localPlayer = m_remotePlayer = nullptr;
    // The list is emptied before the first DeInit, so code that runs during the teardown finds no
    // player that is half destroyed.
    for (Player* player : std::exchange(m_players, {})) {
        player->DeInit();
        engine::DestroyNow(&player->sceneObject());
    }
}
