/*
 * Builds one tree of data objects that describes a match and sends it to the backend at the end.
 * The constructor links the still empty lists and sub-objects into the root, then fills in
 * settings and players. The two record calls append to lists that already hang in the tree.
 * Finalise must come last: it adds scores, result and match id, then wraps the root in a request
 * if a backend client is installed.
 */
#include "game/sim/replay/replay_recorder.h"

#include <chrono>

#include "engine/time/clock.h"
#include "game/core/settings/settings.h"
#include "game/online/requests/request_tracker.h"
#include "game/online/requests/server_time.h"
#include "game/sim/commands/lockstep_manager.h"
#include "game/sim/host/match_host.h"
#include "game/sim/sync/lockstep_messages.h"
#include "services/backend/backend_client.h"

namespace {

constexpr const char* c_noSession = "[undefined]";

// Server time wins when it is valid, so that the stamp does not depend on how the device clock is
// set; otherwise the device clock has to do. The cast drops fractions: 1.2345 seconds after the
// epoch gives 1234.
std::int64_t UtcMilliseconds() {
    if (ServerTime::IsServerTimeValid()) return ServerTime::UnixMillisecondsNow();
    const auto sinceEpoch = engine::Clock::UtcNow().time_since_epoch();
    return std::chrono::duration_cast<std::chrono::milliseconds>(sinceEpoch).count();
}

}  // namespace

// Dereferences replayData at once, so it must not be null. An empty final state leaves its
// attribute out altogether instead of sending an empty text.
Replay_PostClientReplayRequest::Replay_PostClientReplayRequest(QM::QMDataObjectPtr replayData,
                                                               const std::string& finalState)
    : BaseRequest("Replay_PostClientReplay") {
    SetEventAttribute("replayData", *replayData);
    if (!finalState.empty()) SetEventAttribute("finalState", finalState);
}

GameReplayRecorder::GameReplayRecorder(const ReplaySettings& settings, std::vector<ReplayParticipant> participants)
    : m_settings(settings), m_participants(std::move(participants)) {
    // The containers go into the tree before anything is in them. Later writes use the same member
    // pointers, so replacing one of these members with a new object would cut it off from the
    // document.
    m_playerData->SetValue("players", m_players);
    m_replay->SetValue("gameSettings", m_gameSettings);
    m_replay->SetValue("playerData", m_playerData);
    m_replay->SetValue("commands", m_commands);
    m_replay->SetValue("syncChecks", m_syncChecks);
    m_replay->SetValue("unitDefsId", ClientIdentity::Get().UnitDefinitionsRevision());
    WriteGameSettings();
    // Both places keep this placeholder, as nothing in this class overwrites them later; the
    // session's own id only shows up inside "matchId".
    m_replay->SetValue("sessionId", c_noSession);
    m_gameSettings->SetValue("sessionId", c_noSession);
    m_replay->SetValue("timeStampStarted", UtcMilliseconds());
    for (const ReplayParticipant& participant : m_participants) WritePlayer(participant);
}

void GameReplayRecorder::WriteGameSettings() {
    m_gameSettings->SetValue("rngSeed", LockstepManager::Instance()->GameRNGSeed());
    m_gameSettings->SetValue("matchTier", m_settings.matchTier);
    m_gameSettings->SetValue("matchType", m_settings.matchType);
    m_gameSettings->SetValue("riftdoorUnits", m_settings.riftdoorUnits);
    // An empty override still writes its key, with an empty value, while a negative structure
    // level below writes no key at all. Level 0 is therefore a real override and is recorded.
    m_gameSettings->SetValue("arenaEnvOverride", m_settings.arenaEnvOverride.empty()
                                                     ? QM::DataValue()
                                                     : QM::DataValue(m_settings.arenaEnvOverride));
    if (m_settings.structureLevelOverride >= 0) {
        m_gameSettings->SetValue("structureLevelOverride", m_settings.structureLevelOverride);
    }
}

