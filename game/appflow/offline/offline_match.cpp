#include "game/appflow/offline/offline_match.h"

#include <chrono>

#include "engine/base/process_state.h"
#include "engine/shown/audience.h"
#include "engine/time/clock.h"
#include "engine/time/loop.h"
#include "game/appflow/bundles/asset_bundle_manager.h"
#include "game/appflow/bundles/rules/bundle_names.h"
#include "game/core/data/data_file.h"
#include "game/core/services/module_log.h"
#include "game/core/utilities/presentation_random.h"
#include "game/match/flow/game_manager.h"
#include "game/match/flow/match_controller.h"
#include "game/sim/replay/replay.h"
#include "game/sim/replay/replay_recorder.h"
#include "game/sim/sync/hash_buffer.h"
#include "game/sim/sync/sync_check.h"

namespace {

using EntryPoint = MatchConfigurationLibrary::MatchEntryPoint;

// What a match's server sends: the arena, and the cards that the gate awards.
constexpr const char* c_gameSettings = R"({"matchTier": 1, "riftdoorUnits": {"units": [
    {"unitId": "uFootman", "level": 1}, {"unitId": "uArcher", "level": 1}, {"unitId": "uLancer", "level": 1}]}})";

constexpr const char* c_opponent = "standard";  // in resources/ai

// A match and its overtime last less, even at the slowest speed; more means that nobody ends it.
constexpr int c_mostFrames = 30 * 60 * LockstepManager::c_fps;

MatchConfiguration Configuration(EntryPoint entryPoint) {
    const MatchConfigurationLibrary* library = MatchConfigurationLibrary::Instance();
    if (!library) throw engine::Error("the content has no match configurations");
    return library->Lookup(entryPoint);
}

}  // namespace

std::optional<DeckData> OfflineMatch::LoadDeck(const std::string& name) {
    const auto* const file = engine::Resources::Load<QM::DataFile>("decks/" + name);
    if (!file || !file->data.Map()) return std::nullopt;
    QM::QMDataObject content(*file->data.Map());
    DeckData deck;
    deck.OnDeckUpdateReceived(content);
    return deck;
}

void OfflineMatch::ShowArena() {
    if (m_application->CurrentState() != GameStates::PrepareGame)
        throw engine::Error("ShowArena comes too late: the match has begun to load what nobody sees, without meshes");
    engine::ProcessState<engine::Audience>().isAbsent = false;
    m_application->ShowArena();
    for (const char* bundle : {BundleNames::UnitsMetadata, BundleNames::UnitsCards, BundleNames::UnitsMiniCards,
                               BundleNames::UnitsEmotes, BundleNames::UIGenericUI}) {
        AssetBundles::AssetBundleManager::LoadAssetBundle(bundle);
    }
    AssetBundles::AssetBundleManager::Instance()->OnUpdate();  // packaged ones are there at once
}

OfflineMatch::OfflineMatch(const Setup& setup) {
    BeginProcess(setup.seed, setup.startProcess);
    m_profile.deck = setup.decks[0];
    m_profile.level = setup.playerLevel;
    LocalProfile::Set(&m_profile);
    QM::QMDataObject settings =
        setup.gameSettings ? *setup.gameSettings : QM::QMDataObject{std::string_view(c_gameSettings)};
    if (!setup.arena.empty()) settings.SetValue("arenaEnvOverride", setup.arena);
    GameManager::Instance()->ApplyGameSettingsFromServer(settings, false);
    MatchConfiguration config = Configuration(EntryPoint::LocalPvp);
    config.m_localPlayerType = config.m_remotePlayerType = MatchConfiguration::MatchPlayer::AI;
    if (setup.byHand) config.m_localPlayerType = MatchConfiguration::MatchPlayer::Human;
    config.m_offlineLocalPlayerIdx = setup.viewerIdx;
    config.m_botInitData.botDisplayName = "Opponent";
    config.m_botInitData.aiDef = c_opponent;
    config.m_botInitData.botDeck = setup.decks[1];
    config.m_botInitData.botLevel = 1;
    if (setup.opponent) config.m_botInitData = *setup.opponent;
    Start(LockstepManager::Mode::Singleplayer, config, setup.seed);
}

