#pragma once

#include <optional>
#include <string>

#include "game/core/services/singleton.h"
#include "game/core/utilities/ranges.h"
#include "game/match/flow/match_configuration.h"
#include "game/match/flow/quit_type.h"
#include "game/online/matchmaking/matchmaking_surroundings.h"
#include "game/online/realtime/real_time_session.h"
#include "game/sim/commands/lockstep_manager.h"

namespace engine {
class EventSystem;
}

enum class MatchmakingState {
    Idle,
    AwaitingReply,
    SearchingMultiplayer,
    SearchingSingleplayer,  // pretended: the server has said that nobody is there
    Connecting,
    Connected,
    Cancelling,
};

namespace Messages {
inline constexpr QM::Message<MatchmakingState> OnMatchmakingStateUpdate{"OnMatchmakingStateUpdate"};
inline constexpr QM::Message<GameServerRealTime_QM::MatchmakingResult> OnMatchmakingFailure{"OnMatchmakingFailure"};
inline constexpr QM::Message<std::string> OnStartMatchmaking{"OnStartMatchmaking"};  // "prepare_game"
}  // namespace Messages

// Every way into a match: at once, against an opponent that the backend picks, or against whom a search finds.
class MatchmakingManager : public QM::Singleton<MatchmakingManager> {
public:
    static void Describe(engine::TypeBuilder<MatchmakingManager>& type);
    using MatchmakingState = ::MatchmakingState;
    using MatchEntryPoint = MatchConfigurationLibrary::MatchEntryPoint;
    static constexpr const char* c_privateMatchPanelId =
        "dialog_privatematchmaker";  // any other panel cancels a search

    void BeginMatch(LockstepManager::Mode lockstepMode, MatchEntryPoint entryPoint, const std::string& matchGroup = {},
                    const std::string& optionalEventInstanceId = {});
    void CancelFindMatch();  // nothing once it connects
    void Refresh();          // by the front end, in every frame

    MatchmakingState State() const { return m_internalState; }
    static bool IsSearching(MatchmakingState state) {
        return state >= MatchmakingState::AwaitingReply && state <= MatchmakingState::SearchingSingleplayer;
    }
    MatchEntryPoint LastEntryPoint() const { return m_lastEntryPoint; }
    const std::string& LatestAppliedEventInstanceId() const { return m_latestAppliedEventInstanceId; }

    // These put content that is on the device in the place of what isn't.
    static BotInitData VerifyBotDeckFromBotMatch(BotInitData botData,
                                                 const BundleBits& bundlesSet = MatchContent::Get().OnDevice());
    static QM::QMDataObjectPtr VerifyGameSettingsFromBotMatch(
        QM::QMDataObjectPtr gameSettings, const BundleBits& bundlesSet = MatchContent::Get().OnDevice());

    void OnCreated() override;
    void OnUpdate() override { SearchOnceChecked(); }

private:
    using Mode = LockstepManager::Mode;

    void Begin(Mode lockstepMode, std::string matchGroup, bool isFtue);
    void FindMatch(Mode lockstepMode, const std::string& matchGroup);
    void SearchOnceChecked();
    void Search(const std::string& matchGroup);
    bool OnMatchmakingResponseConsumer(const services::BackendAnswer& response);
    void OnMatchmakingTimeout();
    void EndWithoutMatch();
    void OnConnectionFailed();
    void RequestBotMatch();
    void OnStartBotMatchResponseReceived(const services::BackendAnswer& response);
    void PrepareGame(Mode lockstepMode);

    void SetInternalState(MatchmakingState state, bool force = false, bool suppressPresenceUpdates = false);
    void OnQuitMatch(QuitType quitType);
    void OnFocusChanged(bool hasFocus);
    void OnFEPanelShown(const std::string& panelId);
    void OnReloadGame();

    engine::Ref<MatchConfigurationLibrary> m_matchConfigLibrary;
    QM::MinMaxRange m_fakeAiMatchTimerRange;  // seconds

    MatchmakingState m_internalState = MatchmakingState::Idle;
    MatchEntryPoint m_lastEntryPoint = MatchEntryPoint::DeckTest;
    MatchConfiguration m_matchConfig;
    std::string m_latestAppliedMatchGroup;
    std::string m_latestAppliedEventInstanceId;
    std::optional<std::string> m_groupToSearch;  // while the search waits for the reload check
    float m_fakeAiMatchTimer = 0;
    bool m_opponentIsBot = false;
    int m_requestNumber = 0;                         // tells a late answer from the one that is awaited
    engine::Ref<engine::EventSystem> m_eventSystem;  // switched off while it connects
};