// Both pointers of the participant must be set, and every unit id in the deck must have stats,
// since these are dereferenced unchecked. Only the general may lack stats; the "general" key is
// then absent.
void GameReplayRecorder::WritePlayer(const ReplayParticipant& participant) {
    const MatchPlayer& player = *participant.player;
    const bool isLocal = player.IsLocalPlayer();
    const ClientIdentity& identity = ClientIdentity::Get();

    auto data = std::make_shared<QM::QMDataObject>();
    data->SetValue("peerId", player.PeerId());
    data->SetValue("rankPoints", player.RankPoints());
    data->SetValue("level", player.Level());
    data->SetValue("displayName", player.DisplayName());
    data->SetValue("clientVersion", QM::Settings::Instance().ReleaseVersion);
    // Identity and guild come from this client and so fit the local player only. Every other
    // participant is written as "NPC" with empty guild fields.
    data->SetValue("playerId", isLocal ? identity.BackendUserId() : std::string("NPC"));
    data->SetValue("guildId", isLocal ? identity.GuildId() : std::string());
    data->SetValue("guildName", isLocal ? player.GuildName() : std::string());
    data->SetValue("guildEmblem", isLocal ? player.GuildEmblem() : std::string());

    const DeckData& cards = *participant.deck;
    auto units = std::make_shared<QM::DataList>();
    for (const std::string& unitId : cards.UnitIds()) {
        units->push_back(SerialiseUnitStatsInfo(*cards.GetStatsForUnit(unitId)));
    }
    auto deck = std::make_shared<QM::QMDataObject>();
    deck->SetValue("units", std::move(units));
    if (const UnitStatsInfoPtr general = cards.GetStatsForUnit(cards.GeneralUnitId())) {
        deck->SetValue("general", SerialiseUnitStatsInfo(*general));
    }
    data->SetValue("deck", std::move(deck));

    // Keeps a second pointer to the same object so that Finalise can add the score to it. This
    // copy must be taken before the next line moves the pointer away.
    m_playerDataPlayers.push_back(data);
    m_players->push_back(std::move(data));
}

QM::QMDataObjectPtr GameReplayRecorder::SerialiseUnitStatsInfo(const UnitStatsInfo& unit) {
    auto data = std::make_shared<QM::QMDataObject>();
    data->SetValue("unitId", unit.unitId);
    data->SetValue("unitLevel", unit.unitLevel);
    return data;
}

// Zero numbers and empty texts are left out to keep the list small, so a reader must take a
// missing key as zero or empty. A command for frame 120 and entity 7 at raw target (0, 500) stores
// "xfr", "ent" and "ty", but no "tx".
void GameReplayRecorder::RecordLockstepCommand(const NetMessageLockstepCommand& command) {
    auto data = std::make_shared<QM::QMDataObject>();
    const auto number = [&](const char* key, std::int32_t value) {
        if (value != 0) data->SetValue(key, value);
    };
    const auto text = [&](const char* key, const std::string& value) {
        if (!value.empty()) data->SetValue(key, value);
    };
    number("xfr", command.m_executionFrame);
    number("ent", command.m_entityId);
    text("act", command.m_actionId);
    text("uid", command.m_unitId);
    text("arg", command.m_extraArg);
    // Raw fixed-point values are stored as integers, so playback can rebuild the exact position
    // without rounding.
    number("tx", command.m_targetPos.x.RawValue);
    number("ty", command.m_targetPos.y.RawValue);
    m_commands->push_back(std::move(data));
}

void GameReplayRecorder::RecordLockstepSyncCheck(int simFrame, std::int32_t frameHash) {
    auto hashes = std::make_shared<QM::QMDataObject>();
    hashes->SetValue("1", frameHash);
    hashes->SetValue("2", frameHash);
    auto check = std::make_shared<QM::QMDataObject>();
    check->SetValue("f", simFrame);
    check->SetValue("h", std::move(hashes));
    m_syncChecks->push_back(std::move(check));
}

// Scores and the frame count are read from the live match objects, so call this while they still
// hold the finished match.
void GameReplayRecorder::Finalise(int winnerPeerId) {
    const std::vector<MatchPlayer*>& players = MatchHost::Get().Players();
    // Scores are matched by position: the host's players must stand in the order the participants
    // were given in. If the counts differ, no score is written.
    if (players.size() == m_playerDataPlayers.size()) {
        for (std::size_t i = 0; i < players.size(); ++i) m_playerDataPlayers[i]->SetValue("score", players[i]->Score());
    }
    m_replay->SetValue("winnerPeerId", winnerPeerId);
    m_replay->SetValue("numSimulatedFrames", LockstepManager::Instance()->CurrentFrame());
    m_replay->SetValue("desynced", 0);
    m_replay->SetValue("matchId", MatchId());
    // A post that fails is lost: nobody waits for it.
    if (!services::BackendClient::IsInstalled()) return;
    GSRequestTracker::Send(Replay_PostClientReplayRequest(m_replay, MatchHost::Get().FinalGameplayStateCode()));
}

// Does more than return a name: with a session it also writes the bot's settings into the
// document, so it has to run before the request is built. Session "abc" gives "BOT-abc"; without
// one the result is a fixed text and no bot keys are added.
std::string GameReplayRecorder::MatchId() {
    const std::string session = RealTimeSession::Get().MatchId();
    if (session.empty()) return m_settings.isFtueMatch ? "IsFtueMatch" : "TEST match";
    m_replay->SetValue("BotAIArchetype", m_settings.botAIArchetype);
    m_replay->SetValue("BotDifficultyIndex", m_settings.botDifficultyIndex);
    return "BOT-" + session;
}
