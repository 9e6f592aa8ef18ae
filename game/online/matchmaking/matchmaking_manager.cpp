/*
 * Takes a match from the player's wish to GameManager::PrepareGame, as a state machine around the
 * real-time session. BeginMatch picks the configuration and Begin chooses the road: FindMatch and
 * Search look for an opponent through GameServerRealTime, while RequestBotMatch asks the backend
 * for one played by the computer. Refresh polls the session and moves the state on, so it must be
 * called again and again while a search runs. A search that times out may change over to the
 * second road. State changes go through SetInternalState, which keeps presence, invite locks and
 * input in step.
 */
#include "game/online/matchmaking/matchmaking_manager.h"

#include <algorithm>

#include "engine/base/guard.h"
#include "engine/canvas/event_system.h"
#include "engine/time/clock.h"
#include "game/audio/reactions/audio_director.h"
#include "game/core/services/soak_test.h"
#include "game/match/arena/arena_definition_data.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_messages.h"
#include "game/online/matchmaking/game_server_real_time.h"
#include "game/online/matchmaking/matchmaking_requests.h"
#include "game/online/providers/game_configuration_provider.h"
#include "game/online/requests/failure_words.h"
#include "game/online/requests/log_requests.h"
#include "game/online/session/game_server_backend.h"
#include "game/player/catalogue/unit_definition.h"
#include "game/social/presence/presence.h"
#include "game/social/presence/social_messages.h"
#include "game/tutorial/model/tutorials_manager.h"
#include "game/ui/dialogs/dialog_manager.h"

namespace {

using MatchType = MatchConfiguration::MatchType;
using SessionState = GameServerRealTime::State;
using SearchResult = GameServerRealTime::MatchmakingResult;

// The backend's name of the queue; empty for none.
std::string ShortCodeOf(const MatchConfiguration& config) {
    // Co-op has one queue whatever the type of the match; for PvP the type decides. An empty name
    // makes SearchOnceChecked give up and go back to Idle.
    if (config.m_mode == MatchConfiguration::MatchGameMode::PvE) return "MULTI_COOP";
    if (config.m_mode != MatchConfiguration::MatchGameMode::PvP) return {};
    if (config.m_type == MatchType::Unranked) return "MULTI_1VS1_U";
    if (config.m_type == MatchType::Ranked) return "MULTI_1VS1";
    return config.m_type == MatchType::Event ? "MULTI_1VS1_E" : "";
}

void PlaySearchResult(bool success) {
    if (AudioDirector* const director = AudioDirector::Instance()) director->PlayMatchmakingResultAudio(success);
}

void TellOfBrokenSearch() {
    UIDialogManager::Instance()->EnqueueGeneralDialog(false, "STR_DIALOG_DISCONNECTED_TITLE", "",
                                                      "STR_MATCHMAKING_INTERRUPTED", "STR_OK", false);
}

// Units that may replace one the device lacks: collectable, no general, present in the given
// bundles and not in the deck yet, so that a replacement never makes a duplicate.
std::vector<std::string> StandInsFor(const DeckData& deck, const BundleBits& bundlesSet) {
    const std::vector<std::string> inDeck = deck.UnitIds();
    std::vector<std::string> unitIds = GameConfigurationProvider::GetAllUnitIDs();
    std::erase_if(unitIds, [&](const std::string& unitId) {
        const UnitDefinition* const unit = GameConfigurationProvider::GetUnitDefinition(unitId);
        return !unit || !unit->IsCollectable() || unit->IsGeneral() || std::ranges::count(inDeck, unitId) > 0 ||
               !MatchContent::Get().HasUnit(bundlesSet, unitId);
    });
    return unitIds;
}

}  // namespace

void MatchmakingManager::Describe(engine::TypeBuilder<MatchmakingManager>& type) {
    type.Class<Singleton>("MatchmakingManager");
    ENGINE_FIELDS(m_matchConfigLibrary, m_fakeAiMatchTimerRange);
}

void MatchmakingManager::OnCreated() {
    OnAwake(this);
    Messaging::AddListener(Messages::OnQuitMatch, this, &MatchmakingManager::OnQuitMatch);
    Messaging::AddListener(Messages::OnApplicationFocusChanged, this, &MatchmakingManager::OnFocusChanged);
    Messaging::AddListener(Messages::OnFEPanelShown, this, &MatchmakingManager::OnFEPanelShown);
    Messaging::AddListener(Messages::OnReloadGame, this, &MatchmakingManager::OnReloadGame);
    // Forced, because SetInternalState otherwise ignores a state that is already held, and
    // presence and invite locks need their first values.
    SetInternalState(MatchmakingState::Idle, true);
}

