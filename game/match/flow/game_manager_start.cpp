/*
 * Sets up a match and brings it to the start of play. PrepareGame resets what the last match left,
 * creates the players and then gets the settings: from the server online, from the recording for a
 * replay, and from the local configuration offline. Server and replay settings both pass through
 * OnServerGameInitMessage, and a usable result leads to LoadIntoGame, a failure to
 * AbandonPreparation. After loading, InitGame must store the arena before LateInitGame spawns
 * units and starts listening; ReadyToStart, BeginIntro and BeginGame then move m_state on to
 * gameplay.
 */
#include <algorithm>

#include "engine/base/guard.h"
#include "game/core/services/persist_across_scenes_manager.h"
#include "game/core/services/soak_test.h"
#include "game/match/arena/arena.h"
#include "game/match/arena/arena_selector.h"
#include "game/match/flow/game_init_messages.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/match/flow/match_messages.h"
#include "game/match/flow/score_tracker.h"
#include "game/match/players/player_input_handler.h"
#include "game/match/surroundings/match_requests.h"
#include "game/match/surroundings/match_surroundings.h"
#include "game/match/surroundings/match_units.h"
#include "game/online/requests/log_requests.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/requests/server_time.h"
#include "game/sim/commands/sim_messages.h"
#include "game/sim/replay/replay.h"
#include "game/sim/replay/replay_recorder.h"

namespace {

constexpr int c_tutorialSeed = 12345;  // two tutorial matches with the same commands play alike

// How long the clock waits for the intro. Both clients must agree, so it depends on nothing that a device decides.
Fixed IntroDuration(const std::string& environmentId) {
    return Fixed::CreateFromInt(environmentId == "traininglevel" ? 9 : 7);
}

// Outside input: none for a text that can't be read.
QM::QMDataObjectPtr ParseObject(const std::string& json) {
    QM::QMDataObjectPtr object;
    engine::Guarded(nullptr, "reading a game-init message", [&] { object = std::make_shared<QM::QMDataObject>(json); });
    return object;
}

}  // namespace

// A replay must be set before PrepareGame is called in replay mode, since InitPlayers throws
// without one. Null is allowed and clears it; UnloadGame drops it too.
void GameManager::SetReplay(std::shared_ptr<GameReplay> replay) {
    m_replay = std::move(replay);
    if (m_replay) m_replay->PrepareForPlayback();
}

void GameManager::PrepareGame(LockstepManager::Mode mode, const MatchConfiguration& config,
                              const std::string& eventInstanceId, std::optional<int> seed) {
    if (!config.m_returnToScreenAfterMatch.empty()) {
        ApplicationFlow::Get().SetReturnScreen(config.m_returnToScreenAfterMatch);
    }
    QM::Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "MatchReady");
    // Answers still under way for the previous match carry the old number and are recognised by
    // it.
    ++m_matchNumber;
    // Has to be set before the units are prepared: OnServerGameInitMessage ignores messages in
    // other states, and a replay calls it from within this method.
    m_state = State::PrepareGame;
    m_eventInstanceId = eventInstanceId;
    m_requestQuit = QuitType::None;
    m_matchConfig = config;
    m_isFrozen = m_blockPlayerInteraction = m_preparationFailed = m_hasSimulationStarted = false;
    m_winnerPeerId = -1;
    m_unansweredReports = 0;

    LockstepManager& session = *LockstepManager::Instance();
    // For a tutorial match the fixed seed takes precedence over one that the caller passed.
    session.Init(mode, config.m_isFtueMatch ? c_tutorialSeed : seed);
    // The session must be initialised first, and the root must be known to its entity manager
    // before units are spawned under it.
    m_unitsRoot = engine::SceneObject::New("[UnitsRoot]");
    // The root outlives scene changes, so unloading the arena doesn't remove it; UnloadGame
    // destroys it explicitly.
    QM::PersistAcrossScenesManager::PersistAcrossScenes(*m_unitsRoot);
    session.EntityManager()->SetSpawnedEntityParent(m_unitsRoot);
    m_unitLoader = MatchUnits::Create();
    m_scoreTracker = std::make_unique<ScoreTracker>();
    m_replayRecorder = nullptr;
    m_replayPlaybackSpeed = 1;

    // What can't be played ends here, not in the caller.
    bool prepared = false;
    engine::Guarded(this, "preparing a match", [&] {
        InitPlayers(mode);
        if (config.m_trackDailyQuests) BattleQuests::Get().StartRunning(*m_localPlayer, *m_remotePlayer);
        // Stays false if something above or within throws, so an exception and a plain refusal
        // both end in AbandonPreparation.
        prepared = PrepareUnits(mode);
    });
    m_matchResults.reset();
    LocalProfile::Get().MarkAllCardsInDeckAsSeen();
    m_awakeScreen = engine::AwakeScreen::Hold();
    if (!prepared) AbandonPreparation();
}