OfflineMatch::OfflineMatch(std::shared_ptr<GameReplay> recording) {
    BeginProcess(1);
    LockstepSyncCheckManager::SetDesyncReport([this](const std::string& report) { m_result.divergence = report; });
    GameManager::Instance()->SetReplay(std::move(recording));
    Start(LockstepManager::Mode::Replay, Configuration(EntryPoint::Replay), 1);
}

OfflineMatch::~OfflineMatch() {
    m_application.reset();
    engine::ResetProcess();
}

// Whatever takes its numbers from a clock finds the same one in every run.
void OfflineMatch::BeginProcess(int seed, const std::function<void()>& startProcess) {
    const std::filesystem::path opened = engine::Content::Folder();  // none after an earlier match
    engine::ResetProcess();
    if (startProcess) {
        startProcess();
    } else {
        engine::Content::Open(opened.empty() ? engine::Content::DefaultFolder() : opened);
        QM::ModuleLogConfigApplier::Init();
    }
    engine::Clock::SetUtcNow(std::chrono::system_clock::time_point(std::chrono::milliseconds(seed)));
    QM::PresentationRandom().Seed(static_cast<std::uint32_t>(seed));
    engine::ProcessState<engine::Audience>().isAbsent = true;
    AssetBundles::AssetBundleManager::OpenPackagedManifest();
    m_application.emplace();
}

void OfflineMatch::Start(LockstepManager::Mode mode, const MatchConfiguration& config, int seed) {
    m_begin = std::chrono::steady_clock::now();
    GameManager::Instance()->PrepareGame(mode, config, {}, seed);
    LockstepManager::Instance()->SetNonSyncedRNGSeed(seed);
    LockstepManager::Instance()->OnFrameSimulated.Add([this] { OnFrameSimulated(); });
    m_application->StartMatch();
}

void OfflineMatch::OnFrameSimulated() {
    const GameManager& match = *GameManager::Instance();
    const LockstepManager& session = *LockstepManager::Instance();
    const MatchController* const clock = match.GetMatchController();
    if (clock && clock->State() == MatchController::MatchState::OvertimePhase) m_result.overtime = true;
    if (m_ended || !session.HasMatchEnded()) return;
    m_ended = true;
    m_result.frames = session.CurrentFrame();
    LockStepEntityHashBufferFast state;
    state.Capture(*session.EntityManager(), session.CurrentFrame());
    m_result.stateHash = state.FrameHash();
    for (const Player* player : match.GetPlayers()) {
        m_result.victoryPoints[static_cast<std::size_t>(player->PlayerIdx())] = player->Score();
        if (player->PeerId() == match.WinnerPeerId()) m_result.winnerIdx = player->PlayerIdx();
    }
}

bool OfflineMatch::RunFrame(double seconds) {
    m_application->Poll();
    engine::Loop::RunFrame(seconds);
    // After a divergence it is another match.
    return m_result.divergence.empty() && m_application->CurrentState() != GameStates::FrontEnd;
}

const OfflineMatch::Result& OfflineMatch::Run() {
    for (int frame = 0; RunFrame(c_frameSeconds); ++frame) {
        if (frame > c_mostFrames) throw engine::Error("the match doesn't end");
    }
    if (!m_ended && m_result.divergence.empty()) throw engine::Error("the match could not be played");
    return GetResult();
}

const OfflineMatch::Result& OfflineMatch::GetResult() {
    m_result.realSeconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - m_begin).count();
    if (const GameReplayRecorder* recorder = GameManager::Instance()->GetReplayRecorder()) {
        m_result.recording = recorder->Document();
    }
    return m_result;
}