// --- Beginning

void MatchmakingManager::BeginMatch(Mode lockstepMode, MatchEntryPoint entryPoint, const std::string& matchGroup,
                                    const std::string& optionalEventInstanceId) {
    if (!GameManager::Instance()->IsInIdleState()) return;  // a second tap, while the first one's match is prepared
    const DeckData* const deck = LocalProfile::Get().EquippedDeck();
    // Relies on the order of the enum: entry points up to and including RemotePve need a full
    // deck, those after it don't.
    if (entryPoint <= MatchEntryPoint::RemotePve && (!deck || !deck->IsFull())) {
        UIDialogManager::Instance()->EnqueueGeneralDialog(false, "STR_ERROR", "STR_USER_ERROR_INCOMPLETE_DECK_SUBTITLE",
                                                          "STR_USER_ERROR_INCOMPLETE_DECK_BODY", "STR_OK", false);
        return;
    }
    const bool isFtue = entryPoint == MatchEntryPoint::Ftue;
    m_lastEntryPoint = entryPoint;
    m_matchConfig = m_matchConfigLibrary ? m_matchConfigLibrary->Lookup(entryPoint) : MatchConfiguration();
    // The lessons' configuration replaces the library's only for the first-time match, and only if
    // they have one.
    if (const engine::Ref<TutorialsManager_QM> lessons = TutorialsManager_QM::Instance(); isFtue && lessons)
        m_matchConfig = lessons->FTUEMatchConfig().value_or(m_matchConfig);
    m_latestAppliedEventInstanceId = optionalEventInstanceId;
    Begin(lockstepMode, matchGroup, isFtue);
}

void MatchmakingManager::Begin(Mode lockstepMode, std::string matchGroup, bool isFtue) {
    // In a soak test the computer plays the local side too. A definition that was already forced
    // on the opponent is kept.
    if (const SoakTest& soak = SoakTest::Get(); soak.IsTestActive()) {
        m_matchConfig.m_localPlayerType = MatchConfiguration::MatchPlayer::AI;
        GameManager& match = *GameManager::Instance();
        if (match.ForcedAiDefinition().empty() && !soak.AIDef().empty())
            match.SetForcedAiDefinition(soak.AIDef(), true);
    }
    // Drops the computer's deck of an earlier match, since the same configuration object is used
    // again for a retry or a change of opponent.
    m_matchConfig.ResetBotInitData();
    // A first-time match asks the backend for no bot: FindMatch hands any mode but Multiplayer
    // straight to PrepareGame.
    if (lockstepMode == Mode::Singleplayer && !isFtue) return RequestBotMatch();
    FindMatch(lockstepMode, matchGroup);
}

void MatchmakingManager::FindMatch(Mode lockstepMode, const std::string& matchGroup) {
    // A busy session, or a group still waiting to be searched, means that an earlier attempt is
    // under way.
    if (GameServerRealTime::Instance()->GetState() != SessionState::Idle || m_groupToSearch) return;
    if (lockstepMode != Mode::Multiplayer) return PrepareGame(lockstepMode);
    if (m_internalState != MatchmakingState::Idle) return;
    m_opponentIsBot = false;
    // While this holds a value, the search has not gone out yet. Refresh and CancelFindMatch both
    // rely on that.
    m_groupToSearch = matchGroup;
    SetInternalState(MatchmakingState::AwaitingReply);
    // Must come before SearchOnceChecked, which waits for as long as this check is in progress.
    GameConfigurationProvider::Instance()->CheckForServerChangesReloadIfNeeded();
    SearchOnceChecked();
}

void MatchmakingManager::PrepareGame(Mode lockstepMode) {
    GameManager::Instance()->PrepareGame(lockstepMode, m_matchConfig, m_latestAppliedEventInstanceId);
    Messaging::Dispatch(Messages::OnStartMatchmaking, "prepare_game");
}

// --- Searching

void MatchmakingManager::SearchOnceChecked() {
    // Returning here keeps the group, so a later call can take up the search once the check is
    // over.
    if (!m_groupToSearch || GameConfigurationProvider::Instance()->IsReloadCheckInProgress()) return;
    // Emptied before anything below can end the attempt, so that the same group is never searched
    // twice.
    const std::string matchGroup = *std::exchange(m_groupToSearch, std::nullopt);
    if (GameConfigurationProvider::GameIsReloading() || ShortCodeOf(m_matchConfig).empty()) {
        return SetInternalState(MatchmakingState::Idle);
    }
    if (GameServerRealTime::Instance()->CheckBundlesForOwnDeck()) Search(matchGroup);
}