// --- Players

void GameManager::InitPlayers(LockstepManager::Mode mode) {
    // Around one table, both devices colour the same side alike.
    const bool swapped = IsBluetoothArMatch() && !IsArHost();
    // With the swap, the guest's own side takes the enemy colours and the host's side the ally
    // colours, which is what the host sees as well.
    TeamColors* const ours = (swapped ? m_teamColorsEnemy : m_teamColorsAlly).Get();
    TeamColors* const theirs = (swapped ? m_teamColorsAlly : m_teamColorsEnemy).Get();
    const auto create = [&](int idx, std::optional<int> peerId, bool isLocal) {
        Player& player = CreatePlayer(idx, peerId, isLocal ? ours : theirs, isLocal);
        (isLocal ? m_localPlayer : m_remotePlayer) = &player;
    };

    if (mode == LockstepManager::Mode::Multiplayer) {
        int idx = 0;
        // Online, the player index follows the order of the session's participants, and whoever
        // the session marks as local becomes the local player.
        for (const RealTimeSession::Participant& participant : RealTimeSession::Get().Participants()) {
            create(idx++, participant.peerId, participant.isLocalPlayer);
        }
    } else if (mode == LockstepManager::Mode::Replay) {
        if (!m_replay) throw engine::Error("there is no replay to play");
        // The player on the left of the recording is watched as the local one: left index 0 makes
        // player 0 local, another value makes it player 1.
        const int localIdx = m_replay->GetLeftPlayerIdx() == 0 ? 0 : 1;
        // The recorded peer ids are reused, because EndReplay compares the recorded winner's id
        // with them.
        for (const int idx : {0, 1}) create(idx, m_replay->GetPlayer(idx).PeerId(), idx == localIdx);
    } else {
        for (const int idx : {0, 1}) create(idx, std::nullopt, idx == m_matchConfig.m_offlineLocalPlayerIdx);
    }
    // Later code uses both pointers without checking. An offline local index of 2, for instance,
    // would make both players remote and is stopped here.
    if (!m_localPlayer || !m_remotePlayer) throw engine::Error("a match needs a local and a remote player");
}

Player& GameManager::CreatePlayer(int idx, std::optional<int> peerId, TeamColors* teamColors, bool isLocalPlayer) {
    const MatchConfiguration::MatchPlayer kind = m_matchConfig.GetPlayerType(isLocalPlayer);
    // Indexed by the number of the player type, so the order must follow the enum: 0 takes the
    // scripted template, 1 the AI one and 2 the plain one.
    const engine::Ref<engine::SceneObject> templates[] = {m_playerObjTemplateScripted, m_playerObjTemplateAi,
                                                          m_playerObjTemplate};
    engine::SceneObject& object = engine::Instantiate(*templates[static_cast<std::size_t>(kind)], &sceneObject());
    object.SetName("[Player" + std::to_string(idx) + "]__" + std::string(engine::EnumName(kind)));
    Player* const player = object.GetComponent<Player>();
    if (!player) throw engine::Error(object.Name() + " holds no Player");
    // Entered in the lists before it is set up, so that DestroyPlayers also finds a player whose
    // setup has thrown.
    m_players.push_back(player);
    m_participants.push_back(player);
    player->SetupConfig();
    player->Init(idx, peerId, EntityFactionSet::FactionFromPlayerIndex(idx), teamColors, isLocalPlayer);
    return *player;
}

// --- Settings and units

// False when the match can't be played. Online the server's answer decides later.
bool GameManager::PrepareUnits(LockstepManager::Mode mode) {
    m_arenaLayoutId = m_arenaSelector->GetArenaLayoutId(m_matchConfig.m_mode);
    if (mode == LockstepManager::Mode::Multiplayer) {
        AskServerForMatch();
        return true;
    }
    if (mode == LockstepManager::Mode::Replay) {
        // A replay takes the same way as a server message, with the recorded texts in place of the
        // server's.
        OnServerGameInitMessage({m_replay->GameSettingsJson(), m_replay->PlayersJson()});
        // True even if the recorded settings were refused: OnServerGameInitMessage has then
        // already abandoned the preparation, and false would make PrepareGame do it a second time.
        return true;
    }
    if (m_matchConfig.m_isFtueMatch) m_riftdoorBonusCards.push_back({"heroThaloqSkyweaver", 10});
    ChooseEnvironment();
    m_introEnvironmentId = m_arenaEnvironmentId;
    // Nothing has been loaded yet, so PrepareGame can still turn back.
    if (!m_unitLoader->InitOfflineGame(m_offlineRemoteDeckCopyTarget)) return false;
    LoadIntoGame();
    // The recorder takes each player's deck from the unit loader, so this must follow
    // InitOfflineGame.
    StartRecording();
    return true;
}

void GameManager::AskServerForMatch() {
    // Handlers from an earlier match would otherwise answer as well.
    m_handlers.Clear();
    // Registered before the request goes out, so that the answer finds its handler.
    m_handlers.OnServerMessage<NetMessageServerGameInit>(
        [this](const auto& message) { OnServerGameInitMessage(*message); });
    NetMessageClientGameInit message;
    if (m_devMatchArenaOverride) message.m_arenaOverride = m_devMatchArenaOverride->ArenaEnvironment();
    message.m_matchType = m_matchConfig.m_type;
    message.m_eventInstanceId = m_eventInstanceId;
    RealTimeSession::Get().SendNetMessage(message, RealTimeSession::Get().ServerPeerId(), true);
}

void GameManager::StartRecording() {
    ReplaySettings settings;
    // A tutorial match is recorded with the training tier, whatever m_matchTier holds at the time.
    settings.matchTier = m_matchConfig.m_isFtueMatch ? ArenaSelector::c_trainingTier : m_matchTier;
    settings.matchType = static_cast<int>(m_matchConfig.m_type);
    settings.riftdoorUnits = m_riftdoorUnitData;
    settings.arenaEnvOverride = m_arenaEnvOverride;
    settings.structureLevelOverride = m_structureLevelOverride;
    settings.isFtueMatch = m_matchConfig.m_isFtueMatch;
    settings.botAIArchetype = m_matchConfig.m_botInitData.aiDef;
    settings.botDifficultyIndex = m_matchConfig.m_botInitData.difficultyIndex;
    std::vector<ReplayParticipant> participants;
    for (Player* player : m_players) participants.push_back({player, m_unitLoader->GetDeckData(player->PeerId())});
    m_replayRecorder = std::make_unique<GameReplayRecorder>(settings, std::move(participants));
}

// Turns a settings message into either a loading match or an abandoned one. A throw while reading
// leaves prepared false and counts as a refusal.
void GameManager::OnServerGameInitMessage(const NetMessageServerGameInit& message) {
    // A repeated or late message must not change a match that is already loading or running.
    if (m_state != State::PrepareGame) return;
    SoakTest::Get().LogTestEvent("gameinit", "ServerGameInitMessage",
                                 message.m_gameJSON + "\n\n" + message.m_playersJSON);
    bool prepared = false;
    engine::Guarded(this, "taking the server's match settings", [&] { prepared = ApplyGameInit(message); });
    prepared ? LoadIntoGame() : AbandonPreparation();
}

// Checks the player data before applying anything, then reads the arena settings, and prepares the
// units last, when tier and environment are settled.
bool GameManager::ApplyGameInit(const NetMessageServerGameInit& message) {
    const QM::QMDataObjectPtr players = ParseObject(message.m_playersJSON);
    const auto entries = players ? players->GetQMDataObjectList("players") : std::nullopt;
    const auto hasEntry = [&](const Player* player) {
        // Reads entries without a check of its own; the condition below tests for a missing list
        // first and stops there.
        return std::ranges::any_of(*entries,
                                   [&](const auto& entry) { return entry->GetInt("peerId", -1) == player->PeerId(); });
    };
    // Two entries are not enough: with players 1 and 2, a list that names peer 1 twice has the
    // right size but none for player 2, and is refused.
    if (!entries || entries->size() != 2 || !std::ranges::all_of(m_players, hasEntry)) {
        SoakTest::Get().LogTestEvent("initfail", "Game init was aborted!",
                                     players ? message.m_playersJSON : "playerData was null");
        RealTimeSession::Get().Disconnect("PlayerDataInvalid");
        return false;
    }
    for (const QM::QMDataObjectPtr& entry : *entries) {
        // The entries may come in another order than m_players, so they are matched by peer id and
        // not by position.
        const auto player = std::ranges::find(m_players, entry->GetInt("peerId", -1), &Player::PeerId);
        if (player != m_players.end()) (*player)->OnGameInitMessage(*entry);
    }

    QM::QMDataObjectPtr settings = ParseObject(message.m_gameJSON);
    if (!settings) return false;
    // Before this device lowers the tier to an arena that it has: the intro must last as long on both.
    // Nor does a developer's own arena count.
    ReadArenaSettings(*settings);
    const ArenaDefinition* const developers = std::exchange(m_devMatchArenaOverride, nullptr);
    m_introEnvironmentId = m_arenaSelector->GetArenaEnvironmentId();
    m_devMatchArenaOverride = developers;
    settings = MatchBackend::Get().VerifyGameSettings(settings);
    // Passed as true for replays too, since they come through here; a developer's tier therefore
    // doesn't alter a recorded match.
    ApplyGameSettingsFromServer(*settings, true);
    return m_unitLoader->InitOnlineGame(*players);
}