void MatchmakingManager::Search(const std::string& matchGroup) {
    const std::string shortCode = ShortCodeOf(m_matchConfig);
    const std::string& eventId = m_latestAppliedEventInstanceId;
    const int type = static_cast<int>(m_matchConfig.m_type);
    // Revision 42 gives "UD42".
    const std::string unitDefs =
        "UD" + std::to_string(GameConfigurationProvider::GetUnitDefinitionsVersionRevisionId());
    // Only an event may prescribe a deck. In other matches no bundles are passed, and the session
    // is left to work with its default.
    const bool hasPresetDeck = m_matchConfig.m_type == MatchType::Event && !eventId.empty();
    GameServerRealTime::Instance()->BeginMatchmaking(
        Matchmaking_SearchRequest(shortCode, unitDefs, matchGroup, type, eventId), shortCode, matchGroup, type, eventId,
        [self = engine::Ref(this)](const auto& response) {
            // With the manager gone, the answer is treated like one that came too late.
            return !self || self->OnMatchmakingResponseConsumer(response);
        },
        hasPresetDeck ? MatchContent::Get().OfEventDeck(eventId) : std::nullopt);
    // Kept for OnMatchmakingTimeout and OnConnectionFailed, which begin again with the same group.
    m_latestAppliedMatchGroup = matchGroup;
}

bool MatchmakingManager::OnMatchmakingResponseConsumer(const services::BackendAnswer& response) {
    // The search was cancelled or replaced before its answer came, so the answer must not move the
    // state.
    if (m_internalState != MatchmakingState::AwaitingReply) return true;
    const bool nobodyIsThere = response.ScriptData()["forceSp"].AsBool();
    const int forcedIdx = static_cast<int>(response.ScriptData()["forceSpMatchIdx"].AsInt());
    // Writing 0 in the other case clears an index left by an earlier search.
    GameManager::Instance()->SetForcedSpMatchIdx(nobodyIsThere ? forcedIdx : 0);
    SetInternalState(nobodyIsThere ? MatchmakingState::SearchingSingleplayer : MatchmakingState::SearchingMultiplayer);
    return nobodyIsThere;
}

// Also covers a search that is still waiting for the configuration check; outside of a search it
// does nothing, so the listeners below may call it freely.
void MatchmakingManager::CancelFindMatch() {
    if (!m_groupToSearch && !IsSearching(m_internalState)) return;
    m_groupToSearch.reset();
    GameServerRealTime& session = *GameServerRealTime::Instance();
    session.CancelMatchmaking();
    // An opponent may have been found since the last Refresh.
    if (session.GetState() == SessionState::Connecting || session.IsConnected()) session.Disconnect("");
    // Not Idle at once: Refresh waits for the session to become idle first, and until then
    // FindMatch refuses a new search.
    SetInternalState(MatchmakingState::Cancelling);
}

void MatchmakingManager::Refresh() {
    if (!GameServerBackend::IsSignedIn()) {
        // Asked before the cancelling, which changes the state and would lose the reason for the
        // dialog.
        if (IsSearching(m_internalState)) TellOfBrokenSearch();
        return CancelFindMatch();
    }
    const GameServerRealTime& session = *GameServerRealTime::Instance();
    const SearchResult result = session.GetMatchmakingResult();
    const bool sessionIsIdle = session.GetState() == SessionState::Idle;
    switch (m_internalState) {
        case MatchmakingState::Idle:
            return;
        case MatchmakingState::AwaitingReply:
            // Until the search has gone out, the result is that of the one before.
            if (!m_groupToSearch && result == SearchResult::Failure) EndWithoutMatch();
            return;
        case MatchmakingState::SearchingMultiplayer:
            if (result == SearchResult::Timeout) return OnMatchmakingTimeout();
            if (result == SearchResult::Failure) return EndWithoutMatch();
            if (result != SearchResult::Success) return;
            SetInternalState(MatchmakingState::Connecting);
            return PlaySearchResult(true);
        case MatchmakingState::SearchingSingleplayer:
            // Nobody is being searched for here; the wait is only played. With 3 seconds drawn and
            // a frame time of 0.5, the sixth call reaches 0 and goes on as a timeout does.
            // Unscaled time keeps the wait independent of the game's speed.
            m_fakeAiMatchTimer -= engine::Clock::UnscaledDeltaTime();
            if (m_fakeAiMatchTimer <= 0) OnMatchmakingTimeout();
            return;
        case MatchmakingState::Connecting:
            // The backend's answer moves a bot match on, not the session. RequestBotMatch has
            // abandoned that one, so its idleness must not be taken for a failed connection.
            if (m_opponentIsBot) return;
            if (sessionIsIdle) return OnConnectionFailed();
            if (!session.IsConnected()) return;
            PrepareGame(Mode::Multiplayer);
            return SetInternalState(MatchmakingState::Connected);
        case MatchmakingState::Connected:
            // From LoadGame on, a lost session is no longer a matter of matchmaking and is left
            // alone here.
            if (sessionIsIdle && GameManager::Instance()->GetState() < GameManager::State::LoadGame)
                OnConnectionFailed();
            return;
        case MatchmakingState::Cancelling:
            if (sessionIsIdle) SetInternalState(MatchmakingState::Idle);
            return;
    }
}