// Reads the arena settings anew, because VerifyGameSettings may have changed the tier since
// ApplyGameInit read them for the intro.
void GameManager::ApplyGameSettingsFromServer(QM::QMDataObject& gameSettings, bool isOnline) {
    ReadArenaSettings(gameSettings);
    // The override of an earlier match must not remain when these settings bring none.
    m_deckOverride.reset();
    if (const QM::QMDataObjectPtr deck = gameSettings.GetQMDataObject("deckOverride")) {
        m_deckOverride.emplace(*deck);
    }
    // -1 means that the settings give no override.
    m_structureLevelOverride = gameSettings.GetInt("structureLevelOverride", -1);
    const TieredArenaDefinition* const forced = isOnline ? nullptr : DevTieredArena();
    if (forced) m_matchTier = forced->m_tierNumber;
    if (isOnline) ChooseEnvironment();  // offline PrepareGame does, which can still turn back

    LockstepManager& session = *LockstepManager::Instance();
    session.SetServerGameSpeedMultiplier(gameSettings.GetFloat("gameSpeedMultiplier", 1));
    session.SetGameRNGSeed(gameSettings.GetInt("rngSeed", 0));
    ReadRiftdoorUnits(gameSettings);
}

void GameManager::ReadArenaSettings(const QM::QMDataObject& gameSettings) {
    m_matchTier = gameSettings.GetInt("matchTier", 1);
    // The training tier lies outside the normal range and has to escape the clamp.
    if (m_matchTier != ArenaSelector::c_trainingTier) {
        // With 5 tier arenas, tier 9 becomes 5. The inner max keeps the upper bound at 1 or more,
        // because std::clamp is undefined when it lies below the lower one.
        m_matchTier = std::clamp(m_matchTier, 1, std::max(ArenaSelector::NumTierArenas(), 1));
    }
    m_arenaEnvOverride = gameSettings.GetString("arenaEnvOverride");
    // A name that this device doesn't know is treated as no override.
    if (!ArenaDefinitionData::Instance().GetArenaDefByName(m_arenaEnvOverride)) m_arenaEnvOverride.clear();
}

void GameManager::ReadRiftdoorUnits(QM::QMDataObject& gameSettings) {
    // Kept whole for StartRecording, and null when the settings have no such units.
    m_riftdoorUnitData = gameSettings.GetQMDataObject("riftdoorUnits");
    const auto units = m_riftdoorUnitData ? m_riftdoorUnitData->GetQMDataObjectList("units") : std::nullopt;
    if (!units) return;
    for (const QM::QMDataObjectPtr& unit : *units) {
        RiftdoorBonusCard card{unit->GetString("unitId"), unit->GetInt("level")};
        // Entries without a unit id or with a level below 1 are skipped, and the rest of the list
        // still counts.
        if (!card.m_unitId.empty() && card.m_level >= 1) m_riftdoorBonusCards.push_back(std::move(card));
    }
}

// Both ids are taken from the selector together, so that they belong to the same choice of arena.
void GameManager::ChooseEnvironment() {
    m_arenaEnvironmentId = m_arenaSelector->GetArenaEnvironmentId();
    m_arenaEnvironmentGroupId = m_arenaSelector->GetArenaEnvironmentGroupId();
}

// The one way out of a preparation that failed: nothing of it is left for the next match, the player is told, and the
// application returns to the front end with its next step.
void GameManager::AbandonPreparation() {
    RealTimeSession::Get().Disconnect("");
    // Without an arena or a skipped tutorial this runs ReInit before it returns. The players are
    // gone afterwards, so nothing below may use them.
    UnloadGame();
    MatchDialogs::Get().EnqueueGeneralDialog("STR_ERROR", "", "STR_DIALOG_DISCONNECTED_BODY", "STR_OK", {});
    ExitGame(QuitType::Quit);
    m_preparationFailed = true;
}

// --- Loading

void GameManager::LoadIntoGame() {
    QM::PoolManager::Reset();
    m_introFinished = false;
    // From here on, further game-init messages are ignored.
    m_state = State::LoadGame;
}

void GameManager::BeginLoadingUnits() {
    m_unitLoader->BeginLoadingUnits();
}

bool GameManager::AreUnitsLoaded() const {
    return m_unitLoader->AreUnitsLoaded();
}

void GameManager::SetLoadingProgress(LoadingProgress progress) {
    const int milestone = static_cast<int>(progress);
    // May be called repeatedly with the same milestone; the other side is told when it changes.
    if (m_localPlayer->LoadingProgress() == milestone) return;
    m_localPlayer->SetLoadingProgress(milestone);
    LockstepManager::Instance()->SendLoadingProgressUpdate(milestone);
}

// LateInitGame relies on the arena stored here and on the controllers made here.
void GameManager::InitGame(Arena& arena) {
    m_state = State::InitGame;
    m_arena = arena;
    for (Player* player : m_players) {
        player->InitController();
        player->SetControllerEnabled(m_enableAI);
    }
}

void GameManager::LateInitGame() {
    // The player asked to leave during loading. Turning back before the arena is set up means that
    // no units are spawned and no listeners added.
    if (m_requestQuit != QuitType::None) {
        RealTimeSession::Get().Disconnect("");
        m_state = State::Idle;
        return;
    }
    const std::vector<SpawnZone*> zones = m_arena->GetSpawnZones();
    m_spawnZones.assign(zones.begin(), zones.end());
    m_arena->Init();
    SetGameplayTransform();
    m_unitLoader->SpawnStartingUnits(m_arena->GetInitSpawnPoints());
    // The controller comes into being with the starting units, so it can't be checked any earlier;
    // the lines below use it without asking.
    if (!m_matchController) throw engine::Error("the arena has no spawn point for the match's clock");
    for (Player* player : m_players) player->LateInit();
    if (m_playerInputHandler) m_playerInputHandler->Init(*m_localPlayer);
    // Uses the environment noted for the intro and not the one shown, which may differ between the
    // two devices.
    m_matchController->SetIntroCamerasDuration(IntroDuration(m_introEnvironmentId));

    // These last until ExitGame stops m_listening.
    m_listening.To(Messages::OnMatchEnded, this, &GameManager::OnMatchEnded);
    m_listening.To(Messages::OnServerConfirmedWinner, this, &GameManager::OnServerConfirmedWinner);
    m_listening.To(Messages::OnSetPauseOnFinishingGame, this, &GameManager::FTUE_OnSetPauseOnFinishingGame);
    m_listening.To(Messages::OnApplicationFocusChangedWithTime, this, &GameManager::OnApplicationFocusChangedWithTime);
    for (SpawnZone* zone : zones) {
        if (zone->IsCapturePoint()) zone->sceneObject().SetActive(m_matchConfig.m_capturePointsEnabled);
    }
    // The timer is off in just one case, a tutorial match that doesn't ask for it.
    m_matchController->SetTimerEnabled(!m_matchConfig.m_isFtueMatch || m_matchConfig.m_useFtueTimer);
}

// --- Start

void GameManager::ReadyToStart() {
    LockstepManager::Instance()->ReadyToStart();
    m_state = State::WaitForReadyToStart;
}

void GameManager::BeginIntro() {
    // The cameras are set up before OnMatchStart, so its listeners can already use them.
    BattleCameras::Get().Init(*m_localPlayer);
    QM::Messaging::Dispatch(Messages::OnMatchStart);
    m_state = State::Intro;
}

void GameManager::SendLoadedSuccessfullyMessage() {
    const std::string matchId = JudgedBotMatchId();
    // An empty id means that there is no match to report.
    if (!matchId.empty()) GSRequestTracker::Send(Matchmaking_OnMatchLoadedRequest(matchId));
}

void GameManager::BeginGame() {
    // Cleared first, so that without valid server time MatchLengthInSeconds gives 0 and doesn't
    // measure from the previous match's start.
    m_matchStartTime.reset();
    if (ServerTime::IsServerTimeValid()) m_matchStartTime = ServerTime::UnixMillisecondsNow();
    const BotInitData& bot = m_matchConfig.m_botInitData;
    GSRequestTracker::Send(Tideglass_Analytics_EventRequest("MatchStarted", GetAnalyticsMatchId(), m_arenaEnvironmentId,
                                                            bot.aiDef, m_eventInstanceId, bot.botLevel,
                                                            bot.difficultyIndex));
    // Changed before the two messages, so their listeners already find the match in gameplay.
    m_state = State::Gameplay;
    QM::Messaging::Dispatch(Messages::OnGameplayStart);
    QM::Messaging::Dispatch(Messages::OnRequestTriggerTutorial, "OnGameplayStart");
}