void MatchmakingManager::EndWithoutMatch() {
    SetInternalState(MatchmakingState::Idle);
    PlaySearchResult(false);
}

// An unranked search ends here with a failure. Any other goes on against the computer:
// Singleplayer sends Begin to RequestBotMatch, and the sound is that of a found opponent.
void MatchmakingManager::OnMatchmakingTimeout() {
    if (m_matchConfig.m_type == MatchType::Unranked) {
        Messaging::Dispatch(Messages::OnMatchmakingFailure, SearchResult::Timeout);
        return EndWithoutMatch();
    }
    m_matchConfig.m_remotePlayerType = MatchConfiguration::MatchPlayer::AI;
    Begin(Mode::Singleplayer, m_latestAppliedMatchGroup, false);
    PlaySearchResult(true);
}

// Only a relay is tried again: the configuration of a match against the computer has it in the other person's seat.
void MatchmakingManager::OnConnectionFailed() {
    Messaging::Dispatch(Messages::OnMatchmakingFailure, GameServerRealTime::Instance()->GetMatchmakingResult());
    // Idle has to be set before Begin, as FindMatch starts a search from no other state.
    SetInternalState(MatchmakingState::Idle);
    if (m_opponentIsBot || m_matchConfig.m_type == MatchType::Unranked) return;
    Begin(Mode::Multiplayer, m_latestAppliedMatchGroup, false);
    GSRequestTracker::Send(LogMatchmakingRetryRequest());
}

// --- Against the computer

void MatchmakingManager::RequestBotMatch() {
    m_opponentIsBot = true;
    // Nothing of a search for a person may remain, or it could still bring in an opponent beside
    // the bot.
    m_groupToSearch.reset();
    GameServerRealTime::Instance()->Abandon();
    // Each request takes the next number, and only the answer to the newest one counts. If request
    // 3 is out and OnReloadGame raises the number to 4, the answer to 3 is dropped.
    GSRequestTracker::Send(
        Matchmaking_StartBotMatchRequest(static_cast<int>(m_matchConfig.m_type), m_latestAppliedEventInstanceId),
        [self = engine::Ref(this), request = ++m_requestNumber](const auto& response) {
            if (self && self->m_requestNumber == request) self->OnStartBotMatchResponseReceived(response);
        });
    SetInternalState(MatchmakingState::Connecting);
}

void MatchmakingManager::OnStartBotMatchResponseReceived(const services::BackendAnswer& response) {
    const std::optional<BotMatch> bot = ScriptDataOf<BotMatch>(response);
    if (!bot || !bot->IsPlayable()) {
        SetInternalState(MatchmakingState::Idle);
        if (!FailureWords::WasNotSaved(response)) TellOfBrokenSearch();  // of that the request's tracker tells
        return;
    }
    GameManager& match = *GameManager::Instance();
    // The decks and settings are fitted to the content on the device before PrepareGame uses them.
    // A failure in any of these steps ends in one place below, where a match that was begun is
    // unloaded again.
    const bool prepared = engine::Guarded(this, "preparing a match against the computer", [&] {
        const BundleBits onDevice = MatchContent::Get().OnDevice();
        m_matchConfig.m_botInitData = VerifyBotDeckFromBotMatch(bot->botData, onDevice);
        match.ApplyGameSettingsFromServer(*VerifyGameSettingsFromBotMatch(bot->gameSettings, onDevice), false);
        SetInternalState(MatchmakingState::Connected);
        PrepareGame(Mode::Singleplayer);
    });
    if (!prepared) {
        if (!match.IsInIdleState()) match.UnloadGame();
        TellOfBrokenSearch();
    }
    // Also catches a preparation that went through without the match leaving its idle state;
    // otherwise the manager would stay Connected with no match.
    if (match.IsInIdleState()) SetInternalState(MatchmakingState::Idle);
}

BotInitData MatchmakingManager::VerifyBotDeckFromBotMatch(BotInitData botData, const BundleBits& bundlesSet) {
    if (!botData.botDeck) return botData;
    DeckData& deck = *botData.botDeck;
    for (const std::string& unitId : deck.UnitIds()) {
        if (MatchContent::Get().HasUnit(bundlesSet, unitId)) continue;
        const std::vector<std::string> standIns = StandInsFor(deck, bundlesSet);
        // With nothing left to draw from, the remaining units stay as the backend sent them.
        if (standIns.empty()) break;
        const int drawn = QM::PresentationRandom().Range(0, static_cast<int>(standIns.size()));
        // The level has to be read while the unit is still in the deck.
        const int level = deck.GetStatsForUnit(unitId)->unitLevel;
        const int position = deck.RemoveUnit(unitId);
        deck.AddUnit(standIns[static_cast<std::size_t>(drawn)], level, position, false);
    }
    return botData;
}

// Lowers the arena to the highest tier that the device has and that isn't above the wanted one.
// With 5 wanted and tiers 1, 2 and 4 on the device, 4 is written. A missing "matchTier" counts as
// 1, and -1 is written if no tier fits.
QM::QMDataObjectPtr MatchmakingManager::VerifyGameSettingsFromBotMatch(QM::QMDataObjectPtr gameSettings,
                                                                       const BundleBits& bundlesSet) {
    constexpr int c_noTier = -1;
    const int wanted = gameSettings->GetInt("matchTier", 1);
    int tier = c_noTier;
    for (const TieredArenaDefinition& arena : ArenaDefinitionData::Instance().TieredArenas()) {
        if (arena.m_tierNumber < 1 || arena.m_tierNumber > wanted) continue;
        if (MatchContent::Get().HasArena(bundlesSet, arena.ArenaEnvironment()))
            tier = std::max(tier, arena.m_tierNumber);
    }
    if (tier != wanted) gameSettings->SetValue("matchTier", tier);
    return gameSettings;
}

// --- Its state

void MatchmakingManager::SetInternalState(MatchmakingState state, bool force, bool suppressPresenceUpdates) {
    using enum ::MatchmakingState;
    // A repeated state sends no second message and draws no new waiting time.
    if (state == m_internalState && !force) return;
    if (!suppressPresenceUpdates) {
        OwnPresence::Set(state == Idle || state == Cancelling ? "FE" : "MM");
    }
    // Invites are locked in every state but Idle, Cancelling included, although presence already
    // says "FE" then.
    state == Idle ? MatchInviteLocks::Remove(*this) : MatchInviteLocks::Add(*this);

    // Input is switched off while connecting. The event system is remembered, so that the next
    // state switches on the very one that was switched off, and is then forgotten.
    if (state == Connecting) m_eventSystem = engine::EventSystem::Current();
    if (m_eventSystem) m_eventSystem->SetEnabled(state != Connecting);
    if (state != Connecting) m_eventSystem = nullptr;
    // Drawn anew on each entry, so the played wait differs from search to search.
    if (state == SearchingSingleplayer) m_fakeAiMatchTimer = m_fakeAiMatchTimerRange.GetRandomValue();
    if (state == Connected) Messaging::Dispatch(Messages::OnAutoRejectAllPrivateMatchInvites);

    // Stored before the message goes out, so that listeners who ask the manager find the new
    // state.
    m_internalState = state;
    Messaging::Dispatch(Messages::OnMatchmakingStateUpdate, state);
}

void MatchmakingManager::OnQuitMatch(GameManager::QuitType /*quitType*/) {
    const GameManager& match = *GameManager::Instance();
    // Quitting before the match is in play changes nothing here. Presence is left untouched by
    // this return to Idle.
    if (match.IsInGame() || match.IsInGameFinishedState()) SetInternalState(MatchmakingState::Idle, false, true);
}

void MatchmakingManager::OnFocusChanged(bool hasFocus) {
    // Any change of focus ends a search, the return to the game as well; invites are turned down
    // only when focus is lost.
    CancelFindMatch();
    if (!hasFocus) Messaging::Dispatch(Messages::OnAutoRejectAllPrivateMatchInvites);
}

void MatchmakingManager::OnFEPanelShown(const std::string& panelId) {
    // The panel for private matches is the one that may open without ending a search.
    if (panelId != c_privateMatchPanelId) CancelFindMatch();
}

void MatchmakingManager::OnReloadGame() {
    // Makes the answer to a bot request that is still out count as outdated, so it can't start a
    // match after the reload.
    ++m_requestNumber;
    m_groupToSearch.reset();
    GameServerRealTime::Instance()->Abandon();
    SetInternalState(MatchmakingState::Idle);
}
